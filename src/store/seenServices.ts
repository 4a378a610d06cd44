import { Memory } from '../platform/storage'
import type { ServiceProduct } from '../types/services'

/**
 * The services that were tapped, by their ids: their pages show name and picture until the server tells the rest, and are
 * as far away as their cards said.
 */
type Seen = Pick<ServiceProduct, 'serviceId' | 'pic' | 'serviceName' | 'range'>
const seen = new Memory<number, Seen>()
/** The whole records of those whose page has been open: it shows them at once when it is opened again. */
const loaded = new Memory<number, ServiceProduct>()

export const seenService = (id: number) => seen.get(id)
export const noteService = (service: Seen) => void seen.set(service.serviceId, service)
export const loadedService = (id: number) => loaded.get(id)
export const noteLoaded = (service: ServiceProduct) => void loaded.set(service.serviceId, service)
