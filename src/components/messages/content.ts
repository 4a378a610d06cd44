/** What the text of a message carries: words, or one payload between `<tag>` and `</tag>`. */
import type { ChatTag } from '../../types/messages'
import { piPeienjoySrc } from '../../utils/emoji'

export interface Content {
  /** Absent for plain words. */
  tag?: ChatTag
  /** The words; with pictures or labels what stands before them. */
  text: string
  /** The payload's parts. */
  parts: string[]
}

const tags: ChatTag[] = ['images', 'tags', 'shareProducts', 'enjoy', 'order']

export const writeContent = (tag: ChatTag, ...parts: (string | number)[]) => `<${tag}>${parts.join()}</${tag}>`

/** Words that only look like a tag stay words. */
export function readContent(content: string): Content {
  const plain = { text: content, parts: [] }
  const tag = tags.find(tag => content.includes(`<${tag}>`) && content.split(`<${tag}>`)[1].includes(`</${tag}>`))
  if (!tag) return plain
  const [text, rest] = content.split(`<${tag}>`)
  const parts = rest.split(`</${tag}>`)[0].split(',')
  const isKnown = tag === 'enjoy' ? !!piPeienjoySrc(parts[0]) : tag !== 'order' || parts.length === 2
  return isKnown ? { tag, text, parts } : plain
}

const names: Partial<Record<ChatTag, string>> = { images: '[图片]', order: '[订单]', shareProducts: '[商品]' }

/** One line for a list of talks: a picture for an emoji, otherwise words. */
export function contentSummary(content: string): { emoji?: string; text: string } {
  const { tag, text, parts } = readContent(content)
  if (tag === 'enjoy') return { emoji: piPeienjoySrc(parts[0]), text: '' }
  if (tag === 'tags') return { text: parts.join(' ') }
  return { text: (tag && names[tag]) ?? text }
}
