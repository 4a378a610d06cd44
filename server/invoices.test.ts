import { expect, test } from 'vitest'
import { createSampleWorld } from './samples'
import { pictureNamed } from './world/pictures'

test('an order is invoiced once by each supplier, and nobody reads or issues what is not his', () => {
  const { people, suppliedInvoices } = createSampleWorld()
  const [promoter, brand, admin] = ['03', '06', '09'].map(end => people.byPhone(`138000000${end}`)!.roleIds)
  const { issue, waiting, headerOf, issued, byId } = suppliedInvoices
  const bankId = headerOf(brand.businessId)!.bankId!
  const send = (supplier: number, sns: string[], bank = bankId) =>
    issue(supplier, brand.businessId, bank, sns, pictureNamed('papers/invoice'))
  const sn = waiting(promoter.sellerId, brand.businessId)[0].supplies[0].sn
  send(promoter.sellerId, [sn])
  expect(() => send(promoter.sellerId, [sn])).toThrow('所选订单不能开票')
  expect(() => send(admin.adminId, [sn], bankId + 1)).toThrow('开票信息已变更')
  send(admin.adminId, [sn])
  expect(() => byId(issued[0].id, promoter.sellerId)).toThrow()
  send(promoter.sellerId, [])
  expect(waiting(promoter.sellerId, brand.businessId)).toEqual([])
})
