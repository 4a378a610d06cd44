import { copy } from './clipboard'
import { modalConfirm, toast } from './prompts'

/** Hands a number to the phone, which asks before it dials. What can't dial shows the number. */
export function makePhoneCall(number: string) {
  const dialled = number.replace(/[^\d+*-]/g, '')
  if (!dialled) return toast('没有可拨打的号码')
  if (navigator.maxTouchPoints) return void (location.href = `tel:${dialled}`)
  const question = { title: number, content: '请用手机拨打', confirmText: '复制号码', cancelText: '关闭' }
  modalConfirm(question).then(
    () => copy(number),
    () => {},
  )
}
