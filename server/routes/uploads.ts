/** The file store: members put files in, everybody may look at them. */
import type { Call, Routes } from '../kit'
import { Refused } from '../refused'
import { maximumSize } from '../world/uploads'

/**
 * Gives back the path under which `show` serves the file. A request without a `content-length`
 * counts as endless, so it is refused with 413 like one that is too large.
 */
async function store({ me, body, world }: Call) {
  const request: Request = body
  // Refused before it is read.
  if (!me || Number(request.headers.get('content-length') ?? Infinity) > maximumSize) throw new Refused('文件太大', 413)
  // A body that is no form leaves `form` undefined and ends in the 400 below, as does a `file`
  // field that holds mere text.
  const form = await request.formData().catch(() => undefined)
  const file = form?.get('file')
  if (!(file instanceof File)) throw new Refused('请选择文件', 400)
  const name = world.uploads.store(new Uint8Array(await file.arrayBuffer()), form?.get('fileType') === 'audio')
  if (!name) throw new Refused('不支持这种文件', 415)
  return `/mall/oss/${name}`
}

/** A whole file, or the asked part of it, without which phones play no film. */
function show({ path, body, world }: Call) {
  const file = world.uploads.get(path.name)
  if (!file) return new Response('Not found', { status: 404 })
  const { content, type } = file
  const headers = {
    'content-type': type,
    'x-content-type-options': 'nosniff',
    'cache-control': 'max-age=31536000, immutable',
    'accept-ranges': 'bytes',
  }
  // Of 1000 bytes, `bytes=0-99` gives 0 to 99, `bytes=900-` gives 900 to 999, and `bytes=-100` the
  // last hundred, also 900 to 999. A header of another shape gets the whole file.
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec((body as Request).headers.get('range') ?? '') ?? []
  if (!from && !to) return new Response(content, { headers })
  const first = from ? Number(from) : Math.max(0, content.length - Number(to))
  const last = from && to ? Math.min(Number(to), content.length - 1) : content.length - 1
  // `bytes=1000-` of 1000 bytes makes `first` 1000 and `last` 999: nothing is left to send, and
  // the 416 tells the size instead.
  const range = first > last ? `bytes */${content.length}` : `bytes ${first}-${last}/${content.length}`
  return new Response(first > last ? null : content.subarray(first, last + 1), {
    status: first > last ? 416 : 206,
    headers: { ...headers, 'content-range': range },
  })
}

export const uploadRoutes: Routes = {
  'POST /mall/oss/upload': store,
  'GET /mall/oss/:name': show,
}
