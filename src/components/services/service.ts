import { computed, inject, ref, type InjectionKey } from 'vue'
import { isSelectTime, serviceProductList, serviceShopIssaleable } from '../../api/services'
import { useNavigation, type ServiceBookingQuery } from '../../core/navigation'
import { adapt, payload, together } from '../../core/outcome'
import { useQuery } from '../../core/page'
import { usePagedList, type PagedList } from '../../core/pagedList'
import { toast } from '../../platform/prompts'
import { setLoading } from '../../store/page'
import { storedRegion, type Area } from '../../store/position'
import { noteService } from '../../store/seenServices'
import type { SortType } from '../../types/goods'
import { ServicePlace, type ServiceProduct } from '../../types/services'
import { splitList } from '../../utils/text'

/** What a small card shows of a service. */
export type ServiceCard = Pick<
  ServiceProduct,
  'serviceId' | 'workmanId' | 'shopId' | 'serviceName' | 'pic' | 'skus' | 'score' | 'buyOrder' | 'range'
>

/** They keep the places of services that are on their way; unseen names fill as many lines as most do. */
const blanks = Array.from({ length: 6 }, (_, index): ServiceCard => {
  return { serviceId: -index, workmanId: 0, serviceName: '一'.repeat(20), pic: '', skus: [], score: 0 }
})
export const isBlank = ({ serviceId }: ServiceCard) => serviceId <= 0
export const rowsOrBlanks = ({ awaited, rows }: PagedList<ServiceProduct>): ServiceCard[] => (awaited ? blanks : rows)

/** What the first SKU costs; nothing where a service has none. */
export const firstPrice = ({ skus }: Pick<ServiceProduct, 'skus'>) => skus?.[0]?.price

/** Whoever is to be examined is named before the order. */
export const isExamination = (service?: Pick<ServiceProduct, 'serveTypeCh'>) => service?.serveTypeCh === '体检'

/** Whether a time is free for all SKUs that are ordered together, their ids joined by commas. */
export function isTimeFree(serviceId: number, skuIds: string, bookingTime: string) {
  const calls = splitList(skuIds).map(id => isSelectTime({ bookingTime, skuId: Number(id), serviceId }))
  return payload(adapt(together(...calls), free => free.every(Boolean)))
}

export const placeNames = { [ServicePlace.inShop]: '到店', [ServicePlace.atCustomer]: '上门' }

/** What else is offered where the user is. */
export const useRelatedServices = () =>
  usePagedList(pageNum => serviceProductList({ pageNum }, undefined, storedRegion().region))

/** The category whose page shows the services, where their own pages have a face for it. */
export const categoryKey: InjectionKey<string> = Symbol('category')

/** Opens the page of a service, which shows at once what is known of it here. */
export function useOpenService() {
  const { openService } = useNavigation()
  const category = inject(categoryKey, undefined)
  return (service: ServiceCard) => {
    if (!(service.serviceId > 0)) return
    noteService(service)
    return openService(service, category)
  }
}

/** The district that the page is opened for. */
export function useAreaQuery(): Area {
  const { region, regionText = '' } = useQuery({ region: Number, regionText: String })
  return region ? { region: String(region), regionText, regionPath: '' } : { regionText: '', regionPath: '' }
}

/** The orders in which a list of services can stand. */
export function useServiceSort() {
  const sorts: { name: string; sort: SortType }[] = [
    { name: '综合', sort: 'AUTO' },
    { name: '上新', sort: 'NEW' },
    { name: '价格', sort: 'PRICEUP' },
    { name: '距离最近', sort: 'LATEST' },
  ]
  const current = ref(0)
  /** The dearest come first at the first tap; each further one turns the order round, whatever was looked at between. */
  const cheapFirst = ref(true)
  return {
    sorts,
    current,
    cheapFirst,
    sortType: computed(() => {
      const { sort } = sorts[current.value]
      return sort === 'PRICEUP' && !cheapFirst.value ? 'PRICEDOWN' : sort
    }),
    pick(index: number) {
      if (sorts[index].sort === 'PRICEUP') cheapFirst.value = !cheapFirst.value
      current.value = index
    },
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
