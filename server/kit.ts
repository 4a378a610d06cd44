/** What the routes of every area are written with. */
import type { PageResult } from '../src/types/request'
import type { RoleName } from '../src/types/user'
import { timeText } from './format'
import { Refused, expired } from './refused'
import type { Member } from './world/people'
import type { World } from './world'
import type { Owned } from './world/roles'

/** One call as its route sees it. */
export class Call {
  constructor(
    readonly world: World,
    /** Who asks, by the token alone; absent for a visitor. */
    readonly member: Member | undefined,
    readonly path: Record<string, string>,
    readonly query: URLSearchParams,
    readonly body: any,
    readonly origin: string,
    /** The login by which he asks. */
    readonly token: string,
  ) {}

  /** Who asks, where only a user with a living login may. */
  get me(): Member {
    if (!this.member) throw expired()
    return this.member
  }

  text(key: string) {
    const value = this.query.get(key) ?? ''
    return value === 'undefined' || value === 'null' ? '' : value.trim()
  }

  /** A number of the query, or undefined where it has none. */
  number(key: string) {
    const value = this.text(key)
    return value === '' || Number.isNaN(Number(value)) ? undefined : Number(value)
  }

  id(key = 'id') {
    return Number(this.path[key])
  }

  /** Whether a time lies in the asked range; a bare end date includes that day. */
  within(time: Date) {
    const [start, end, text] = [this.text('startTime'), this.text('endTime'), timeText(time)]
    return text >= start && (!end || text.slice(0, end.length) <= end)
  }

  has(...roles: RoleName[]) {
    return !!this.member && roles.some(role => this.member!.roles.includes(role))
  }

  /**
   * Whether the user looks after one of these, as an administrator of the platform or of the base that belongs to the
   * role.
   */
  oversees(...owned: (Owned | undefined)[]) {
    const { member, world } = this
    return !!member && owned.some(one => one && world.oversight.oversees(member, one))
  }

  /** Whether the user may change it, and so sees it however it stands. */
  keeps(owned: Owned) {
    return this.member?.id === owned.memberId || this.oversees(owned)
  }

  /** Ends the call unless the user may decide on what somebody owns or has sold, and another has applied for. */
  judge(owner: Owned | undefined, applicantId?: number) {
    if (this.world.oversight.mayJudge(this.me, owner, applicantId)) return
    const isOwn = [owner?.memberId, applicantId].includes(this.me.id)
    throw new Refused(isOwn ? '不能处理与自己有关的申请，请由其他管理员处理' : '没有权限')
  }

  /** Ends the call unless the user holds one of the roles. */
  need(...roles: RoleName[]) {
    const { me } = this
    if (!this.has(...roles)) throw new Refused('没有权限')
    return me
  }

  /** The asked page of a list; `pageNum` counts from 1. */
  page<T>(rows: T[], pageSize = this.number('pageSize') ?? 10, pageNum = this.number('pageNum') ?? 1): PageResult<T> {
    const size = Math.min(Math.max(pageSize, 1), 200)
    const first = (Math.max(pageNum, 1) - 1) * size
    return {
      list: rows.slice(first, first + size),
      total: rows.length,
      totalPage: Math.ceil(rows.length / size),
      pageSize: size,
    }
  }
  /** The same with each row as `view` shows it; those of other pages are not worked out. */
  pageOf<T, Row>(rows: T[], view: (row: T) => Row, ...asked: [pageSize?: number, pageNum?: number]): PageResult<Row> {
    const { list, ...page } = this.page(rows, ...asked)
    return { ...page, list: list.map(row => view(row)) }
  }
}

/** `METHOD /path/:parameter` → what answers it; the result becomes the `data` of the reply. */
export type Routes = Record<`${'GET' | 'POST' | 'PUT' | 'DELETE'} /${string}`, (call: Call) => unknown>
