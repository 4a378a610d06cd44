/** The refund slips of the platform, and what its administrators do about those that are stuck. */
import { AfterSaleStatus, type AfterSaleApply } from '../../src/types/afterSales'
import type { BillRefund } from '../../src/types/finance'
import type { SelectOption } from '../../src/types/options'
import { timeText, yuan } from '../format'
import type { Call, Routes } from '../kit'
import { matches } from '../search'
import type { Slip } from '../world/refunds'
import { allRefunds, refundRow } from './afterSales'
import { splitOf } from './bills'

const statusNames: Record<Slip['status'], string> = {
  SUCCESS: '退款成功',
  WAIT: '等待退款',
  FAIL: '退款失败',
  DEPOSIT: '保证金退款',
}
const typeNames = { O: '原路退回', X: '垫付后退回' }

/**
 * A slip is of type X as soon as cover.advance is more than nothing, whatever part the deposit
 * bore: an advance of 500 gives X, one of 0 gives O. The list's filter and refundSlip both ask
 * here, so a row shows the type it was found by.
 */
const typeOf = ({ cover }: Slip) => (cover.advance ? 'X' : 'O')

/**
 * The order of the tests matters: a failure is told by its cause, other statuses but WAIT by their
 * plain name, and only then does paid choose between trying again and paying first. With ofDeposit
 * at 0 the last sentence leaves out the deposit and names the advance alone.
 */
function description({ status, cover: { ofDeposit, advance }, paid }: Slip) {
  if (status === 'FAIL')
    return ofDeposit ? '商家已提现，可提现余额不足，退款未完成' : '商家已有足够的可提现余额，请重试退款'
  if (status !== 'WAIT') return statusNames[status]
  if (paid) return '保证金已支付，请重试退款'
  const deposit = ofDeposit ? `商家保证金扣除￥${yuan(ofDeposit)}，` : ''
  return `收款方已提现，保证金不足，请先支付保证金：${deposit}平台垫付￥${yuan(advance)}，由商家日后归还`
}

/**
 * The fields written after the after-sales row replace those of the same name in it, so applyFee
 * is the slip's own amount: 1250 is shown as 12.5. For type X the bill is read without a check, so
 * a slip with an advance has to carry one.
 */
function refundSlip(slip: Slip, application: Parameters<typeof refundRow>[0]): BillRefund {
  const { refundNo, status, amount, bill, paid, shares, time } = slip
  const type = typeOf(slip)
  return {
    ...refundRow(application),
    // What was ruled on is paid like what was agreed to.
    ...(!slip.end && { applyStatus: AfterSaleStatus.AFTERSALE_DONE }),
    applyFee: amount / 100,
    refundNo,
    refundStatus: status,
    refundDesc: description(slip),
    refundType: type,
    refundTypeCh: typeNames[type],
    refundFee: amount / 100,
    ...(type === 'X' && { refundRelBillStatus: paid ? 1 : 0, refundRelBillOrderId: bill!.billOrderId }),
    billItems: splitOf(shares),
    createTimeCh: timeText(time),
  }
}

/** The slip that an administrator names. */
function named(call: Call) {
  call.need('admin')
  return call.world.refunds.byNo(call.body.refundNo)
}
const options = (names: Record<string, string>) =>
  Object.entries(names).map(([value, name]): SelectOption => ({ name, value }))

export const refundRoutes: Routes = {
  'GET /mall/bill/refund': call => {
    call.need('admin')
    const applications = new Map(allRefunds(call).map(filed => [filed.apply.id, filed]))
    const [status, type, billOrderId] = [call.text('refundStatus'), call.text('refundType'), call.number('billOrderId')]
    const isFound = ({ refundNo }: Slip, { userName, orderItem, orderSn }: AfterSaleApply) =>
      matches(call.text('keywords'), refundNo, userName, orderItem, orderSn)
    // Keywords are tried last because they also look at the application, which is joined to its
    // slip just before. A slip that passes the first filters needs its application in the map,
    // since filed.apply is read unchecked.
    const slips = call.world.refunds.all
      .filter(slip => (!status || slip.status === status) && (!type || typeOf(slip) === type))
      .filter(slip => (!billOrderId || slip.billOrderId === billOrderId) && call.within(slip.time))
      .map(slip => ({ slip, filed: applications.get(slip.applyId)! }))
      .filter(({ slip, filed }) => isFound(slip, filed.apply))
    return call.pageOf(slips, ({ slip, filed }) => refundSlip(slip, filed))
  },
  'GET /mall/bill/refund/select': () => options(statusNames),
  'GET /mall/bill/refund/type/select': () => options(typeNames),
  'POST /mall/bill/refund/byDeposit': call => ({ data: call.world.refunds.billFor(named(call)).billOrderId }),
  'POST /mall/pay/refund': call => {
    call.world.refunds.retry(named(call))
    return 1
  },
}
