import type { UserAddress } from '../types/user'

/** An address as it is read: its region, and the rest. Some stored texts begin with the region, others without it. */
export function addressParts({ regionCh, detailAddress }: Partial<Pick<UserAddress, 'regionCh' | 'detailAddress'>>) {
  const region = (regionCh ?? '').replaceAll(',', '')
  const whole = detailAddress ?? ''
  return { region, street: whole.startsWith(region) ? whole.slice(region.length) : whole }
}
