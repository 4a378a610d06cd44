/** Shops and those who own them. */
import { VerifyStatus } from '../../src/types/options'
import { isServing, roleTable, type RoleName, type ShopRole } from '../../src/types/user'
import { now } from '../clock'
import { Refused } from '../refused'
import { isPassed, pictures, type Audited } from './audits'
import { createShelf, inAudit } from './shelves'
import type { World } from './parts'
import type { Member } from './people'
import { nearestDistrict } from './places'
import type { Regions } from './regions'
import { idInRole, isForPlatform } from './roles'

/** All that the forms of a shop write. */
export interface ShopForm {
  /** 1 an enterprise, 0 an individual business. */
  organization: 0 | 1
  name: string
  photo: string
  tel: string
  address: string
  lal: string | null
  region: string
  companyId: number
  brandIds: number[]
  /** Goods categories, or service types of a local merchant. */
  categoryIds: number[]
}
interface ShopData extends ShopForm {
  /** The role that runs it: a brand sells goods, a local merchant services. */
  role: ShopRole
  /** Why it does not sell at the moment; empty while it does. */
  closedReason: string
  tag: string
  views: number
  /** When the shop was opened: later changes leave that as it was. */
  openTime: Date
}
export type Shop = Audited & ShopData

/** What buyers read of one that doesn't run any more. */
export const shopEnded = '店铺已停止营业'

/** What a shop begins with. */
export const newShop = () => ({
  closedReason: '',
  tag: '新店开张',
  views: 0,
  openTime: now(),
})

export type Place = Pick<Shop, 'address' | 'lal' | 'region'>
/** The district of a shop that may have moved: as its new address names it, or that of the point chosen with it. */
export function districtOf(regions: Regions, { address, lal }: Omit<Place, 'region'>, former: Place) {
  if (address === former.address) return former.region
  const [latitude, longitude] = (lal !== former.lal && lal ? lal : '').split(',').map(Number)
  return regions.named(address, former.region) ?? (longitude ? nearestDistrict(latitude, longitude) : former.region)
}

export function createShops({ ids, people, desks, notices, oversight, qualifications }: World) {
  const { companies, brands } = qualifications
  /** Buyers have to know who sells: a shop passes once the company behind it has. Not every shop has one. */
  function obstacle({ companyId }: Pick<ShopForm, 'companyId'>) {
    const company = companies.find(companyId)
    if (!company || isPassed(company)) return undefined
    const { qualiName, verifyStatus } = inAudit(company)
    return verifyStatus === VerifyStatus.VERIFY_PENDING
      ? `请先通过公司信息「${qualiName}」，再通过店铺`
      : `公司信息「${qualiName}」未通过审核，请选择“不通过”，让店主修改或更换公司`
  }
  const closings: ((shop: Shop) => void)[] = []
  const adminId = ({ memberId, role }: Shop) => idInRole(people.byId(memberId), role)
  const shelf = createShelf<ShopData>(ids, desks, notices, {
    type: 'SHOP',
    name: '店铺',
    notice: 'SHOP',
    role: ({ role }) => role,
    isReversible: true,
    mayChange: oversight.mayChange,
    mayPass(shop) {
      const reason = obstacle(shop)
      if (reason) throw new Refused(reason)
    },
    waits: (shop, editor) => !!obstacle(shop) || !isForPlatform(editor),
    onChange(shop) {
      if (!isPassed(shop)) for (const end of closings) end(shop)
    },
    url: shop =>
      isServing(shop.role)
        ? `/packages/me/registerInfo/serviceShopInfo/serviceShopInfo?userType=${roleTable[shop.role].type}&memberId=${shop.memberId}`
        : `/packages/me/shopDetails/shopDetails?shopId=${shop.id}&adminId=${adminId(shop)}&role=admin`,
    title: ({ name }) => name,
    values(shop) {
      const company = companies.find(shop.companyId)
      const reason = obstacle(shop)
      return [
        ...(reason ? [{ key: '审批提示', value: reason }] : []),
        { key: '店铺名称', value: shop.name },
        { key: '联系电话', value: shop.tel },
        { key: '企业名称', value: company?.qualiName ?? '' },
        { key: '地址', value: shop.address },
        { key: '图片', value: pictures(shop.photo, company?.qualificationPic) },
      ]
    },
  })
  const usedBy = (rests: (shop: Shop) => boolean) =>
    shelf.restingOn(rests).map(({ name, role }) => ({ name: `店铺「${name}」`, role }))
  companies.isUsedBy(({ id }) => usedBy(({ companyId }) => companyId === id))
  brands.isUsedBy(({ id }) => usedBy(({ brandIds }) => brandIds.includes(id)))
  const of = (memberId: number) => shelf.records.filter(shop => shop.memberId === memberId)
  /** It has passed its audit, and its owner still has the role for it: buyers find it, also while it is closed. */
  const isRun = (shop: Shop) => isPassed(shop) && qualifications.runs(shop)
  return {
    ...shelf,
    isRun,
    /** One that has never passed is nobody else's business; one that has ended is still read by who bought there. */
    isPublic: (shop: Shop) => isPassed(shop) || shop.barred === 'ended',
    /** Adds what has to be done when a verdict closes a shop. */
    uponClosing: (end: (typeof closings)[number]) => void closings.push(end),
    keep: (editor: Member, role: ShopRole, form: ShopForm, old?: Shop) =>
      shelf.save(editor, { ...(old ?? { role, ...newShop() }), ...form }, old?.id),
    adminId,
    /** The one that belongs to the application for a role: the first that was opened. */
    applied: (memberId: number, role: RoleName) =>
      shelf.records.findLast(shop => shop.memberId === memberId && shop.role === role),
    of,
    /** The shop that stands for its owner in a role: the first that has passed its audit, or else the first of all. */
    mainOf(memberId: number, role: RoleName = 'member') {
      const own = of(memberId).filter(shop => role === 'member' || shop.role === role)
      return own.find(isPassed) ?? own[own.length - 1]
    },
    /** Why nothing can be bought there now; empty when it can. */
    closed(shop: Shop) {
      if (!isPassed(shop) && inAudit(shop).verifyStatus === VerifyStatus.VERIFY_PENDING) return '店铺审核中，暂未营业'
      return shop.closedReason || (isRun(shop) ? '' : shopEnded)
    },
  }
}
export type Shops = ReturnType<typeof createShops>
