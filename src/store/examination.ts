import type { Examination } from '../types/services'

/** On its way from its form to the order of that service. Kept in memory alone: nobody else is to read it. */
let handed: { serviceId: number; examination: Examination } | undefined
let typed: Examination | undefined

export function handOver(serviceId: number, examination: Examination) {
  handed = { serviceId, examination }
  typed = examination
}

/** Once: the next order begins without it. */
export function takeExamination(serviceId: number) {
  const taken = handed
  handed = undefined
  return taken?.serviceId === serviceId ? taken.examination : undefined
}

/** What was filled in last, for who comes back to choose another day. */
export const lastExamination = () => typed
