/** The pictures of what happens to orders. Goods and services share numbers with different meanings. */
import { GoodsOrderEvent as Event, type OrderNotice } from '../../../types/messages'
import { ServiceFlowCode as Flow } from '../../../types/serviceOrders'

/**
 * Keyed by the service codes, yet spread into both tables below: these four events have the same
 * number and picture for goods and services.
 */
const refunds = {
  [Flow.FLOW_REFUND_AGREED]: 'tuikuantongyi',
  [Flow.FLOW_REFUND_REJECTED]: 'jujuetuikuan',
  [Flow.FLOW_APPEAL_RAISED]: 'faqishensu',
  [Flow.FLOW_APPEAL_RESULT]: 'shensujieguo',
}
/**
 * The key type demands a picture for every goods event and for the four shared ones, so a new
 * event must be added here to compile.
 */
const goods: Record<Event | keyof typeof refunds, string> = {
  [Event.GOODS_EVENT_CANCELLED]: 'qixiaodingdan',
  [Event.GOODS_EVENT_UNPAID]: 'daifukuan',
  [Event.GOODS_EVENT_PAID]: 'yifukuan',
  [Event.GOODS_EVENT_SHIPPED]: 'yifahuo',
  [Event.GOODS_EVENT_INVOICE_SUBMITTED]: 'tijiaofapiao',
  [Event.GOODS_EVENT_ORDER_MODIFIED]: 'xiugaidingdan',
  [Event.GOODS_EVENT_INVOICE_APPLIED]: 'shenqingfapiao',
  [Event.GOODS_EVENT_RETURN_APPLIED]: 'tijiaotuikuotuokuan',
  [Event.GOODS_EVENT_RETURN_SENT]: 'tuikuojijian',
  [Event.GOODS_EVENT_RECEIVER_MODIFIED]: 'xiugaishouhuorenxinxi',
  [Event.GOODS_EVENT_FEE_MODIFIED]: 'xiugaifeiyongxinxi',
  [Event.GOODS_EVENT_REMARK]: 'dingdanbeizhu',
  ...refunds,
}
const services: Record<Flow, string> = {
  [Flow.FLOW_CANCEL]: 'qixiaodingdan',
  [Flow.FLOW_PUBLISHED]: 'fabuxuqiu',
  [Flow.FLOW_ORDER_SUBMITTED]: 'tijiaodingdan',
  [Flow.FLOW_BOOKED]: 'yiyuyue',
  [Flow.FLOW_PAID]: 'yifukuan',
  [Flow.FLOW_ON_SITE]: 'shangmen',
  [Flow.FLOW_SECOND_SERVICE]: 'ercifuwutijiao',
  [Flow.FLOW_SECOND_CONFIRMED]: 'yonghuyiqueren',
  [Flow.FLOW_WORK_PHOTOS]: 'fuwupaizhao',
  [Flow.FLOW_USER_FINISHED]: 'yonghuquerenwancheng',
  [Flow.FLOW_REFUND_APPLIED]: 'tuikuanshenqing',
  ...refunds,
}
/**
 * Partial makes a lookup by an unlisted orderType possibly undefined, which forces the check in
 * getStatusIcon. The inner number key lets events without an entry be asked for too.
 */
const tables: Partial<Record<string, Record<number, string>>> = { PRODUCT: goods, SERVICE: services }

/** Nothing for a kind of order that is not known. */
export function getStatusIcon({ orderType }: OrderNotice, event: number) {
  const table = tables[orderType]
  // An event missing from a known table falls back to fabuxuqiu. PRODUCT with GOODS_EVENT_PAID
  // gives /static/drawable-xxhdpi/message/yifukuan.png.
  return table && `/static/drawable-xxhdpi/message/${table[event] ?? 'fabuxuqiu'}.png`
}
