/** Calls to a local server, as the tests of its areas make them. */
import { expect } from 'vitest'
import type { PlatformServer } from './app'
import type { Member } from './world/people'

type Method = 'GET' | 'POST' | 'PUT'

export function callsTo(server: PlatformServer) {
  async function send(member: Member | undefined, method: Method, path: string, body?: unknown) {
    const Authorization = member ? `Bearer ${server.world.people.token(member)}` : ''
    const headers = { 'Content-Type': 'application/json', Authorization }
    const request = new Request(`http://server${path}`, { method, headers, body: body ? JSON.stringify(body) : null })
    return (await server.fetch(request)).json() as Promise<{ code: number; message: string; data: any }>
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
      expect([404, 500], call[2]).toContain(code)
      return message
    },
  }
}
