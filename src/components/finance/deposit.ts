import { DepositKind, type DepositRecord } from '../../types/finance'
import type { VerifyStatus } from '../../types/options'

/** How far the audit of a bank transfer is, which stands third in its comment; other movements have none. */
export const transferAudit = ({ feeUsed, comment }: DepositRecord): VerifyStatus | undefined =>
  Number(feeUsed) === DepositKind.DEPOSIT_OFFLINE ? Number(comment.split(',')[2]) : undefined
