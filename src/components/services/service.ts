import { serviceShopIssaleable } from '../../api/services'
import { useNavigation, type ServiceBookingQuery } from '../../core/navigation'
import { payload } from '../../core/outcome'
import { useQuery } from '../../core/page'
import { toast } from '../../platform/prompts'
import { setLoading } from '../../store/page'
import { noteService } from '../../store/seenServices'
import type { ServiceProduct } from '../../types/services'

/** What the first SKU costs; nothing where a service has none. */
export const firstPrice = ({ skus }: Pick<ServiceProduct, 'skus'>) => skus?.[0]?.price

/** Opens the page of a service, which shows at once what is known of it here. */
export function useOpenService() {
  const { openService } = useNavigation()
  return (service: ServiceProduct) => {
    noteService(service)
    return openService(service)
  }
}

/** Whether a workman takes orders now. Who cannot order is told why. */
export async function takesOrders(workmanId: number) {
  setLoading(true)
  const state = await payload(serviceShopIssaleable(workmanId)).finally(() => setLoading(false))
  if (state && !state.isSaleAble) toast(state.reason)
  return !!state?.isSaleAble
}

/** What the pages on the way to an order for a service hand on to each other. */
export function useBookingQuery(): ServiceBookingQuery {
  const isTrue = (text: string) => text === 'true'
  const query = useQuery({ bookingTime: String, serviceId: Number, skuIds: String, isTending: isTrue })
  return { bookingTime: '', serviceId: 0, skuIds: '', isTending: false, ...query }
}
