/** Activities, coupons, gifts, memberships, and what promoters recommend. */
import { always, at, checkFlag, get, loading, opening, post, present, put, toasting } from '../core/operation'
import type { Activity, ActivityForm, ActivitySignUp, Gift, GiftForm } from '../types/activities'
import type { BillOrderId } from '../types/bills'
import type { Coupon, CouponFilter, CouponForm, CouponReceiver } from '../types/coupons'
import type { SortType } from '../types/goods'
import type { OpenHistoryEntry, VipApply, VipOffer } from '../types/memberships'
import type { PromotionOrder, ReferralCode, ReferredUser, SellerTopItem, ShowcaseItem } from '../types/promotion'
import type { PageResult } from '../types/request'
import type { RoleName } from '../types/user'

/**
 * The type of service and the region are required and go through `always`; the two page values are
 * required as well but are sent as given. `admingetActivitys` reads another path and can leave the
 * page size out.
 */
export const getActivitys = (
  serveTypeId: number,
  region: string,
  pageNum: number,
  pageSize: number,
  keywords?: string,
) =>
  get<PageResult<Activity>>('/mall/service/enroll/list', {
    serveTypeId: always(serveTypeId),
    region: always(region),
    pageNum,
    pageSize,
    keywords,
  })
/** The activities that the user manages. */
export const admingetActivitys = (
  pageNum: number,
  pageSize?: number,
  keywords?: string,
  checkType?: string,
  checkedFlag?: 0 | 1,
  checkTypeId?: number,
  paramUrl?: string,
) =>
  get<PageResult<Activity>>(
    '/mall/service/enroll/pub/list',
    { pageNum, pageSize, keywords, checkType, checkFlag: checkFlag(checkedFlag), checkTypeId },
    { paramUrl },
  )
/**
 * `adminId` is a query field beside the id in the path. `couponsDetail` asks the same path without
 * it, so a change of this address has to be made in both.
 */
export const activityDetail = (serviceId: number, adminId?: number) =>
  get<Activity>(at`/mall/service/enroll/detail/${serviceId}`, { adminId })
/**
 * Answers an `Activity`, not a `Coupon`, whatever the name suggests: it is the request of
 * `activityDetail` without `adminId`. A coupon by its id comes from `getCoupons`.
 */
export const couponsDetail = (serviceId: number) => get<Activity>(at`/mall/service/enroll/detail/${serviceId}`)
/**
 * The two option sets are merged into a new object, so neither shared one is altered. Where both
 * hold the same key, the value from `toasting` wins, because it is spread last.
 */
export const addActivitys = (activity: ActivityForm) =>
  post('/mall/service/publish/enroll', activity, { ...loading, ...toasting })
/**
 * Sends the id in the path and no body. `endActivity` is its counterpart on a path of its own, so
 * the caller chooses the direction; nothing here reads the present state first.
 */
export const beginActivity = (serviceId: number) => put(at`/mall/service/enroll/puton/${serviceId}`)
export const endActivity = (serviceId: number) => put(at`/mall/service/enroll/putoff/${serviceId}`)
/**
 * The filter argument is called `checkedFlag` while the field sent is `checkFlag`. Keep the two
 * apart: an argument named `checkFlag` would hide the imported function of that name, and the call
 * would then be made on a number. The other lists with this filter follow the same pattern.
 */
export const activityParticipantInfo = (
  serviceId: number,
  pageNum: number,
  keywords?: string,
  checkType?: string,
  checkedFlag?: 0 | 1,
  checkTypeId?: number,
) =>
  get<PageResult<ActivitySignUp>>(at`/mall/service/enroll/detail/signup/${serviceId}`, {
    pageNum,
    keywords,
    checkType,
    checkFlag: checkFlag(checkedFlag),
    checkTypeId,
  })

/** The coupons that a role issues, or the one `id`. */
export const getCoupons = (
  role: RoleName,
  pageNum: number,
  id?: number,
  keywords?: string,
  adminId?: number,
  status?: number,
  checkType?: string,
  checkedFlag?: 0 | 1,
  checkTypeId?: number,
  paramUrl?: string,
  shopId?: number,
) =>
  get<PageResult<Coupon>>(
    '/mall/service/coupon/list',
    {
      role: always(role),
      pageNum,
      id,
      keywords,
      adminId,
      status,
      checkType,
      checkFlag: checkFlag(checkedFlag),
      checkTypeId,
      shopId,
    },
    { paramUrl },
  )
/**
 * Without a path parameter, so whatever identifies the coupon or its issuer has to be in the form,
 * which is sent unchanged.
 */
export const addCoupons = (coupon: CouponForm) => post('/mall/service/add/coupon', coupon, { ...loading, ...toasting })
/**
 * Both values travel twice, in the path and in the body: `{ couponId: 5, enable: 1 }` is posted to
 * `/mall/service/coupon/put/5/1` with that same object as its body.
 */
export const couponPutonOrOff = (params: { couponId: number; enable: 0 | 1 }) =>
  post(at`/mall/service/coupon/put/${params.couponId}/${params.enable}`, params)
/**
 * A PUT, not a DELETE. The id is in the path and again in the body; `role` is in the body alone,
 * so the object has to be passed on whole.
 */
export const delCoupon = (params: { couponId: number; role?: RoleName }) =>
  put(at`/mall/service/del/coupon/${params.couponId}`, params)
/**
 * Reads who received the coupon `id`, page by page. It does not take a coupon for the user, as its
 * name might suggest; `receiveCoupons` does that.
 */
export const userGetCoupon = (id: number, pageNum: number) =>
  get<PageResult<CouponReceiver>>('/mall/service/coupon/user/list', { id: always(id), pageNum })
/** What a buyer can receive for a goods item or in a shop. */
export const availableCoupon = (productId?: number, shopId?: number) =>
  get<Coupon[]>('/mall/service/product/available/coupon', { ...opening, productId, shopId })
/**
 * The user's own coupons; with cart lines (ids separated by commas), or with the `lines` of a local order as JSON text,
 * those that can or cannot be used for them.
 */
export const myCoupons = (
  pageNum: number,
  cartIds?: string,
  availStatus?: 0 | 1,
  selectType?: CouponFilter,
  lines?: string,
) =>
  get<PageResult<Coupon>>('/mall/service/my/coupon', {
    pageNum,
    cartIds,
    availStatus: present(availStatus),
    selectType,
    lines,
  })
/**
 * Reads a page of coupons and takes none of them; each is then received by its own call of
 * `receiveCoupons`.
 */
export const waitCoupons = (pageNum: number) => get<PageResult<Coupon>>('/mall/service/waitReceive/coupon', { pageNum })
/** Several are taken in a row: the message covers none of them. */
export const receiveCoupons = (form: { couponId: number }) =>
  post('/mall/service/receive/coupon', form, { ...toasting, mask: false })

/**
 * `paramUrl` stands before `keywords` here, the reverse of `getCoupons` and `admingetActivitys`.
 * Both are strings, so the compiler does not notice when they are swapped: the filter would be
 * sent as the search text.
 */
export const getGifts = (pageNum: number, giftId?: number, adminId?: number, paramUrl?: string, keywords?: string) =>
  get<PageResult<Gift>>('/mall/service/gift/list', { pageNum, giftId, adminId, keywords }, { paramUrl })
export const addGifts = (gift: GiftForm) => post('/mall/service/add/gift', gift, { ...loading, ...toasting })
/**
 * The id alone is not enough: the kind of gift goes along in the body. Its type is taken from
 * `Gift`, so the values allowed here follow that declaration.
 */
export const delGift = (giftId: number, type: Gift['type']) => put(at`/mall/service/del/gift/${giftId}`, { type })

/** The orders won through the user's shares. */
export const getPopularizeList = (params: { pageNum: number }, paramUrl?: string, keywords?: string) =>
  get<PageResult<PromotionOrder>>('/mall/order/share/list', { pageNum: params.pageNum, keywords }, { paramUrl })
export const shareQrcode = () => get<ReferralCode>('/mall/user/share/qrcode')
/**
 * Just `pageNum` is copied out of the object, so other fields that a caller puts into it are not
 * sent. `getPopularizeList` treats its first argument in the same way.
 */
export const shareList = (params: { pageNum: number }) =>
  get<PageResult<ReferredUser>>('/mall/user/my/share', { pageNum: params.pageNum })
/**
 * The answer is narrowed to `qrcode`, while `shareQrcode` promises a whole `ReferralCode`: code
 * that needs its other fields cannot use this call in its place.
 */
export const sellerQr = (adminId?: number, memberId?: number) =>
  get<Pick<ReferralCode, 'qrcode'>>('/mall/user/seller/qrcode', { adminId, memberId }, loading)

/** The goods in a promoter's showcase; without `adminId` the user's own. */
export const collectProduct = (
  pageNum: number,
  adminId?: number,
  keywords?: string,
  paramUrl?: string,
  selectType?: 'RECOMMEND' | 'TOP',
  sortType?: SortType,
  checkType?: string,
  checkedFlag?: 0 | 1,
  checkTypeId?: number,
) =>
  get<PageResult<ShowcaseItem>>(
    '/mall/product/favorite/products',
    { pageNum, adminId, keywords, selectType, sortType, checkType, checkFlag: checkFlag(checkedFlag), checkTypeId },
    { paramUrl },
  )
/** The next thing can be marked while the answer to the last one is still read. */
const marking = { ...loading, ...toasting, mask: false }
/**
 * Takes the id of the favorite, not that of the product which `favorite` in mall.ts takes.
 * `favoriteRecommend(7, 1)` puts `{ type: 'PRODUCT' }` to `/mall/user/favorite/recommend/7/1`. A
 * form of the caller's replaces the default whole and is not merged with it, so it must carry its
 * own `type`.
 */
export const favoriteRecommend = (favoriteId: number, status: 0 | 1, form = { type: 'PRODUCT' }) =>
  put(at`/mall/user/favorite/recommend/${favoriteId}/${status}`, form, marking)
/**
 * Independent of `favoriteRecommend`: the two marks have separate paths, and this request does not
 * touch the other one. `collectProduct` can ask for either through its `selectType`.
 */
export const favoriteTop = (favoriteId: number, status: 0 | 1, form = { type: 'PRODUCT' }) =>
  put(at`/mall/user/favorite/top/${favoriteId}/${status}`, form, marking)
/**
 * No default is set for the grouping or the order, so both are left to the server when they are
 * missing.
 */
export const sellerProductTop = (selectType?: 'PRODUCT' | 'CATEGORY' | 'SHOP', sortType?: 'INCOME' | 'COUNTS') =>
  get<SellerTopItem[]>('/mall/order/seller/product/top', { selectType, sortType })
/** Texts about a promoter's latest sales. */
export const sellerProductMessage = (adminId?: number) =>
  get<string[]>('/mall/order/seller/product/message', { adminId })

/**
 * Opens nothing: it reads what is on offer. The application itself is sent by `getPayBillOrderId`,
 * whose answer leads to the payment.
 */
export const openVipService = () => get<VipOffer>('/mall/user/vip/skus')
/** Answers the id of the bill to pay. */
export const getPayBillOrderId = (form: VipApply) =>
  post<BillOrderId>('/mall/user/apply/vip', form, { ...loading, ...toasting })
/**
 * Takes a page number but answers the bare entries, not a `PageResult`, so a caller has no page
 * data from the answer to tell when the list ends.
 */
export const openHistory = (pageNum: number, role?: RoleName) =>
  get<OpenHistoryEntry[]>('/mall/user/vip/open/history', { pageNum, role })
