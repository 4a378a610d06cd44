/** The business school: articles with what readers do to them, and the rules that role holders learn. */
import type { ArticleCommentForm, ArticleForm, PostLabel, RuleLabel } from '../../src/types/school'
import type { RoleName } from '../../src/types/user'
import { day, now } from '../clock'
import { dayText } from '../format'
import { Refused, found } from '../refused'
import { idList } from '../lists'
import { words } from '../shapes'
import { isPassed, type Audited } from './audits'
import { usualAddress, type Member } from './people'
import { heldRole } from './roles'
import { asWritten, createShelf } from './shelves'
import type { World } from './parts'

/** All that its form writes. */
interface WrittenArticle {
  labelId: number
  name: string
  content: string
  pic: string
  goodsIds: number[]
}
interface ArticleData extends WrittenArticle {
  member: Member
  role: RoleName
  views: number
  /** Ids of members. */
  likes: Set<number>
  favourites: Set<number>
  isPublic: boolean
}
export type StoredArticle = Audited & ArticleData
export interface StoredComment {
  id: number
  articleId: number
  member: Member
  content: string
  createTime: Date
  /** The comment that it answers, and the one that began that thread; 0 where it answers the article itself. */
  parentId: number
  threadId: number
}
export interface StoredRule {
  id: number
  name: string
  labelId: number
  role: RoleName
  createTime: Date
  /** Whether everybody of its role has to read it. */
  isRequired: boolean
  readers: Set<number>
  favourites: Set<number>
  paragraphs: string[]
}

export function createSchool({ ids, desks, notices, oversight, qualifications }: World) {
  const { registration, registrationsOf } = qualifications
  const comments: StoredComment[] = []
  const rules: StoredRule[] = []
  const labels: PostLabel[] = []
  /** Rules stand in a tree of three levels: area, subject, point. */
  const ruleLabels: RuleLabel[] = []
  /** The article about the registration for each role. */
  const introductions: [RoleName, number][] = []

  const shelf = createShelf<ArticleData>(ids, desks, notices, {
    type: 'COLLEGE_ARTICLE',
    name: '文章',
    notice: 'COLLEGE_ARTICLE',
    role: ({ role }) => role,
    url: ({ id }) => `/packages/service/contentDetail/contentDetail?articleId=${id}`,
    title: ({ name }) => name,
    values: ({ name, labelId, content, pic }) => [
      { key: '标题', value: name },
      { key: '分类', value: labels.find(({ subjectId }) => subjectId === labelId)?.name ?? '' },
      { key: '内容', value: content.replaceAll(/<[^<>]*>/g, ' ').trim() },
      { key: '图片', value: pic },
    ],
    mayChange: oversight.mayChange,
  })
  const { records: articles, own, byId } = shelf
  /** The author's district is that of the role in which he writes. */
  function isNear({ member, role }: StoredArticle, reader: Member) {
    const district = registration(member.id, role)?.region || usualAddress(member)?.region
    return [...registrationsOf(reader.id), ...reader.addresses].some(({ region }) => !!region && region === district)
  }
  /** What has passed is read by everybody, or by its author and in his district. */
  const isOpenTo = (article: StoredArticle, reader?: Member) =>
    isPassed(article) && (article.isPublic || (!!reader && (reader === article.member || isNear(article, reader))))
  /** An article that is not open to a member is only found by him if he may change it. */
  const readable = (member: Member, id: number) => (isOpenTo(byId(id), member) ? byId(id) : own(member, id))
  /** Without telling the author. */
  function write(member: Member, { articleId, content, parentId }: ArticleCommentForm) {
    const article = byId(articleId)
    const parent = parentId
      ? found(
          comments.find(other => other.id === Number(parentId) && other.articleId === article.id),
          '评论',
        )
      : undefined
    const threadId = parent ? parent.threadId || parent.id : 0
    const posted = {
      id: ids.next(),
      articleId: article.id,
      member,
      content: words(content, '请输入内容'),
      createTime: now(),
      threadId,
    }
    comments.unshift({ ...posted, parentId: parent?.id ?? 0 })
    return article
  }
  const toTell = (article: StoredArticle, actor: Member) => {
    const { id, memberId, pic, name } = article
    return { memberId, actorId: actor.id, thingId: id, photo: pic, name }
  }
  const mark = (article: StoredArticle, actor: Member, type: 'THUMBUP' | 'FAVORITE', isOn: boolean) =>
    notices[isOn ? 'mark' : 'unmark']({ type, ...toTell(article, actor) })

  /** A label with the labels above it. */
  const rulePath = (labelId: number, among = ruleLabels): RuleLabel[] => {
    for (const label of among) {
      if (label.id === labelId) return [label]
      const below = rulePath(labelId, label.childs ?? [])
      if (below.length) return [label, ...below]
    }
    return []
  }
  const isFor = (rule: StoredRule, member: Member) =>
    rule.isRequired && (rule.role === 'business' || member.roles.includes(rule.role))

  return {
    labels,
    articles,
    introductions,
    comments,
    rules,
    ruleLabels,
    rulePath,
    byId,
    own,
    isOpenTo,
    save(member: Member, form: ArticleForm) {
      const label = labels.find(label => label.subjectId === Number(form.subjectId))
      if (!form.name || !form.content || !label) throw new Refused('请填写完整的帖子信息')
      const id = Number(form.articleId)
      const old = id ? own(member, id) : undefined
      // On the desk of a role that he doesn't hold nobody would ever find it.
      const role = old?.role ?? heldRole(member, String(form.role || 'member'))
      if (!role) throw new Refused('您没有这个身份，不能以它发布帖子')
      const written = asWritten(old)
      const changed: WrittenArticle = {
        name: String(form.name).slice(0, 20),
        content: String(form.content),
        labelId: label.subjectId,
        pic: String(form.pic ?? written?.pic ?? ''),
        // A form that has no field for goods leaves them as they were.
        goodsIds: form.productIds === undefined && written ? written.goodsIds : idList(form.productIds).slice(0, 5),
      }
      const blank = { member, role, views: 0, likes: new Set<number>(), favourites: new Set<number>(), isPublic: true }
      return shelf.save(member, { ...(old ?? blank), ...changed }, old?.id)
    },
    remove: shelf.remove,
    write,
    comment(member: Member, form: ArticleCommentForm) {
      readable(member, form.articleId)
      notices.interact({ type: 'COMMENT', ...toTell(write(member, form), member) })
    },
    like(member: Member, id: number, likes: boolean) {
      if (likes) readable(member, id).likes.add(member.id)
      else byId(id).likes.delete(member.id)
      mark(byId(id), member, 'THUMBUP', likes)
    },
    /** Keeps an article or a rule among the favourites. */
    keep(member: Member, id: number, keeps: boolean) {
      const rule = rules.find(rule => rule.id === id)
      if (keeps) (rule ?? readable(member, id)).favourites.add(member.id)
      else (rule ?? byId(id)).favourites.delete(member.id)
      if (!rule) mark(byId(id), member, 'FAVORITE', keeps)
    },
    /** The day by which a member has to read a rule; empty when he has, or need not. */
    readUntil: (rule: StoredRule, member: Member | undefined, isApplicant = false) =>
      member && (isApplicant ? rule.isRequired : isFor(rule, member)) && !rule.readers.has(member.id)
        ? dayText(+rule.createTime + 90 * day)
        : '',
    isFor,
    /** What everybody of a role, and whoever applies for it, has to know. */
    required: (role: RoleName) => rules.filter(rule => rule.isRequired && rule.role === role),
    /** How much of what a member has to know he has read, in per cent. */
    progress(member: Member) {
      const needed = rules.filter(rule => isFor(rule, member))
      const read = needed.filter(rule => rule.readers.has(member.id))
      return needed.length ? Math.floor((read.length / needed.length) * 100) : 100
    },
  }
}
export type School = ReturnType<typeof createSchool>
