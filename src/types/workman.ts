/** A workman as the searches list them. */
export interface Workman {
  workmanId: number
  nickname: string
  pic: string
  /** 1 for a verified workman. */
  identity: number
  score: number
  commentCounts: number
  /** Avatars of customers, joined by commas. */
  userPhotos: string
  latestOneComment: string
  followStatus: boolean
}

/** The public profile of a workman. */
export interface WorkmanProfile {
  workmanId: number
  nickname: string
  pic: string
  /** 1 for a verified workman. */
  identify: number
  highOpinionRates: number
  serveCounts: number
  /** Days since the workman joined. */
  registerTimes: number
  regionCode: string
  /** Province, city and district, joined by commas. */
  regionCodeCh: string
  /** Ids of the service types, joined by commas. */
  serveTypes: string
  serveTypesCh: string
  detail: string
}

/** Someone whom a workman has served. */
export interface Customer {
  userId: number
  userName: string
  userPhoto: string
  createTime: string
  followStatus: boolean
}
