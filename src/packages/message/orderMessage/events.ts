/** The pictures of what happens to orders. Goods and services share numbers with different meanings. */
import type { OrderNotice } from '../../../types/messages'

const refunds = {
  111: 'tuikuantongyi',
  112: 'jujuetuikuan',
  113: 'faqishensu',
  114: 'shensujieguo',
}
const goods: Record<number, string> = {
  [-1]: 'qixiaodingdan',
  100: 'daifukuan',
  101: 'yifukuan',
  102: 'yifahuo',
  103: 'tijiaofapiao',
  104: 'xiugaidingdan',
  105: 'shenqingfapiao',
  106: 'tijiaotuikuotuokuan',
  107: 'tuikuojijian',
  108: 'xiugaishouhuorenxinxi',
  109: 'xiugaifeiyongxinxi',
  110: 'dingdanbeizhu',
  ...refunds,
}
const services: Record<number, string> = {
  [-1]: 'qixiaodingdan',
  101: 'fabuxuqiu',
  102: 'tijiaodingdan',
  103: 'yiyuyue',
  104: 'yifukuan',
  105: 'shangmen',
  106: 'ercifuwutijiao',
  107: 'yonghuyiqueren',
  108: 'fuwupaizhao',
  109: 'yonghuquerenwancheng',
  110: 'tuikuanshenqing',
  ...refunds,
}
const tables: Partial<Record<string, Record<number, string>>> = { PRODUCT: goods, SERVICE: services }

/** Nothing for a kind of order that is not known. */
export function getStatusIcon({ orderType }: OrderNotice, event: number) {
  const table = tables[orderType]
  return table && `/static/drawable-xxhdpi/message/${table[event] ?? 'fabuxuqiu'}.png`
}
