/** The QR codes by which people find a promoter, or the app itself. */
import type { Routes } from '../kit'
import { Refused, found } from '../refused'
import { qrPicture } from '../qr'

export const shareCodeRoutes: Routes = {
  'GET /mall/user/share/qrcode': ({ me, origin }) => {
    const userShareCode = `S${me.id.toString(36).toUpperCase().padStart(5, '0')}`
    return { userShareCode, qrcode: qrPicture(`${origin}/#/pages/login/login?shareCode=${userShareCode}`) }
  },
  'GET /mall/user/seller/qrcode': call => {
    const id = call.number('adminId') ?? call.number('memberId')
    const seller = found(id === undefined ? call.me : call.world.people.byRoleId(id), '创客')
    const { sellerId } = seller.roleIds
    if (!sellerId) throw new Refused('该用户不是创客')
    const query = `sellerId=${sellerId}&memberId=${seller.id}`
    return { qrcode: qrPicture(`${call.origin}/#/packages/service/workerShowcase/workerShowcase?${query}`) }
  },
}
