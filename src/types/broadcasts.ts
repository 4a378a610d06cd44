/** What role holders keep beside their articles: adverts, albums and live accounts. */
import type { AuditState } from './audit'

export enum AdType {
  product = 1,
  service = 2,
  article = 3,
}

export interface Advert {
  /** 0 for a new one. */
  adId: number
  name: string
  pic: string
  adType?: AdType
  /** The goods, service product or article that it opens. */
  relId?: number
  /** The page that it opens, with its query. */
  url: string
  status?: 0 | 1
  /** Pictures of what it opens, joined by commas. */
  data?: string
}

/** A named group of goods; those of a regional administrator wait for the platform. */
export interface Album extends Partial<AuditState> {
  /** 0 for a new one. */
  subjectId: number
  subjectName: string
  /** Ids of 1 to 30 goods, joined by commas. */
  productIds: string
  /** Pictures of the goods, joined by commas. */
  pics?: string
}

/** An account on an outside platform from which a member streams. */
export interface LiveAccount extends AuditState {
  /** 0 for a new one. */
  id: number
  platformId: number
  /** One `value` of the live subjects. */
  subjectIds?: number
  subjectIdsCh?: string
  name: string
  pic: string
  /** The account's share link. */
  profile?: string
  description: string
  online?: boolean
  /** The room of the running live. */
  url?: string
}
