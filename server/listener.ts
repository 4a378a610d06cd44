/** The local server as Node runs it: app, sample pictures and platform on one address. */
import { randomBytes } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { extname, join, normalize } from 'node:path'
import { fileURLToPath } from 'node:url'
import { getRequestListener } from '@hono/node-server'
import { createServer, type PlatformServer } from './app'
import { picturesFolder } from './world/pictureSamples'

const root = fileURLToPath(new URL('..', import.meta.url))

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.png': 'image/png',
  '.gif': 'image/gif',
  '.svg': 'image/svg+xml',
  '.webp': 'image/webp',
  '.jpg': 'image/jpeg',
  '.woff2': 'font/woff2',
  '.ttf': 'font/ttf',
  '.pfb': 'application/octet-stream',
  '.bcmap': 'application/octet-stream',
  '.wasm': 'application/wasm',
}

/** A file of a built folder or of the sample pictures; text goes out compressed. */
function file(dist: string, path: string, acceptsGzip: boolean): Response | undefined {
  const [folder, name] = path.startsWith('/pictures/') ? [picturesFolder, path.slice(10)] : [join(root, dist), path]
  const place = normalize(join(folder, name === '/' ? 'index.html' : decodeURIComponent(name)))
  const type = types[extname(place)]
  if (!type || !place.startsWith(folder) || !existsSync(place)) return undefined
  const headers: Record<string, string> = {
    'content-type': type,
    // The build names its files by their content; all others may change.
    'cache-control': path.startsWith('/assets/') ? 'max-age=31536000, immutable' : 'max-age=600',
  }
  if (type.startsWith('text/html')) headers['cache-control'] = 'no-cache'
  const body = new Blob([new Uint8Array(readFileSync(place))]).stream()
  if (!acceptsGzip || !type.startsWith('text/')) return new Response(body, { headers })
  return new Response(body.pipeThrough(new CompressionStream('gzip')), {
    headers: { ...headers, 'content-encoding': 'gzip' },
  })
}

/** Files come from the first of the folders that has them; what is no file is asked of the platform. */
export const serve = (server: PlatformServer, folders = ['dist']) =>
  getRequestListener(
    request => {
      const { pathname } = new URL(request.url)
      if (request.method !== 'GET') return server.fetch(request)
      const acceptsGzip = request.headers.get('accept-encoding')?.includes('gzip') ?? false
      for (const folder of folders) {
        const found = file(folder, pathname, acceptsGzip)
        if (found) return found
      }
      return server.fetch(request)
    },
    // With a Response of the listener's own, what `Response.json` makes would be none.
    { overrideGlobalObjects: false },
  )

/** Kept beside the project, so that logins outlive a restart. */
function sessionKey() {
  const place = join(root, '.cache', 'session-key')
  if (!existsSync(place)) {
    mkdirSync(join(root, '.cache'), { recursive: true })
    writeFileSync(place, randomBytes(24).toString('hex'), { mode: 0o600 })
  }
  return readFileSync(place, 'utf8')
}

export const createListener = () =>
  serve(createServer({ sessionKey: sessionKey(), sendSms: (phone, text) => console.log(`短信 → ${phone}：${text}`) }))
