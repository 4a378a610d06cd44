/** Shops and those who own them. */
import { isServing, roleTable, type RoleName, type ShopRole } from '../../src/types/user'
import { now } from '../clock'
import { isPassed, pictures, type Audited } from './audits'
import { createShelf } from './shelves'
import type { World } from './parts'
import type { Member } from './people'
import { nearestDistrict } from './places'
import type { Regions } from './regions'
import { idInRole } from './roles'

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
/**
 * A shop as goods and orders hold it: enough to tell whose it is. What it is called and where it lies, `shops.shown` tells,
 * since only what has passed its audit counts there.
 */
export type ShopKey = Pick<Shop, 'id' | 'memberId' | 'role'>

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
  const adminId = ({ memberId, role }: ShopKey) => idInRole(people.byId(memberId), role)
  const shelf = createShelf<ShopData>(ids, desks, notices, {
    type: 'SHOP',
    name: '店铺',
    notice: 'SHOP',
    role: ({ role }) => role,
    isReversible: true,
    mayChange: oversight.mayChange,
    url: shop =>
      isServing(shop.role)
        ? `/packages/me/registerInfo/serviceShopInfo/serviceShopInfo?userType=${roleTable[shop.role].type}&memberId=${shop.memberId}`
        : `/packages/me/shopDetails/shopDetails?shopId=${shop.id}&adminId=${adminId(shop)}&role=admin`,
    title: ({ name }) => name,
    values(shop) {
      const company = qualifications.companies.find(shop.companyId)
      return [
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
  qualifications.companies.isUsedBy(({ id }) => usedBy(({ companyId }) => companyId === id))
  qualifications.brands.isUsedBy(({ id }) => usedBy(({ brandIds }) => brandIds.includes(id)))
  const of = (memberId: number) => shelf.records.filter(shop => shop.memberId === memberId)
  /** As it has passed: so everybody reads it but those who keep it. */
  const shown = ({ id }: ShopKey) => shelf.shown(shelf.byId(id))
  /** Also while a change waits for its audit, or was refused. */
  const hasPassed = (shop: ShopKey) => isPassed(shown(shop))
  /** It has passed its audit, and its owner still has the role for it: buyers find it, also while it is closed. */
  const isRun = (shop: ShopKey) => hasPassed(shop) && qualifications.runs(shop)
  return {
    ...shelf,
    shown,
    hasPassed,
    isRun,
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
      return own.find(hasPassed) ?? own[0]
    },
    /** Why nothing can be bought there now; empty when it can. */
    closed(shop: ShopKey) {
      if (!hasPassed(shop)) return '店铺审核中，暂未营业'
      return shown(shop).closedReason || (qualifications.runs(shop) ? '' : '店铺已停止营业')
    },
  }
}
export type Shops = ReturnType<typeof createShops>
