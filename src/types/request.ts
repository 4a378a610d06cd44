/** The envelope in which the server answers every call. */
export interface ApiResponse<T = unknown> {
  code: number
  status?: number
  message?: string
  data?: T
}

/** One page of a longer list. */
export interface PageResult<T> {
  list: T[]
  total: number
  totalPage: number
  pageSize: number
}

/** What the user orders: sent again with the same key, it is answered with the order that stands. */
export interface Keyed {
  orderKey?: string
}
