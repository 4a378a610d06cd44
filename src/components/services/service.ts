import type { ServiceProduct } from '../../types/services'

/** What the first SKU costs; nothing where a service has none. */
export const firstPrice = ({ skus }: Pick<ServiceProduct, 'skus'>) => skus?.[0]?.price
