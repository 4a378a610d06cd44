import type { AppliedRole } from '../../types/user'

/** The roles with a dashboard. Designers have none. */
export type FacedRole = Exclude<AppliedRole, 'designer'>
/** The tint and the picture by which a role is known: on its card on the me tab, and in the head of its centre. */
export const roleFaces: Record<FacedRole, { tint: string; picture: string }> = {
  merchant: { tint: '#ecf3fd', picture: '/static/me/91.png' },
  seller: { tint: '#fff0e3', picture: '/static/me/92.png' },
  business: { tint: '#fdf5dc', picture: '/static/me/93.png' },
  workman: { tint: '#fdeef3', picture: '/static/me/94.png' },
}
