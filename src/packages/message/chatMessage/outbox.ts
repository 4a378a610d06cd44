/** Pictures on their way into a talk. One that did not arrive waits there, to be sent again or taken back. */
import { writeContent } from '../../../components/messages/content'
import { payload } from '../../../core/outcome'
import { uploadFile } from '../../../core/upload'
import type { Talk } from './talks'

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

export function useOutbox(
  { pictures }: Talk,
  send: (content: string) => Promise<boolean>,
  reload: () => Promise<unknown>,
) {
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
  return { add, post, drop }
}
