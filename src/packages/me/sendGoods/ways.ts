import { ShipWay } from '../../../types/orders'

/** How a shop can send goods, in the order in which it is offered. */
export const shipWays = [
  { value: ShipWay.SHIP_MERCHANT, name: '商家配送', hint: '说明：商家配送，商家自行配送。' },
  {
    value: ShipWay.SHIP_PROVIDER,
    name: '服务商配送',
    hint: '说明：服务商派单，商家通过指派订单给服务商，由服务商派送给客户。',
  },
  {
    value: ShipWay.SHIP_PICKUP,
    name: '客户自提',
    hint: '说明：自提，商家将包裹寄存到离客户较近的自提点，由客户自行前往取货。',
  },
  {
    value: ShipWay.SHIP_EXPRESS,
    name: '快递物流',
    hint: '说明：快递物流，商家通过快递物流公司发货，需要填写快递公司、快递单号，拍摄凭证图片。',
  },
]
