import type { Routes } from '../kit'

export const invoiceRoutes: Routes = {
  'GET /mall/user/bills': call => {
    const billId = call.number('billId')
    const { invoices } = call.world
    return billId ? [invoices.headerOf(call.me, billId)] : invoices.of(call.me)
  },
  'POST /mall/user/bill/add': ({ world, me, body }) => {
    world.invoices.save(me, body)
    return 1
  },
  'PUT /mall/user/bill/del/:id': call => {
    call.world.invoices.remove(call.me, call.id())
    return 1
  },
}
