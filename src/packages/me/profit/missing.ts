import type { Component } from 'vue'
import ICard from '~icons/ph/credit-card-duotone'
import IIdentity from '~icons/ph/identification-card-duotone'
import ISign from '~icons/ph/note-pencil-duotone'
import type { PageUrl } from '../../../core/pages'

/** What a member needs before earnings are paid out to him, and where he supplies it. */
export interface Missing {
  key: string
  icon: Component
  text: string
  note: string
  url: PageUrl
}
const needed: Missing[] = [
  {
    key: 'REAL',
    icon: IIdentity,
    text: '实名信息',
    note: '填写实名认证信息',
    url: '/packages/me/realIdentify/realIdentify',
  },
  {
    key: 'BANK',
    icon: ICard,
    text: '结算账户',
    note: '填写银行卡号信息，用于收益结算',
    url: '/packages/me/registerInfo/bankInfo/bankInfo',
  },
  {
    key: 'LABOR',
    icon: ISign,
    text: '接单签约',
    note: '个人在线接单，需要完成签约流程',
    url: '/packages/me/registerInfo/laborDispatch/laborDispatch',
  },
]
/** What of it a refused withdrawal names. */
export const missingOf = (data: unknown) =>
  needed.filter(({ key }) => Array.isArray(data) && data.some(entry => entry?.key === key))
