/** The proof of another provider that its user agreed to log in here. */
export interface OutsideAuthorization {
  openid: string
  authResult: string
}

/** What a first login through another provider adds, to bind the account to a phone. */
interface PhoneProof {
  phone?: string
  smsCode?: string
  /** Of who has recommended the app to a newcomer. */
  shareCode?: string
}

export interface PasswordLogin {
  phone: string
  password: string
  smsCode: string
  checkCode: string
  username: string
  cid: string
}

export interface WeixinLogin extends OutsideAuthorization, PhoneProof {
  cid: string
  nickName?: string
  avatarUrl?: string
  gender?: number
}

export interface AppleLogin extends OutsideAuthorization, PhoneProof {
  cid: string
  appleInfo: Record<string, unknown>
}

/** Where the device is, reported after each fix. */
export interface DeviceLocation {
  altitude: number
  latitude: number
  longitude: number
  accuracy: number
  city: string
  country: string
  district: string
  province: string
  street: string
  streetNum: string
  /** JSON text of all that the phone answered. */
  remarks: string
  /** The push client id, where the device has one. */
  device_no: string | null
}

export interface LoginRecord {
  memberId: number
  icon: string
  nickname: string
  /** The phone number that logged in. */
  username: string
  loc: string
  createTime: string
}
