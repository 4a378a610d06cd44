import { route } from '../../core/navigation'
import type { ServiceProduct } from '../../types/services'

type Offer = Pick<ServiceProduct, 'serviceId'> & Partial<Pick<ServiceProduct, 'workmanId'>>

/** Opens a service product; a category's page may hand its name on. */
export const openService = ({ serviceId, workmanId }: Offer, name?: string) =>
  route({
    url: '/packages/service/workerProductDetail/workerProductDetail',
    params: { serviceId, ...(workmanId && { workmanId }), ...(name !== undefined && { name }) },
  })

/** What the first SKU costs; nothing where a service has none. */
export const firstPrice = ({ skus }: Pick<ServiceProduct, 'skus'>) => skus?.[0]?.price
