import type { AuditState } from './audit'
import type { RoleName, UserType } from './user'
import type { VerifyStatus } from './options'

/** A knowledge category of the business school. */
export interface PostLabel {
  subjectId: number
  name: string
}

export interface Article extends AuditState {
  articleId: number
  name: string
  /** HTML. */
  content: string
  pic: string
  /** The page that shows it, with its query. */
  url: string
  subjectIds: number
  createTime: string
  timeCh: string
  /** The author. */
  userId: number
  userType: UserType
  icon: string
  nickname: string
  userName: string
  userPhoto: string
  followStatus: boolean
  thumbupStatus: boolean
  favoriteStatus: boolean
  thumbups: number
  favorites: number
  comments: number
  viewCounts: number
  /** Goods are tied to the article. */
  relProducts: boolean
  /** Pictures of those goods, joined by commas. */
  pics: string
  skus: { price: number }[]
  /** 0 shown in the author's region only, 1 to everybody. */
  pubStatus: 0 | 1
}

/** An article as its author sends it. */
export interface ArticleForm {
  /** 0 for a new one. */
  articleId: number
  name: string
  subjectId: number | null
  pic?: string
  /** Ids of at most five goods, joined by commas; left out while the form does not know those of an old article. */
  productIds?: string
  content: string
  role: RoleName | ''
  userType: UserType | null
  verifyStatus?: VerifyStatus
}

/** A comment on an article, or a reply to one. */
export interface ArticleComment {
  commentId: number
  icon: string
  nickname: string
  content: string
  createTime: string
  /** How many replies a comment has. */
  childComments: number
  /** Of a reply: what it answers, and whom. */
  replyCommentId?: number
  replyNickname?: string
}

export interface ArticleCommentForm {
  articleId: number
  content: string
  /** 0 for a comment on the article itself. */
  parentId: number
}

/** A rule document of the business school. */
export interface SchoolRule {
  id: number
  name: string
  createTime: string
  /** Address of the document. */
  url: string
  favoriteStatus: 0 | 1
  /** The names of its categories. */
  subjectIdCh: string
  /** By when the user has to read it; empty once he has, and for a rule that need not be read. */
  readTime: string
}

/** A node of the rule categories. */
export interface RuleLabel {
  id: number
  name: string
  childs?: RuleLabel[]
}
