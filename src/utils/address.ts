import type { AddressParts } from '../platform/phone'
import type { UserAddress } from '../types/user'

/** An address from its parts; Beijing and its like are province and city at once. */
export const joinedAddress = (parts: (string | undefined)[]) => [...new Set(parts.filter(Boolean))].join('')
/** The address of a place that the phone has found. */
export const addressLine = ({ province, city, district, street, streetNum, poiName }: Partial<AddressParts>) =>
  joinedAddress([province, city, district, street, streetNum, poiName])

/** An address as it is read: its region, and the rest. Some stored texts begin with the region or its end, others without. */
export function addressParts({ regionCh, detailAddress }: Partial<Pick<UserAddress, 'regionCh' | 'detailAddress'>>) {
  const parts = (regionCh ?? '').split(',')
  const whole = detailAddress ?? ''
  const told = parts.map((_, index) => parts.slice(index).join('')).find(end => whole.startsWith(end)) ?? ''
  return { region: parts.join(''), street: whole.slice(told.length) }
}
