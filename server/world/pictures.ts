/** The pictures of the sample world, by folder; the same index always gives the same picture. */
import { existsSync, readdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

export const picturesFolder = fileURLToPath(new URL('../pictures', import.meta.url))

const folders = new Map<string, string[]>()

export function pictures(folder: 'avatars' | 'goods' | 'shops' | 'services' | 'banners' | 'articles' | 'papers') {
  if (!folders.has(folder)) {
    const path = `${picturesFolder}/${folder}`
    const files = existsSync(path) ? readdirSync(path).sort() : []
    folders.set(
      folder,
      files.map(file => `/pictures/${folder}/${file}`),
    )
  }
  return folders.get(folder)!
}

export function picture(folder: Parameters<typeof pictures>[0], index: number) {
  const all = pictures(folder)
  return all.length ? all[index % all.length] : '/static/logo.png'
}

/** The picture that shows a thing, such as "goods/apple"; any of the folder when nobody has drawn it. */
export function pictureNamed(name: string) {
  const [folder] = name.split('/') as [Parameters<typeof pictures>[0]]
  return pictures(folder).find(path => path === `/pictures/${name}.webp`) ?? picture(folder, name.length)
}
