export interface MenuEntry {
  text: string
  /** A picture's address. */
  icon: string
  /** A number, or a word that says what to do; 0 hides it. */
  badge?: number | string
  /** Red where it is the user's turn, green for what is done, orange otherwise. */
  badgeTone?: 'turn' | 'done'
  /** Leads to something that is of little use now, or empty. */
  grey?: boolean
}

/** An entry of a `more-menu`. */
export interface MoreAction {
  text: string
  color?: string
  disabled?: boolean
  /** What the user is asked before it runs. */
  question?: string
  run: () => unknown
}
