import type { UserType } from './user'

/** The audit state of a record. */
export enum VerifyStatus {
  VERIFY_FAILED = 0,
  VERIFY_PASSED = 1,
  VERIFY_PENDING = 2,
  /** Only on screen: the record is looked at, not edited. */
  VERIFY_VIEWING = 3,
}

/** How far a member's signing with the payment channel is. */
export enum SignStatus {
  SIGN_NONE = -1,
  SIGN_WAITING = 0,
  SIGN_DONE = 1,
  SIGN_REVIEWING = 2,
}

/** One role that a member has registered for. */
export interface RoleRegistration {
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
