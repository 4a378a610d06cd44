/** How the parts of an application are called, and where each is filled in. */
import type { PageUrl } from '../../../core/pages'
import { type RegisterItem, registerItemsOf } from '../../../types/onboarding'
import { roleOfType, type UserType } from '../../../types/user'

/**
 * The table below has to hold one of these for every RegisterItem, so a new code doesn't compile
 * until it has its texts and page.
 */
interface Item {
  title: string
  describe: string
  url: PageUrl
}

// One line an item.
// prettier-ignore
const items: Record<RegisterItem, Item> = {
  BASIC: { title: '基本信息', describe: '填写入驻的区域、个人基本信息', url: '/packages/me/registerInfo/basicInfo/basicInfo' },
  REAL: { title: '实名信息', describe: '填写实名认证信息', url: '/packages/me/realIdentify/realIdentify' },
  SHOP: { title: '店铺信息', describe: '填写商品店铺信息', url: '/packages/me/registerInfo/shopInfo/shopInfo' },
  SERVICESHOP: { title: '店铺信息', describe: '填写服务店铺信息', url: '/packages/me/registerInfo/serviceShopInfo/serviceShopInfo' },
  EXPER: { title: '资质经验', describe: '填写个人的资质经验、特长', url: '/packages/me/registerInfo/experienceInfo/experienceInfo' },
  BANK: { title: '结算账户', describe: '填写银行卡号信息，用于收益结算', url: '/packages/me/registerInfo/bankInfo/bankInfo' },
  CONTRACT: { title: '合同/协议须知', describe: '在线签署合同/协议', url: '/packages/me/registerInfo/contractInfo/contractInfo' },
  LEARN: { title: '规则学习', describe: '按要求必须完成所有规则的学习', url: '/packages/me/registerInfo/rulesInfo/rulesInfo' },
  LABOR: { title: '签约管理', describe: '支付渠道的签约', url: '/packages/me/registerInfo/laborDispatch/laborDispatch' },
  DEPOSIT: { title: '费用信息', describe: '缴费及记录信息', url: '/packages/me/registerInfo/depositInfo/depositInfo' },
}

/**
 * The role decides which parts are asked for and in what order; a type without a role gets the
 * parts of a member. Each code is joined with its entry into a new object, so the shared table
 * stays untouched: BASIC becomes code BASIC with 基本信息, its description and its page.
 */
export const itemsOf = (userType: UserType) =>
  registerItemsOf(roleOfType(userType) ?? 'member').map(code => ({ code, ...items[code] }))
