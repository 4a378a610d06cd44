import type { ApiResponse } from '../types/request'
import { currentAsker, nowAnswered } from './asker'
import { noteChange } from './changes'
import { changedBy, topScreen, type Screen } from './stack'
import { toast } from '../platform/prompts'
import { storage } from '../platform/storage'
import { baseUrl } from '../platform/settings'
import { formatDate } from '../utils/dates'
import { parseJson } from '../utils/json'

export interface RequestOptions<T = unknown> {
  /** Path under the base URL, its query already written. */
  url: string
  method?: 'GET' | 'POST' | 'PUT' | 'DELETE'
  data?: unknown
  header?: Record<string, string>
  timeout?: number
  /** Raise the page-wide loading mask while the call runs. */
  showLoading?: boolean
  /** On success, show the server's message. */
  successToast?: boolean
  /** Whether that message blocks touches while it shows. */
  mask?: boolean
  /** The call is no GET, and yet changes nothing that a page shows. */
  asks?: boolean
  /** Whoever asks tells of a failure himself. */
  quiet?: boolean
  /** On success, note the time of the call under the storage key `syncTime`. */
  syncTime?: boolean
  success?: (payload: T) => void
  fail?: (error: unknown) => void
  complete?: () => void
}

/** The server said no: the whole envelope, as a refused call hands it back. */
export class Refusal implements ApiResponse {
  readonly code: number
  readonly status?: number
  readonly message?: string
  /** What some refusals say besides, such as what is still missing. */
  readonly data?: unknown
  constructor(envelope: Partial<ApiResponse> | undefined) {
    this.code = Number(envelope?.code ?? 0)
    this.status = envelope?.status
    this.message = envelope?.message
    this.data = envelope?.data
  }
  /** What was to be done with a record can't be done any more: it has moved on since it was read. */
  get isOutdated() {
    return typeof this.data === 'object' && !!this.data && 'state' in this.data
  }
  /** The server is in trouble, and may well answer when it is asked again. */
  get isPassing() {
    return this.code > 501
  }
}

export type Reply<T> = T | Refusal

/** What the request function needs of the login state; `session.ts` hands it in. */
interface Session {
  token(): string
  setLoading(loading: boolean): void
  /** The login has expired. `asked`: the user still looks at the page that made the call. */
  expired(asked: boolean): void
}

let session: Session = { token: () => '', setLoading: () => {}, expired: () => {} }
export const connectSession = (with_: Session) => void (session = with_)
export const sessionToken = () => session.token()
/** Ends the login of a refused call. A late answer to a call of an earlier login says nothing about the present one. */
export function expire(sentToken: string, asker: Screen | undefined) {
  if (sentToken === session.token()) session.expired(asker === topScreen.value)
}

/** `index.html` sends the first tab's calls before this script has loaded. Each answer is used once. */
const { firstCalls = {} } = globalThis as { firstCalls?: Record<string, Promise<unknown>> }

/** What the server answers, or what the user is told when it does not. */
async function ask<T>({ url, method, data, header, timeout = 30000 }: RequestOptions<T>, token: string) {
  const { [url]: first } = firstCalls
  delete firstCalls[url]
  const body = JSON.stringify(data)
  const headers = {
    ...(body && { 'Content-Type': 'application/json' }),
    ...(token && { Authorization: token }),
    ...header,
  }
  const limit = new AbortController()
  const { signal } = limit
  const timer = setTimeout(() => limit.abort(), timeout)
  try {
    const envelope = (await first) ?? (await (await fetch(baseUrl() + url, { method, headers, body, signal })).json())
    // Something in between may have answered, such as the login page of a Wi-Fi.
    if (envelope.code === undefined) throw envelope
    return envelope as Partial<ApiResponse<T>>
  } catch {
    return signal.aborted ? '请求超时' : '网络异常，请稍候再试'
  } finally {
    clearTimeout(timer)
  }
}

/**
 * Performs one server call: resolves with the payload or a `Refusal`, rejects when no answer came or the login ended.
 * The user is told of a failure, unless it is that of a page which only wanted to read and which he has left.
 */
export async function ajaxRequest<T>(options: RequestOptions<T>): Promise<Reply<T>> {
  const { url, method = 'GET', showLoading = false } = options
  if (!url) throw '无效请求路径'
  const token = session.token()
  const { screen = topScreen.value, again } = currentAsker()
  const tell: typeof toast = (...message) => {
    if (!options.quiet && (method !== 'GET' || screen === topScreen.value)) toast(...message)
  }
  screen?.missing.delete(url)
  const miss = () => method === 'GET' && again && screen?.missing.set(url, again)
  if (showLoading) session.setLoading(true)
  try {
    const answer = await ask(options, token)
    if (showLoading) session.setLoading(false)
    if (typeof answer === 'string') {
      tell(answer)
      options.fail?.(answer)
      throw answer
    }
    // The login has ended meanwhile: what was meant for it must not make its user look logged in.
    if (token && method === 'GET' && token !== session.token()) throw '登录已变更'
    const settled = settle(options, answer, token, screen, tell)
    if (settled instanceof Refusal) {
      miss()
      // What cannot be read any more still stands in the list that has led to it.
      if (method === 'GET' && !settled.isPassing) noteChange()
    }
    return settled
  } catch (error) {
    miss()
    throw error
  } finally {
    nowAnswered({ screen, again })
    if (method !== 'GET' && !options.asks) {
      // After a refusal too: mostly it means that the page shows something out of date.
      noteChange()
      setTimeout(() => changedBy(screen))
    }
    options.complete?.()
  }
}

/** Waits for a file of the app that a call needs, and goes on for who has asked: the call is still that of his page. */
export async function fetched<T>(name: string, file: Promise<T>): Promise<T> {
  const { screen = topScreen.value, again } = currentAsker()
  screen?.missing.delete(name)
  try {
    return await file
  } catch (error) {
    if (again) screen?.missing.set(name, again)
    if (screen === topScreen.value) toast('网络异常，请稍候再试')
    throw error
  } finally {
    nowAnswered({ screen, again })
  }
}

function settle<T>(
  options: RequestOptions<T>,
  envelope: Partial<ApiResponse<T>>,
  sentToken: string,
  screen: Screen | undefined,
  tell: typeof toast,
) {
  if (Number(envelope.code) === 401) {
    if (screen) screen.needsLogin ??= true
    expire(sentToken, screen)
    throw '登录过期'
  }
  if (Number(envelope.code) !== 200 || (envelope.status && Number(envelope.status) !== 200)) {
    tell(envelope.message || '网络异常')
    return new Refusal(envelope)
  }
  if (screen) screen.needsLogin = false
  if (options.successToast && envelope.message) toast(envelope.message, 800, options.mask ?? true)
  if (options.syncTime) {
    const times = parseJson<Record<string, string>>(storage.get('syncTime'), {})
    storage.set('syncTime', JSON.stringify({ ...times, [options.url]: formatDate(new Date()) }))
  }
  const payload = envelope.data as T
  options.success?.(payload)
  return payload
}
