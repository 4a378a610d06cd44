import { Memory } from '../platform/storage'
import type { Examination } from '../types/services'

/** On its way from its form to the order of that service. Kept in memory alone: nobody else is to read it. */
const handed = new Memory<number, Examination>()
const typed = new Memory<'last', Examination>()

export function handOver(serviceId: number, examination: Examination) {
  handed.set(serviceId, examination)
  typed.set('last', examination)
}

/** Once: the next order begins without it. */
export function takeExamination(serviceId: number) {
  const taken = handed.get(serviceId)
  handed.delete(serviceId)
  return taken
}

/** What was filled in last, for who comes back to choose another day. */
export const lastExamination = () => typed.get('last')
