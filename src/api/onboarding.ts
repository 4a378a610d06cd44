/** What a role application asks for: its steps, forms and contracts. */
import { always, at, get, loading, opening, post, present, put, toasting } from '../core/operation'
import type {
  ApplyFlow,
  ApplyStatus,
  BankAccount,
  BankAccountForm,
  BasicInfo,
  BasicInfoForm,
  Contract,
  ContractFlow,
  ContractFlowStatus,
  ExperienceInfo,
  LaborDispatch,
  OwnBankAccount,
  RealIdentity,
  ShopApplication,
  SignedContract,
} from '../types/onboarding'
import type { SelectOption } from '../types/options'
import type { PageResult } from '../types/request'
import type { ServeType } from '../types/services'
import type { ShopInfo } from '../types/shops'
import type { RoleName, UserType } from '../types/user'

/**
 * One object is shared by the calls that pass it, so treat it as read-only: a key changed for one
 * of them would change the others too. The register calls below pass plain `loading` instead.
 */
const saving = { ...loading, ...toasting }

/**
 * A required `userType` goes through `always` in this file, an optional one through `present`.
 * Keep to that when adding a call, so that the type and the helper agree.
 */
export const applyFlows = (userType: UserType) =>
  get<ApplyFlow[]>('/mall/user/apply/flows', { userType: always(userType) })
export const applyStatus = (userType: UserType) =>
  get<ApplyStatus>('/mall/user/apply/status', { userType: always(userType) })

/**
 * The names here differ from the roles in the paths: `ad` is the seller, `brand` the business and
 * `worker` the workman; the designer alone keeps its name. The four register calls take the same
 * form and differ in nothing but the path.
 */
export const adRegister = (form: BasicInfoForm) => post('/mall/user/seller/register', form, loading)
/**
 * Answers one `ApplyFlow`, while `applyFlows` lists those of a user type. The role is fixed by the
 * path, so there is no argument to choose it.
 */
export const adInQuery = () => get<ApplyFlow>('/mall/user/apply/seller')
export const brandRegister = (form: BasicInfoForm) => post('/mall/user/business/register', form, loading)
export const brandInQuery = () => get<ApplyFlow>('/mall/user/apply/business')
export const designerRegister = (form: BasicInfoForm) => post('/mall/user/designer/register', form, loading)
export const designerInQuery = () => get<ApplyFlow>('/mall/user/apply/designer')
/**
 * The kinds of service are asked for designers alone here; the other three roles have no such call
 * in this group.
 */
export const designerServeTypes = () => get<ServeType[]>('/mall/user/designer/serve/types')
export const workerRegister = (form: BasicInfoForm) => post('/mall/user/workman/register', form, loading)
export const workerInQuery = () => get<ApplyFlow>('/mall/user/apply/workman')

/**
 * `opening` belongs to the query here, not to the options as `loading` does. It is spread first so
 * that the named fields win; a named field replaces an entry with the same key even when its value
 * is undefined.
 */
export const getUserBasicInfo = (userType?: UserType, memberId?: number, adminId?: number) =>
  get<BasicInfo>('/mall/user/basic/info', { ...opening, userType: present(userType), memberId, adminId })
/**
 * Accepts the same form type as the register calls but posts to one path for all roles, so the
 * path does not tell the role.
 */
export const addUserBasicInfo = (basicInfo: BasicInfoForm) => post('/mall/user/apply/basic', basicInfo, saving)

/**
 * The ids come first and `userType` last, while `getUserBasicInfo` begins with `userType`. Check
 * the order when moving a call from one to the other.
 */
export const getUserShopInfo = (memberId?: number, adminId?: number, shopId?: number, userType?: UserType) =>
  get<ShopInfo>('/mall/user/shop/info', { ...opening, memberId, adminId, shopId, userType: present(userType) })
export const addUserShopInfo = (shop: ShopApplication) => post('/mall/user/apply/shop', shop, saving)

/**
 * Null is a regular answer, so test for it before reading a field. The empty string is allowed as
 * a role, which lets a caller pass on a choice not yet made.
 */
export const getUserBankInfo = (memberId?: number, role?: RoleName | '', bankId?: number) =>
  get<BankAccount | null>('/mall/user/bank/info', { ...opening, memberId, role, bankId })
export const addUserBankInfo = (bank: BankAccountForm) => post('/mall/user/apply/bank', bank, saving)
/**
 * Lists the user's own accounts and takes no argument; for another member or a certain `bankId`,
 * `getUserBankInfo` answers a single account.
 */
export const userBanks = () => get<OwnBankAccount[]>('/mall/user/banks')

/**
 * May answer null as well; a form that is filled from it needs empty values of its own for that
 * case.
 */
export const getUserExperInfo = (userType: UserType, memberId?: number) =>
  get<ExperienceInfo | null>('/mall/user/experience/info', { userType: always(userType), memberId })
/**
 * `Partial` makes the fields optional, and the intersection then makes `userType` required again:
 * a half-filled form compiles, one without its role does not.
 */
export const addUserExperInfo = (form: Partial<ExperienceInfo> & { userType: UserType }) =>
  post('/mall/user/apply/experience', form, saving)

export const queryRealInfo = (memberId?: number, role?: RoleName) =>
  get<RealIdentity>('/mall/user/real/info', { ...opening, memberId, role })
/**
 * `Omit` rejects `identify` in an object literal only. A whole answer of `queryRealInfo` kept in a
 * variable still fits the type and would be sent with that field, so build the form without it.
 */
export const editReal = (form: Omit<RealIdentity, 'identify'>) => put('/mall/user/apply/real', form, saving)

/**
 * The ids in this list serve the calls that follow: `userContractRead` and `userContractWrite`
 * take one in the body, `userContractDetail` in the path.
 */
export const getContracts = (userType: UserType) =>
  get<Contract[]>('/mall/user/contract', { userType: always(userType) })
export const userContractRead = (form: { contractId: number; userType: UserType }) =>
  post('/mall/user/contract/read', form, saving)
/** `remarks` is the address of the drawn signature or of the signed document. */
export const userContractWrite = (form: {
  contractId: number
  userType: UserType
  /**
   * Required with each write, so the caller states which status the contract is to take; nothing
   * here derives it from the present one.
   */
  flowStatus: ContractFlowStatus
  remarks?: string
}) => post('/mall/user/contract/write', form, saving)
/**
 * Answers the steps recorded for one contract, as a list, and not the contract itself. `opening`
 * goes into the query, as in `getUserBasicInfo`.
 */
export const userContractDetail = (contractId: number, userType?: UserType, adminId?: number) =>
  get<ContractFlow[]>(at`/mall/user/contract/${contractId}/detail`, {
    ...opening,
    userType: present(userType),
    adminId,
  })
/** The contracts of all users; `paramUrl` filters by state, `identityParamUrl` by role. */
export const contractlist = (
  pageNum: number,
  keywords?: string,
  paramUrl?: string,
  identityParamUrl?: string,
  role?: RoleName,
) =>
  get<PageResult<SignedContract>>(
    '/mall/user/contract/list',
    { pageNum: always(pageNum), keywords, role },
    { paramUrl: [paramUrl, identityParamUrl].filter(Boolean).join('&') },
  )
/**
 * The options carry string values, which the type argument states; `ordersStatus` in orders.ts
 * relies on the default of `SelectOption` instead.
 */
export const contractStatusSelect = () => get<SelectOption<string>[]>('/mall/user/contract/status/select')

export const getLaborDispatch = (memberId?: number, role?: RoleName) =>
  get<LaborDispatch>('/mall/user/getLaborDispatch', { ...opening, memberId, role })
