import type { RouteOptions } from '../../../core/navigation'
import type { MallOrder } from '../../../types/orders'
import type { RoleName } from '../../../types/user'
import { addressParts } from '../../../utils/address'

/** The way to the page on which an order gets another receiver. */
export const receiverChange = (order: MallOrder, role: RoleName): RouteOptions => ({
  url: '/packages/me/changeAddress/changeAddress',
  params: {
    orderSn: order.orderSn,
    orderId: order.id,
    billOrderId: order.billOrderId,
    regionCh: order.regionCh,
    detailAddress: order.receiverDetailAddress,
    name: order.receiverName,
    phone: order.receiverPhone,
    status: order.status,
    role,
  },
})

/** Where it goes, in one line. */
export function placeOf({ regionCh, receiverDetailAddress: detailAddress }: MallOrder) {
  const { region, street } = addressParts({ regionCh, detailAddress })
  return region + street
}
