/** What the mall's home shows, block by block. Each begins with what stood there last time. */
import { reactive, watch } from 'vue'
import { getCategories, getRecommendProducts, getTopSubjects, regionLib, shopRecommend } from '../../api/catalogue'
import { getUserShopInfo } from '../../api/onboarding'
import { payload } from '../../core/outcome'
import { usePagedList, type PagedList } from '../../core/pagedList'
import { Refusal } from '../../core/request'
import { useGoodsList } from '../../store/goods'
import { login } from '../../store/user'
import type { ProductCard, RecommendType, Subject, SubjectCard } from '../../types/goods'
import type { RecommendedShop, ShopFigures } from '../../types/shop'

export type PickedShop = Omit<RecommendedShop, 'products'> & { ext?: ShopFigures }

/** The first goods of a recommendation, with the user's prices. */
const useBestGoods = (kind: RecommendType, count: number, key: string) =>
  useGoodsList(
    async () => {
      const page = await getRecommendProducts({ pageNum: 1 }, kind)
      return page instanceof Refusal ? page : { ...page, list: page.list.slice(0, count) }
    },
    ['price'],
    { key, picture: 'pic' },
  )

const subjectCard = ({ subjectId, subjectName, products }: Subject): SubjectCard => ({
  subjectId,
  subjectName,
  subjectPic: products[0]?.pic ?? '',
  subjectTag: '品质优选',
})

export function useHome() {
  const categories = usePagedList(() => getCategories(), { key: 'classifyList', picture: 'icon' })
  const pavilions = usePagedList(() => regionLib(1), { key: 'localList', picture: 'icon', altPicture: 'productPic' })
  const newGoods = useBestGoods('NEW', 2, 'newProducts')
  const hotGoods = useBestGoods('HOT', 3, 'hotProducts')

  /** Two beside the new goods, all where there are none. */
  const shops = usePagedList(
    async () => {
      const page = await shopRecommend({ pageNum: 1 })
      if (page instanceof Refusal) return page
      const list = page.list
        .slice(0, newGoods.rows.length ? 2 : undefined)
        .map(({ products: _, ...shop }): PickedShop => reactive(shop))
      list.slice(0, 4).forEach(async shop => {
        shop.ext = (await payload(getUserShopInfo(undefined, shop.adminId, shop.shopId)))?.ext
      })
      return { list }
    },
    { key: 'shopList', picture: 'shopPhoto' },
  )
  let shopsTimer: ReturnType<typeof setTimeout> | undefined
  async function reloadNewGoodsAndShops() {
    await newGoods.reload()
    clearTimeout(shopsTimer)
    // The shops leave the line to what the first screen needs more.
    shopsTimer = setTimeout(shops.reload, newGoods.failed ? 0 : 1500)
  }

  /** Without end; some subjects follow each page of goods. */
  const goods: PagedList<ProductCard | SubjectCard> = useGoodsList(
    pageNum => getRecommendProducts({ pageNum }),
    ['statistic', 'price'],
    { key: 'products', picture: 'pic' },
  )
  const subjects = usePagedList(pageNum => getTopSubjects(pageNum))
  watch(
    () => subjects.rows,
    rows => {
      const shown = new Set(goods.rows.map(card => 'subjectId' in card && card.subjectId))
      goods.rows = [...goods.rows, ...rows.filter(({ subjectId }) => !shown.has(subjectId)).map(subjectCard)]
    },
  )
  async function next() {
    if (goods.loading || !goods.hasMore) return
    await goods.next()
    await subjects.next()
  }

  async function reload() {
    void categories.reload()
    void pavilions.reload()
    void reloadNewGoodsAndShops()
    // Sales rankings are for members.
    if (login()) void hotGoods.reload()
    else hotGoods.clear()
    await goods.reload()
    await subjects.reload()
  }

  /** Asks again for what has not come: the goods first, the rest once they are here. */
  function catchUp() {
    if (goods.failed) return goods.retry()
    for (const list of [categories, pavilions, newGoods, hotGoods, shops, subjects]) if (list.failed) void list.retry()
  }
  watch(
    () => goods.failed,
    failed => !failed && catchUp(),
  )

  return { categories, pavilions, newGoods, hotGoods, shops, goods, next, reload, catchUp }
}
