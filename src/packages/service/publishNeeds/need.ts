/** A need as its form holds it, and the way from a stored one and to the server. */
import { filled, type EditField } from '../../../kit/form/fields'
import { readOrder } from '../../../components/serviceOrders/order'
import {
  ServiceOrderType as Type,
  type NeedForm,
  type ServiceOrder,
  type ServiceOrderGoods,
} from '../../../types/serviceOrders'
import type { KeyValue } from '../../../types/options'
import { parseJson } from '../../../utils/json'

/** What else the form shows. */
export interface NeedDraft extends NeedForm {
  /**
   * The words for `regionCode`, which alone goes to the server; `useNeedPlace` writes both in one
   * step, so that the form never shows one district and sends another.
   */
  regionText: string
  serveTypeText: string
  /**
   * Joined with "/" for reading, while `appointWorkman` holds the matching values joined with ",".
   */
  workmanNames: string
}
/**
 * A plain spread copies only the top level, so `goods` and `relOrders` would stay the same arrays
 * in every draft made from it: replace them, don't push into them.
 */
export const blankNeed: NeedDraft = {
  orderType: Type.SERVICE_TYPE_GRAB,
  serveType: null,
  needsTitle: '',
  needsRemarks: '',
  regionCode: '',
  address: '',
  lal: '',
  contactPhone: '',
  name: '',
  tenderLimit: 0,
  validDate: '',
  orderFee: null,
  goods: [],
  appointWorkman: null,
  relOrderId: '',
  relOrders: [],
  budgetLimit: 0,
  expectedServeTime: 1,
  regionText: '',
  serveTypeText: '',
  workmanNames: '',
}

/** A need like a former one: its goods of mall orders and its limit are not taken over. */
export function draftOf(stored: ServiceOrder): Partial<NeedDraft> {
  // Without a stored serve type both of its keys are left out, so that merging the result over
  // another draft keeps what stands there. Workmen with the values 7 and 9 become "7,9", and
  // nobody becomes null, not an empty string. A stored `goodsSku` is a JSON list of which only the
  // first entry's value is used: [{"key":"规格","value":"5kg"}] fills the field with "5kg".
  const order = readOrder(stored)
  return {
    ...(order.serveType && { serveType: order.serveType, serveTypeText: order.serveTypeCh }),
    orderType: order.orderType || Type.SERVICE_TYPE_GRAB,
    needsTitle: order.title,
    needsRemarks: order.remarks ?? '',
    regionCode: Number(order.regionCode),
    regionText: order.regionText,
    address: order.address,
    lal: order.lal,
    contactPhone: order.tel,
    name: order.receiverName,
    validDate: order.validDate,
    orderFee: order.orderFee ?? null,
    expectedServeTime: order.expectServeTime,
    appointWorkman: order.named.map(({ value }) => value).join(',') || null,
    workmanNames: order.named.map(({ name }) => name).join('/'),
    goods: order.ownGoods
      .filter(({ relOrderId, relServiceId }) => !relOrderId && !relServiceId)
      .map(({ goodsName, goodsSku, goodsNum, goodsPic }) => ({
        goodsName,
        goodsSku: parseJson<(KeyValue | null)[]>(goodsSku, [])[0]?.value ?? '',
        goodsNum,
        goodsPic,
      })),
  }
}

/**
 * Takes off the three texts that are only for show, and wraps each `goodsSku` into the list that
 * `draftOf` unwraps. It builds new objects, so the draft can be sent again after a failure; its
 * own result must not go through it twice, or the specification would be wrapped twice.
 */
export const needToSend = ({ regionText: _, serveTypeText: __, workmanNames: ___, ...need }: NeedDraft): NeedForm => ({
  ...need,
  goods: need.goods.map(entry => ({
    ...entry,
    goodsSku: JSON.stringify([{ key: '规格', value: entry.goodsSku }] satisfies KeyValue[]),
  })),
})

/** What the customer tells of goods that are his own. */
export const goodsFields: EditField<ServiceOrderGoods>[] = [
  { key: 'goodsName', label: '物品名', placeholder: '请输入物品名称', rules: [[filled, '请输入物品名称']] },
  {
    key: 'goodsSku',
    label: '物品规格',
    placeholder: '请输入大小/重量/体积',
    rules: [[filled, '请输入大小/重量/体积']],
  },
  { key: 'goodsNum', label: '物品数量', type: 'digit', placeholder: '请输入数量', rules: [[filled, '请输入数量']] },
  {
    key: 'goodsPic',
    label: '物品图片',
    type: 'pictures',
    count: 1,
    replace: true,
    rules: [[filled, '请上传物品图片']],
  },
]
