/** The files of one upload component, and what has become of each. */
import { computed, reactive, ref, watch } from 'vue'
import { uploadFile, type StoredFile, type UploadOptions } from '../../core/upload'
import { Refusal } from '../../core/request'
import { toast } from '../../platform/prompts'
import type { UploadItem } from '../../types/uploads'
import { newId } from '../../utils/ids'

interface Options extends UploadOptions {
  action: string
  count: number
  files: UploadItem[]
  autoUpload: boolean
  /** Which stored files the next one takes the place of: all, or only those that were there before this visit. */
  replace?: 'all' | 'former'
  param: string
  beforeUpload?: (param: string) => void
}
interface Listeners {
  /** All uploads that were under way have ended. */
  ended: () => void
  success: (reply: StoredFile, index: number) => void
  fail: (message: string) => void
}

export function useRows(options: Options, listeners: Listeners) {
  const rows = ref<UploadItem[]>([])
  /** The chosen files by the id of their row, until they are stored. */
  const chosen = new Map<string, File>()
  /** Small copies of the pictures that were added here, which their tiles show before and after they are stored. */
  const previews = reactive(new Map<string, string>())
  const underWay = new Set<Promise<void>>()
  /** The ids of what was added here. */
  const own = new Set<string>()
  const find = (id: string) => rows.value.find(row => row.id === id)
  /** Forgets a chosen file with its picture; the address of a stored one stays as it is. */
  function release({ id, url }: Pick<UploadItem, 'id' | 'url'>) {
    chosen.delete(id)
    URL.revokeObjectURL(url)
  }

  /** Whether a stored file goes once a new one is stored. */
  const isReplaced = ({ id, status }: UploadItem) =>
    status === 'success' && (options.replace === 'all' || (options.replace === 'former' && !own.has(id)))
  const yields = (row: UploadItem) => row.status === 'fail' || isReplaced(row)
  const room = computed(() => options.count - rows.value.filter(row => !yields(row)).length)

  /** Takes over a row that the page has kept. Its file is gone, so what was still being sent then has failed. */
  const adopt = (row: UploadItem): UploadItem => {
    const interrupted = row.status === 'pending' || row.status === 'uploading'
    return { ...row, id: newId(), status: interrupted ? 'fail' : row.status }
  }
  // The page's list takes the place of all rows but those still on their way, of which it may not know.
  watch(
    () => options.files,
    given => {
      const known = given.map(row => find(row.id) ?? adopt(row))
      rows.value = [...known, ...rows.value.filter(row => row.status === 'uploading' && !known.includes(row))]
    },
    { immediate: true },
  )

  /** Adds files as far as there is room; each takes the place of one that failed, if any. */
  function add(files: File[], type: UploadItem['type']) {
    for (const file of files.slice(0, Math.max(0, room.value))) {
      const [id, url] = [newId(), URL.createObjectURL(file)]
      const failed = rows.value.findIndex(({ status }) => status === 'fail')
      const place = failed < 0 ? rows.value.length : failed
      rows.value.splice(place, 1, { id, name: file.name, url, type, progress: 0, status: 'pending' }).forEach(release)
      chosen.set(id, file)
      own.add(id)
    }
    if (options.autoUpload) void upload()
  }

  /** Sends every waiting file. */
  async function upload() {
    if (!options.action) return toast('暂无请求地址')
    const waiting = rows.value.filter(({ status }) => status === 'pending')
    if (!waiting.length) return
    options.beforeUpload?.(options.param)
    waiting.forEach(row => {
      const sending = send(row).finally(() => underWay.delete(sending))
      underWay.add(sending)
    })
    await Promise.all(underWay)
    listeners.ended()
  }

  async function send({ id, type, url }: UploadItem) {
    const change = (news: Partial<UploadItem>) => Object.assign(find(id) ?? {}, news)
    change({ status: 'uploading' })
    try {
      const onProgress = (progress: number) => change({ progress })
      const onSmall = (address: string) => previews.set(id, address)
      const reply = await uploadFile(chosen.get(id)!, { ...options, fileType: type, onProgress, onSmall })
      if (reply instanceof Refusal) throw reply
      rows.value = rows.value.filter(row => !isReplaced(row))
      change({ url: reply.data, status: 'success', response: reply })
      release({ id, url })
      listeners.success(
        reply,
        rows.value.findIndex(row => row.id === id),
      )
    } catch (error) {
      change({ status: 'fail' })
      listeners.fail((error as Error | Refusal).message ?? '')
    }
  }
  /** Nobody takes his picture again because the line was bad: what failed is sent once more. */
  function sendAgain(row: UploadItem) {
    row.status = 'pending'
    return upload()
  }
  const canSendAgain = ({ id, status }: UploadItem) => status === 'fail' && chosen.has(id)

  function remove(row: UploadItem) {
    rows.value = rows.value.filter(({ id }) => id !== row.id)
    release(row)
  }
  return { rows, previews, room, add, upload, canSendAgain, sendAgain, remove }
}
