import { ActionSheet } from 'vant'
import { createApp, h, ref } from 'vue'
import 'vant/es/action-sheet/style'
import { addLayer } from './layers'

interface Looks<Entry extends string> {
  cancelText?: string
  /** Pictures beside the entries. */
  icons?: Record<Entry, string>
  /** Small print above the entries: what they are about. */
  about?: string
  /** The entry that is red. */
  danger?: Entry
}

/** The system's list of actions: resolves with the tapped one, or with nothing when the user leaves. */
export const showActionSheet = <Entry extends string>(
  entries: readonly Entry[],
  { cancelText = '取消', icons, about, danger }: Looks<Entry> = {},
) =>
  new Promise<Entry | undefined>(resolve => {
    const show = ref(false)
    const place = document.body.appendChild(document.createElement('div'))
    const closed = addLayer(() => close())
    const close = (entry?: Entry) => {
      closed()
      show.value = false
      resolve(entry)
    }
    const sheet = createApp(() =>
      h(ActionSheet, {
        show: show.value,
        actions: entries.map(name => ({
          name,
          icon: icons?.[name],
          color: name === danger ? 'var(--red)' : undefined,
        })),
        description: about,
        cancelText,
        onSelect: (_, index) => close(entries[index]),
        'onUpdate:show': open => open || close(),
        onClosed() {
          sheet.unmount()
          place.remove()
        },
      }),
    )
    sheet.mount(place)
    show.value = true
  })
