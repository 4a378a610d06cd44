/** A review of goods or of a workman. */
export interface Comment {
  id: number
  userPhoto: string
  userName: string
  /** 1 to 5 stars. */
  score: number
  createTime: string
  content: string
  pic: string[]
  /** Names, separated by commas. */
  tag: string
  /** JSON text of a `KeyValue` list: what was bought. */
  productAttr?: string
  replyContent?: string
}

export type CommentFilter = 'ALL' | 'PIC' | 'GOOD' | 'BAD'

export interface CommentStatistic {
  RATE: CommentCount[]
  TAG: CommentCount[]
}
export interface CommentCount {
  label: string
  value: number | string
}

/** A buyer's review of one line of an order. */
export interface OrderComment {
  orderItemId: number
  orderSn: string
  tag: string
  /** The text, followed by "<images>" + addresses separated by commas + "</images>" when there are pictures. */
  content: string
  score: number
  anonymous: boolean
}

export interface CommentReply {
  id: number | null
  content: string
}
