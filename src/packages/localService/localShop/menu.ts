import { getTreeCategories } from '../../../api/mall'
import { serviceRecommendList } from '../../../api/services'
import type { LocalCart } from '../../../components/services/local/localCart'
import { together } from '../../../core/outcome'
import { usePage } from '../../../core/page'
import { useRecord } from '../../../core/record'
import { Refusal } from '../../../core/request'
import type { ProductCategory } from '../../../types/goods'
import type { ServiceProduct } from '../../../types/services'

export type Dish = Pick<
  ServiceProduct,
  'serviceId' | 'workmanId' | 'serviceName' | 'nickname' | 'icon' | 'pic' | 'publishStatus' | 'skus' | 'orderCounts'
>
export interface Shelf {
  name: string
  dishes: Dish[]
}
/** On a shelf for which no dishes have come: only to be seen. */
const asDish = ({ id, name, icon }: ProductCategory): Dish => ({
  ...{ serviceId: -id, workmanId: 0, serviceName: name, nickname: '', icon, pic: icon },
  publishStatus: false,
  skus: [],
})

/** The menu of a shop; each time its guest comes back to it, menu and cart hold what is sold now. */
export function useMenu(shopId: number, cart: LocalCart) {
  async function load() {
    const replies = await together(
      getTreeCategories(undefined, shopId),
      serviceRecommendList(1, undefined, undefined, shopId),
    )
    if (replies instanceof Refusal) return replies
    const [shelves, groups] = replies
    // Both lists have the same order, and nothing else in common.
    return shelves.map(({ name, children = [] }, index): Shelf => ({
      name,
      dishes: groups.list[index]?.services ?? children.map(asDish),
    }))
  }
  const { record: shelves, failed, refusal, reload } = useRecord(load)
  async function refresh() {
    await reload()
    if (shelves.value) cart.renew(shelves.value.flatMap(({ dishes }) => dishes))
  }
  usePage({ onShow: refresh })
  return { shelves, failed, refusal, reload: refresh }
}
