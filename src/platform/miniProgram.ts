import { openPanel } from './panel'
import { isPhone, phone } from './phone'
import { miniProgramId } from './settings'

/**
 * Hands a bill to the mini program, which takes the payment. Being back says nothing about it: the server knows.
 * A browser shows the server's own pay page, which needs to know the login.
 */
export async function openPayPage(billOrderId: number | string, token: string) {
  const path = `pages/pay/pay?orderId=${encodeURIComponent(billOrderId)}`
  if (!isPhone) return void (await openPanel(`/${path}`, '微信支付', token))
  try {
    await phone.openMiniProgram({ id: miniProgramId, path })
  } catch {
    // No WeChat: the bill stays as it is.
  }
}
