/** The business school with its articles and rules, and the posts of role holders. */
import { always, at, get, loading, post, put, toasting } from '../core/operation'
import type {
  Article,
  ArticleComment,
  ArticleCommentForm,
  ArticleForm,
  PostLabel,
  RuleLabel,
  SchoolRule,
} from '../types/school'
import type { PageResult } from '../types/request'
import type { RoleName } from '../types/user'

/**
 * Shared by `addPosts` and `upDownPost`, so it must not be altered for one of them. The lighter
 * calls, such as thumbs and favorites, go without it.
 */
const busy = { ...loading, ...toasting }

/**
 * The path calls them subjects: the `subjectId` that `getPostLabelContent` takes is the id of such
 * a label.
 */
export const getPostLabels = (pageNum: number, keywords?: string) =>
  get<PageResult<PostLabel>>('/mall/college/subjects', { pageNum: always(pageNum), keywords })
/** The articles of a label, or those of a shop's owner (`adminId`). */
export const getPostLabelContent = (pageNum: number, subjectId?: number, keywords?: string, adminId?: number) =>
  get<PageResult<Article>>('/mall/college/subject/articles', {
    pageNum: always(pageNum),
    subjectId,
    keywords,
    adminId,
  })
/**
 * The article is named in the query here, while the thumb and favorite calls have its id in the
 * path.
 */
export const getPostDetails = (articleId: number) =>
  get<Article>('/mall/college/article', { articleId: always(articleId) })
export const getPostComment = (articleId: number, pageNum: number) =>
  get<PageResult<ArticleComment>>('/mall/college/article/comments', {
    articleId: always(articleId),
    pageNum: always(pageNum),
  })
/**
 * `parentId` is the id of a comment, not of an article, so `getPostComment` has to come first to
 * provide it. Replies have pages of their own, counted for each comment.
 */
export const getPostCommentReply = (parentId: number, pageNum: number) =>
  get<PageResult<ArticleComment>>('/mall/college/article/comment/reply', {
    parentId: always(parentId),
    pageNum: always(pageNum),
  })
export const addPostComment = (form: ArticleCommentForm) => post('/mall/college/article/comment', form)
/**
 * Has a counterpart and no toggle: a caller must keep track of whether the user's thumb is already
 * given, and call `unthumbup` to take it back.
 */
export const thumbup = (articleId: number) => post(at`/mall/college/article/thumbup/${articleId}`)
export const unthumbup = (articleId: number) => post(at`/mall/college/article/cancel/thumbup/${articleId}`)
/** Of an article or a rule. */
export const favorite = (articleId: number) => post(at`/mall/college/article/favorite/${articleId}`)
/**
 * Takes the id of an article or a rule, as `favorite` does. mall.ts exports the same two names for
 * products; a wrong import still compiles, because both take one number.
 */
export const unfavorite = (articleId: number) => post(at`/mall/college/article/cancel/favorite/${articleId}`)

export const collegeDynamicMessage = () => get<string[]>('/mall/college/dynamic/message')
/** "NEED" asks for the rules that the user has to know. */
export const collegeRule = (
  pageNum: number,
  subjectId?: number,
  selectType?: 'NEED' | 'NEW' | 'FAVORITE' | '',
  paramUrl?: string,
  role?: RoleName | '',
  keywords?: string,
) =>
  get<PageResult<SchoolRule>>(
    '/mall/college/rules',
    { pageNum: always(pageNum), subjectId, selectType, role, keywords },
    { paramUrl },
  )
/** Notes that the user opened a rule. */
export const ruleDetailRead = (ruleId: number) => get<number>(at`/mall/college/rule/detail/${ruleId}`)
/**
 * The role is optional and sent as given; the empty string that `collegeRule` allows is not
 * accepted by this type.
 */
export const collegeServeTypes = (role?: RoleName) => get<RuleLabel[]>('/mall/college/serve/types', { role })

/**
 * The role may be missing or empty, yet it goes through `always`, while `collegeRule` sends its
 * own bare. The order of arguments differs too: `role` stands before `paramUrl` here and after it
 * there.
 */
export const getPosts = (
  pageNum: number,
  role?: RoleName | '',
  paramUrl?: string,
  keywords?: string,
  subjectId?: number,
  adminId?: number,
) =>
  get<PageResult<Article>>(
    '/mall/college/pub/articles',
    { pageNum: always(pageNum), role: always(role), keywords, subjectId, adminId },
    { paramUrl },
  )
/**
 * The article is sent whole, and its id, if it has one, is not in the path. Whom it is shown to is
 * set separately, by `upDownPost`.
 */
export const addPosts = (article: ArticleForm) => post('/mall/college/add/article', article, busy)
/**
 * A PUT with the id in the path and no body, like the other deletions by id, and without the
 * `busy` options.
 */
export const delPost = (articleId: number) => put(at`/mall/college/del/article/${articleId}`)
/** 1 shows an article to everybody, 0 in the author's region only. */
export const upDownPost = (articleId: number, status: 0 | 1) =>
  post(at`/mall/college/pub/article/${articleId}/${status}`, undefined, busy)
