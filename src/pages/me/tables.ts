/** What the tab shows in rows, and where each of it leads. */
import type { MenuEntry } from '../../kit/menu/menu'
import type { FacedRole } from '../../components/boards/roleFaces'
import type { PageUrl } from '../../core/pages'
import { roleTable, type RoleName, type UserCount } from '../../types/user'

export interface MeTile extends MenuEntry {
  /**
   * Missing where a tap has no page to open, as for 联系客服 and all of `couponList`; what handles the
   * tap has to check for it.
   */
  url?: PageUrl
  /** Its counter. */
  type?: Exclude<keyof UserCount, 'formerTrades'>
}

/**
 * Takes the file's name without its ending; the names are strings, since some are no plain
 * numbers, such as "70-1".
 */
const picture = (name: string) => `/static/me/${name}.png`
const worker = (name: string) => `/static/drawable-xxhdpi/workerCenter/${name}.png`
/**
 * `as const` keeps the address as a template type instead of a plain string, so that the compiler
 * can hold it against `PageUrl`.
 */
const orders = (current: number) => `/packages/me/orderList/orderList?current=${current}` as const
/**
 * `current` is not the tile's position in the row: in `serviceOrderList` the second tile asks for
 * 4 and the third for 1.
 */
const serviceOrders = (current: number) => `/packages/service/dispatchOrder/dispatchOrder?current=${current}` as const
/**
 * Both order rows end here: goods orders with 0, service orders with 1.
 */
const afterSales = (current: number) =>
  `/packages/me/afterSalesApplication/afterSalesApplication?current=${current}` as const

/**
 * The first four tiles pass their own position, 0 to 3, as `current`; the last leaves for the page
 * of after-sales requests and starts there at 0. Each `type` has to be a key of `UserCount`, which
 * the compiler checks.
 */
export const orderList: MeTile[] = [
  { text: '所有订单', icon: picture('all'), url: orders(0), type: 'orderCounts' },
  { text: '待付款', icon: picture('to_be_buy'), url: orders(1), type: 'orderWaitPayCounts', badgeTone: 'turn' },
  { text: '进行中', icon: picture('2'), url: orders(2), type: 'orderDoingCounts' },
  { text: '已完成', icon: picture('3'), url: orders(3), type: 'orderDoneCounts', badgeTone: 'done' },
  { text: '售后申请', icon: picture('18'), url: afterSales(0), type: 'orderRefundCounts' },
]

/**
 * These tiles name no `type`, so they have no counter. Moving one is harmless, because each
 * carries its own `current`.
 */
export const serviceOrderList: MeTile[] = [
  { text: '进行中', icon: picture('57'), url: serviceOrders(0) },
  { text: '待付款', icon: picture('58'), url: serviceOrders(4) },
  { text: '待接单', icon: picture('59'), url: serviceOrders(1) },
  { text: '待报价', icon: picture('61'), url: serviceOrders(2) },
  { text: '售后申请', icon: picture('62'), url: afterSales(1) },
]

/**
 * Only the first has a counter; the other two are marked grey, and none has a page.
 */
export const couponList: MeTile[] = [
  { text: '优惠券', icon: picture('79'), type: 'waitReceiveCoupon' },
  { text: '积分', icon: picture('80'), grey: true },
  { text: '采购清单', icon: picture('81'), grey: true },
]

/**
 * Every entry but the last opens a page of its own.
 */
export const featureList: MeTile[] = [
  { text: '个人资料', icon: picture('63'), url: '/packages/me/userInfo/userInfo' },
  { text: '收货地址', icon: picture('65'), url: '/packages/me/address/address' },
  { text: '账户安全', icon: picture('69'), url: '/packages/me/accountSecurity/accountSecurity' },
  { text: '反馈建议', icon: picture('70-1'), url: '/packages/me/feedback/feedback' },
  { text: '发票管理', icon: picture('71'), url: '/packages/me/manageBill/manageBill' },
  { text: '我的推荐', icon: picture('72'), url: '/packages/me/popularizeUser/popularizeUser' },
  { text: '联系客服', icon: picture('78') },
]

/** Stands beside them for who has written in a role that he no longer holds: no centre leads there any more. */
export const formerPosts: MeTile = {
  text: '我的帖子',
  icon: worker('09'),
  url: '/packages/me/post/post',
}

/** So do the orders that somebody has to see through in such a role. */
export const formerTrades: Partial<Record<RoleName, MeTile>> = {
  workman: { text: '服务商订单', icon: worker('02'), url: '/packages/me/serverOrder/serverOrder?role=workman' },
  merchant: { text: '商家订单', icon: worker('02'), url: '/packages/me/serverOrder/serverOrder?role=merchant' },
  business: { text: '品牌商订单', icon: worker('02'), url: '/packages/me/productOrder/productOrder?role=business' },
}

/**
 * Being a full record, it stops compiling when `FacedRole` gains a role without an entry here.
 * Three names come from `roleTable` and change with it; the seller's is written out.
 */
export const opesList: Record<FacedRole, { text: string; btnText: string; url: PageUrl }> = {
  merchant: { text: roleTable.merchant.name, btnText: '去申请', url: '/packages/me/merchantCenter/merchantCenter' },
  seller: { text: '创客推广', btnText: '去申请', url: '/packages/me/sellerCenter/sellerCenter' },
  business: { text: roleTable.business.name, btnText: '去申请', url: '/packages/me/brandCenter/brandCenter' },
  workman: { text: roleTable.workman.name, btnText: '去入驻', url: '/packages/me/workerCenter/workerCenter' },
}
