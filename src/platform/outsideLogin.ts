/** Logging in with the account of another provider. */
import type { OutsideAuthorization } from '../types/account'
import { isPhone, phone } from './phone'
import { openPanel } from './panel'
import { Memory } from './storage'

export type Provider = 'weixin' | 'apple'

export const providers = async (): Promise<string[]> =>
  isPhone ? (await phone.outsideProviders()).providers : ['weixin', 'apple']

interface Grant {
  proof: OutsideAuthorization
  /** What a browser's panel has told of its user. */
  user?: Record<string, unknown>
}
const granted = new Memory<Provider, Grant>()
function keep(provider: Provider, proof: OutsideAuthorization, user?: Record<string, unknown>) {
  granted.set(provider, { proof, user })
  return proof
}

/** The provider's proof that its user agreed; rejects with words for the user when he did not. */
export async function authorize(provider: Provider): Promise<OutsideAuthorization> {
  if (isPhone) return keep(provider, await phone.outsideLogin({ provider }))
  const answer = await openPanel<OutsideAuthorization & { nickName: string }>(
    `/authorize?provider=${provider}`,
    provider === 'apple' ? 'Apple 登录' : '微信登录',
  )
  if (!answer) throw new Error('已取消授权')
  const { openid, authResult, ...user } = answer
  return keep(provider, { openid, authResult }, user)
}

/** The proof that the user gave a moment ago, or a new one. */
export const authorization = async (provider: Provider) => granted.get(provider)?.proof ?? authorize(provider)

/** What the provider tells about its user, once he has agreed. */
export const outsideUser = async (provider: Provider) =>
  isPhone ? phone.outsideUser({ provider }) : (granted.get(provider)?.user ?? {})
