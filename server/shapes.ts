/** Reads what forms send: a record must hold nothing on which a list that shows it would break. */
import type { KeyValue } from '../src/types/options'
import type { UploadItem } from '../src/types/uploads'
import { Refused } from './refused'

const unreadable = () => new Refused('提交的内容格式不正确', 400)

/** A text, a number or nothing, as it was sent. */
export function plain<Value>(sent: Value): Value {
  if (sent && typeof sent === 'object') throw unreadable()
  return sent
}

/** What somebody has to write or to show. */
export function words(sent: unknown, refusal: string) {
  if (!String(sent ?? '').trim()) throw new Refused(refusal)
  return String(sent)
}

/** The named texts of a body, each of them required unless it ends with "?". */
export function texts<Name extends string>(body: Record<string, unknown>, ...names: (Name | `${Name}?`)[]) {
  const read = names.map(name => {
    const key = name.replace('?', '')
    const text = String(body[key] ?? '').trim()
    if (!text && key === name) throw new Refused('请完善信息后再提交')
    return [key, text]
  })
  return Object.fromEntries(read) as Record<Name, string>
}

export const isMobile = (sent: unknown) => /^1\d{10}$/.test(String(sent))

/** What some fields hold as JSON text. */
export function parsed(sent: unknown): unknown {
  if (typeof sent !== 'string') return sent
  try {
    return JSON.parse(sent || 'null')
  } catch {
    throw unreadable()
  }
}

function rowsOf<Row extends object>(sent: unknown): Row[] {
  const rows = sent ?? []
  if (!Array.isArray(rows) || rows.some(row => !row || typeof row !== 'object')) throw unreadable()
  return rows
}
/** Rows of which each value is plain. */
export function plainRows<Row extends object>(sent: unknown) {
  const rows = rowsOf<Row>(sent)
  for (const row of rows) Object.values(row).forEach(plain)
  return rows
}

/** Attributes, which come as a list or as its JSON text. */
export const keyValues = (sent: unknown) =>
  rowsOf<KeyValue>(parsed(sent)).map(({ key, value }) => ({ key: String(key), value: String(value) }))

/** The files of a form, each with the address at which it is stored. */
export function checkFiles(sent: unknown) {
  for (const { response, ...file } of rowsOf<UploadItem>(sent)) {
    plainRows([file])
    plain(response?.data)
  }
}
