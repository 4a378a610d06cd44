/** What every form asks about a shop itself, and the shop of an application, which comes with the company behind it. */
import { getTreeCategories } from '../../api/mall'
import { addUserShopInfo, getUserShopInfo } from '../../api/onboarding'
import { workerServeTypes } from '../../api/services'
import { payload } from '../../core/outcome'
import { useEditForm } from '../../kit/form/editForm'
import { filled, type EditField } from '../../kit/form/fields'
import type { PathSettings, PathTag } from '../../kit/choose/path-tags.vue'
import type { ShopApplication, ShopBrand } from '../../types/onboarding'
import { VerifyStatus } from '../../types/options'
import type { ShopInfo } from '../../types/shops'
import { UserType } from '../../types/user'
import { phone } from '../../utils/validators'
import { isFromPool } from './brand'
import { noPapers, type CompanyPapers } from './company'
import { categoryTags, useItem } from './item'

type ShopFront = Pick<ShopInfo, 'name' | 'tel' | 'address' | 'photo'> & { categories: PathTag[] }

/** What a brand trades in: the second level of the mall's categories. */
export const goodsCategories: PathSettings = {
  labelKey: 'name',
  // Each group is copied with its children cut down to `id` and `name`, so deeper levels never
  // reach the chooser. Without a payload the result is undefined, not an empty list.
  tree: async () =>
    (await payload(getTreeCategories()))?.map(group => ({
      ...group,
      children: group.children?.map(({ id, name }) => ({ id, name })),
    })),
}
/** What a local merchant trades in. */
export const serviceCategories: PathSettings = {
  labelKey: 'serveTypeName',
  tree: () => payload(workerServeTypes(UserType.merchant, 1, 'REGISTER')),
}

interface Wording {
  intro?: string
  photo?: string
  noPhoto?: string
  categories?: string
}

/**
 * The fields that all shop forms share, in the order they are shown. `categories` from the wording
 * is renamed to `label`, because the first parameter already has that name; its settings are
 * spread into the last field, which gets its `labelKey` and `tree` from there.
 */
export const shopFields = (
  categories: PathSettings,
  { intro, photo = '店铺LOGO', noPhoto = '请设置店铺头像', categories: label = '经营类目' }: Wording,
): EditField<ShopFront>[] => [
  {
    key: 'name',
    section: '店铺信息',
    intro,
    label: '店铺名称',
    placeholder: '请填写店铺名称',
    rules: [[filled, '请填写店铺名称']],
  },
  {
    key: 'tel',
    label: '联系电话',
    type: 'tel',
    maxlength: 11,
    placeholder: '请填写联系电话',
    rules: [
      [filled, '请填写联系电话'],
      [phone, '请填写正确的联系电话'],
    ],
  },
  {
    key: 'address',
    label: '地址',
    type: 'place',
    placeholder: '请填写店铺地址',
    rules: [[filled, '请填写店铺地址']],
  },
  { key: 'photo', label: photo, type: 'pictures', count: 1, replace: true, rules: [[filled, noPhoto]] },
  {
    key: 'categories',
    label,
    type: 'paths',
    ...categories,
    above: true,
    rules: [[filled, '请选择至少一个分类']],
  },
]

/**
 * Also the source of the type `ShopItem`, hence the casts: without them `undefined` and `[]` would
 * give types too narrow for real values. A key added here must be filled in `read` too.
 */
const blank = {
  ...noPapers,
  shopId: undefined as number | undefined,
  relQualiId: undefined as number | undefined,
  adminId: undefined as number | undefined,
  name: '',
  tel: '',
  address: '',
  /** Only of a place that was chosen on the map in this visit; empty where another one was typed. */
  lal: undefined as string | undefined,
  photo: '',
  categories: [] as PathTag[],
  brands: [] as ShopBrand[],
  /** 1 an enterprise, 0 an individual business. */
  organization: 1 as 0 | 1,
  identify: VerifyStatus.VERIFY_FAILED,
}
export type ShopItem = typeof blank

/**
 * Picks the company's papers out of a shop and turns null or undefined into '', so that the form
 * holds strings throughout.
 */
export const companyOf = (shop: ShopInfo): CompanyPapers => ({
  qualiName: shop.qualiName ?? '',
  qualificationPic: shop.qualificationPic ?? '',
  bankPic: shop.bankPic ?? '',
  qualificationNo: shop.qualificationNo ?? '',
  qualiAddress: shop.qualiAddress ?? '',
  artificialPerson: shop.artificialPerson ?? '',
})
/**
 * Brings a stored shop into the form's shape. `proxy` becomes '1' or '0' whatever type it came in,
 * and a missing `organization` counts as 1, while 0 or '0' gives 0. An `identify` that is missing
 * or 0 falls back to VERIFY_FAILED, as in `blank`.
 */
const read = (shop: ShopInfo): ShopItem => ({
  shopId: shop.shopId,
  relQualiId: shop.relQualiId,
  adminId: shop.adminId,
  name: shop.name,
  tel: shop.tel,
  address: shop.address,
  lal: undefined,
  photo: shop.photo,
  categories: categoryTags(shop.relCategories),
  brands: (shop.brands ?? []).map(brand => ({
    ...(brand as ShopBrand),
    proxy: isFromPool(brand as ShopBrand) ? '1' : '0',
  })),
  organization: Number(shop.organization ?? 1) ? 1 : 0,
  identify: shop.identify || VerifyStatus.VERIFY_FAILED,
  ...companyOf(shop),
})

/** The form of the shop item; `own` gives what only this kind of shop sends. */
export function useShopItem(own: (shop: ShopItem) => Partial<ShopApplication>) {
  // Without a `memberId` in the query it stays undefined and `foreign` is false; `userType` is
  // then 6 unless the query names another.
  const { userType, memberId, foreign } = useItem()
  return useEditForm<ShopItem, ShopInfo>({
    blank,
    own: () => getUserShopInfo(memberId, undefined, undefined, userType),
    foreign,
    read,
    audit: ({ identify }) => identify,
    unread: ['lal'],
    // `own` gets the whole shop, including the three keys taken out below, and is spread last. So
    // a kind of shop can send its brands in its own shape or replace a common value.
    save(shop) {
      const { identify: _, brands: __, organization: ___, ...common } = shop
      // Categories go out as bare ids: [{ id: 5, text: 'a' }] is sent as [5].
      return addUserShopInfo({ ...common, categories: shop.categories.map(({ id }) => id), ...own(shop) })
    },
    notice: '保存成功!',
  })
}
