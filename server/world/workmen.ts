/** The workmen: what they offer and where, and what customers say of them. */
import type { Comment } from '../../src/types/comment'
import type { Workman, WorkmanProfile } from '../../src/types/workman'
import { day, now } from '../clock'
import { Refused } from '../refused'
import type { Follows } from './follows'
import type { Member, People } from './people'
import type { Regions } from './regions'
import { averageScore } from './reviews'
import { idInRole, isAdministrator } from './roles'
import type { ServeTypes } from './serviceTable'

/** What is kept of a member as a workman. */
export interface WorkmanRecord {
  member: Member
  workmanId: number
  /** Under which customers know him. */
  name: string
  photo: string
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

/** As what somebody serves customers. */
export type ServingRole = 'workman' | 'merchant'

export const isWorkman = (member: Member) => member.roles.includes('workman')
/** Who offers services: local merchants too, without being searched for as workmen, and the platform. */
export const serves = (member: Member) =>
  isWorkman(member) || member.roles.includes('merchant') || isAdministrator(member)

/** What he does not sell in his shop a merchant sells as a workman, if he is one. */
export const servingRole = (member: Member): ServingRole => (isWorkman(member) ? 'workman' : 'merchant')

export function createWorkmen(people: People, regions: Regions, follows: Follows, types: ServeTypes) {
  const records = new Map<number, WorkmanRecord>()
  const reviews: Review[] = []

  /** Whoever becomes a workman later starts with an empty record. */
  function of(member: Member): WorkmanRecord {
    const record = records.get(member.id) ?? {
      member,
      workmanId: idInRole(member, 'workman'),
      name: member.nickname,
      photo: member.icon,
      kinds: [],
      region: '430102',
      detail: '',
      closedFor: '',
    }
    if (serves(member)) records.set(member.id, record)
    return record
  }
  const all = () => people.members.filter(isWorkman).map(of)
  const byId = (id: number) => {
    const member = people.named(id)
    if (!serves(member)) throw new Refused('该用户已停止服务', 404)
    return of(member)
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
