/*
 * Serves the articles, comments and rules of the school, and takes the marks that members leave on
 * them. Reading one article or its comments goes through readable, which decides whether the
 * caller may see it, while the lists of articles are filtered by openness or by who keeps them
 * before articlePage cuts them into pages. The routes share the stored records in world.school;
 * the view functions build what is sent from these and leave them as they are. Routes wrapped in
 * mark answer 1 in place of their result.
 */
import type { Article, ArticleComment, SchoolRule } from '../../src/types/school'
import { roleTable, workingRoles } from '../../src/types/user'
import { day, now } from '../clock'
import { span, timeText } from '../format'
import type { Call, Routes } from '../kit'
import { isPassed } from '../world/audits'
import { Refused, found } from '../refused'
import { matches } from '../search'
import { pdf } from '../pdf'
import { centreOf, idInRole } from '../world/roles'
import { asWritten } from '../world/shelves'
import type { StoredArticle, StoredComment, StoredRule } from '../world/school'
import { inState } from './qualifications'

function articleView(call: Call, article: StoredArticle): Article {
  // For a visitor the viewer is undefined, so his like and favourite marks come out false and the
  // author's id is the one of his role.
  const { world, member: viewer } = call
  const { id, member, likes, favourites, createTime } = article
  const { nickName, icon } = world.qualifications.face(member, article.role)
  // An id whose goods are not found adds nothing: of three ids with one gone, relProducts, pics
  // and skus are made from the two that are left, and skus takes the first of them only.
  const goods = article.goodsIds.flatMap(id => world.goods.find(id) ?? [])
  return {
    articleId: id,
    name: article.name,
    content: article.content,
    pic: article.pic,
    url: `/packages/service/contentDetail/contentDetail?articleId=${id}`,
    subjectIds: article.labelId,
    createTime: timeText(createTime),
    timeCh: `${span(+now() - +createTime)}前`,
    // To others he is who he wrote it as.
    userId: member === viewer ? member.id : idInRole(member, article.role),
    userType: roleTable[article.role].type,
    icon,
    nickname: nickName,
    userName: nickName,
    userPhoto: icon,
    followStatus: world.follows.isFollowing(viewer?.id, member.id),
    thumbupStatus: !!viewer && likes.has(viewer.id),
    favoriteStatus: !!viewer && favourites.has(viewer.id),
    thumbups: likes.size,
    favorites: favourites.size,
    comments: world.school.comments.filter(comment => comment.articleId === id).length,
    viewCounts: article.views,
    relProducts: goods.length > 0,
    pics: goods.map(({ pic }) => pic).join(','),
    skus: goods.slice(0, 1).map(one => ({ price: world.goods.price(one) / 100 })),
    verifyStatus: article.verifyStatus,
    hasPassed: article.hasPassed,
    rejectDescribe: article.rejectDescribe,
    pubStatus: article.isPublic ? 1 : 0,
  }
}
/** An article, and what is said about it, is shown to whom it is open, and to who may change it: he reads his change. */
function readable(call: Call, id = 0) {
  const { school } = call.world
  const article = school.byId(id)
  // Who keeps the article is asked before openness. The other way round, he would be shown the
  // open text in place of his own change as soon as the article was open to him.
  if (call.keeps(article)) return asWritten(article)
  if (school.isOpenTo(article, call.member)) return article
  // What has passed may be open to a visitor once he has logged in.
  if (isPassed(article)) void call.me
  throw new Refused('这篇文章没有对您公开')
}
const openArticles = ({ world, member }: Call) =>
  world.school.articles.filter(article => world.school.isOpenTo(article, member))
function articlePage(call: Call, articles: StoredArticle[]) {
  const [subjectId, adminId] = [call.number('subjectId'), call.number('adminId')]
  // The id in the query belongs to a role, so it is turned into its member first, and his articles
  // match in whichever role he wrote them. Without an id the author stays undefined and the filter
  // below skips him.
  const author = adminId ? call.world.people.byRoleId(adminId) : undefined
  return call.pageOf(
    articles.filter(
      article =>
        (!subjectId || article.labelId === subjectId) &&
        (!adminId || article.member === author) &&
        matches(call.text('keywords'), article.name),
    ),
    article => articleView(call, article),
  )
}

function commentView({ world }: Call, comment: StoredComment): ArticleComment {
  const { id, member, content, createTime, parentId } = comment
  // A comment that answers no other finds no parent, and both reply fields stay undefined.
  // childComments goes by threadId instead, so answers to answers count for the comment that
  // opened the thread.
  const parent = world.school.comments.find(other => other.id === parentId)
  return {
    commentId: id,
    icon: member.icon,
    nickname: member.nickname,
    content,
    createTime: timeText(createTime),
    childComments: world.school.comments.filter(other => other.threadId === id).length,
    replyCommentId: parent?.id,
    replyNickname: parent?.member.nickname,
  }
}
function commentPage(call: Call, comments: StoredComment[]) {
  return call.pageOf(comments, comment => commentView(call, comment))
}

const ruleView = ({ world, member }: Call, rule: StoredRule, isApplicant: boolean): SchoolRule => ({
  id: rule.id,
  name: rule.name,
  subjectIdCh: world.school
    .rulePath(rule.labelId)
    .map(({ name }) => name)
    .join('/'),
  createTime: timeText(rule.createTime).slice(0, 10),
  url: `/documents/rule/${rule.id}.pdf`,
  favoriteStatus: member && rule.favourites.has(member.id) ? 1 : 0,
  readTime: world.school.readUntil(rule, member, isApplicant),
})

/**
 * The result of the change is dropped and 1 is answered; when the change throws, the error goes on
 * to the caller and no 1 is sent.
 */
const mark = (change: (call: Call) => unknown) => (call: Call) => {
  change(call)
  return 1
}

export const schoolRoutes: Routes = {
  'GET /mall/college/subjects': call =>
    call.page(
      call.world.school.labels.filter(({ name }) => matches(call.text('keywords'), name)),
      30,
    ),
  'GET /mall/college/subject/articles': call => articlePage(call, openArticles(call)),
  'GET /mall/college/article': call => {
    // The right to read is settled before the count goes up, so a refused call adds no view.
    const article = readable(call, call.number('articleId'))
    // The count is raised on the record fetched by id, because readable may have answered with
    // what asWritten made of it. The new number is then laid over the article, so the reader's own
    // view is in it: 7 before, 8 shown.
    const views = ++call.world.school.byId(article.id).views
    return articleView(call, { ...article, views })
  },
  'GET /mall/college/article/comments': call => {
    const { id } = readable(call, call.number('articleId'))
    return commentPage(
      call,
      call.world.school.comments.filter(({ articleId, threadId }) => articleId === id && !threadId),
    )
  },
  'GET /mall/college/article/comment/reply': call => {
    const { comments } = call.world.school
    const thread = found(comments.find(({ id }) => id === call.number('parentId')))
    // Called for its refusal alone: the answers to a comment are as closed as the article they
    // stand under.
    readable(call, thread.articleId)
    return commentPage(
      call,
      comments.filter(({ threadId }) => threadId === thread.id),
    )
  },
  'POST /mall/college/article/comment': mark(({ world, me, body }) => world.school.comment(me, body)),
  'POST /mall/college/article/thumbup/:id': mark(call => call.world.school.like(call.me, call.id(), true)),
  'POST /mall/college/article/cancel/thumbup/:id': mark(call => call.world.school.like(call.me, call.id(), false)),
  'POST /mall/college/article/favorite/:id': mark(call => call.world.school.keep(call.me, call.id(), true)),
  'POST /mall/college/article/cancel/favorite/:id': mark(call => call.world.school.keep(call.me, call.id(), false)),

  'GET /mall/college/dynamic/message': ({ world }) =>
    world.school.rules.slice(0, 6).map(({ name }) => `新规发布：${name}`),
  'GET /mall/college/rules': call => {
    const { school } = call.world
    // A readStatus of 0 asks for unread rules, so it is told apart from undefined below, where a
    // plain truth test would drop it.
    const [subjectId, role, readStatus] = [call.number('subjectId'), call.text('role'), call.number('readStatus')]
    const { member } = call
    // A selectType that is not among these keys finds no test and lets every rule through to the
    // other filters.
    const kinds: Record<string, (rule: StoredRule) => boolean> = {
      // Who applies for a role has to know its rules before he holds it.
      NEED: rule => (member && !role ? school.isFor(rule, member) : rule.isRequired),
      NEW: rule => +now() - +rule.createTime < 60 * day,
      FAVORITE: rule => !!member && rule.favourites.has(member.id),
    }
    // A subject matches anywhere on the rule's path, so asking for an upper label also finds the
    // rules under the labels below it. A visitor has read nothing: with readStatus 1 he gets an
    // empty list, with 0 he loses none.
    return call.pageOf(
      school.rules.filter(
        rule =>
          (kinds[call.text('selectType')]?.(rule) ?? true) &&
          (!subjectId || school.rulePath(rule.labelId).some(({ id }) => id === subjectId)) &&
          (!role || rule.role === role) &&
          (readStatus === undefined || Number(!!member && rule.readers.has(member.id)) === readStatus) &&
          matches(call.text('keywords'), rule.name),
      ),
      rule => ruleView(call, rule, role !== ''),
    )
  },
  'GET /mall/college/rule/detail/:id': mark(call => {
    const rule = found(
      call.world.school.rules.find(rule => rule.id === call.id()),
      '规则',
    )
    // A visitor gets his 1 as well, but nothing is noted for him. An unknown rule has been refused
    // by then, for him too.
    if (!call.member) return
    // The reader is entered before goOn is called, so that his application goes on with this rule
    // already counted as read.
    rule.readers.add(call.member.id)
    call.world.applications.goOn(call.member, false)
  }),
  'GET /documents/rule/:file': call => {
    // parseInt reads the leading digits and drops the ending, so 12.pdf finds rule 12. A name
    // without leading digits gives NaN, which equals no id.
    const rule = found(
      call.world.school.rules.find(rule => rule.id === parseInt(call.path.file)),
      '规则',
    )
    return pdf(rule.name, rule.paragraphs)
  },
  'GET /mall/college/serve/types': ({ world }) => world.school.ruleLabels,
  'GET /mall/rel/article': ({ world }) =>
    Object.fromEntries(
      world.school.introductions
        .filter(([, id]) => world.school.articles.some(article => article.id === id && isPassed(article)))
        .map(([role, id]) => [`REGISTER_${role.toUpperCase()}`, id]),
    ),

  'GET /mall/college/pub/articles': call => {
    const role = call.text('role')
    const isAsked = (article: StoredArticle) => !role || centreOf(article.role) === role
    // With an author's id this is what others may read of him.
    if (call.number('adminId')) return articlePage(call, openArticles(call).filter(isAsked))
    // The member is asked for only after the branch with an author's id has returned, which leaves
    // that branch open to visitors.
    const { me } = call
    // An author's own articles are narrowed by the role asked for. With the role admin, those the
    // caller oversees are added, whoever wrote them.
    const isKept = (article: StoredArticle) =>
      (article.member === me && isAsked(article)) || (role === 'admin' && call.oversees(article))
    return articlePage(call, inState(call, call.world.school.articles).filter(isKept).map(asWritten))
  },
  'POST /mall/college/add/article': call => call.world.school.save(call.need(...workingRoles), call.body).id,
  'PUT /mall/college/del/article/:id': mark(call => call.world.school.remove(call.me, call.id())),
  'POST /mall/college/pub/article/:id/:status': mark(call => {
    call.world.school.own(call.me, call.id()).isPublic = call.path.status === '1'
  }),
}
