/** The login pages of other devices, and the phone's part in them. */
import { readFileSync } from 'node:fs'
import type { Call, Routes } from '../kit'
import { qrPicture } from '../qr'
import { deviceKinds, type DeviceKind } from '../world/tickets'

/**
 * A missing or unknown `type` falls back to 0, so a ticket gets a kind whatever was asked.
 */
const kindOf = (call: Call) => deviceKinds.find(kind => kind === call.number('type')) ?? 0

function scan(call: Call, kind: DeviceKind) {
  call.world.tickets.scan(call.text('random'), kind, call.me)
  return 1
}

export const deviceLoginRoutes: Routes = {
  'GET /pages/login': () =>
    new Response(readFileSync(new URL('../pages/login.html', import.meta.url)), {
      headers: { 'content-type': 'text/html; charset=utf-8' },
    }),
  'POST /pages/login/ticket': call => {
    const type = kindOf(call)
    const value = call.world.tickets.create(type)
    // The picture holds type and value as JSON; the page gets the bare value besides, which the
    // route below takes to tell how the ticket stands.
    return { value, picture: qrPicture(JSON.stringify({ type, value })) }
  },
  'GET /pages/login/ticket': call => {
    // The two answers come from separate fields: somebody can have scanned the ticket while
    // `member` is still unset.
    const { seenBy, member } = call.world.tickets.living(call.text('value'))
    return { scanned: !!seenBy, nickname: member?.nickname }
  },

  'GET /mall/qrcode/scan': call => scan(call, 0),
  'GET /mall/login/web/qrcode/scan': call => scan(call, 2),
  'GET /mall/qrcode/user': call => {
    // A `loginFrom` of 1 stands for kind 0 and everything else for 2, the same two kinds that the
    // scan routes pass.
    call.world.tickets.allow(call.text('random'), call.number('loginFrom') === 1 ? 0 : 2, call.me)
    return 1
  },
}
