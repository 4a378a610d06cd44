/** Calls to a local server, as the tests of its areas make them. */
import { expect } from 'vitest'
import type { PlatformServer } from './app'
import type { Member } from './world/people'

interface Answer {
  code: number
  message: string
  data: any
}

export type Calls = ReturnType<typeof callsTo>

export function callsTo(server: PlatformServer) {
  /** Who asks is a member, or one of his logins by its token; a text goes out as it is. */
  async function send(by: Member | string | undefined, method: string, path: string, body?: unknown): Promise<Answer> {
    const token = typeof by === 'object' ? server.world.people.token(by) : by
    const headers = { 'Content-Type': 'application/json', Authorization: token ? `Bearer ${token}` : '' }
    const text = typeof body === 'string' ? body : JSON.stringify(body)
    const reply = await server.fetch(new Request(`http://server${path}`, { method, headers, body: text }))
    const isPage = !reply.headers.get('content-type')?.includes('json')
    return isPage ? { code: reply.status, message: '', data: await reply.text() } : reply.json()
  }
  return {
    send,
    /** The data of a call that must be accepted. */
    async ask<T = number>(...call: Parameters<typeof send>): Promise<T> {
      const { code, message, data } = await send(...call)
      expect(code, `${call[2]}: ${message}`).toBe(200)
      return data
    },
    /** Expects the platform's "no" and gives its words. */
    async refused(...call: Parameters<typeof send>) {
      const { code, message } = await send(...call)
      expect([404, 500], `${call[2]} ${JSON.stringify(call[3])}`).toContain(code)
      return message
    },
  }
}
