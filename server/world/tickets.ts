/** Logins of other devices, for which a code on their screen asks whoever points his phone at it. */
import { minute, now } from '../clock'
import { randomUUID } from 'node:crypto'
import { Refused } from '../refused'
import type { Member } from './people'
import { isWorking } from './roles'

/** As the codes name them: the web administration, and the mall on a computer. */
export const deviceKinds = [0, 2] as const
export type DeviceKind = (typeof deviceKinds)[number]

interface Ticket {
  kind: DeviceKind
  until: number
  /** Whose phone has seen the code. */
  seenBy?: Member
  /** Who has let the device in. */
  member?: Member
}

export function createTickets() {
  const tickets = new Map<string, Ticket>()
  const living = (value: string, kind?: DeviceKind) => {
    const ticket = tickets.get(value)
    const isMeant = ticket && ticket.until > +now() && (kind === undefined || ticket.kind === kind)
    if (!isMeant) throw new Refused('二维码已失效，请刷新后重新扫码')
    return ticket
  }

  return {
    create(kind: DeviceKind) {
      const value = randomUUID()
      tickets.set(value, { kind, until: +now() + 5 * minute })
      return value
    },
    living,
    scan: (value: string, kind: DeviceKind, member: Member) => void (living(value, kind).seenBy = member),
    /** Lets the device in. Nobody else can do so afterwards; the same member may send it again after a lost answer. */
    allow(value: string, kind: DeviceKind, member: Member) {
      const ticket = living(value, kind)
      if (ticket.member && ticket.member !== member) throw new Refused('二维码已失效，请刷新后重新扫码')
      if (kind === 0 && !member.roles.some(isWorking)) throw new Refused('您还没有可以管理的内容，不能登录管理端')
      ticket.member = member
    },
  }
}

export type Tickets = ReturnType<typeof createTickets>
