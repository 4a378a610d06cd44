/** What members prove and keep for their roles: registrations, identities, companies, brands, promises and accounts. */
import type { AuditState } from '../../src/types/audit'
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
import { isVisiting, platformRoles, roleTable, type RoleName } from '../../src/types/user'
import { now } from '../clock'
import { Refused } from '../refused'
import { idList } from '../lists'
import { isPassed, nextRevision, pictures, type Audited, type Kind } from './audits'
import { asWritten, createShelf, inAudit, type Shelf } from './shelves'
import type { World } from './parts'
import type { Member } from './people'
import { isForPlatform, payeeRole, type Owned } from './roles'
import { offeringRoles } from './workmen'

type RegistrationData = Pick<BasicInfo, 'nickName' | 'icon' | 'tel' | 'address' | 'position' | 'region'> & {
  role: RoleName
  describe: string
  /** How far the application for the role is; its audit state follows. */
  step: ApplyFlowStep
  /** Its owner has bought its card: no papers are asked for it until he applies. */
  isGranted?: boolean
}
export type Registration = Audited & RegistrationData
/** Who holds a role by its card alone has not said yet where he is and how he presents himself. */
export const isFilledIn = (record?: Registration) => !!record?.region
/** The name and the picture that a member shows in a role; as long as he has given none for it, his own. */
export const faceOf = ({ nickname, icon }: Member, shown?: Registration) => ({
  nickName: shown?.nickName || nickname,
  icon: shown?.icon || icon,
})
type ExperienceData = Omit<ExperienceInfo, 'experId' | 'serveTypeNameCh' | 'identify'> & { role: RoleName }
export type BrandData = Pick<Brand, 'proxy' | 'relBrandId' | 'name' | 'logo' | 'qualificationPic'>
export type CompanyData = Omit<
  Company,
  'qualiId' | keyof AuditState | 'userName' | 'userPhoto' | 'qualificationPicArr' | 'bankPicArr'
>
type PromiseData = Pick<DictEntry, 'type' | 'name' | 'describe' | 'status'> & { role: RoleName }
/** As a "member" somebody has the account that is his as a person. */
export type AccountData = Omit<BankAccount, 'bankId' | 'bankTypeCh' | 'verifyStatus' | 'role'> & { role: RoleName }
type Identity = Omit<RealIdentity, 'realId' | 'identify'>

export const dictNames: Record<DictType, string> = {
  PRODUCT_SERVE_PROMISE: '商品承诺',
  SERVICE_SERVE_PROMISE: '服务承诺',
  RETURN_REASON: '退货原因',
}

const blank = { describe: '', nickName: '', icon: '', tel: '', address: '', position: '', region: '' }

const values = (rows: Record<string, string | undefined>): KeyValue[] =>
  Object.entries(rows).map(([key, value = '']) => ({ key, value }))
const page = (path: string, { memberId }: Audited, query: Record<string, string | number>) =>
  `/packages/me/${path}?${new URLSearchParams(Object.entries({ ...query, memberId }).map(([key, value]) => [key, String(value)]))}`

export function createQualifications(world: World) {
  const { ids, people, desks, notices, workmen, oversight } = world
  const shelf = <Data extends object>(kind: Kind<Data>) =>
    createShelf(ids, desks, notices, { mayChange: oversight.mayChange, ...kind })
  const registrations = shelf<RegistrationData>({
    type: 'ROLE_REGISTER',
    name: '入驻身份',
    notice: 'ROLE_REGISTER',
    isReversible: true,
    role: record => record.role,
    url: record => page('registerInfo/basicInfo/basicInfo', record, { userType: roleTable[record.role].type }),
    title: ({ role }) => roleTable[role].name,
    values: record =>
      values({
        入驻身份: roleTable[record.role].name,
        名称: record.nickName,
        联系电话: record.tel,
        地址: record.address,
      }),
    mayPass: record => world.applications.mayPass(record),
    /** Runs after a verdict only: nothing that the member saves gives or takes a role. */
    onChange(record) {
      const hasPassed = isPassed(record)
      record.step = hasPassed ? ApplyFlowStep.STEP_PASSED : ApplyFlowStep.STEP_FAILED
      const member = people.byId(record.memberId)
      if (!hasPassed) return people.endRole(member, record.role)
      if (!member.roles.includes(record.role)) member.roles.push(record.role)
      present(record)
      introduce(experienceOf(record.memberId, record.role))
    },
  })
  const experiences = shelf<ExperienceData>({
    type: 'ARTISAN_WORKMAN',
    name: '资质经验',
    notice: 'ARTISAN_WORKMAN',
    role: record => record.role,
    url: record =>
      page('registerInfo/experienceInfo/experienceInfo', record, { userType: roleTable[record.role].type }),
    onChange: introduce,
    title: ({ role }) => roleTable[role].name,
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
    role: () => 'member',
    url: record => page('realIdentify/realIdentify', record, {}),
    onChange(record) {
      people.byId(record.memberId).realIdentify = isPassed(record)
    },
    values: record =>
      values({ 姓名: record.name, 身份证号: record.idcardNo, 图片: pictures(record.idcardPicF, record.idcardPicB) }),
  })
  const accounts = shelf<AccountData>({
    type: 'BANK',
    name: '结算账户',
    notice: 'BANK',
    role: record => record.role,
    isReversible: true,
    takesTwo: true,
    url: record => page('registerInfo/bankInfo/bankInfo', record, { bankId: record.id }),
    title: ({ role }) => roleTable[role].name,
    values: record =>
      values({
        入驻身份: roleTable[record.role].name,
        开户名: record.bankOwner,
        开户行: record.bankName,
        账号: record.bankNo,
      }),
  })
  const companies: Shelf<CompanyData> = shelf({
    type: 'QUALIFICATION',
    name: '公司信息',
    notice: 'QUALIFICATION',
    /** That of the one role for which it is used; else it is its owner's. */
    role(company) {
      const [role = 'member', ...others] = new Set(companies.usesOf(company).map(use => use.role))
      return others.length ? 'member' : role
    },
    url: record => page('addCompany/addCompany', record, { qualiId: record.id }),
    title: ({ qualiName }) => qualiName,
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
    role: () => 'business',
    url: record => page('addBrand/addBrand', record, { brandId: record.id }),
    title: ({ name }) => name,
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
    role: record => record.role,
    url: record =>
      record.type === 'RETURN_REASON'
        ? page('addReason/addReason', record, { id: record.id })
        : page('addPromise/addPromise', record, { id: record.id, type: record.type }),
    title: ({ name }) => name,
    values: record => values({ 承诺类型: dictNames[record.type], 标题: record.name, 描述: record.describe }),
  })
  companies.isUsedBy(({ id }) =>
    accounts
      .restingOn(({ relQualId, type }) => type === 1 && relQualId === id)
      .map(({ role }) => ({ name: `${roleTable[role].name}的结算账户`, role })),
  )
  const brandPool: PoolBrand[] = []

  /** The promises and return reasons that have passed and are not switched off. */
  const inUse = (isMeant: (entry: Audited & PromiseData) => boolean) =>
    promises.records.filter(entry => isPassed(entry) && isMeant(entry) && entry.status)

  const registration = (memberId: number, role: RoleName) =>
    registrations.records.find(record => record.memberId === memberId && record.role === role)

  const experienceOf = (memberId: number, role: RoleName) =>
    experiences.records.find(record => record.memberId === memberId && record.role === role)

  /** In a role that he holds, customers know a member as he has registered. */
  function present({ memberId, role, nickName: name, icon: photo, tel, position: region }: Registration) {
    const member = people.byId(memberId)
    if (offeringRoles.includes(role) && member.roles.includes(role))
      Object.assign(workmen.of(member, role), { name, photo, tel, region })
  }
  /** Experience that has passed its audit is shown to others and finds its owner work; a change that waits does not. */
  function introduce(experience?: Audited & ExperienceData) {
    if (experience?.verifyStatus !== VerifyStatus.VERIFY_PASSED) return
    const { memberId, role, detail, serveTypes } = experience
    const shown = registration(memberId, role)
    if (shown) shown.describe = detail
    const member = people.byId(memberId)
    if (isVisiting(role) && member.roles.includes(role))
      Object.assign(workmen.of(member, role), { detail, kinds: idList(serveTypes) })
  }

  /** He has lost the role, and has not asked for it again. */
  const isOver = ({ barred, step }: Registration) => barred === 'ended' && step === ApplyFlowStep.STEP_FAILED
  /** Whether somebody holds the role of a registration, or applies for it. */
  const isCurrent = (record: Registration) => record.step !== ApplyFlowStep.STEP_DISABLED && !isOver(record)
  /** What administrators add others inherit: from the platform everybody, from a region whom its base looks after. */
  const inherits = (reader: Owned, { memberId, role }: PromiseData & Audited) =>
    platformRoles.includes(role) ||
    (role === 'regionAdmin' && oversight.isInArea(registration(memberId, role)?.region, reader))

  function begin(member: Member, role: RoleName) {
    const record: Registration = {
      id: (member.roleIds[`${role}Id`] ??= ids.next()),
      memberId: member.id,
      role,
      createTime: now(),
      verifyStatus: VerifyStatus.VERIFY_FAILED,
      step: ApplyFlowStep.STEP_FILL,
      rejectDescribe: '',
      ...blank,
    }
    registrations.records.push(record)
    return record
  }
  /** Keeps how a member presents itself in a role; the application goes its own way. */
  function register(editor: Member, data: Omit<RegistrationData, 'describe' | 'step'>, id = 0) {
    const old = id ? registrations.own(editor, id) : registration(editor.id, data.role)
    if (old?.role === 'regionAdmin' && old.region !== data.region && !isForPlatform(editor))
      throw new Refused('管理员的云仓基地只能由平台调整')
    const record = old ?? begin(editor, data.role)
    Object.assign(record, data, { role: record.role, revision: nextRevision(record) })
    present(record)
    return record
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
    /** What is promised of goods or a service. Buyers read what is in use, its `keeper` all, and his own as written. */
    promised(ids: number[], keeper?: number) {
      const isTied = ({ id }: Audited) => ids.includes(id)
      if (!keeper) return inUse(isTied)
      return promises.records.filter(isTied).map(entry => (entry.memberId === keeper ? asWritten(entry) : entry))
    },
    inUse,
    inherits,
    /** The accounts to which a member is paid. While a change waits, nothing is; one that was refused changes nothing. */
    payoutAccounts: (memberId: number) =>
      accounts.records.filter(account => account.memberId === memberId).map(inAudit),
    identityOf: (memberId: number) => identities.records.find(record => record.memberId === memberId),
    /** Where a member is paid in a role, or the first of his accounts. */
    accountOf: (memberId: number, role?: RoleName) =>
      accounts.records.find(record => record.memberId === memberId && (!role || record.role === payeeRole(role))),
    experienceOf,
    /** Whether the owner of a shop still has the role in which he runs it: without it he sells nothing there. */
    runs: ({ memberId, role }: { memberId: number; role: RoleName }) => people.byId(memberId).roles.includes(role),
    registrationsOf: (memberId: number) => registrations.records.filter(record => record.memberId === memberId),
    registration,
    isOver,
    isCurrent,
    /** Somebody was turned down for a role, or has lost it, and no verdict has given it to him since. */
    isBarred({ id }: Member, role: RoleName) {
      const applied = registration(id, role)
      return !!applied && (!!applied.barred || applied.step === ApplyFlowStep.STEP_DISABLED)
    },
    /** How others know a member in a role, while he holds it. */
    face: (member: Member, role: RoleName) =>
      faceOf(member, member.roles.includes(role) ? registration(member.id, role) : undefined),
    register,
    /** An application that was submitted is in review once it stands on an administrator's desk. */
    seen(id: number | string) {
      const record = registrations.records.find(record => record.id === id)
      if (record?.step === ApplyFlowStep.STEP_SUBMITTED) record.step = ApplyFlowStep.STEP_REVIEWING
    },
    /** Gives a role that needs no audit. Who has applied for it as well waits for nothing any more. */
    grant(member: Member, role: RoleName) {
      if (!member.roles.includes(role)) member.roles.push(role)
      const record = registration(member.id, role) ?? begin(member, role)
      record.isGranted = true
      if (isPassed(record)) return
      const passed = { step: ApplyFlowStep.STEP_PASSED, verifyStatus: VerifyStatus.VERIFY_PASSED, rejectDescribe: '' }
      present(Object.assign(record, passed, { revision: nextRevision(record) }))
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
  }
}
export type Qualifications = ReturnType<typeof createQualifications>
