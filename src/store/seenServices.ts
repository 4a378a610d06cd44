import type { ServiceProduct } from '../types/services'

/** The services that were tapped, by their ids: their pages show name and picture until the server tells the rest. */
const seen = new Map<number, Pick<ServiceProduct, 'pic' | 'serviceName'>>()

export const seenService = (id: number) => seen.get(id)
export const noteService = (service: ServiceProduct) => void seen.set(service.serviceId, service)
