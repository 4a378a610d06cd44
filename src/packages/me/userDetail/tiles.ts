/** What can be opened about a user, by administrators and by workmen who have served him. */
import type { PageUrl } from '../../../core/pages'
import { UserType } from '../../../types/user'

export interface UserTile {
  /** As the overview of a registration names what it holds. */
  type: string
  text: string
  icon: string
  url: PageUrl
  /** How its states are called, where nobody audits it: not done, done, on its way. */
  states?: string[]
  /** For whom there is such a record; without it, only who holds the role "admin" sees the tile, for everybody. */
  types?: UserType[]
  /** The query keys beside those that all records take. */
  query?: (userId: number) => Record<string, unknown>
}

const picture = (name: string) => `/static/drawable-xxhdpi/${name}.png`
const { admin, regionAdmin, business, seller, designer, workman, vip, merchant } = UserType
const members = [regionAdmin, admin, business, seller, designer, workman, vip, merchant]
const without = (...types: UserType[]) => members.filter(type => !types.includes(type))

// One line a tile.
// prettier-ignore
const notes: UserTile = { type: 'INFOUSER', text: '信息维护', icon: '/static/me/70-1.png', url: '/packages/me/workerEditUserInfo/workerEditUserInfo', types: members, query: userId => ({ userId }) }

// prettier-ignore
export const administratorTiles: UserTile[] = [
  notes,
  { type: 'BASIC', text: '基本信息', icon: picture('adminCenter/6'), url: '/packages/me/registerInfo/basicInfo/basicInfo', types: members },
  { type: 'REAL', text: '实名信息', icon: '/static/me/63.png', url: '/packages/me/realIdentify/realIdentify', types: members },
  { type: 'SHOP', text: '店铺信息', icon: picture('brandCenter/wodedianpu'), url: '/packages/me/myShop/myShop', types: [business, merchant] },
  { type: 'EXPER', text: '资质经验', icon: picture('workerCenter/17'), url: '/packages/me/registerInfo/experienceInfo/experienceInfo', types: [designer, workman] },
  { type: 'BANK', text: '结算账户', icon: picture('adminCenter/5'), url: '/packages/me/registerInfo/bankInfo/bankInfo', types: members },
  { type: 'CONTRACT', text: '合同/协议', icon: picture('workerCenter/20'), url: '/packages/me/registerInfo/contractInfo/contractInfo', states: ['未签署', '已签署', '待签署'], types: without(vip) },
  { type: 'LABOR', text: '接单签约', icon: picture('workerCenter/03'), url: '/packages/me/registerInfo/laborDispatch/laborDispatch', states: ['未签约', '已签约', '签约中'], types: members },
  { type: 'FEE', text: '费用信息', icon: picture('workerCenter/25'), url: '/packages/me/registerInfo/depositInfo/depositInfo', states: ['未缴纳', '已缴纳', '待缴纳'], types: members },
  { type: 'QUALI', text: '公司信息', icon: picture('workerCenter/07'), url: '/packages/me/myCompany/myCompany', types: without(vip) },
  { type: 'BRAND', text: '品牌信息', icon: picture('brandCenter/wodepinpai'), url: '/packages/me/myBrand/myBrand', types: without(vip, merchant) },
  { type: 'BILLWATER', text: '收益', icon: picture('workerCenter/26'), url: '/packages/me/profitMenu/profitMenu', types: members, query: memberId => ({ memberId, role: 'admin' }) },
  { type: 'PROFITWATER', text: '待出账', icon: '/static/me/61.png', url: '/packages/me/historicalIncomeDetails/historicalIncomeDetails', query: memberId => ({ memberId, type: 'order' }) },
]

// prettier-ignore
export const servingTiles: UserTile[] = [
  notes,
  { type: 'HISTORYSERVICE', text: '历史服务', icon: picture('workerCenter/01'), url: '/packages/service/acceptanceList/acceptanceList', query: userId => ({ title: '已完成', userId }) },
  { type: 'FINISHEDBUY', text: '已购商品', icon: picture('brandCenter/shangpingguanli'), url: '/packages/me/userBuyWorkerCart/userBuyWorkerCart', query: userId => ({ userId }) },
]
