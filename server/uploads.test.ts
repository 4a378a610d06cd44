/*
 * Checks how uploaded files are recognised and served, by calling the server's own `fetch`
 * directly. `upload` packs text into a multipart form and gives the parsed answer, whose `data` is
 * the address that `read` then asks for. Both tests share one server and the login of one member.
 */
import { expect, test } from 'vitest'
import { createServer } from './app'

const { fetch, world } = createServer()
const token = `Bearer ${world.people.token(world.people.byPhone('13800000001')!)}`

async function upload(content: string, fileType = 'image', size?: number) {
  const form = new FormData()
  // Latin-1 makes one byte of each character, where UTF-8 would make two of '\xff' and spoil the
  // signature. Name and type claim HTML in every case, so that only the content can tell.
  form.append('file', new File([Buffer.from(content, 'latin1')], 'photo.html', { type: 'text/html' }))
  form.append('fileType', fileType)
  const { headers, body } = new Response(form)
  const bytes = await new Response(body).arrayBuffer()
  headers.set('authorization', token)
  // The announced length can differ from the real one: six bytes announced as 40,000,000 have to
  // give 413.
  headers.set('content-length', `${size ?? bytes.byteLength}`)
  const reply = await fetch(new Request('http://server/mall/oss/upload', { method: 'POST', headers, body: bytes }))
  return reply.json()
}
const read = (address: string, range = '') => fetch(new Request(`http://server${address}`, { headers: { range } }))

test('a file is what its content says, and is served as nothing else', async () => {
  const cases = [
    ['\xff\xd8\xff\xe0<script>', 'image', 'image/jpeg'],
    ['\0\0\0\x18ftypisom', 'video', 'video/mp4'],
    ['\x1aE\xdf\xa3', 'audio', 'audio/webm'],
    ['%PDF-1.7', 'image', 'application/pdf'],
    ['<svg xmlns="http://www.w3.org/2000/svg">', 'image', undefined],
    ['<html>', 'audio', undefined],
    ['\0\0\0\x18ftypheic', 'image', undefined],
  ] as const
  for (const [content, fileType, type] of cases) {
    const { code, data } = await upload(content, fileType)
    expect(code, content).toBe(type ? 200 : 415)
    if (!type) continue
    const { headers } = await read(data)
    expect(headers.get('content-type')).toBe(type)
    expect(headers.get('x-content-type-options')).toBe('nosniff')
  }
  expect(await upload('GIF89a', 'image', 40_000_000)).toMatchObject({ code: 413 })
})

test('a film can be read in parts', async () => {
  const { data } = await upload('GIF89a0123456789')
  const cases = [
    ['', 200, null, 'GIF89a0123456789'],
    ['bytes=0-3', 206, 'bytes 0-3/16', 'GIF8'],
    ['bytes=10-99', 206, 'bytes 10-15/16', '456789'],
    ['bytes=-4', 206, 'bytes 12-15/16', '6789'],
    ['bytes=16-', 416, 'bytes */16', ''],
  ] as const
  // The content has 16 bytes, so that 'bytes=10-99' ends at 15 and 'bytes=16-' starts past the
  // end.
  for (const [range, status, part, content] of cases) {
    const reply = await read(data, range)
    expect([reply.status, reply.headers.get('content-range'), await reply.text()]).toEqual([status, part, content])
  }
})
