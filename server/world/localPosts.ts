/** The local information board. A post is the answers to the form of its kind. */
import type { KeyValueRow } from '../../src/types/options'
import type { LocalInfo, ServeType } from '../../src/types/services'
import type { FormSubmission } from '../../src/types/template'
import { now } from '../clock'
import { span } from '../format'
import { Refused, found } from '../refused'
import { fileAddresses, type Submission } from './forms'
import type { World } from './parts'
import type { Member } from './people'
import { asPerson } from './roles'

/**
 * One object stays in the list for the whole life of a post; an edit replaces only its kind and
 * its answers.
 */
export interface LocalPost {
  id: number
  member: Member
  kind: ServeType
  /**
   * Title, description and pictures have no fields of their own; view reads them from the form in
   * here.
   */
  answers: Submission
  createTime: Date
  views: number
  /** Ids of the members who marked it. */
  favourites: Set<number>
}

export function createLocalPosts({ ids, types, forms, follows, oversight }: World) {
  const kinds = types.LOCAL[0].childs!.filter(kind => kind.templateId)
  const posts: LocalPost[] = []
  // The conversion lets an id that arrives as text match as well. Nothing found gives undefined
  // here, while byId refuses with a 404.
  const find = (id: number) => posts.find(post => post.id === Number(id))
  function byId(id: number) {
    const post = find(id)
    if (!post) throw new Refused('该信息已删除', 404)
    return post
  }
  const mayChange = (post: LocalPost, member: Member) => oversight.mayChange(member, asPerson(post.member.id))
  // A missing post is reported before the permission is looked at.
  function own(member: Member, id: number) {
    const post = byId(id)
    if (!mayChange(post, member)) throw new Refused('没有权限')
    return post
  }

  /** Publishes what was filled in, or changes the post that it names. */
  function publish(member: Member, given: FormSubmission) {
    // An empty text and "0" both become 0 and mean a new post; any other number has to name a post
    // that this member may change.
    const old = Number(given.serviceId) ? own(member, Number(given.serviceId)) : undefined
    // Whoever edits the post of another leaves it with its author, and the answers are handed in
    // under the author's id.
    const author = old?.member ?? member
    // Id and template have to belong together, so answers to the form of one kind can't be filed
    // under another.
    const kind = kinds.find(kind => kind.id === Number(given.serveTypeId) && kind.templateId === given.templateId)
    // The id is settled before the form is handed in, because the answers are submitted with it.
    const id = old?.id ?? ids.next()
    // Kind and answers are both worked out before the list is touched, so a refusal here leaves an
    // old post as it was.
    const changed = { kind: found(kind, '信息类型'), answers: forms.submit(author.id, { ...given, serviceId: id }) }
    const post = old ?? { id, member, createTime: now(), views: 0, favourites: new Set<number>(), ...changed }
    // Copying into the same object keeps id, creation time, views and favourites.
    if (old) Object.assign(old, changed)
    else posts.unshift(post)
    return post
  }

  return {
    /** Whose answers somebody sees in the form of a post: those of its author, if he may change it. */
    writer(serviceId: string, member?: Member) {
      // A serviceId that matches no post, such as that of a form not yet published, falls through
      // to the member himself.
      const post = posts.find(post => String(post.id) === serviceId)
      return post && member && mayChange(post, member) ? post.member : member
    },
    /** Newest first. */
    all: () => [...posts].sort((one, other) => +other.createTime - +one.createTime),
    find,
    byId,
    own,
    publish,
    // own throws for an unknown or forbidden post, so indexOf can't give -1, with which splice
    // would take out the last post.
    remove: (member: Member, id: number) => void posts.splice(posts.indexOf(own(member, id)), 1),
    // Reading a post this way doesn't raise its views. Without a viewer it counts as not marked.
    view(post: LocalPost, viewer?: Member): LocalInfo {
      const { id, member, kind, answers, createTime, views, favourites } = post
      const albumPics = fileAddresses(answers.form.albumPics)
      // These rows are already given as name, description and pictures, so they are left out of
      // dataValues.
      const ownFields = ['标题', '详细内容', '图片']
      return {
        serviceId: id,
        serviceName: String(answers.form.serviceName),
        pic: albumPics[0] ?? '',
        albumPics: albumPics.join(','),
        description: String(answers.form.description),
        dataValues: forms
          .rows(answers)
          .filter((row): row is KeyValueRow => row.type !== 4 && !ownFields.includes(row.key)),
        timeCh: `${span(+now() - +createTime)}前`,
        viewCounts: views,
        favorites: favourites.size,
        favoriteStatus: !!viewer && favourites.has(viewer.id),
        memberId: member.id,
        icon: member.icon,
        nickname: member.nickname,
        followStatus: follows.isFollowing(viewer?.id, member.id),
        serveTypeId: kind.id,
        serveTypeCh: `${types.LOCAL[0].serveTypeName}/${kind.serveTypeName}`,
        templateId: kind.templateId ?? '',
      }
    },
  }
}
export type LocalPosts = ReturnType<typeof createLocalPosts>
