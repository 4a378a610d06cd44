import type { AuditState, VerdictBasis } from './audit'
import type { VerifyStatus } from './options'
import type { ShopInfo } from './shops'
import type { AppliedRole, RoleName, UserType } from './user'

/** How far a member's signing with the payment channel is. */
export enum SignStatus {
  SIGN_NONE = -1,
  SIGN_WAITING = 0,
  SIGN_DONE = 1,
  SIGN_REVIEWING = 2,
}

export enum ApplyFlowStep {
  STEP_FILL = 0,
  STEP_SUBMITTED = 1,
  STEP_REVIEWING = 2,
  STEP_PASSED = 3,
  STEP_FAILED = 4,
  STEP_DISABLED = 5,
}

/** One entry in the history of a role application; the last one is its present state. */
export interface ApplyFlow {
  step: ApplyFlowStep
}

/** What the application for each role asks for, in this order. */
const registerItems = {
  business: ['BASIC', 'REAL', 'SHOP', 'BANK', 'CONTRACT', 'LEARN', 'LABOR', 'DEPOSIT'],
  workman: ['BASIC', 'REAL', 'EXPER', 'BANK', 'CONTRACT', 'LEARN', 'LABOR', 'DEPOSIT'],
  seller: ['BASIC', 'REAL', 'BANK', 'CONTRACT', 'LEARN', 'LABOR', 'DEPOSIT'],
  merchant: ['BASIC', 'REAL', 'SERVICESHOP', 'BANK', 'CONTRACT', 'LEARN', 'LABOR', 'DEPOSIT'],
  designer: ['BASIC', 'REAL', 'EXPER', 'BANK', 'CONTRACT', 'LABOR', 'DEPOSIT'],
} as const satisfies Record<AppliedRole, readonly string[]>
export type RegisterItem = (typeof registerItems)[AppliedRole][number]
/** Roles that are given after an application. */
export const appliedRoles = Object.keys(registerItems) as RoleName[]
export const registerItemsOf = (role: RoleName): readonly RegisterItem[] =>
  (registerItems as Partial<Record<RoleName, readonly RegisterItem[]>>)[role] ?? []

/** 0 for an item that is still to be filled in. */
export type ApplyStatus = Partial<Record<RegisterItem | 'COMPANY', number>>

/** One role that a member has registered for. */
export interface RoleRegistration extends VerdictBasis {
  /** It may do more than any role of who asks: he neither gives nor ends it. */
  isAbove: boolean
  /** The id of the member in that role. */
  adminId: number
  type: UserType
  typeCh: string
  status: VerifyStatus
  userName: string
  userPhoto: string
  memberId: number
}

/** A cloud warehouse: the base that serves an operating area, known by the area's region code. */
export interface WarehouseBase {
  region: string
  /** The area's name. */
  name: string
  userName: string
  userPhoto: string
}

/** How a member presents itself in one role. */
export interface BasicInfo {
  id: number
  memberId: number
  /** The id of the member in that role. */
  adminId: number
  nickName: string
  icon: string
  tel: string
  address: string
  /** The code of the district in which the member works. */
  position: string
  positionCh: string
  /** The cloud warehouse that audits and serves the member. */
  region: string
  regionCh: string
  /** 0 not filled in, 1 passed, 2 in review. */
  status: number
  /** Why the application was refused, for its owner and who looks after him. */
  rejectDescribe?: string
  describe?: string
  /** 1 when the asking user follows the member. */
  followStatus: 0 | 1
}
export type BasicInfoForm = Pick<BasicInfo, 'id' | 'nickName' | 'icon' | 'tel' | 'address' | 'position' | 'region'> & {
  userType: UserType
}

/** The person behind a member, as on the identity card. */
export interface RealIdentity {
  realId: number
  name: string
  idcardNo: string
  /** The side with the portrait. */
  idcardPicF: string
  /** The side with the emblem. */
  idcardPicB: string
  /** 0 can be filled in, 1 passed, 2 in review. */
  identify: number
  rejectDescribe?: string
}

export interface ExperienceInfo {
  experId: number
  /** Up to three service types: ids separated by commas, names by semicolons. */
  serveTypes: string
  serveTypeNameCh: string
  workYears: number
  detail: string
  photo: string
  /** Addresses of certificates, separated by commas. */
  qualificationPic: string
  /** 0 can be filled in, 1 passed, 2 in review. */
  identify: number
  rejectDescribe?: string
}

/** The account into which a member's earnings in one role are paid. */
export interface BankAccount {
  bankId: number
  /** 1 a company's account, 2 a person's savings card. */
  type: 1 | 2
  bankTypeCh: string
  bankOwner: string
  bankNo: string
  bankName: string
  bankAddress: string
  bankTel: string
  /** The company of a company's account. */
  relQualId?: number
  role: RoleName | ''
  verifyStatus: VerifyStatus
  rejectDescribe?: string
  /** Another administrator has changed it: until that has passed, its reader can't. */
  isReserved?: boolean
  /** The invoices that the holder issues: 1 special, 2 ordinary. */
  billType?: 1 | 2
}
/** A row in the list of a member's accounts. */
export interface OwnBankAccount extends BankAccount {
  userType: UserType
  userRole: RoleName | ''
}
/** The typed picture code goes with an account; invoice pages save `billType` alone. */
export type BankAccountForm = Partial<BankAccount> & { checkCode?: string; deviceNo?: string }

/** A company behind shops and accounts. */
export interface Company extends AuditState {
  qualiId: number
  qualiName: string
  qualificationNo: string
  qualiAddress: string
  artificialPerson: string
  qualificationPic: string
  bankPic: string
  /** JSON text of the upload rows of the two pictures. */
  qualificationPicArr?: string
  bankPicArr?: string
  userName?: string
  userPhoto?: string
}

/** A brand that anybody may sell. */
export interface PoolBrand {
  brandId: number
  name: string
  logo: string
}

export interface Brand extends PoolBrand, AuditState {
  id: number
  /** 1 a brand of the pool, 0 the member's own. */
  proxy: 0 | 1
  relBrandId?: number
  /** Addresses of certificates, separated by commas. */
  qualificationPic: string
}

/** A brand within a shop application. */
export interface ShopBrand extends Partial<PoolBrand> {
  proxy: '0' | '1' | 0 | 1
  relBrandId?: number
  qualificationPic: string
}

/** The shop of a role application, with the company behind it. */
export interface ShopApplication extends Partial<
  Pick<
    ShopInfo,
    | 'shopId'
    | 'relQualiId'
    | 'adminId'
    | 'lal'
    | 'qualiName'
    | 'qualificationNo'
    | 'qualiAddress'
    | 'artificialPerson'
    | 'qualificationPic'
    | 'bankPic'
  >
> {
  name: string
  tel: string
  address: string
  photo: string
  /** Ids of goods categories, or of service types for a local merchant. */
  categories: number[]
  brands?: ShopBrand[]
  /** 1 an enterprise, 0 an individual business. */
  organization?: 0 | 1
  userType?: UserType
}

export type DictType = 'RETURN_REASON' | 'PRODUCT_SERVE_PROMISE' | 'SERVICE_SERVE_PROMISE'

/** A return reason, or a promise that goes with goods or services. */
export interface DictEntry extends AuditState {
  id: number
  type: DictType
  name: string
  describe: string
  role?: RoleName
  /** Not 0 for an entry that its reader cannot edit. */
  inherit: number
  /** 1 in use, 0 switched off. */
  status: 0 | 1
  /** In a selection: whether the record that was asked about holds the entry. */
  checked?: boolean
}
export type DictForm = Pick<DictEntry, 'id' | 'type' | 'name' | 'describe' | 'role'>

export enum ContractType {
  CONTRACT_ONLINE_SIGN = 0,
  CONTRACT_SCAN_UPLOAD = 1,
}

export interface Contract {
  contractId: number
  name: string
  type: ContractType
  /** Address of the PDF, perhaps encoded. */
  file: string
}
/** A contract in the administrators' list, with who signs it. */
export interface SignedContract extends Contract {
  adminId: number
  userName: string
  userPhoto: string
  userType: UserType
  userTypeCh: string
}

/** The steps of signing that the app reports. */
export enum ContractFlowStatus {
  CONTRACT_FLOW_SIGNED = 11,
  CONTRACT_FLOW_UPLOADED = 13,
  CONTRACT_FLOW_DOWNLOADED = 14,
}
export interface ContractFlow {
  flowStatus: number
  flowStatusCh: string
  timeCh: string
  /** Addresses of pictures, separated by commas, or of a PDF. */
  remarks?: string
}

export interface LaborDispatch {
  status: SignStatus
  /** JSON text of the payment channel's last answer; `msg` is its message. */
  response: string
}
