import type { AddressParts } from '../platform/phone'
import type { UserAddress } from '../types/user'

/** An address from its parts; Beijing and its like are province and city at once. */
export const joinedAddress = (parts: (string | undefined)[]) => [...new Set(parts.filter(Boolean))].join('')
/** The address of a place that the phone has found. */
export const addressLine = ({ province, city, district, street, streetNum, poiName }: Partial<AddressParts>) =>
  joinedAddress([province, city, district, street, streetNum, poiName])

/** An address as it is read: its region, and the rest. Some stored texts begin with the region, others without it. */
export function addressParts({ regionCh, detailAddress }: Partial<Pick<UserAddress, 'regionCh' | 'detailAddress'>>) {
  const region = (regionCh ?? '').replaceAll(',', '')
  const whole = detailAddress ?? ''
  return { region, street: whole.startsWith(region) ? whole.slice(region.length) : whole }
}
