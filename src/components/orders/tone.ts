import type { StateTone } from '../../types/options'

const tones: Record<number, StateTone> = { 0: 'wait', 1: 'going', 2: 'going', 3: 'done' }

/** How a goods order stands, by its status; what is cancelled or closed is over. */
export const orderTone = (status: number): StateTone => tones[status] ?? 'over'
