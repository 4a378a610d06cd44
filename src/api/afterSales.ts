/** After-sales, and the orders of those who sell. */
import { always, at, get, loading, post, put, toasting } from '../core/operation'
import type {
  AfterSaleApply,
  AfterSaleForm,
  AfterSaleReason,
  AfterSaleRow,
  AppealRuling,
  GoodsAppeal,
  RefundAgreement,
  RefundRejection,
} from '../types/afterSale'
import type { SelectOption } from '../types/options'
import type { RoleServiceOrder, SellerOrder, ShipmentSubmit, WaitingItem } from '../types/order'
import type { PageResult } from '../types/request'
import type { ServiceOrder } from '../types/serviceOrder'

export const userAfterSalesList = (pageNum: number, role?: string, paramUrl?: string, keywords?: string) =>
  get<PageResult<AfterSaleRow>>(
    '/mall/order/return/applies',
    { pageNum: always(pageNum), role, keywords },
    { paramUrl },
  )
export const getuserAfterSalesStatus = (role?: string) => get<SelectOption[]>('/mall/order/refund/select', { role })
export const getApplyTypes = () => get<SelectOption[]>('/mall/order/refund/apply/select')
export const userAfterSalesReason = () => get<AfterSaleReason[]>('/mall/order/return/apply/reason')
export const userAfterSalesInfo = (apply: AfterSaleForm) => post('/mall/order/return/apply', apply, loading)
export const userAfterSalesDetail = (applyId: number, role?: string) =>
  get<AfterSaleApply>(at`/mall/order/return/apply/${applyId}`, { role })
export const userAfterSalesSend = (
  id: number,
  logisticsName: string,
  expressCode: string,
  orderItemId: number,
  orderSn: string,
) => put('/mall/order/return/apply/send', { id, logisticsName, expressCode, orderItemId, orderSn })

export const agreeRefund = (form: RefundAgreement) =>
  post('/mall/order/refund/agree', form, { ...loading, ...toasting })
export const rejectRefund = (form: RefundRejection) =>
  post('/mall/order/refund/reject', form, { ...loading, ...toasting })
export const applyAppeal = (form: GoodsAppeal) => post('/mall/order/apply/appeal', form)
export const resolveAppeal = (form: AppealRuling) => post('/mall/order/resolve/appeal', form)

export const ordersStatus = (role?: string) => get<SelectOption[]>('/mall/user/order/select', { role })
export const myOrders = (
  { pageNum, pageSize }: { pageNum: number; pageSize?: number },
  paramUrl?: string,
  role?: string,
  keywords?: string,
) =>
  get<PageResult<SellerOrder>>(
    '/mall/order/sell/order',
    { pageNum: always(pageNum), pageSize, role, keywords },
    { paramUrl },
  )
export const sendGood = ({ billOrderId, orderId }: { billOrderId: number; orderId: number }) =>
  get<PageResult<WaitingItem>>('/mall/order/wait/send', { billOrderId: always(billOrderId), orderId: always(orderId) })
export const toSendGood = (shipment: ShipmentSubmit) =>
  post('/mall/order/send/out', shipment, { ...loading, ...toasting })
/** The service orders that can deliver a goods order. */
export const getDispathSn = (orderSn: string) =>
  get<Pick<ServiceOrder, 'orderId' | 'title' | 'serveTypeCh'>[]>('/mall/order/rel/dispatch', {
    orderSn: always(orderSn),
  })

/** `paramUrl` carries the chosen state, `searchParamUrl` the range of time. */
export const serviceOrders = (
  pageNum: number,
  paramUrl?: string,
  role?: string,
  keywords?: string,
  searchParamUrl?: string,
) =>
  get<PageResult<RoleServiceOrder>>(
    '/mall/service/order/list',
    { pageNum: always(pageNum), role, keywords },
    { paramUrl: [paramUrl, searchParamUrl].filter(Boolean).join('&') },
  )
