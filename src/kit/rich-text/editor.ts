/** The engine of the text editor, set up for what the app writes: HTML that any reader shows the same way. */
import Quill, { Parchment, Range, type QuillOptions } from 'quill'
import { BlockEmbed } from 'quill/blots/block.js'
import Image from 'quill/formats/image.js'
import Clipboard from 'quill/modules/clipboard.js'
import 'quill/dist/quill.core.css'
import { cleanHtml } from '../../utils/html'

const { Scope, StyleAttributor } = Parchment

class Divider extends BlockEmbed {
  static blotName = 'divider'
  static tagName = 'HR'
}

class Picture extends Image {
  static create(address: string) {
    const picture = super.create(address) as HTMLImageElement
    picture.alt = '图像'
    picture.style.cssText = 'max-width: 100%; height: auto'
    return picture
  }
}

class Film extends BlockEmbed {
  static blotName = 'video'
  static tagName = 'VIDEO'
  static create(address: string) {
    const film = super.create() as HTMLVideoElement
    Object.assign(film, { src: address, controls: true })
    return film
  }
  static value = (film: HTMLVideoElement) => film.getAttribute('src')
}

/** Whatever comes in, loaded or pasted, comes through here. */
class CleanClipboard extends Clipboard {
  protected convertHTML(html: string) {
    return super.convertHTML(cleanHtml(html))
  }
}

Quill.register(
  {
    'formats/align': new StyleAttributor('align', 'text-align', {
      scope: Scope.BLOCK,
      whitelist: ['left', 'center', 'right', 'justify'],
    }),
    'formats/direction': new StyleAttributor('direction', 'direction', { scope: Scope.BLOCK, whitelist: ['rtl'] }),
    'formats/size': new StyleAttributor('size', 'font-size', { scope: Scope.INLINE }),
    'formats/divider': Divider,
    'formats/image': Picture,
    'formats/video': Film,
    'modules/clipboard': CleanClipboard,
  },
  true,
)

export const createEditor = (place: HTMLElement, options: QuillOptions, addPictures: (files: File[]) => void) =>
  new Quill(place, {
    ...options,
    modules: {
      table: true,
      history: { userOnly: true },
      uploader: {
        mimetypes: ['image/png', 'image/jpeg', 'image/gif', 'image/webp'],
        handler: (_: Range, files: File[]) => addPictures(files),
      },
    },
  })

export function load(editor: Quill, html: string) {
  editor.setContents(editor.clipboard.convert({ html }), 'silent')
  editor.history.clear()
  // Whoever inserts something without having put the cursor anywhere adds it at the end.
  editor.selection.savedRange = new Range(editor.getLength() - 1)
}

/** Puts a picture at the cursor, without calling the user back from another field. */
export function insertPicture(editor: Quill, address: string) {
  const { index } = editor.selection.savedRange
  editor.insertEmbed(index, 'image', address, 'user')
  if (editor.hasFocus()) editor.setSelection(index + 1)
  else editor.selection.savedRange = new Range(index + 1)
}

/** The text as other readers understand it; nothing for an empty one. */
export function written(editor: Quill) {
  if (editor.getLength() <= 1) return ''
  const copy = editor.root.cloneNode(true) as HTMLElement
  copy.querySelectorAll('.ql-ui').forEach(mark => mark.remove())
  copy.querySelectorAll('ol').forEach(nest)
  copy.querySelectorAll<HTMLElement>('[class*=ql-indent]').forEach(line => {
    line.style.paddingLeft = `${levelOf(line) * 2}em`
  })
  const texts = document.createTreeWalker(copy, NodeFilter.SHOW_TEXT)
  while (texts.nextNode()) {
    const text = texts.currentNode as Text
    text.data = text.data.replace(/ (?= )/g, '\u00a0')
  }
  return cleanHtml(copy.innerHTML)
}

const levelOf = (line: Element) => Number(/ql-indent-(\d)/.exec(line.className)?.[1] ?? 0)

/** The engine keeps all items of whatever kind and level in one flat list. */
function nest(flat: HTMLOListElement) {
  const open: HTMLElement[] = []
  for (const item of [...flat.children] as HTMLElement[]) {
    const level = levelOf(item)
    const kind = item.dataset.list === 'ordered' ? 'ol' : 'ul'
    open.splice(level + 1)
    if (open[level]?.localName !== kind) open.splice(level)
    while (open.length <= level) {
      const list = document.createElement(open.length === level ? kind : 'ul')
      const parent = open.at(-1)
      if (parent) (parent.lastElementChild ?? parent.appendChild(document.createElement('li'))).append(list)
      else flat.before(list)
      open.push(list)
    }
    if (!item.dataset.list?.includes('checked')) delete item.dataset.list
    item.className = ''
    open[level].append(item)
  }
  flat.remove()
}
