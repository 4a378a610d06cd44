import { reactive, shallowRef } from 'vue'
import { payload } from '../../core/outcome'
import { usePage } from '../../core/page'
import type { Reply } from '../../core/request'

/** What the wheel of a `picker` field offers, or the tags of an `options` field. */
export function useWheelRows<Row extends object>(ask: () => Promise<Reply<Row[]>>) {
  const list = shallowRef<Row[]>([])
  usePage({
    async onShow() {
      if (!list.value.length) list.value = (await payload(ask())) ?? []
    },
  })
  return reactive({ list })
}
