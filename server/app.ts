/**
 * The platform's server in small: one world in memory, answering as the real one does.
 * A web-standard request handler, so that it runs under Node, inside Vite and inside a test.
 */
import { Hono } from 'hono'
import { compress } from 'hono/compress'
import { checkLength, readBody } from './body'
import { Call, type Routes } from './kit'
import { Refused, expired } from './refused'
import { createSampleWorld } from './samples'
import type { World, WorldOptions } from './world'
import { routes } from './routes'

interface LoggedRequest {
  method: string
  path: string
  query: Record<string, string>
  body: any
  token: string
}

/** What a test can make the server do to calls whose path begins with a given text. */
interface Fault {
  delay?: number
  /** A page that only reads is told that the server is in trouble. */
  refuse?: string
  expire?: boolean
  drop?: boolean
  /** How many calls it meets; all of them when absent. */
  times?: number
}

interface ServerOptions extends WorldOptions {
  /** Keeps what was asked, for tests. */
  keepsLog?: boolean
}

export interface PlatformServer {
  fetch(request: Request): Response | Promise<Response>
  world: World
  /** Empty unless it is kept. */
  log: LoggedRequest[]
  faults: Map<string, Fault>
}

const parameters = /:(\w+)/g

export function createServer({ keepsLog, ...options }: ServerOptions = {}): PlatformServer {
  const world = createSampleWorld(options)
  const log: LoggedRequest[] = []
  const faults = new Map<string, Fault>()
  const app = new Hono<{ Variables: { body: unknown } }>()

  app.use('/mall/*', compress())
  app.use('/mall/*', async (context, next) => {
    const { path, method } = context.req
    const body = await readBody(context.req.raw)
    context.set('body', body ?? (path.startsWith('/mall/oss/') ? context.req.raw : {}))
    const query = context.req.query()
    for (const [key, value] of Object.entries(query)) checkLength(path, key, value)
    if (keepsLog) log.push({ method, path, query, body, token: context.req.header('authorization') ?? '' })

    const [prefix, fault] = [...faults].find(([prefix]) => path.startsWith(prefix)) ?? []
    if (prefix && fault) {
      if (fault.times !== undefined && --fault.times <= 0) faults.delete(prefix)
      if (fault.delay) await new Promise(resolve => setTimeout(resolve, fault.delay))
      if (fault.drop) return new Response(new ReadableStream({ start: stream => stream.error('dropped') }))
      if (fault.expire) throw expired()
      if (fault.refuse !== undefined) throw new Refused(fault.refuse, method === 'GET' ? 503 : 500)
    }
    await next()
  })

  // The first route that fits answers, and "/del/attribute" fits "/del/:id" too: those without parameters go first.
  const isOpen = (key: string) => Number(key.includes(':'))
  for (const [key, answer] of Object.entries(routes as Routes).sort(([one], [other]) => isOpen(one) - isOpen(other))) {
    const [method, path] = key.split(' ')
    const names = [...path.matchAll(parameters)].map(match => match[1])
    app.on(method, path, async context => {
      const request = context.req
      const url = new URL(request.url)
      const given = Object.fromEntries(names.map(name => [name, request.param(name) ?? '']))
      const token = (request.header('authorization') ?? '').replace(/^Bearer /, '')
      const member = world.people.byToken(token)
      const body = context.get('body')
      world.serviceOrders.passTime()
      const data = await answer(new Call(world, member, given, url.searchParams, body, url.origin, token))
      return data instanceof Response ? data : context.json({ code: 200, message: '操作成功', data: data ?? null })
    })
  }

  app.notFound(context =>
    context.req.path.startsWith('/mall/')
      ? context.json({ code: 501, message: `服务未开通：${context.req.method} ${context.req.path}` })
      : context.text('Not found', 404),
  )
  app.onError((error, context) => {
    if (error instanceof Refused) return context.json({ code: error.code, message: error.message, data: error.data })
    console.error(error)
    // A list where a text belongs, nothing where something has to be, or a text that is no JSON or no time.
    const isUnreadable = [TypeError, SyntaxError, RangeError].some(kind => error instanceof kind)
    if (isUnreadable && context.req.method !== 'GET')
      return context.json({ code: 400, message: '提交的内容格式不正确' })
    return context.json({ code: 503, message: '服务器开小差了，请稍候再试' })
  })

  return { fetch: request => app.fetch(request), world, log, faults }
}
