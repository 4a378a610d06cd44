/** The needs and service orders, who may do what with them, and the steps that each has taken. */
import { ServicePlace } from '../../src/types/services'
import { ServiceFlowCode as Flow, serviceFlowWords, type FlowStep } from '../../src/types/serviceOrders'
import { day, now } from '../clock'
import { dayText, timeText } from '../format'
import { Refused, found, movedOn } from '../refused'
import type { World } from './parts'
import type { Member } from './people'
import { isSameCity } from './places'
import { isAsked, isOffered, namedIn, sidesOf, siteOf, wasAppealed, type Need, type Site } from './serviceOrderRecords'
import { canTake, move, stateOf, steps, type Side, type Step, type StepName } from './serviceOrderSteps'

/** By its last day somebody has to have come for it. */
export const isPast = ({ validDate }: Need) => validDate < dayText(now())

export const flowStep = (curFlow: Flow, remarks: unknown = '', pic = ''): FlowStep => ({
  curFlow,
  curFlowCh: serviceFlowWords[curFlow],
  createTime: timeText(now()),
  remarks: typeof remarks === 'string' ? remarks : JSON.stringify(remarks),
  pic,
})

type NewNeed = Partial<Omit<Need, 'site'>> &
  Pick<Need, 'member' | 'type' | 'status' | 'title' | 'serveType'> & { site?: Partial<Site> }

export function createOrderRegister({ ids, workmen, services, oversight }: World) {
  const needs = new Map<number, Need>()

  function add({ site, ...given }: NewNeed): Need {
    const [week, { member, bookingTime }] = [dayText(+now() + 7 * day), given]
    const booked = bookingTime?.slice(0, 10) || week
    const need: Need = {
      orderId: ids.next(),
      remarks: '',
      site: { regionCode: '', address: '', lal: '', tel: member.phone, receiverName: member.nickname, ...site },
      expectServeTime: 1,
      validDate: booked < week ? booked : week,
      createTime: now(),
      tenderLimit: 0,
      named: [],
      hiddenFrom: new Set(),
      offers: [],
      fees: [],
      refunds: [],
      goods: [],
      flows: [],
      answers: [],
      ...given,
    }
    needs.set(need.orderId, need)
    return need
  }

  const byId = (id: number) => found(needs.get(Number(id)), '订单')
  /** Whether a workman may take or bid for a need: named ones only, else whoever does such work in that city. */
  function isOpenTo(need: Need, member: Member) {
    if (!isOffered(need) || isPast(need) || need.member.id === member.id || need.hiddenFrom.has(member.id)) return false
    if (need.named.length) return !!namedIn(need, member)?.accepted
    const workman = workmen.doing(member, need.serveType)
    const isNear = isSameCity(workman.region, siteOf(need).regionCode)
    return services.isInBusiness(workman) && workman.kinds.includes(need.serveType) && isNear
  }

  /** Whether an administrator looks after one of the two sides. */
  const oversees = (need: Need, administrator: Member) =>
    sidesOf(need).some(side => oversight.oversees(administrator, side))
  /** Whether an administrator decides between the two sides. */
  const judges = ({ member, workman }: Need, administrator: Member) =>
    oversight.mayJudge(administrator, workman, member.id)
  const isHolder = ({ workman }: Need, member: Member) => workman?.member.id === member.id
  const sides: Record<Side, [test: (need: Need, member: Member) => boolean, refusal: string]> = {
    customer: [(need, member) => need.member.id === member.id, '订单不存在'],
    invited: [isOpenTo, '您不能接这个订单'],
    named: [isAsked, '您没有被指派这个订单'],
    holder: [isHolder, '这不是您的订单'],
    // After an appeal only administrators decide.
    judge: [(need, member) => judges(need, member) || (isHolder(need, member) && !wasAppealed(need)), '没有权限'],
    administrator: [judges, '没有权限'],
  }

  return {
    /** Newest first. */
    all: () => [...needs.values()].reverse().sort((one, other) => +other.createTime - +one.createTime),
    /** Those that go on once a refund or an appeal is decided. */
    held: () => [...needs.values()].filter(({ hold }) => hold),
    byId,
    isOpenTo,
    oversees,
    judges,
    add,
    /** The order, for the member whose turn this step is. */
    turn(name: StepName, member: Member, id: number) {
      const need = byId(id)
      const [isAllowed, refusal] = sides[steps[name].by]
      // Whom an order does not concern learns nothing of its state.
      if (steps[name].by !== 'invited' && !isAllowed(need, member)) throw new Refused(refusal)
      if (!canTake(name, need)) throw movedOn('订单状态已变化，请刷新后查看', stateOf(need))
      if (!isAllowed(need, member)) throw new Refused(refusal)
      return need
    },
    /** Takes the step, and answers what the timeline now says of it. */
    take(name: StepName, need: Need, remarks?: unknown, pic?: string) {
      const { to, flow }: Step = steps[name]
      const said = flow && flowStep(flow, remarks, pic)
      if (said && name === 'book' && need.servicePlace === ServicePlace.inShop) said.curFlowCh = '预约到店'
      if (said) need.flows.push(said)
      move(need, to)
      return said!
    },
  }
}
export type OrderRegister = ReturnType<typeof createOrderRegister>
