/** Applications to refund goods, and the way each of them goes. */
import { AfterSaleKind, AfterSaleStatus, type AfterSaleItem } from '../../src/types/afterSales'
import type { AuditType } from '../../src/types/audit'
import { ServiceFlowCode, type FlowStep } from '../../src/types/serviceOrders'
import type { UserAddress } from '../../src/types/user'
import { timeText, yuan } from '../format'
import { Refused } from '../kit'
import type { Ids } from '../world'
import type { AuditDesks } from './audits'

interface Filing {
  kind: AfterSaleKind
  /** Who applies, and who decides. */
  memberId: number
  sellerId: number
  item: AfterSaleItem
  orderItemId: number
  orderSn: string
  orderId: number
  billOrderId: number
  /** In cents. */
  fee: number
  reason: string
  description: string
  proofPics: string
  /** Runs once the money has gone back. */
  onRefunded?: () => void
  createTime?: Date
}

export interface Application extends Filing {
  id: number
  status: AfterSaleStatus
  refusal: string
  appealed: boolean
  flows: FlowStep[]
  returnTo?: UserAddress
  carrier?: string
  trackingNumber?: string
  createTime: Date
  changeTime: Date
}

const { AFTERSALE_REVIEWING, AFTERSALE_APPROVED, AFTERSALE_DONE, AFTERSALE_REFUSED } = AfterSaleStatus
const { AFTERSALE_APPEALING, AFTERSALE_APPEAL_DONE } = AfterSaleStatus
const undecided = [AFTERSALE_REVIEWING, AFTERSALE_APPROVED]

export function createAfterSales(ids: Ids, desks: AuditDesks) {
  const all: Application[] = []

  function move(
    application: Application,
    status: AfterSaleStatus,
    curFlow: ServiceFlowCode,
    curFlowCh: string,
    remarks = '',
    pic = '',
    time = new Date(),
  ) {
    application.status = status
    application.changeTime = time
    application.flows.push({ curFlow, curFlowCh, remarks, pic, createTime: timeText(application.changeTime) })
  }
  const expect = (application: Application, ...states: AfterSaleStatus[]) => {
    if (!states.includes(application.status)) throw new Refused('售后申请已处理，请刷新后查看')
  }

  const waits: [AuditType, string, AfterSaleStatus[]][] = [
    ['PRODUCT_ORDER_REFUND', '商品订单退款', undecided],
    ['ORDER_APPEAL', '商品订单申诉', [AFTERSALE_APPEALING]],
  ]
  for (const [type, name, states] of waits)
    desks.set(type, {
      name,
      waiting: () =>
        all
          .filter(application => states.includes(application.status))
          .map(({ id, memberId, createTime, item, fee, reason, orderSn, orderItemId, proofPics }) => ({
            orderId: type === 'ORDER_APPEAL' ? orderSn : orderItemId,
            memberId,
            createTime,
            url: `/packages/me/afterSalesDetail/afterSalesDetail?applyId=${id}&role=admin`,
            values: [
              { key: '名称', value: item.名称 },
              { key: '退款金额', value: `￥${yuan(fee)}` },
              { key: '原因', value: reason },
              { key: '图片', value: proofPics },
              { key: 'applyId', value: String(id) },
              { key: 'orderSn', value: orderSn },
              { key: 'orderItemId', value: String(orderItemId) },
            ],
          })),
    })

  return {
    /** Newest first. */
    all,
    byId: (id: number) => all.find(application => application.id === id),
    file(given: Filing): Application {
      const createTime = given.createTime ?? new Date()
      const application: Application = {
        ...given,
        id: ids.next(),
        status: AFTERSALE_REVIEWING,
        refusal: '',
        appealed: false,
        flows: [],
        createTime,
        changeTime: createTime,
      }
      move(
        application,
        AFTERSALE_REVIEWING,
        ServiceFlowCode.FLOW_REFUND_APPLIED,
        '申请退款',
        given.reason,
        given.proofPics,
        createTime,
      )
      all.unshift(application)
      return application
    },
    /** A return is first sent back; agreeing once more, or to a refund alone, pays the money back. */
    agree(application: Application, returnTo?: UserAddress) {
      expect(application, ...undecided)
      const awaited =
        application.kind === AfterSaleKind.AFTERSALE_RETURN_AND_REFUND && application.status === AFTERSALE_REVIEWING
      if (awaited) {
        application.returnTo = returnTo
        return move(application, AFTERSALE_APPROVED, ServiceFlowCode.FLOW_REFUND_AGREED, '同意退货', '请买家寄回商品')
      }
      move(
        application,
        AFTERSALE_DONE,
        ServiceFlowCode.FLOW_REFUND_AGREED,
        '同意退款',
        `退款￥${yuan(application.fee)}`,
      )
      application.onRefunded?.()
    },
    reject(application: Application, remarks: string) {
      expect(application, ...undecided)
      application.refusal = remarks
      move(application, AFTERSALE_REFUSED, ServiceFlowCode.FLOW_REFUND_REJECTED, '拒绝退款', remarks)
    },
    sendBack(application: Application, carrier: string, trackingNumber: string) {
      expect(application, AFTERSALE_APPROVED)
      if (application.kind !== AfterSaleKind.AFTERSALE_RETURN_AND_REFUND) throw new Refused('该申请无需寄回商品')
      Object.assign(application, { carrier, trackingNumber })
      const parcel = `${carrier} ${trackingNumber}`
      move(application, AFTERSALE_APPROVED, ServiceFlowCode.FLOW_REFUND_AGREED, '买家已寄回商品', parcel)
    },
    appeal(application: Application, remarks: string, pic: string) {
      expect(application, AFTERSALE_REFUSED)
      if (application.appealed) throw new Refused('该申请已申诉过')
      application.appealed = true
      move(application, AFTERSALE_APPEALING, ServiceFlowCode.FLOW_APPEAL_RAISED, '发起申诉', remarks, pic)
    },
    rule(application: Application, remarks: string) {
      expect(application, AFTERSALE_APPEALING)
      move(application, AFTERSALE_APPEAL_DONE, ServiceFlowCode.FLOW_APPEAL_RESULT, '申诉结果', remarks)
    },
  }
}
export type AfterSales = ReturnType<typeof createAfterSales>
