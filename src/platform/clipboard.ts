import { showSuccessToast } from 'vant'
import { isPhone } from './phone'

export async function copy(text: string, message = '复制成功', duration = 800) {
  try {
    if (isPhone) await (await import('@capacitor/clipboard')).Clipboard.write({ string: text })
    else if (navigator.clipboard) await navigator.clipboard.writeText(text)
    else copyBySelection(text)
    showSuccessToast({ message, duration })
  } catch {
    // The clipboard refused; the user sees that nothing was copied.
  }
}

/** Browsers offer their clipboard on secure pages only. */
function copyBySelection(text: string) {
  const field = document.body.appendChild(Object.assign(document.createElement('textarea'), { value: text }))
  field.select()
  const copied = document.execCommand('copy')
  field.remove()
  if (!copied) throw new Error('no clipboard')
}
