/** A brand that a shop sells: taken from the platform's pool, or its own. */
import type { ShopBrand } from '../../types/onboarding'
import { filled, type EditField } from '../../kit/form/fields'

export const isFromPool = ({ proxy }: Pick<ShopBrand, 'proxy'>) => Number(proxy) === 1
/** Where somebody adds one who has none to choose. */
export const newBrand = { text: '添加品牌', url: '/packages/me/addBrand/addBrand' } as const
/** What a brand of the other kind begins with. */
export const unnamed = { name: '', logo: '', relBrandId: undefined }

interface Wording {
  pool: string
  papers: string
  noName: string
  /** Whether an own brand needs its papers too. */
  ownPapers: boolean
  papersCount: number
  /** Whether a brand of the other kind begins without papers. */
  newPapers?: boolean
}

/** The name or the pool brand, the logo, and the papers. */
export const brandFields = (brand: ShopBrand, wording: Wording): EditField<ShopBrand>[] => {
  const isPool = isFromPool(brand)
  const name: EditField<ShopBrand> = isPool
    ? {
        key: 'relBrandId',
        label: wording.pool,
        type: 'record',
        choose: { type: 'poolBrand', placeholder: '请选择品牌', searchHint: '请输入品牌名' },
        name: brand.name,
        also: (_, chosen) => ({ name: chosen?.name, logo: chosen?.picture }),
        required: true,
        rules: [[(_, { name }) => filled(name), wording.noName]],
      }
    : { key: 'name', label: '品牌名称', placeholder: '请填写品牌名称', rules: [[filled, wording.noName]] }
  const logo: EditField<ShopBrand> = {
    key: 'logo',
    label: 'logo图片',
    type: 'pictures',
    count: 1,
    replace: true,
    locked: isPool,
    of: isPool && brand.relBrandId,
    rules: [[filled, '请上传品牌logo']],
  }
  const papers: EditField<ShopBrand> = {
    key: 'qualificationPic',
    label: wording.papers,
    type: 'pictures',
    of: wording.newPapers && isPool,
    count: wording.papersCount,
    replace: true,
    rules: isPool || wording.ownPapers ? [[filled, '请上传授权资质']] : [],
  }
  // The logo of a pool brand comes with its name.
  return isPool && !brand.logo ? [name, papers] : [name, logo, papers]
}
