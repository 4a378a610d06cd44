/** PDF documents as files of the phone. */
import { pickFiles } from './camera'
import { download, write } from './files'
import { isPhone, phone } from './phone'

/** A document of the user's own; none when he leaves. */
export const pickDocument = async (): Promise<File | undefined> => (await pickFiles('application/pdf'))[0]

/** Keeps a document under its name, and gives the way to open it; rejects what is none. */
export async function saveDocument(url: string, name: string): Promise<() => unknown> {
  const reply = await fetch(url)
  const content = await reply.blob()
  if (!reply.ok || (await content.slice(0, 5).text()) !== '%PDF-') throw new Error(`${reply.status} ${url}`)
  if (isPhone) {
    const path = await write(content, 'Documents', name)
    return () => phone.openDocument({ path })
  }
  const file = new File([content], name, { type: 'application/pdf' })
  download(file)
  return () => window.open(URL.createObjectURL(file))
}
