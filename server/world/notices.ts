/** What the platform tells its members: results of audits, and what others did with their things. */
import type { InteractionType, SystemNotice } from '../../src/types/messages'
import type { VerifyStatus } from '../../src/types/onboarding'

interface PlatformNotice extends Pick<SystemNotice, 'messageType' | 'rel' | 'content'> {
  memberId: number
  time: Date
  /** The record that it is about; the notice follows its state. */
  about?: { verifyStatus: VerifyStatus }
}

/** Something that a member did with a thing of another one. */
export interface Interaction {
  type: InteractionType
  memberId: number
  actorId: number
  photo: string
  name: string
  time: Date
}

type NoticeKind = 'platform' | 'interactions' | 'orders'

const day = 86400_000
export const newestFirst = (one: { time: Date }, other: { time: Date }) => +other.time - +one.time

export function createNotices() {
  const platform: PlatformNotice[] = []
  const interactions: Interaction[] = []
  const seen = new Map<string, Date>()
  const start = new Date(Date.now() - 2 * day)

  return {
    /** Newest first, as the lists below. */
    platformOf: (memberId: number) => platform.filter(notice => notice.memberId === memberId).sort(newestFirst),
    interactionsOf: (memberId: number) => interactions.filter(notice => notice.memberId === memberId).sort(newestFirst),
    /** `time` lies in the past for sample data only. */
    tell: (notice: Omit<PlatformNotice, 'time'> & { time?: Date }) =>
      void platform.push({ time: new Date(), ...notice }),
    interact: (interaction: Omit<Interaction, 'time'> & { time?: Date }) =>
      interaction.actorId !== interaction.memberId && void interactions.push({ time: new Date(), ...interaction }),

    /** When the member last opened the list of a kind; what is newer is unread. */
    lastSeen: (memberId: number, kind: NoticeKind) => seen.get(`${memberId}:${kind}`) ?? start,
    markSeen: (memberId: number, kind: NoticeKind) => void seen.set(`${memberId}:${kind}`, new Date()),
  }
}
export type Notices = ReturnType<typeof createNotices>
