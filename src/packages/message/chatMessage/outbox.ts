/** What is written in a talk, and pictures on their way into it. What did not arrive waits there, also for who comes back later. */
import { ref } from 'vue'
import { writeContent } from '../../../components/chat/content'
import { payload, useBusy } from '../../../core/outcome'
import { uploadFile } from '../../../core/upload'

export interface Outgoing {
  file: File
  /** Of the file on the phone. */
  url: string
  /** How much has gone up, in percent. */
  progress: number
  failed: boolean
  /** Where the server keeps it. */
  stored?: string
}

const nothing = () => ({ text: ref(''), pictures: ref<Outgoing[]>([]), sending: useBusy() })
const unsent = new Map<string, ReturnType<typeof nothing>>()
export function unsentOf(talk: string) {
  const known = unsent.get(talk) ?? nothing()
  unsent.set(talk, known)
  return known
}

export function useOutbox(talk: string, send: (content: string) => Promise<boolean>, reload: () => Promise<unknown>) {
  const { pictures } = unsentOf(talk)

  async function post(picture: Outgoing) {
    picture.failed = false
    const onProgress = (percent: number) => void (picture.progress = percent)
    picture.stored ??= (await payload(uploadFile(picture.file, { fileType: 'image', onProgress })))?.data
    picture.failed = !picture.stored || !(await send(writeContent('images', picture.stored)))
    if (picture.failed) return
    // It makes room for the message that it has become.
    await reload()
    drop(picture)
  }
  function add(file: File) {
    pictures.value.unshift({ file, url: URL.createObjectURL(file), progress: 0, failed: false })
    void post(pictures.value[0])
  }
  function drop(picture: Outgoing) {
    pictures.value = pictures.value.filter(({ url }) => url !== picture.url)
    URL.revokeObjectURL(picture.url)
  }
  return { pictures, add, post, drop }
}
