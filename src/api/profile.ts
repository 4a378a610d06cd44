/** The user's own data: profile, counters, role boards, follows, addresses and regions. */
import { always, at, get, loading, post, present, put, toasting } from '../core/operation'
import type { BusinessBoard, ProfitBoard, SellerBoard, WorkmanBoard } from '../types/boards'
import type { FollowCounts, FollowEntry } from '../types/follow'
import type { RoleRegistration, WarehouseBase } from '../types/onboarding'
import type { ExtendInfo, Feedback, ProfileEdit } from '../types/profile'
import type { Region, Town } from '../types/regions'
import type { PageResult } from '../types/request'
import type { AppVersion, RoleName, UserAddress, UserCount, UserInfo, UserType } from '../types/user'

/**
 * The empty object keeps the second place, that of the query, so that `loading` lands in the
 * third, among the options. Without it the options would be sent as query fields.
 */
export const userInfo = () => get<UserInfo>('/mall/user/ssoinfo', {}, loading)
export const updateUserInfo = (profile: ProfileEdit) => put('/mall/user/update/info', profile, loading)
export const userStatistic = () => get<UserCount>('/mall/user/statistic')

/**
 * `syncTime` is an option and stands apart from the query fields; moved into the second argument,
 * it would be sent to the server instead.
 */
export const userProfit = (memberId?: number, role?: RoleName) =>
  get<ProfitBoard>('/mall/user/profit', { memberId, role }, { syncTime: true })
export const sellerPromotion = () => get<SellerBoard>('/mall/user/seller/board')
export const workmanOrder = (role?: RoleName) => get<WorkmanBoard>('/mall/user/workman/board', { role })
/**
 * This board, `regionAdminBoard` and `businessBoard` have the same answer type and differ in the
 * path, so one view can show all three. `businessBoard` alone takes a role.
 */
export const adminBoard = () => get<BusinessBoard>('/mall/user/platform/board')
export const regionAdminBoard = () => get<BusinessBoard>('/mall/user/region/board')
export const businessBoard = (role?: RoleName) => get<BusinessBoard>('/mall/user/business/board', { role })

export const userRoles = (memberId?: number) => get<RoleRegistration[]>('/mall/user/roles', { memberId })
/**
 * Gives the counts only; the people behind them come page by page from `getUserFollows`.
 */
export const userSocial = (memberId?: number) => get<FollowCounts>('/mall/user/follow', { memberId })
/** Whom the user follows ("follow"), or who follows the user ("followed"). */
export const getUserFollows = (
  { followOrFollowed, pageNum }: { followOrFollowed?: 'follow' | 'followed'; pageNum: number },
  paramUrl?: string,
) =>
  get<PageResult<FollowEntry>>(
    at`/mall/user/follows/${followOrFollowed || 'follow'}`,
    { pageNum: always(pageNum) },
    { paramUrl },
  )
/**
 * Both arguments are optional, and `userType` goes through `present`, as optional user types do in
 * onboarding.ts.
 */
export const extendInfo = (userType?: UserType, memberId?: number) =>
  get<ExtendInfo>('/mall/user/extend/info', { userType: present(userType), memberId })

export const userAddress = () => get<UserAddress[]>('/mall/user/address')
export const userAddressDetail = (addressId: number) => get<UserAddress>(at`/mall/user/address/${addressId}`)
/**
 * `Partial` lets an incomplete address compile, so required fields have to be checked before the
 * call.
 */
export const addUserAddress = (address: Partial<UserAddress>) => post('/mall/user/address/add', address, loading)
/**
 * The id is not in the path, and `Partial` does not insist on it, so the caller must see to it
 * that the body names the address to change.
 */
export const updateUserAddress = (address: Partial<UserAddress>) => post('/mall/user/address/update', address, loading)
/**
 * The id goes into the path and the body alike: `{ addressId: 9 }` is posted to
 * `/mall/user/address/delete/9` together with that object.
 */
export const delUserAddress = (params: { addressId: number }) =>
  post(at`/mall/user/address/delete/${params.addressId}`, params, toasting)

/** The code of a district by its name. */
export const getRegionCode = (district: string) =>
  get<{ region: string }>('/mall/user/region', { district: always(district) })
export const regionTreeList = () => get<Region[]>('/mall/region')
/**
 * Needs the code of a region, not its name. `getRegionCode` finds the code for a district but
 * wraps it in an object, so pass on its `region` field.
 */
export const regionTownsList = (region: string) => get<Town[]>('/mall/region/towns', { region: always(region) })
/**
 * Called without an argument it asks for `/mall/regions/100000`. The code is a string, as
 * elsewhere in these calls; an empty string is not replaced by the default and would leave the
 * path without a parent.
 */
export const regionList = (parentRegion = '100000') => get<Region[]>(at`/mall/regions/${parentRegion}`)
/** JSON text of a `CityGroup` list. */
export const yuncang = () => get<string>('/mall/yuncang')
/**
 * Answers typed rows in pages, while `yuncang` answers text that the caller still has to parse.
 */
export const getWarehouse = (pageNum: number, keywords?: string) =>
  get<PageResult<WarehouseBase>>('/mall/yuncang/online', { pageNum: always(pageNum), keywords })

export const getAppInfo = () => get<AppVersion>('/mall/version')
/**
 * Passes no options, unlike the saving calls above, so this call asks for neither `loading` nor
 * `toasting`.
 */
export const sendFeedback = (form: Feedback) => post('/mall/feedback', form)
