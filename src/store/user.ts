/**
 * Who is logged in, with what the server knows of him. A login survives restarts through the phone's storage.
 *
 * Whatever the app holds, in pages, stores and storage, belongs to one member, its owner. For another one, and once
 * the owner has logged out, it begins anew (`beginAnew`), so that nobody else needs to think of that.
 */
import { defineStore } from 'pinia'
import { appleLogin, pwdLogin, smsLogin, wxLogin } from '../api/account'
import {
  adminBoard,
  businessBoard,
  regionAdminBoard,
  sellerPromotion,
  userAddress,
  userInfo,
  userProfit,
  userStatistic,
  workmanOrder,
} from '../api/profile'
import { answer, payload } from '../core/outcome'
import { Refusal, type Reply } from '../core/request'
import { hasNewOwner, restart } from '../core/stack'
import { removePictures } from '../platform/files'
import { toast } from '../platform/prompts'
import { forgetNotices } from '../platform/push'
import { storage } from '../platform/storage'
import type { BoardEntry, BoardName, RoleBoards } from '../types/boards'
import type { CurrentUser, LoginResult, RoleName, UserAddress, UserCount, UserInfo } from '../types/user'
import { newId } from '../utils/ids'
import { parseJson } from '../utils/json'
import { storedRegion } from './position'
import { authDict } from './roles'

/** The boards of the role centres. */
const boards: { [Name in BoardName]: () => Promise<Reply<RoleBoards[Name]>> } = {
  profit: () => userProfit(),
  promotion: sellerPromotion,
  order: () => workmanOrder(),
  adminBoard,
  regionAdminBoard,
  businessBoard: () => businessBoard(),
}
const boardNames = Object.keys(boards) as BoardName[]
const boardsOf: Record<RoleName, BoardName[]> = {
  member: [],
  vip: ['profit'],
  seller: ['profit', 'promotion'],
  workman: ['profit', 'order'],
  designer: ['profit'],
  business: ['profit', 'businessBoard'],
  merchant: ['profit'],
  regionAdmin: ['profit', 'regionAdminBoard'],
  admin: ['adminBoard'],
  marketAdmin: [],
}

type Boards = { [Name in BoardName]: Partial<RoleBoards[Name]> }
const noBoards = (): Boards => ({
  profit: {},
  promotion: {},
  order: {},
  adminBoard: {},
  regionAdminBoard: {},
  businessBoard: {},
})

const withBadges = (info: UserInfo): CurrentUser => ({
  ...info,
  auths: info.roles.flatMap(role => authDict[role] ?? []),
})

/** By whose code the next newcomer on this phone registers. */
const invitation = () => ({ shareCode: storage.get('shareCode') || undefined })

const stored = <T>(key: string, fallback: T) => parseJson(storage.get(key), fallback)

/** Who is logged in, or was until his login expired. What a visitor has chosen will be his who logs in. */
const storedUser = () => stored<Partial<CurrentUser>>('userInfo', {})

/** The login as the phone knows it. */
function remembered() {
  const info = storedUser()
  // A token counts only as long as its user is stored too.
  const token = info.id ? storage.get('token') : ''
  return {
    token,
    userInfo: token ? info : {},
    userAddress: stored<UserAddress[]>('address', []),
    userCount: stored<Partial<UserCount>>('userCount', {}),
    boards: noBoards(),
  }
}

/** What belongs to the phone, whoever uses it: whether the app was started before, and the district, no street. */
function ofThePhone() {
  const { province, city, district, region } = storedRegion()
  return { launchFlag: 'true', ...(region && { region: JSON.stringify({ province, city, district, region }) }) }
}

/** Nothing stays but what belongs to the phone, and the login of who comes next, if he is known. */
async function beginAnew(next?: Pick<ReturnType<typeof remembered>, 'token' | 'userInfo'>) {
  const kept = { ...ofThePhone(), mark: newId() }
  storage.clear()
  for (const [key, text] of Object.entries(kept)) storage.set(key, text)
  if (next) {
    storage.set('userInfo', JSON.stringify(next.userInfo))
    storage.set('token', next.token)
  }
  storage.close()
  await Promise.allSettled([forgetNotices(!next), removePictures([])])
  return restart()
}

export const useUserStore = defineStore('user', {
  state: remembered,

  getters: {
    /** Whether an id is the user's own, as a member or in one of his roles: nobody follows himself, nor writes to himself. */
    isMe:
      ({ userInfo: { memberId, roleIds } }) =>
      (id?: number) =>
        !!id && [memberId, ...Object.values(roleIds ?? {})].includes(id),
    ownBoardNames: ({ userInfo: { roles = [], hasEarnings } }) =>
      boardNames.filter(
        name => (name === 'profit' && hasEarnings) || roles.some(role => boardsOf[role]?.includes(name)),
      ),
  },

  actions: {
    SET_TOKEN(token: string) {
      this.token = token
      storage.set('token', token)
    },
    SET_USERINFO(info: CurrentUser) {
      this.userInfo = info
      storage.set('userInfo', JSON.stringify(info))
    },
    SET_ADDRESS(addresses: UserAddress[]) {
      this.userAddress = addresses
      storage.set('address', JSON.stringify(addresses))
    },
    SET_USERCOUNT(count: UserCount) {
      this.userCount = count
      storage.set('userCount', JSON.stringify(count))
    },
    SET_USERDATA<Name extends BoardName>({ key, data }: { key: Name; data: RoleBoards[Name] }) {
      if (key in this.boards) this.boards[key] = data as Boards[Name]
    },
    /** Logs out. */
    CLEAR: () => beginAnew(),
    /** The login has ended by itself: its owner goes on where he is once he has logged in again. */
    expire() {
      storage.remove('token')
      this.$patch(state => void Object.assign(state, remembered()))
    },
    /** Another tab of the browser may have logged somebody in or out: this one follows. */
    follow() {
      const now = remembered()
      if (hasNewOwner()) {
        storage.close()
        void restart()
      } else if (now.token !== this.token) this.$patch(state => void Object.assign(state, now))
    },

    async getUserInfo() {
      const info = await payload(userInfo())
      if (!info) return undefined
      const user = withBadges(info)
      this.SET_USERINFO(user)
      return user
    },
    async getUserStatistic() {
      const count = await payload(userStatistic())
      if (count) this.SET_USERCOUNT(count)
      return count
    },
    async getUserAddress() {
      const addresses = await payload(userAddress())
      if (addresses) this.SET_ADDRESS(addresses)
      return addresses
    },

    profit() {
      return this.loadBoard('profit')
    },
    promotion() {
      return this.loadBoard('promotion')
    },
    order() {
      return this.loadBoard('order')
    },
    adminBoard() {
      return this.loadBoard('adminBoard')
    },
    regionAdminBoard() {
      return this.loadBoard('regionAdminBoard')
    },
    businessBoard() {
      return this.loadBoard('businessBoard')
    },
    async loadBoard<Name extends BoardName>(key: Name) {
      const data = await payload(boards[key]())
      if (data) this.SET_USERDATA({ key, data })
      return data
    },

    /** The user, his counters and the boards of his roles; a board that does not answer holds up nothing. */
    async userData(): Promise<BoardEntry[]> {
      await this.getUserInfo()
      await this.getUserStatistic()
      return this.ownBoards()
    },
    async ownBoards() {
      const own = this.ownBoardNames
      const loaded = await Promise.all(own.map(key => this.loadBoard(key)))
      return own.flatMap((key, index) => (loaded[index] ? [{ key, data: loaded[index] } as BoardEntry] : []))
    },

    /** Somebody has recommended the app: the newcomer may look around before he registers through him. */
    invite: (shareCode: string) => storage.set('shareCode', shareCode),
    loginByPwd(form: Parameters<typeof pwdLogin>[0]) {
      return this.enter(pwdLogin(form), '账号或密码错误')
    },
    loginBySms(form: Parameters<typeof smsLogin>[0]) {
      return this.enter(smsLogin({ ...form, ...invitation() }), '登录失败')
    },
    loginByWx(form: Parameters<typeof wxLogin>[0]) {
      return this.enter(wxLogin({ ...form, ...invitation() }), '登录失败')
    },
    loginByApple(form: Parameters<typeof appleLogin>[0]) {
      return this.enter(appleLogin({ ...form, ...invitation() }), '登录失败')
    },
    /**
     * Takes a new login over once its user is known, so that nobody is ever half logged in. Resolves with false when
     * the server refused, with nothing when no answer came, and never where the app begins anew. What else belongs to
     * the user follows by itself.
     */
    async enter(asked: Promise<Reply<LoginResult>>, failure: string) {
      const result = await answer(asked)
      // Without an answer nobody knows whether the login was right.
      if (result === undefined) return undefined
      if (result instanceof Refusal || !result?.tokenHead) {
        toast(failure)
        return false
      }
      const former = this.token
      this.token = `${result.tokenHead} ${result.token}`
      const info = await payload(userInfo())
      if (!info) {
        this.token = former
        return undefined
      }
      const next = { token: this.token, userInfo: withBadges(info) }
      const owner = storedUser().id
      if (owner && owner !== info.id) return beginAnew(next)
      this.SET_USERINFO(next.userInfo)
      this.SET_TOKEN(next.token)
      storage.remove('shareCode')
      void this.getUserStatistic()
      void this.getUserAddress()
      void this.ownBoards()
      return result
    },
  },
})

/** Whether somebody is logged in. */
export const login = () => !!useUserStore().userInfo.id
/** Whether the user holds at least one of the roles. */
export const auth = (roles: RoleName[]) => roles.some(role => useUserStore().userInfo.roles?.includes(role))
export const hasPermission = auth
