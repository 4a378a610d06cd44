/** What the platform tells its members: results of audits, and what others did with their things. */
import type { InteractionType, SystemNotice } from '../../src/types/messages'
import type { VerifyStatus } from '../../src/types/options'
import { day, now } from '../clock'

interface PlatformNotice extends Pick<SystemNotice, 'messageType' | 'rel' | 'relId' | 'content'> {
  memberId: number
  time: Date
  /** What the record is called by now. */
  relName?: () => string | undefined
  /** Whether something is still to be done about it; absent where there never was. */
  state?: () => VerifyStatus
}

/** Something that a member did with a thing of another one. */
export interface Interaction {
  type: InteractionType
  memberId: number
  actorId: number
  photo: string
  name: string
  time: Date
  /** The thing that he likes or keeps. */
  thingId?: number
}

type Mark = Pick<Interaction, 'type' | 'actorId' | 'thingId'>

type NoticeKind = 'platform' | 'interactions' | 'orders'

export const newestFirst = (one: { time: Date }, other: { time: Date }) => +other.time - +one.time

export function createNotices() {
  const platform: PlatformNotice[] = []
  const interactions: Interaction[] = []
  /** When a member last opened a list, and when before that. */
  const seen = new Map<string, { last: Date; before: Date }>()
  const start = new Date(+now() - 2 * day)
  const lastSeen = (memberId: number, kind: NoticeKind) => seen.get(`${memberId}:${kind}`)?.last ?? start

  const isOf =
    ({ type, actorId, thingId }: Mark) =>
    (other: Mark) =>
      type === other.type && actorId === other.actorId && thingId === other.thingId
  const interact = (interaction: Omit<Interaction, 'time'>) =>
    interaction.actorId !== interaction.memberId && void interactions.push({ ...interaction, time: now() })

  return {
    /** Newest first, as the lists below. */
    platformOf: (memberId: number) => platform.filter(notice => notice.memberId === memberId).sort(newestFirst),
    interactionsOf: (memberId: number) => interactions.filter(notice => notice.memberId === memberId).sort(newestFirst),
    tell: (notice: Omit<PlatformNotice, 'time'>) => void platform.push({ ...notice, time: now() }),
    interact,
    /** Somebody likes or keeps a thing: that is told once, and until he no longer does. */
    mark: (interaction: Omit<Interaction, 'time'> & Mark) =>
      interactions.some(isOf(interaction)) || interact(interaction),
    unmark(mark: Mark) {
      const told = interactions.findIndex(isOf(mark))
      if (told >= 0) interactions.splice(told, 1)
    },

    /** When the member last opened the list of a kind; what is newer is unread. */
    lastSeen,
    /**
     * When the member had opened the list before this visit, which begins with its first page: what is newer is new to
     * him.
     */
    read(memberId: number, kind: NoticeKind, pageNum = 1) {
      if (pageNum <= 1) seen.set(`${memberId}:${kind}`, { before: lastSeen(memberId, kind), last: now() })
      return seen.get(`${memberId}:${kind}`)?.before ?? start
    },
  }
}
export type Notices = ReturnType<typeof createNotices>
