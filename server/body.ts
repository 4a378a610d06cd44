/** Reads what a call sends, so that its route meets no content that it cannot use. */
import type { ReadableStream } from 'node:stream/web'
import { Refused } from './refused'

/** Of a whole body, in bytes. */
const maximumSize = 1_000_000
const unreadable = () => new Refused('提交的内容格式不正确', 400)
const tooLong = () => new Refused('提交的内容太长', 413)

/** How many characters a text may have: what stands on one line, what somebody writes, and an article with its marks. */
const [line, text, article] = [200, 20_000, 200_000]
/** How many entries a list may have. */
const entries = 2000
const isLine = (key: string) => /(name|title|phone|tel|email|deviceNo|keywords)$/i.test(key)
const articles: Record<string, string> = {
  '/mall/college/add/article': 'content',
  '/mall/service/publish/enroll': 'description',
}

/** Refuses what is too long for its field, before anything works on it. */
export function checkLength(path: string, key: string, value: string) {
  if (value.length > (articles[path] === key ? article : isLine(key) ? line : text)) throw tooLong()
}

/** A record of a body refuses the call that takes it for a text or a number. */
const record = Object.create(Object.prototype, {
  toString: {
    value() {
      throw unreadable()
    },
  },
}) as object

/** The size counts as it arrives: what comes in pieces does not tell it before. */
async function read(request: Request) {
  if (Number(request.headers.get('content-length')) > maximumSize) throw tooLong()
  const pieces: Uint8Array[] = []
  let size = 0
  for await (const piece of (request.body as ReadableStream<Uint8Array> | null) ?? []) {
    size += piece.length
    if (size > maximumSize) throw tooLong()
    pieces.push(piece)
  }
  return Buffer.concat(pieces).toString()
}

/** The parsed JSON; undefined for files, which stay in the request, and where nothing was sent. */
export async function readBody(request: Request): Promise<object | undefined> {
  if (request.method === 'GET' || request.headers.get('content-type')?.startsWith('multipart/')) return undefined
  const sent = await read(request)
  if (!sent) return undefined
  const { pathname } = new URL(request.url)
  let body: unknown
  try {
    body = JSON.parse(sent, (key, value: unknown) => {
      if (typeof value === 'string') checkLength(pathname, key, value)
      if (Array.isArray(value) && value.length > entries) throw tooLong()
      return value && typeof value === 'object' && !Array.isArray(value) ? Object.setPrototypeOf(value, record) : value
    })
  } catch (error) {
    throw error instanceof Refused ? error : unreadable()
  }
  if (!body || typeof body !== 'object') throw unreadable()
  return body
}
