/** What the platform tells its members: results of audits, and what others did with their things. */
import type { InteractionType, SystemNotice } from '../../src/types/message'
import type { VerifyStatus } from '../../src/types/onboarding'

interface Notice {
  memberId: number
  time: Date
  readTime?: Date
}

export interface PlatformNotice extends Notice, Pick<SystemNotice, 'messageType' | 'rel' | 'content'> {
  /** The record that it is about; the notice follows its state. */
  about?: { verifyStatus: VerifyStatus }
}

/** Something that a member did with a thing of another one. */
export interface Interaction extends Notice {
  id: number
  type: Exclude<InteractionType, 'FOLLOW'>
  actorId: number
  photo: string
  name: string
}

const newestFirst = (one: Notice, other: Notice) => +other.time - +one.time

export function createNotices() {
  const platform: PlatformNotice[] = []
  const interactions: Interaction[] = []
  return {
    /** Newest first, as the lists below. */
    platformOf: (memberId: number) => platform.filter(notice => notice.memberId === memberId).sort(newestFirst),
    interactionsOf: (memberId: number) => interactions.filter(notice => notice.memberId === memberId).sort(newestFirst),
    /** `time` lies in the past for sample data only. */
    tell: (notice: Omit<PlatformNotice, 'time'> & { time?: Date }) =>
      void platform.push({ time: new Date(), ...notice }),
    interact: (interaction: Omit<Interaction, 'time'> & { time?: Date }) =>
      interaction.actorId !== interaction.memberId && void interactions.push({ time: new Date(), ...interaction }),
  }
}
export type Notices = ReturnType<typeof createNotices>
