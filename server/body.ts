/** Reads what a call sends, so that its route meets no content that it cannot use. */
import { Refused } from './refused'

const maximumLength = 1_000_000
const unreadable = () => new Refused('提交的内容格式不正确', 400)

/** A record of a body refuses the call that takes it for a text or a number. */
const record = Object.create(Object.prototype, {
  toString: {
    value() {
      throw unreadable()
    },
  },
}) as object

/** The parsed JSON; undefined for files, which stay in the request, and where nothing was sent. */
export async function readBody(request: Request): Promise<object | undefined> {
  if (request.method === 'GET' || request.headers.get('content-type')?.startsWith('multipart/')) return undefined
  if (Number(request.headers.get('content-length')) > maximumLength) throw new Refused('提交的内容太长', 413)
  const text = await request.text()
  if (!text) return undefined
  let body: unknown
  try {
    body = JSON.parse(text, (_, value: unknown) =>
      value && typeof value === 'object' && !Array.isArray(value) ? Object.setPrototypeOf(value, record) : value,
    )
  } catch {
    throw unreadable()
  }
  if (!body || typeof body !== 'object') throw unreadable()
  return body
}
