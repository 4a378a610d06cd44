import type { UserAddress } from '../../../types/user'

type AddressTexts = Partial<Pick<UserAddress, 'regionCh' | 'townCh' | 'detailAddress'>>

/**
 * What the user typed of a stored address. Texts that don't begin with the region and the street as they are called
 * now are cut behind the last of these names; without it nothing tells where the typed part begins.
 */
export function typedDetail({ regionCh = '', townCh = '', detailAddress = '' }: AddressTexts) {
  const prefix = regionCh.replaceAll(',', '') + townCh
  if (detailAddress.startsWith(prefix)) return detailAddress.slice(prefix.length)
  const name = townCh || regionCh.split(',').at(-1)!
  const place = detailAddress.indexOf(name)
  return place < 0 ? '' : detailAddress.slice(place + name.length)
}
