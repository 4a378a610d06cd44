/** The workmen: what they offer and where, and what customers say of them. */
import type { Comment } from '../../src/types/comment'
import type { Workman, WorkmanProfile } from '../../src/types/workman'
import { day, now } from '../clock'
import { Refused } from '../refused'
import type { Member } from './people'
import { averageScore } from './reviews'
import { administrators, isVisiting, servingRoles, visitingRoles, type RoleName } from '../../src/types/user'
import { idInRole, persona, type Owned } from './roles'
import type { World } from './parts'

/** What is kept of a member in one of the roles in which he serves. */
export interface WorkmanRecord extends Owned {
  member: Member
  workmanId: number
  /** Under which customers know him. */
  name: string
  photo: string
  /** By which they reach him. */
  tel: string
  /** Ids of the service types. */
  kinds: number[]
  region: string
  detail: string
  /** Why the shop takes no orders at the moment; empty while it does. */
  closedFor: string
}

export interface Review extends Comment {
  workmanId: number
  memberId: number
  serviceId?: number
  orderId?: number
}

export const isWorkman = (member: Member) => member.roles.some(isVisiting)
/** In these services are offered, also by the platform; whoever holds several is first known as a workman. */
export const offeringRoles: RoleName[] = [...new Set([...visitingRoles, ...servingRoles, ...administrators])]
/** Whether somebody still has the role in which he is known. */
export const serves = ({ member, role }: WorkmanRecord) => member.roles.includes(role)
/** What customers read of who has lost it: he ends what they have paid for, and sells nothing new. */
export const workmanStopped = '师傅已停止接单'

export function createWorkmen({ people, regions, follows, types }: World) {
  const records = new Map<string, WorkmanRecord>()
  const reviews: Review[] = []

  /**
   * A member in a role in which he serves: the named one, or the first that he holds. Whoever gets it later starts with
   * an empty record.
   */
  function of(member: Member, named?: RoleName): WorkmanRecord {
    const role = named ?? offeringRoles.find(role => member.roles.includes(role)) ?? 'workman'
    const key = `${member.id} ${role}`
    const record = records.get(key) ?? {
      member,
      memberId: member.id,
      role,
      workmanId: idInRole(member, role),
      name: member.nickname,
      photo: member.icon,
      tel: member.phone,
      kinds: [],
      region: '430102',
      detail: '',
      closedFor: '',
    }
    if (serves(record)) records.set(key, record)
    return record
  }
  const recordsIn = (member: Member, roles: RoleName[]) =>
    roles.filter(role => member.roles.includes(role)).map(role => of(member, role))
  const all = () => people.members.flatMap(member => recordsIn(member, visitingRoles))
  /** A member in that of his roles in which he does a kind of work, or else in the first. */
  const doing = (member: Member, kind: number) =>
    recordsIn(member, offeringRoles).find(({ kinds }) => kinds.includes(kind)) ?? of(member)
  /** Whoever serves under an id, in the role that it stands for. */
  function find(id: number) {
    const named = persona(people, id)
    const record = named && of(named.member, offeringRoles.includes(named.role) ? named.role : undefined)
    return record && serves(record) ? record : undefined
  }
  function byId(id: number) {
    people.named(id)
    const record = find(id)
    if (!record) throw new Refused('该用户已停止服务', 404)
    return record
  }

  const reviewsOf = (workmanId: number, serviceId?: number, orderId?: number) =>
    reviews.filter(
      review =>
        review.workmanId === workmanId &&
        (!serviceId || review.serviceId === serviceId) &&
        (!orderId || review.orderId === orderId),
    )
  const score = (workmanId: number) => averageScore(reviewsOf(workmanId))

  return {
    all,
    of,
    doing,
    recordsOf: (member: Member) => [...records.values()].filter(record => record.member === member),
    find,
    byId,
    reviews,
    reviewsOf,
    score,
    /** A workman as the searches show him to somebody. */
    card({ member, workmanId, name, photo }: WorkmanRecord, viewer?: Member): Workman {
      const own = reviewsOf(workmanId)
      return {
        workmanId,
        nickname: name,
        pic: photo,
        identity: member.realIdentify ? 1 : 2,
        score: averageScore(own),
        commentCounts: own.length,
        userPhotos: [...new Set(own.map(review => review.userPhoto))].slice(0, 5).join(','),
        latestOneComment: own[0]?.content ?? '',
        followStatus: follows.isFollowing(viewer?.id, member.id),
      }
    },
    profile(
      { member, workmanId, name, photo, kinds: offered, region, detail }: WorkmanRecord,
      served: number,
      since = member.createTime,
    ): WorkmanProfile {
      const names = types[''].flatMap(type => type.childs!).filter(kind => offered.includes(kind.id))
      return {
        workmanId,
        nickname: name,
        pic: photo,
        identify: member.realIdentify ? 1 : 2,
        highOpinionRates: score(workmanId),
        serveCounts: served,
        registerTimes: Math.ceil((+now() - +since) / day),
        regionCode: region,
        regionCodeCh: regions.path(region),
        serveTypes: offered.join(','),
        serveTypesCh: names.map(kind => kind.serveTypeName).join(','),
        detail,
      }
    },
  }
}
export type Workmen = ReturnType<typeof createWorkmen>
