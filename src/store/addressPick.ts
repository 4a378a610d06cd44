/** The address book as a picker: the page that opens it hears the one address that is tapped there. */
import { ref } from 'vue'
import { $bus } from '../core/events'
import { useNavigation } from '../core/navigation'
import { usePage } from '../core/page'
import type { UserAddress } from '../types/user'
import { useUserStore } from './user'

/** The event that carries the tapped address, by what the book is opened for. */
export const addressEvents = {
  choose: 'addressChange',
  chooseGoodsDetail: 'addressChangeGoodsDetail',
  chooseOrderConfirm: 'addressChangeOrderConfirm',
} as const
type AddressUse = keyof typeof addressEvents

/** `const openAddresses = useAddressPick('choose', address => …)`: each opening takes at most one answer. */
export function useAddressPick(use: AddressUse, take: (address: UserAddress) => unknown) {
  const event = addressEvents[use]
  const { route } = useNavigation()
  const stop = () => $bus.off(event, hear)
  function hear(address: UserAddress) {
    stop()
    void take(address)
  }
  // A user who comes back without an address has chosen none: one that he taps later is not for this page.
  usePage({ onShow: stop, onUnload: stop })

  return (addressId?: number) => {
    stop()
    $bus.on(event, hear)
    return route({ url: '/packages/me/address/address', params: { type: use, ...(addressId && { addressId }) } })
  }
}

/** One of the user's addresses that a page needs: once it is loaded his default one, until he picks another. */
export function useOwnAddress(use: AddressUse = 'choose') {
  const address = ref<UserAddress>()
  const chooseAddress = useAddressPick(use, picked => (address.value = picked))
  async function loadAddress() {
    const book = await useUserStore().getUserAddress()
    address.value ??= book?.find(({ defaultStatus }) => defaultStatus) ?? book?.[0]
  }
  return { address, chooseAddress, loadAddress }
}
