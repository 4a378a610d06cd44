/**
 * From the arguments of a server operation to its request. In a query record a plain value is written
 * when it is set (not null, false, 0 or empty); the functions below mark the values that follow another rule.
 */
import { ajaxRequest, type Reply, type RequestOptions } from './request'

type Value = string | number | boolean | null | undefined
class Written {
  constructor(readonly text: string) {}
}
export type Query = Record<string, Value | Written>

const written = (value: Value) => new Written(String(value ?? ''))

/** Some queries begin with `1=1`, so that they are never empty. */
export const opening = { 1: 1 }

/** Written even when unset, then as an empty value. */
export const always = written
/** Written unless absent or null: 0 and the empty text count. */
export const present = (value: Value) => (value === null || value === undefined ? undefined : written(value))
/** Written only for a number above 0. */
export const positive = (value: Value) => (Number(value) > 0 ? written(value) : undefined)
/** 1 asks for the tied records only; 0, false and "" for all of them; anything else does not ask. */
export const checkFlag = (value: Value) =>
  value === 1 || value === '1' ? written(1) : value === 0 || value === false || value === '' ? written(0) : undefined

/** A path with its parameters, each encoded as one segment: at`/mall/bill/${id}`. */
export const at = (parts: TemplateStringsArray, ...values: Value[]) =>
  String.raw({ raw: parts }, ...values.map(value => encodeURIComponent(String(value ?? ''))))

function withQuery(path: string, query: Query = {}, callersText = '') {
  const parts = Object.entries(query).flatMap(([key, value]) => {
    if (value instanceof Written) return `${key}=${encodeURIComponent(value.text)}`
    return value ? `${key}=${encodeURIComponent(value)}` : []
  })
  if (callersText) parts.push(callersText)
  return parts.length ? `${path}?${parts.join('&')}` : path
}

interface CallOptions extends Partial<Omit<RequestOptions, 'url' | 'method' | 'data'>> {
  query?: Query
  /** Further query text, already encoded by the caller. */
  paramUrl?: string
}
/** For calls that change nothing that a page shows, though they are no GET. */
export const asking = { asks: true } satisfies CallOptions
export const loading = { showLoading: true } satisfies CallOptions
export const toasting = { successToast: true } satisfies CallOptions

const call =
  (method: RequestOptions['method']) =>
  <T = number>(path: string, data?: unknown, { query, paramUrl, ...options }: CallOptions = {}): Promise<Reply<T>> =>
    ajaxRequest<T>({ ...(options as RequestOptions<T>), url: withQuery(path, query, paramUrl), method, data })

export const post = call('POST')
export const put = call('PUT')
export const del = call('DELETE')
export const get = <T>(path: string, query?: Query, options?: Omit<CallOptions, 'query'>) =>
  call('GET')<T>(path, undefined, { ...options, query })
