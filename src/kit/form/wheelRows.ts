import { reactive, shallowRef } from 'vue'
import { payload } from '../../core/outcome'
import { usePage } from '../../core/page'
import type { Reply } from '../../core/request'

/** What the wheel of a `picker` field offers. As long as it has not arrived, whoever opens the wheel asks for it again. */
export function useWheelRows<Row extends object>(ask: () => Promise<Reply<Row[]>>) {
  const list = shallowRef<Row[]>([])
  const load = async () => {
    if (!list.value.length) list.value = (await payload(ask())) ?? []
  }
  usePage({ onShow: load })
  return reactive({ list, load })
}
