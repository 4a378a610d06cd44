/** Where the user handles what a notice of the platform is about. */
import type { PageUrl } from '../../../core/pages'
import type { SystemMessageType, SystemNotice } from '../../../types/messages'
import { appliedRoles } from '../../../types/onboarding'
import { isServing, UserType } from '../../../types/user'

interface Target {
  url: PageUrl
  params?: Record<string, unknown>
}
type Way = (notice: SystemNotice) => Target | undefined
const me = (page: string, params?: Target['params']) => ({ url: `/packages/me/${page}` as PageUrl, params })
const typeOf = (role?: string) => UserType[role as keyof typeof UserType]
const own = (page: string, role = 'business') => me(`${page}/${page}`, { role })
/** The desk on which the user keeps such records, with just this one on it. */
const onDesk =
  (page: string, role?: string): Way =>
  ({ relName }) =>
    me(`${page}/${page}`, { ...(role && { role }), keywords: relName })

const applyFlows = JSON.stringify([
  { name: '已提交', step: 1, desc: '请等待审核' },
  { name: '审核中', step: 2, desc: '我们将在1-7个工作日内完成审核，请耐心等待' },
  { name: '未通过', step: 4, desc: '请核实信息的正确性' },
])

const targets: Record<SystemMessageType, Way> = {
  BANK: ({ rel = 'business', relId }) =>
    me('registerInfo/bankInfo/bankInfo', { userType: typeOf(rel), role: rel, bankId: relId }),
  SERVICE_PUBLISH: notice => onDesk('releaseManage', notice.rel ?? 'workman')(notice),
  LOCAL_SERVICE_PUBLISH: () => ({ url: '/packages/service/localhsotUpManage/localhsotUpManage' }),
  // Nobody applies to be an administrator: what was refused there, the platform alone can change.
  ROLE_REGISTER: ({ rel }) =>
    appliedRoles.some(role => role === rel)
      ? me('registerInfo/registerInfo', { userType: typeOf(rel), role: rel, applyFlows })
      : undefined,
  MEMBER_REAL: () => own('realIdentify'),
  BRAND: onDesk('myBrand', 'business'),
  DESIGNER_WORKMAN: () => undefined,
  ARTISAN_WORKMAN: ({ rel = 'workman' }) => me('registerInfo/experienceInfo/experienceInfo', { userType: typeOf(rel) }),
  PRODUCT_PUBLISH: onDesk('goodsReleaseManage', 'business'),
  // A local merchant has one shop, and no desk for it.
  SHOP: notice =>
    isServing(notice.rel)
      ? me('registerInfo/serviceShopInfo/serviceShopInfo', { userType: typeOf(notice.rel) })
      : onDesk('myShop', 'business')(notice),
  QUALIFICATION: onDesk('myCompany', 'business'),
  COLLEGE_ARTICLE: ({ rel: role, relId: articleId }) =>
    articleId ? me('addPost/addPost', { articleId, role, userType: typeOf(role) }) : own('post', role),
  ENROLL: onDesk('activityAdmin'),
  DEPOSIT_MANUAL: ({ rel }) => own('deposit', rel),
  MEMBER_LIVE: () => own('liveBroadcast'),
}

export const handlingOf = (notice: SystemNotice) =>
  notice.messageType === 'info' ? undefined : targets[notice.messageType]?.(notice)
