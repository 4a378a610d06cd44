import type { AddressParts } from '../platform/phone'
import type { UserAddress } from '../types/user'

/** An address from its parts; Beijing and its like are province and city at once. */
export const joinedAddress = (parts: (string | undefined)[]) => [...new Set(parts.filter(Boolean))].join('')
/** The address of a place that the phone has found. */
export const addressLine = ({ province, city, district, street, streetNum, poiName }: Partial<AddressParts>) =>
  joinedAddress([province, city, district, street, streetNum, poiName])

/** An address as it is read: its region, and the rest. Some stored texts begin with the region or a part of it, others without. */
export function addressParts({ regionCh, detailAddress }: Partial<Pick<UserAddress, 'regionCh' | 'detailAddress'>>) {
  const parts = (regionCh ?? '').split(',')
  const street = parts.reduce(
    (rest, part) => (rest.startsWith(part) ? rest.slice(part.length) : rest),
    detailAddress ?? '',
  )
  return { region: parts.join(''), street }
}

interface Place {
  address?: string | null
  /** Latitude and longitude, joined by a comma. */
  lal?: string | null
}
/**
 * What becomes of a place whose address is typed: its point on the map holds while the text goes on from there, say with
 * a house number, and not for another place. `place` tells what the form holds.
 */
export function usePlaceTyping(place: () => Place) {
  let marked: Place = {}
  let typed: Place = {}
  return (address: string) => {
    const { address: before, lal } = place()
    // Chosen or loaded since the last key.
    if (before !== typed.address || lal !== typed.lal) marked = { address: before, lal }
    return (typed = { address, lal: address.startsWith(marked.address ?? '') ? marked.lal : '' })
  }
}
