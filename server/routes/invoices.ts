/*
 * Serves a member's invoice headers and the invoice applications made on orders, for the buyer as
 * well as the seller. The list route picks the applications of one side, narrows them by tab,
 * turns them into rows and then searches and pages those. The detail, withdrawal and issuing
 * routes fetch their application through one lookup that also decides who may see it, so that
 * lookup has to come before any change. List rows and the detail share a common set of fields.
 * Amounts are held in hundredths and divided by 100 on the way out.
 */
import { InvoiceStatus, type InvoiceApply, type InvoiceApplyRow } from '../../src/types/invoices'
import type { SelectOption } from '../../src/types/options'
import { cents, timeText, yuan } from '../format'
import type { Call, Routes } from '../kit'
import { Refused, checkRead, found } from '../refused'
import { matches } from '../search'
import type { Application } from '../world/invoices'
import { contents, paidFor } from '../world/orderSteps'
import { asPerson } from '../world/roles'

const { INVOICE_ISSUED, INVOICE_WAITING, INVOICE_WITHDRAWN } = InvoiceStatus
export const statusNames = { [INVOICE_WITHDRAWN]: '已撤销', [INVOICE_ISSUED]: '开票完成', [INVOICE_WAITING]: '开票中' }

/** The issuers' centres begin with the first one. */
const tabs: Record<string, { name: string; status: InvoiceStatus }> = {
  DONE: { name: '已开票', status: INVOICE_ISSUED },
  WAIT: { name: '待开票', status: INVOICE_WAITING },
  WITHDRAWN: { name: '已撤销', status: INVOICE_WITHDRAWN },
}

const isSeller = ({ me }: Call, { order }: Application) => order.shop.memberId === me.id

/**
 * Finds the application by the id in the path for its buyer, for the member behind the shop, or
 * for somebody who oversees them. An unknown id and a forbidden one end in the same refusal, so
 * the answer does not tell them apart. Seeing is wider than issuing, which the update route checks
 * on top.
 */
function applicationOf(call: Call) {
  const { me } = call
  const application = found(
    call.world.invoices.applications.find(({ id }) => id === call.id()),
    '发票申请',
  )
  const { memberId, shop } = application.order
  const mayLook = [memberId, shop.memberId].includes(me.id) || call.oversees(asPerson(memberId), shop)
  return found(mayLook ? application : undefined, '发票申请')
}

/** The applications of the buyer, or those on what somebody has sold in a role, the latest first. */
function listed(call: Call) {
  // No role, or "member", means the buyer's side. Any other role needs both the caller's own shop
  // and a shop of exactly that role.
  const role = call.text('role')
  const asBuyer = ['', 'member'].includes(role)
  return call.world.invoices.applications
    .filter(one => (asBuyer ? one.order.memberId === call.me.id : isSeller(call, one) && one.order.shop.role === role))
    .sort((one, other) => +other.createTime - +one.createTime)
}

/**
 * An application without an amount of its own takes what is paid for the order now, so nothing
 * counts as returned. With an amount of 10000 and 8000 still paid, billAmount is 100 and
 * returnedAmount is 20.
 */
function fields({ world }: Call, { id, order, status, createTime, issueTime, amount = paidFor(order) }: Application) {
  const buyer = world.people.byId(order.memberId)
  return {
    billId: id,
    billStatus: status,
    billAmount: amount / 100,
    returnedAmount: (amount - paidFor(order)) / 100,
    createTime: timeText(createTime),
    updateTime: issueTime ? timeText(issueTime) : '',
    orderInfo: {
      orderId: order.id,
      billOrderId: order.bill.billOrderId,
      orderSn: order.sn,
      createTime: timeText(order.createTime),
      userPhoto: buyer.icon,
      userName: buyer.nickname,
    },
  }
}

/**
 * The names added to orderInfo here are what the list route searches. Contents kept on the
 * application win over those worked out from its order.
 */
function row(call: Call, application: Application): InvoiceApplyRow {
  const { orderInfo, ...shared } = fields(call, application)
  const { names, count } = application.contents ?? contents(application.order)
  return {
    ...shared,
    id: application.id,
    billStatusCh: statusNames[application.status],
    orderInfo: { ...orderInfo, productNames: names, itemCounts: count },
  }
}

function detail(call: Call): InvoiceApply {
  const application = applicationOf(call)
  const { billHeader, billType, billInfo, billReceiverEmail } = application.header
  return {
    ...fields(call, application),
    billHeader,
    billType,
    billInfo,
    billReceiverEmail,
    billContent: application.content,
    productNames: (application.contents ?? contents(application.order)).names,
    orderItemCounts: 1,
  }
}

export const invoiceRoutes: Routes = {
  'GET /mall/user/bills': call => {
    // The id is looked for among the caller's own headers, so somebody else's id gives an empty
    // list. Without an id they are all returned.
    const billId = call.number('billId')
    const own = call.world.invoices.of(call.me)
    return billId ? own.filter(header => header.billId === billId) : own
  },
  'POST /mall/user/bill/add': ({ world, me, body }) => {
    world.invoices.save(me, body)
    return 1
  },
  'PUT /mall/user/bill/del/:id': call => {
    call.world.invoices.remove(call.me, call.id())
    return 1
  },

  'PUT /mall/order/apply/bill': ({ world, me, body }) => world.invoices.apply(me, body).id,
  'GET /mall/order/apply/bill/detail/:id': detail,
  'PUT /mall/order/apply/bill/del/:id': call => {
    call.world.invoices.withdraw(call.me, applicationOf(call))
    return 1
  },
  'POST /mall/order/apply/bill/update/:id': call => {
    const application = applicationOf(call)
    // Overseers and the buyer get through the lookup above, but issuing is for the shop's own
    // member.
    if (!isSeller(call, application)) throw new Refused('没有权限')
    const { billAmount, billStatus } = call.body
    if (application.status === INVOICE_ISSUED) checkRead(billStatus, INVOICE_ISSUED, '该发票已开具，请刷新后查看')
    const due = paidFor(application.order)
    // The amount that the seller read is compared with what is paid now, because a refund may have
    // changed it since. An application that is already issued skips this comparison.
    if (application.status === INVOICE_WAITING)
      checkRead(billAmount && cents(billAmount), due, `开票金额已变为￥${yuan(due)}，请核对后再开票`)
    call.world.invoices.issue(application, String(call.body.billContent ?? ''))
    return 1
  },
  'GET /mall/order/apply/bill/list': call => {
    // An unknown or missing tab leaves the status undefined, which lets applications of each
    // status through.
    const status = tabs[call.text('selectType')]?.status
    const rows = listed(call)
      .filter(one => status === undefined || one.status === status)
      .map(one => row(call, one))
    // The search needs the product and buyer names, which exist only once the rows are built. It
    // runs before paging, so that pages are cut from the matches.
    return call.page(
      rows.filter(({ orderInfo }) =>
        matches(call.text('keywords'), orderInfo.orderSn, orderInfo.productNames, orderInfo.userName),
      ),
    )
  },
  'GET /mall/order/bill/status/select': call =>
    Object.entries(tabs).map(([value, { name, status }]): SelectOption => ({
      name,
      value,
      count: listed(call).filter(one => one.status === status).length,
    })),
}
