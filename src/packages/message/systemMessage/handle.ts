/** Where the user handles what a notice of the platform is about. */
import type { PageUrl } from '../../../core/pages'
import type { SystemMessageType, SystemNotice } from '../../../types/messages'
import { VerifyStatus } from '../../../types/options'
import { UserType } from '../../../types/user'

interface Target {
  url: PageUrl
  params?: Record<string, unknown>
}
const me = (page: string, params?: Target['params']) => ({ url: `/packages/me/${page}` as PageUrl, params })
const typeOf = (role?: string) => UserType[role as keyof typeof UserType]
const own = (page: string, role = 'business') => me(`${page}/${page}`, { role })

const applyFlows = JSON.stringify([
  { name: '已提交', step: 1, desc: '请等待审核' },
  { name: '审核中', step: 2, desc: '我们将在1-7个工作日内完成审核，请耐心等待' },
  { name: '未通过', step: 4, desc: '请核实信息的正确性' },
])

const targets: Record<SystemMessageType, (rel?: string) => Target | undefined> = {
  BANK: (rel = 'business') => me('registerInfo/bankInfo/bankInfo', { userType: typeOf(rel), role: rel }),
  SERVICE_PUBLISH: () => own('releaseManage', 'workman'),
  LOCAL_SERVICE_PUBLISH: () => ({ url: '/packages/service/localhsotUpManage/localhsotUpManage' }),
  ROLE_REGISTER: rel => me('registerInfo/registerInfo', { userType: typeOf(rel), role: rel, applyFlows }),
  MEMBER_REAL: () => own('realIdentify'),
  BRAND: () => own('myBrand'),
  DESIGNER_WORKMAN: () => undefined,
  ARTISAN_WORKMAN: (rel = 'workman') => me('registerInfo/experienceInfo/experienceInfo', { userType: typeOf(rel) }),
  // The desk begins with what is on sale, and what was refused is not.
  PRODUCT_PUBLISH: () =>
    me('goodsReleaseManage/goodsReleaseManage', { role: 'business', verifyStatus: VerifyStatus.VERIFY_FAILED }),
  SHOP: () => own('myShop'),
  QUALIFICATION: () => own('myCompany'),
  COLLEGE_ARTICLE: () => own('post'),
  ENROLL: () => me('activityAdmin/activityAdmin'),
  DEPOSIT_MANUAL: rel => own('deposit', rel),
  MEMBER_LIVE: () => own('liveBroadcast'),
}

export const handlingOf = ({ messageType, rel }: SystemNotice) =>
  messageType === 'info' ? undefined : targets[messageType]?.(rel)
