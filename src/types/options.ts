/** One row of a list of states, kinds or groups, shown as a filter tab or tag. */
export interface SelectOption<Value = number | string> {
  name: string
  /** What the filter sends. */
  value: Value
  /** How many records there are of it, where the list counts. */
  count?: number
}

/** Waits for somebody, is on its way, done, or over. */
export type StateTone = 'wait' | 'going' | 'done' | 'over'

/** An attribute of goods, as the JSON texts of goods and order lines list them. */
export interface KeyValue {
  key: string
  value: string
}

/** What is more than a text. */
export enum ValueType {
  /** "latitude,longitude" */
  VALUE_PLACE = 1,
  VALUE_PHONE = 2,
  VALUE_PICTURES = 3,
  /** Rows of things made to measure. */
  VALUE_SIZES = 4,
}
/** "tags" is a list of texts. Numbers may come as text. */
type KeyValueType = Exclude<ValueType, ValueType.VALUE_SIZES> | 'tags' | '1' | '2' | '3'

/** A label and its value, both decided by the server. */
export interface KeyValueRow {
  key: string
  /** Pictures may also come as one text of addresses, separated by commas. */
  value: string | string[]
  type?: KeyValueType
  enableCopy?: boolean
  /** A page path that only administrators follow. */
  link?: string
  /** A long text is shown whole. */
  showAll?: boolean
}

/** The audit state of a record. */
export enum VerifyStatus {
  VERIFY_FAILED = 0,
  VERIFY_PASSED = 1,
  VERIFY_PENDING = 2,
}
/** Its words, by which the server's counts tell the states apart too. */
export const verifyWords: Record<VerifyStatus, string> = {
  [VerifyStatus.VERIFY_PASSED]: '审核通过',
  [VerifyStatus.VERIFY_PENDING]: '待审核',
  [VerifyStatus.VERIFY_FAILED]: '未通过',
}
