/** Logging in and out, proving a phone, and confirming the logins of other devices. */
import { always, asking, get, loading, post, put, toasting } from '../core/operation'
import type { AppleLogin, DeviceLocation, LoginRecord, PasswordLogin, WeixinLogin } from '../types/account'
import type { PageResult } from '../types/request'
import type { CheckCode, LoginResult } from '../types/user'

export const pwdLogin = (form: PasswordLogin) => post<LoginResult>('/mall/login/byPass', form, loading)
export const smsLogin = (form: { phone: string; smsCode: string; shareCode?: string }) =>
  post<LoginResult>('/mall/login/bySms', form, loading)
export const wxLogin = (form: WeixinLogin) => post<LoginResult>('/mall/login/weixin', form, loading)
export const appleLogin = (form: AppleLogin) => post<LoginResult>('/mall/login/apple', form, loading)
/** Empty while no member is bound to the provider's account. */
export const thirdIsFirstLogin = (openId: string) =>
  post<Record<string, unknown> | null>('/mall/login/third/isFirstLogin', { openId }, { ...loading, ...asking })
/** `text` is a JSON text without any token or authorization code. */
export const sendLogMessage = (text: string) => post('/mall/message/sendLog', text, { ...loading, ...asking })

export const getCheckCode = (deviceNo: string) => get<CheckCode>('/mall/checkcode', { deviceNo: always(deviceNo) })
export const getSmsCode = (phone: string, checkCode: string, deviceNo: string) =>
  get<number>('/mall/smscode', {
    phone: always(phone),
    checkCode: always(checkCode),
    deviceNo: always(deviceNo),
  })
export const checkSmsCode = (form: { phone: string; smsCode: string }) =>
  post('/mall/check/smscode', form, { ...loading, ...asking })

export const updatePhone = (form: { phone: string; smsCode: string; checkCode: string }) =>
  put('/mall/user/update/phone', form)
export const updatePwd = (form: { passwordNew: string; smsCode: string }) =>
  post('/mall/user/updatePassword', form, { ...loading, ...toasting })
export const userAccountTrash = () => post('/mall/login/destroyed', undefined, { ...loading, ...toasting })

export const addDeviceLoc = (location: DeviceLocation) => post('/mall/login/device/loc/add', location, asking)

/** `random` is the token that a login QR code carries. */
export const scaned = (random: string) => get<number>('/mall/qrcode/scan', { random: always(random) })
export const scanedPcLogin = (random: string) => get<number>('/mall/login/web/qrcode/scan', { random: always(random) })
/** `loginFrom`: 1 the web administration, 2 the mall on a computer. */
export const webAuth = (random: string, loginFrom: 1 | 2) =>
  get<number>('/mall/qrcode/user', { random: always(random), loginFrom }, loading)
export const loginLog = (pageNum: number, pageSize: number) =>
  get<PageResult<LoginRecord>>('/mall/user/login/log', { pageNum: always(pageNum), pageSize: always(pageSize) })
