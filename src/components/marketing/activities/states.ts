/*
 * Gives each activity status its text and tone in one record keyed by the enum, so a status
 * without an entry fails type checking.
 */
import { ActivityStatus } from '../../../types/activities'
import type { StateTone } from '../../../types/options'

const { ACTIVITY_WAITING, ACTIVITY_RUNNING, ACTIVITY_ENDED } = ActivityStatus
/** How an activity stands, wherever that is said. */
export const activityStates: Record<ActivityStatus, { text: string; tone: StateTone }> = {
  [ACTIVITY_WAITING]: { text: '活动未开始', tone: 'wait' },
  [ACTIVITY_RUNNING]: { text: '活动进行中', tone: 'going' },
  [ACTIVITY_ENDED]: { text: '活动已结束', tone: 'over' },
}
