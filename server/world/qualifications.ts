/** What members prove and keep for their roles: registrations, identities, companies, brands, promises and accounts. */
import {
  ApplyFlowStep,
  type BankAccount,
  type BasicInfo,
  type Brand,
  type Company,
  type DictEntry,
  type DictType,
  type ExperienceInfo,
  type PoolBrand,
  type RealIdentity,
} from '../../src/types/onboarding'
import { type KeyValue, VerifyStatus } from '../../src/types/options'
import { roleTable, type RoleName } from '../../src/types/user'
import { now } from '../clock'
import { Refused } from '../refused'
import { idList } from '../lists'
import { createShelf, nextRevision, pictures, type Audited, type Kind } from './audits'
import type { World } from './parts'
import type { Member } from './people'
import { isAdministrator, isForPlatform } from './roles'
import { isWorkman } from './workmen'

type RegistrationData = Pick<BasicInfo, 'nickName' | 'icon' | 'tel' | 'address' | 'position' | 'region'> & {
  role: RoleName
  describe: string
  /** How far the application for the role is; its audit state follows. */
  step: ApplyFlowStep
}
export type Registration = Audited & RegistrationData
type ExperienceData = Omit<ExperienceInfo, 'experId' | 'serveTypeNameCh' | 'identify'> & { role: RoleName }
export type BrandData = Pick<Brand, 'proxy' | 'relBrandId' | 'name' | 'logo' | 'qualificationPic'>
export type CompanyData = Omit<
  Company,
  'qualiId' | 'verifyStatus' | 'rejectDescribe' | 'userName' | 'userPhoto' | 'qualificationPicArr' | 'bankPicArr'
>
export type PromiseData = Pick<DictEntry, 'type' | 'name' | 'describe' | 'status'> & { role: RoleName }
export type AccountData = Omit<BankAccount, 'bankId' | 'bankTypeCh' | 'verifyStatus'>
type Identity = Omit<RealIdentity, 'realId' | 'identify'>

export const dictNames: Record<DictType, string> = {
  PRODUCT_SERVE_PROMISE: '商品承诺',
  SERVICE_SERVE_PROMISE: '服务承诺',
  RETURN_REASON: '退货原因',
}

const values = (rows: Record<string, string | undefined>): KeyValue[] =>
  Object.entries(rows).map(([key, value = '']) => ({ key, value }))
const page = (path: string, { memberId }: Audited, query: Record<string, string | number>) =>
  `/packages/me/${path}?${new URLSearchParams(Object.entries({ ...query, memberId }).map(([key, value]) => [key, String(value)]))}`

export function createQualifications({
  ids,
  people,
  desks,
  notices,
  workmen,
}: Pick<World, 'ids' | 'people' | 'desks' | 'notices' | 'workmen'>) {
  const shelf = <Data extends object>(kind: Kind<Data>) => createShelf(ids, desks, notices, { mayChange, ...kind })
  const registrations = shelf<RegistrationData>({
    type: 'ROLE_REGISTER',
    name: '入驻申请',
    notice: 'ROLE_REGISTER',
    isReversible: true,
    rel: record => record.role,
    url: record => page('registerInfo/basicInfo/basicInfo', record, { userType: roleTable[record.role].type }),
    values: record =>
      values({
        入驻身份: roleTable[record.role].name,
        名称: record.nickName,
        联系电话: record.tel,
        地址: record.address,
      }),
    /** Runs after a verdict only: nothing that the member saves gives or takes a role. */
    onChange(record) {
      const isPassed = record.verifyStatus === VerifyStatus.VERIFY_PASSED
      record.step = isPassed ? ApplyFlowStep.STEP_PASSED : ApplyFlowStep.STEP_FAILED
      const member = people.byId(record.memberId)
      if (!isPassed) return people.endRole(member, record.role)
      if (!member.roles.includes(record.role)) member.roles.push(record.role)
      present(record)
      introduce(experienceOf(record.memberId, record.role))
    },
  })
  const experiences = shelf<ExperienceData>({
    type: 'ARTISAN_WORKMAN',
    name: '资质经验',
    notice: 'ARTISAN_WORKMAN',
    rel: record => record.role,
    url: record =>
      page('registerInfo/experienceInfo/experienceInfo', record, { userType: roleTable[record.role].type }),
    onChange: introduce,
    values: record =>
      values({
        入驻身份: roleTable[record.role].name,
        工作年限: String(record.workYears),
        个人介绍: record.detail,
        图片: pictures(record.photo, record.qualificationPic),
      }),
  })
  const identities = shelf<Identity>({
    type: 'MEMBER_REAL',
    name: '实名信息',
    notice: 'MEMBER_REAL',
    isReversible: true,
    url: record => page('realIdentify/realIdentify', record, {}),
    onChange({ memberId, verifyStatus }) {
      people.byId(memberId).realIdentify = verifyStatus === VerifyStatus.VERIFY_PASSED
    },
    values: record =>
      values({ 姓名: record.name, 身份证号: record.idcardNo, 图片: pictures(record.idcardPicF, record.idcardPicB) }),
  })
  const accounts = shelf<AccountData>({
    type: 'BANK',
    name: '结算账户',
    notice: 'BANK',
    rel: record => record.role,
    isReversible: true,
    takesTwo: true,
    url: record => page('registerInfo/bankInfo/bankInfo', record, { bankId: record.id }),
    values: record =>
      values({
        入驻身份: roleTable[record.role || 'member'].name,
        开户名: record.bankOwner,
        开户行: record.bankName,
        账号: record.bankNo,
      }),
  })
  const companies = shelf<CompanyData>({
    type: 'QUALIFICATION',
    name: '公司信息',
    notice: 'QUALIFICATION',
    url: record => page('addCompany/addCompany', record, { qualiId: record.id }),
    values: record =>
      values({
        企业名称: record.qualiName,
        社会信用代码: record.qualificationNo,
        图片: pictures(record.qualificationPic, record.bankPic),
      }),
  })
  const brands = shelf<BrandData>({
    type: 'BRAND',
    name: '品牌',
    notice: 'BRAND',
    url: record => page('addBrand/addBrand', record, { brandId: record.id }),
    values: record =>
      values({
        品牌名称: record.name,
        品牌类型: record.proxy ? '代理' : '自有',
        图片: pictures(record.logo, record.qualificationPic),
      }),
  })
  const promises = shelf<PromiseData>({
    type: 'PROMISE',
    name: '承诺',
    notice: 'info',
    url: record =>
      record.type === 'RETURN_REASON'
        ? page('addReason/addReason', record, { id: record.id })
        : page('addPromise/addPromise', record, { id: record.id, type: record.type }),
    values: record => values({ 承诺类型: dictNames[record.type], 标题: record.name, 描述: record.describe }),
  })
  const brandPool: PoolBrand[] = []

  const registration = (memberId: number, role: RoleName) =>
    registrations.records.find(record => record.memberId === memberId && record.role === role)

  const experienceOf = (memberId: number, role: RoleName) =>
    experiences.records.find(record => record.memberId === memberId && record.role === role)

  /** In a role that he holds, customers know a member as he has registered. */
  function present({ memberId, role, nickName: name, icon: photo, position: region }: Registration) {
    const member = people.byId(memberId)
    // Merchants serve customers too; whoever is both is known to them as a workman.
    const isServing = role === 'workman' || (role === 'merchant' && !isWorkman(member))
    if (isServing && member.roles.includes(role)) Object.assign(workmen.of(member), { name, photo, region })
  }
  /** Experience that has passed its audit is shown to others and finds its owner work; a change that waits does not. */
  function introduce(experience?: Audited & ExperienceData) {
    if (experience?.verifyStatus !== VerifyStatus.VERIFY_PASSED) return
    const { memberId, role, detail, serveTypes } = experience
    const shown = registration(memberId, role)
    if (shown) shown.describe = detail
    const member = people.byId(memberId)
    if (role === 'workman' && isWorkman(member))
      Object.assign(workmen.of(member), { detail, kinds: idList(serveTypes) })
  }

  /** Who belongs to the warehouse of a region: whoever has registered there, but no administrator except its own. */
  function inArea(region?: string) {
    const here = registrations.records.filter(record => record.region === region)
    const isOthers = (memberId: number) => {
      const member = people.byId(memberId)
      return isAdministrator(member) && registration(memberId, 'regionAdmin')?.region !== region
    }
    return new Set(here.map(({ memberId }) => memberId).filter(memberId => !isOthers(memberId)))
  }
  /**
   * Whose records an administrator sees: everybody's, or those whom the warehouse of the own region serves. Other
   * administrators are looked after by the platform alone.
   */
  function reach(administrator: Member) {
    if (isForPlatform(administrator)) return () => true
    if (!administrator.roles.includes('regionAdmin')) return () => false
    const inside = inArea(registration(administrator.id, 'regionAdmin')?.region)
    for (const other of people.members) if (other !== administrator && isAdministrator(other)) inside.delete(other.id)
    return (memberId: number) => inside.has(memberId)
  }
  /** Whether a member may change what another owns: it is his own, or he looks after its owner. */
  function mayChange(member: Member, ownerId: number): boolean {
    return member.id === ownerId || reach(member)(ownerId)
  }

  return {
    registrations,
    identities,
    accounts,
    companies,
    brands,
    promises,
    experiences,
    brandPool,
    /** The promises tied to goods and other records, under keys like "PRODUCT:1024". */
    promisesOf: new Map<string, number[]>(),
    identityOf: (memberId: number) => identities.records.find(record => record.memberId === memberId),
    accountOf: (memberId: number, role?: string) =>
      accounts.records.find(record => record.memberId === memberId && (role === undefined || record.role === role)),
    experienceOf,
    /** Whether the owner of a shop still has the role in which he runs it: without it he sells nothing there. */
    runs: ({ memberId, role }: { memberId: number; role: RoleName }) => people.byId(memberId).roles.includes(role),
    registrationsOf: (memberId: number) => registrations.records.filter(record => record.memberId === memberId),
    registration,
    /** The name and the picture under which others know a member in a role. */
    face(member: Member, role: RoleName) {
      const { nickName = member.nickname, icon = member.icon } = registration(member.id, role) ?? {}
      return { nickName, icon }
    },
    /** Keeps how a member presents itself in a role; the application goes its own way. */
    register(editor: Member, data: Omit<RegistrationData, 'describe' | 'step'>, id = 0) {
      const old = id ? registrations.own(editor, id) : registration(editor.id, data.role)
      if (old?.role === 'regionAdmin' && old.region !== data.region && !isForPlatform(editor))
        throw new Refused('管理员的云仓基地只能由平台调整')
      if (old) {
        Object.assign(old, data, { role: old.role, revision: nextRevision(old) })
        present(old)
        return old
      }
      const isHeld = editor.roles.includes(data.role)
      const record: Registration = {
        id: (editor.roleIds[`${data.role}Id`] ??= ids.next()),
        memberId: editor.id,
        createTime: now(),
        verifyStatus: isHeld ? VerifyStatus.VERIFY_PASSED : VerifyStatus.VERIFY_FAILED,
        step: isHeld ? ApplyFlowStep.STEP_PASSED : ApplyFlowStep.STEP_FILL,
        rejectDescribe: '',
        describe: '',
        ...data,
      }
      registrations.records.unshift(record)
      present(record)
      return record
    },
    /** An application that was submitted is in review once it stands on an administrator's desk. */
    seen(id: number | string) {
      const record = registrations.records.find(record => record.id === id)
      if (record?.step === ApplyFlowStep.STEP_SUBMITTED) record.step = ApplyFlowStep.STEP_REVIEWING
    },
    /** Ends the account of a role that was given. */
    disable(record: Registration) {
      people.endRole(people.byId(record.memberId), record.role)
      Object.assign(record, {
        step: ApplyFlowStep.STEP_DISABLED,
        verifyStatus: VerifyStatus.VERIFY_FAILED,
        revision: nextRevision(record),
      })
    },
    reach,
    inArea,
    mayChange,
    /**
     * Whether an administrator may decide on what waits of these members: he looks after one of them. What is his own
     * another one decides on.
     */
    mayJudge: (administrator: Member, ...memberIds: number[]) =>
      !memberIds.includes(administrator.id) && memberIds.some(reach(administrator)),
  }
}
export type Qualifications = ReturnType<typeof createQualifications>
