/** What the mall's home shows, block by block. Each begins with what stood there last time. */
import { reactive, watch } from 'vue'
import { getCategories, getRecommendProducts, getTopSubjects, regionLib, shopRecommend } from '../../api/mall'
import { getUserShopInfo } from '../../api/onboarding'
import { adapt, payload } from '../../core/outcome'
import { fetchAhead } from '../../core/pageFiles'
import { usePagedList, type PagedList } from '../../core/pagedList'
import { useGoodsList } from '../../store/goods'
import { login } from '../../store/user'
import type { ProductCard, RecommendType, Subject, SubjectCard } from '../../types/goods'
import type { RecommendedShop, ShopFigures } from '../../types/shops'
import { frameDrawn } from '../../utils/frame'

export type PickedShop = Omit<RecommendedShop, 'products'> & { ext?: ShopFigures }

/** The first goods of a recommendation, with the user's prices. */
const useBestGoods = (kind: RecommendType, count: number, key: string) =>
  useGoodsList(
    () => adapt(getRecommendProducts({ pageNum: 1 }, kind), page => ({ ...page, list: page.list.slice(0, count) })),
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
  const shops: PagedList<PickedShop> = usePagedList(
    () =>
      adapt(shopRecommend({ pageNum: 1 }), page => {
        const picked = page.list
          .slice(0, newGoods.rows.length ? 2 : undefined)
          .map(({ products: _, ...shop }): PickedShop => {
            const known = shops.rows.find(({ shopId }) => shopId === shop.shopId)
            return reactive({ ext: known?.ext, ...shop })
          })
        picked.slice(0, 4).forEach(async shop => {
          shop.ext = (await payload(getUserShopInfo(undefined, shop.adminId, shop.shopId)))?.ext
        })
        return picked
      }),
    { key: 'shopList', picture: 'shopPhoto' },
  )
  async function shopsAndGoodsPage() {
    await shops.reload()
    // Most taps lead there.
    void fetchAhead('packages/mall/goodsDetail/goodsDetail')
  }
  let shopsTimer = 0
  async function reloadNewGoodsAndShops() {
    await newGoods.reload()
    clearTimeout(shopsTimer)
    // The shops leave the line to what the first screen needs more.
    shopsTimer = window.setTimeout(shopsAndGoodsPage, newGoods.failed ? 0 : 1500)
  }

  /** The endless list at the foot: some subjects follow each page of goods. */
  const goods: PagedList<ProductCard | SubjectCard> = useGoodsList(
    pageNum => getRecommendProducts({ pageNum }),
    ['price'],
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
    // What heads the page stands before the rest takes the processor.
    await frameDrawn()
    void reloadNewGoodsAndShops()
    // Sales rankings are for members.
    if (login()) void hotGoods.reload()
    else hotGoods.clear()
    await goods.reload()
    await subjects.reload()
  }

  return { categories, pavilions, newGoods, hotGoods, shops, goods, next, reload }
}
