import { serviceShopIssaleable } from '../../api/services'
import { payload } from '../../core/outcome'
import { toast } from '../../platform/prompts'
import { setLoading } from '../../store/page'
import type { ServiceProduct } from '../../types/services'

/** What the first SKU costs; nothing where a service has none. */
export const firstPrice = ({ skus }: Pick<ServiceProduct, 'skus'>) => skus?.[0]?.price

/** Whether a workman takes orders now. Who cannot order is told why. */
export async function takesOrders(workmanId: number) {
  setLoading(true)
  const state = await payload(serviceShopIssaleable(workmanId)).finally(() => setLoading(false))
  if (state && !state.isSaleAble) toast(state.reason)
  return !!state?.isSaleAble
}
