/** The QR codes by which people find a promoter, or the app itself. */
import type { Routes } from '../kit'
import { Refused } from '../refused'
import { qrPicture } from '../qr'
import { promoterOf } from '../world/roles'

export const shareCodeRoutes: Routes = {
  'GET /mall/user/share/qrcode': ({ world, me, origin }) => {
    const userShareCode = world.people.shareCode(me)
    // The code is fetched once and used for both the text and the picture, so the two agree.
    return { userShareCode, qrcode: qrPicture(`${origin}/#/pages/login/login?shareCode=${userShareCode}`) }
  },
  'GET /mall/user/seller/qrcode': call => {
    // `adminId` wins over `memberId`, and with neither the user asks about himself. Whoever
    // `promoterOf` does not find is refused, because the address below needs his `sellerId`.
    const id = call.number('adminId') ?? call.number('memberId')
    const promoter = promoterOf(call.world.people, id ?? call.me.id)
    if (!promoter) throw new Refused('该用户不是创客')
    const query = `sellerId=${promoter.roleIds.sellerId}&memberId=${promoter.id}`
    return { qrcode: qrPicture(`${call.origin}/#/packages/service/workerShowcase/workerShowcase?${query}`) }
  },
}
