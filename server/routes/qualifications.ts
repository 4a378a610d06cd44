/** Brands, companies, promises, identities and accounts: kept by their owners, audited by administrators. */
import {
  appliedRoles,
  type BankAccount,
  type Brand,
  type Company,
  type DictEntry,
  type DictType,
  type PoolBrand,
  type RealIdentity,
} from '../../src/types/onboarding'
import { type SelectOption, VerifyStatus, verifyWords } from '../../src/types/options'
import { administrators, roleTable, type RoleName } from '../../src/types/user'
import type { Call, Routes } from '../kit'
import { textList } from '../lists'
import { Refused, found } from '../refused'
import { matches } from '../search'
import { texts } from '../shapes'
import { isPassed, type Audited } from '../world/audits'
import { asWritten } from '../world/shelves'
import type { Member } from '../world/people'
import { dictNames, type AccountData, type BrandData, type CompanyData } from '../world/qualifications'
import { asPerson, heldRole, payeeRole, type Owned } from '../world/roles'
import { overseen, subject } from './people'
import { tied } from './ties'

/** Records of one kind, with whom each belongs to. */
export interface Listed<Record> {
  records: Record[]
  /**
   * Gives member and role together, because reach is judged by role: a desk may keep one member's
   * records in one role and not in another.
   */
  ownerOf: (record: Record) => Owned
}
/** Whose records the user asks for: the own ones, or as an administrator another member's or all in reach. */
export function visible<T extends Audited>(call: Call, { records, ownerOf }: Listed<T>): T[] {
  // Without a memberId a user gets his own records; an administrator who also sends the role
  // "admin" gets everything in his reach. The role in the query alone opens nothing, as call.has
  // must agree.
  const { me } = call
  const asked = call.number('memberId')
  if (asked && !call.keeps(asPerson(asked))) throw new Refused('没有权限')
  const isDesk = call.has(...administrators) && call.text('role') === 'admin'
  const wanted = asked ?? (isDesk ? undefined : me.id)
  // Reach is tested on each record even after the member was allowed above. The stored objects
  // themselves are returned, not copies, and dictEntries relies on that.
  return records.filter(
    record =>
      (!wanted || record.memberId === wanted) &&
      // Who has closed his account has taken his papers with him.
      !call.world.people.hasLeft(record.memberId) &&
      call.keeps(ownerOf(record)),
  )
}

/** Narrows records by the audit state of the query; "ALL" or none for every state. */
export function inState<T extends Audited>(call: Call, records: T[]) {
  const state = call.number('verifyStatus')
  // Compares the state that asWritten gives, yet hands back the records as they came. Callers that
  // show them apply asWritten themselves afterwards.
  return state === undefined ? records : records.filter(record => asWritten(record).verifyStatus === state)
}

export function verifyGroups(records: Audited[]): SelectOption<number>[] {
  // This order is the order of the groups in the answer.
  const states = [VerifyStatus.VERIFY_PASSED, VerifyStatus.VERIFY_PENDING, VerifyStatus.VERIFY_FAILED]
  const counted = states.map(state => ({
    name: verifyWords[state],
    value: records.filter(record => asWritten(record).verifyStatus === state).length,
  }))
  // The total is the number of records, not the sum of the three states. Five records with two
  // passed, one pending, one failed and one in another state give 5, 2, 1 and 1.
  return [{ name: '全部', value: records.length }, ...counted]
}

/**
 * Takes out the owner and the time, which the client's type does not have, and repeats the id
 * under the name the client uses.
 */
const brandRow = ({ createTime: _, memberId: __, ...record }: Audited & BrandData): Brand => ({
  ...record,
  brandId: record.id,
})

export function brandForm({ world }: Call, body: Record<string, unknown>): BrandData {
  // A missing, zero or unreadable proxy means a brand of one's own, whose name and logo come from
  // the body.
  if (!Number(body.proxy)) {
    return { proxy: 0, relBrandId: undefined, ...texts(body, 'name', 'logo', 'qualificationPic?') }
  }
  // For a proxy, name and logo are copied from the pool and those in the body are ignored, so a
  // dealer cannot rename the brand he deals in. A brand that is not in the pool is refused.
  const pool = world.qualifications.brandPool.find(brand => brand.brandId === Number(body.relBrandId))
  const { brandId, name, logo } = found(pool, '品牌')
  return { proxy: 1, relBrandId: brandId, name, logo, ...texts(body, 'qualificationPic') }
}

export function companyForm(body: Record<string, unknown>): CompanyData {
  const company = texts(
    body,
    'qualiName',
    'qualificationNo',
    'qualiAddress?',
    'artificialPerson',
    'qualificationPic',
    'bankPic',
  )
  // Tests the length alone: 17 or 19 characters are refused, and any 18 pass.
  if (company.qualificationNo.length !== 18) throw new Refused('请正确填写18位社会信用代码')
  return company
}

function companyRow(call: Call, { id, memberId, createTime: _, ...record }: Audited & CompanyData): Company {
  const owner = call.world.people.byId(memberId)
  // Turns a stored list of pictures into JSON text with one object for each: two pictures a and b
  // become [{"url":"a"},{"url":"b"}].
  const rows = (addresses: string) => JSON.stringify(textList(addresses).map(url => ({ url })))
  return {
    ...record,
    qualiId: id,
    qualificationPicArr: rows(record.qualificationPic),
    bankPicArr: rows(record.bankPic),
    userName: owner.nickname,
    userPhoto: owner.icon,
  }
}

/**
 * Narrows the text from a body to a known type, so that the form built after it fits the
 * dictionary's data.
 */
const isDictType = (type: string): type is DictType => type in dictNames

/** Entries of one dictionary: the own ones however they stand, and those that have passed of what is inherited. */
function dictEntries(call: Call) {
  const { promises, inherits } = call.world.qualifications
  // A set of the stored objects, looked up by identity below. It works only because visible
  // returns the records themselves.
  const own = new Set(visible(call, promises))
  const member = subject(call)
  // A role that the member does not hold is not taken at its word: he then inherits as a plain
  // member.
  const reader = { memberId: member.id, role: heldRole(member, call.text('role')) ?? 'member' }
  return promises.records
    .filter(({ type }) => type === call.text('type'))
    .flatMap(record => {
      // Owned entries appear in any audit state, with what their owner last wrote. This test comes
      // first, so an entry that is both owned and inherited is listed once, as owned.
      if (own.has(record)) return asWritten(record)
      // As a copy it has no draft: that is its owner's.
      return inherits(reader, record) && isPassed(record) ? { ...record } : []
    })
}

function dictPage(call: Call) {
  const { me, world } = call
  const ties = tied(call, 'promise')
  // Status and available ask for the same field, and status wins when both are sent. As only
  // undefined means "not asked", available=0 lists the entries that are switched off.
  const [id, status, available] = ['id', 'status', 'available'].map(key => call.number(key))
  const entries = inState(call, dictEntries(call))
    .filter(entry => id === undefined || entry.id === id)
    .filter(entry => (status ?? available) === undefined || entry.status === (status ?? available))
    .filter(entry => call.number('checkFlag') !== 1 || ties.has(entry.id))
    .filter(entry => matches(call.text('keywords'), entry.name, entry.describe))
  // The inherit mark depends on what the user may change, not on who wrote the entry: 0 for those
  // he may change, 1 for the others. The owner is read for this and then left out of the row.
  return call.pageOf(entries, ({ createTime: _, memberId, ...entry }): DictEntry => ({
    ...entry,
    inherit: world.oversight.mayChange(me, { memberId, role: entry.role }) ? 0 : 1,
    checked: ties.has(entry.id),
  }))
}

const accountTypes = { 1: '对公(企业账户)', 2: '对私(个人储蓄卡)' }
/**
 * The reserve is judged on the stored account, fetched again by id, because the one passed in may
 * come from asWritten. Owner, time and writers stay out of the answer.
 */
function accountRow({ world, me }: Call, account: Audited & AccountData): BankAccount {
  const { id, memberId: _, createTime: __, writers: ___, ...record } = account
  const { accounts } = world.qualifications
  const isReserved = accounts.isReserved(me, accounts.byId(id))
  return { ...record, bankId: id, bankTypeCh: accountTypes[record.type], isReserved }
}

/** The role whose account is meant: one that the member holds or has registered for, else he as a person. */
function accountRole({ world }: Call, member: Member, named: string): RoleName {
  // A registration is enough, so an applicant can enter an account before he holds the role. The
  // result goes through payeeRole last and can therefore differ from the role that was named.
  const registered = world.qualifications.registrationsOf(member.id).find(({ role }) => role === named)
  return payeeRole(heldRole(member, named) ?? registered?.role ?? 'member')
}

function saveAccount(call: Call) {
  const { world, me, body } = call
  const { accounts, accountOf, companies } = world.qualifications
  const role = accountRole(call, me, body.role)
  // With an id the account must be one the user may write; without one the account of the role is
  // changed, if there is any. It stays undefined for a first account.
  const old = Number(body.bankId) ? accounts.own(me, Number(body.bankId)) : accountOf(me.id, role)
  // The kind of invoices is set on its own and changes nothing that was audited.
  if (old && body.billType && !body.bankNo) {
    // This way out lies before the picture check, so changing the kind of invoices needs no code.
    // Any value but 1 is stored as 2.
    old.billType = Number(body.billType) === 1 ? 1 : 2
    return 1
  }
  world.codes.checkPicture(String(body.deviceNo ?? ''), String(body.checkCode ?? ''), true)
  const type = Number(body.type) === 1 ? 1 : 2
  // The company must belong to the owner of the account, who can be somebody other than the user
  // when an existing account is changed.
  const isMeant = ({ id, memberId }: Audited) => id === Number(body.relQualId) && memberId === (old?.memberId ?? me.id)
  // A company account cannot be saved without its company. For a private one the link is set to
  // undefined, so it does not survive a change from type 1 to type 2.
  const relQualId = type === 1 ? found(companies.records.find(isMeant), '公司信息').id : undefined
  const data = texts(body, 'bankOwner', 'bankNo', 'bankName', 'bankAddress', 'bankTel')
  // An existing account keeps its role and its kind of invoices whatever the body says. These
  // fields are spread last in the save.
  const kept = { role: old?.role ?? role, billType: old?.billType }
  const { memberId } = accounts.save(me, { ...data, type, relQualId, ...kept }, old?.id)
  // Who has lost a role changes only where the last money from it goes.
  const registration = world.qualifications.registration(memberId, kept.role)
  // True only if the owner himself saved the account and his registration for the role, if he has
  // one, is not over. goOn is called in either case and gets this as its flag.
  const isMended = memberId === me.id && !(registration && world.qualifications.isOver(registration))
  world.applications.goOn(world.people.byId(memberId), isMended, kept.role)
  return 1
}

export const qualificationRoutes: Routes = {
  'GET /mall/user/my/brands': call => {
    const id = call.number('brandId')
    // The state is filtered first, on the stored records, and id and keywords afterwards on the
    // written form, so a search finds the name that the list shows.
    const brands = inState(call, visible(call, call.world.qualifications.brands))
      .map(asWritten)
      .filter(brand => id === undefined || brand.id === id)
      .filter(brand => matches(call.text('keywords'), brand.name))
    return call.pageOf(brands, brandRow)
  },
  'GET /mall/user/brands/verify/group': call => verifyGroups(visible(call, call.world.qualifications.brands)),
  'POST /mall/user/add/brand': call => {
    const { brands } = call.world.qualifications
    const form = brandForm(call, call.body)
    // Without an id the save looks for the same brand of this user, so a form sent twice changes
    // the first entry and does not add a second.
    brands.save(call.me, form, Number(call.body.brandId) || brands.same(call.me, form))
    return 1
  },
  'POST /mall/user/del/brand/:id': call => {
    call.world.qualifications.brands.remove(call.me, call.id())
    return 1
  },
  'GET /mall/brands': call => {
    const id = call.number('brandId')
    const pool = call.world.qualifications.brandPool.filter(brand => id === undefined || brand.brandId === id)
    return call.page(pool.filter(brand => matches(call.text('keywords'), brand.name)))
  },
  'POST /mall/add/brand': call => {
    call.need(...administrators)
    const { ids, qualifications } = call.world
    const brand: PoolBrand = { brandId: Number(call.body.brandId), ...texts(call.body, 'name', 'logo') }
    // A body without an id gives NaN, which equals nothing, so the brand is added. An unknown id
    // is not kept either: the new entry takes the next free one and goes to the front of the pool.
    const old = qualifications.brandPool.find(other => other.brandId === brand.brandId)
    if (old) Object.assign(old, brand)
    else qualifications.brandPool.unshift({ ...brand, brandId: ids.next() })
    return 1
  },

  'GET /mall/user/my/company': call => {
    const id = call.number('qualiId')
    const companies = inState(call, visible(call, call.world.qualifications.companies))
      .map(asWritten)
      .filter(company => id === undefined || company.id === id)
      .filter(company => matches(call.text('keywords'), company.qualiName, company.artificialPerson))
    return call.pageOf(companies, company => companyRow(call, company))
  },
  'GET /mall/user/company/verify/group': call => verifyGroups(visible(call, call.world.qualifications.companies)),
  'POST /mall/user/add/company': ({ world, me, body }) => {
    const { companies } = world.qualifications
    const form = companyForm(body)
    // As with brands, a repeated form without an id lands on the company already there. Length and
    // fields are checked before anything is stored.
    companies.save(me, form, Number(body.qualiId) || companies.same(me, form))
    return 1
  },
  'POST /mall/user/del/company/:id': call => {
    call.world.qualifications.companies.remove(call.me, call.id())
    return 1
  },

  'GET /mall/user/my/dict': dictPage,
  'GET /mall/user/promise/verify/group': call => verifyGroups(dictEntries(call)),
  'GET /mall/user/promise/type/select': () =>
    Object.entries(dictNames)
      .filter(([value]) => value !== 'RETURN_REASON')
      .map(([value, name]) => ({ name, value })),
  'POST /mall/user/add/dict': call => {
    const { world, me, body } = call
    const { promises } = world.qualifications
    const type = String(body.type)
    // The type is checked first, since the rights and the role below depend on it.
    if (!isDictType(type)) throw new Refused('类型不正确')
    if (type === 'RETURN_REASON') call.need(...administrators)
    // An entry that is changed keeps its role and its switch; a new one starts switched on, with
    // status 1. Its role must be one the user holds, or it becomes "member".
    const old = Number(body.id) ? promises.own(me, Number(body.id)) : undefined
    // Only administrators have reasons, and the form for these names no role.
    const role = old?.role ?? heldRole(me, type === 'RETURN_REASON' ? 'admin' : body.role) ?? 'member'
    const form = { type, role, status: old?.status ?? 1, ...texts(body, 'name', 'describe') }
    promises.save(me, form, old?.id ?? promises.same(me, form))
    return 1
  },
  'POST /mall/user/update/dict/:id/:available': call => {
    const entry = call.world.qualifications.promises.own(call.me, call.id())
    // Written straight onto the stored entry and not through promises.save: 0 in the path switches
    // it off, any other number on.
    entry.status = call.id('available') ? 1 : 0
    return 1
  },

  'GET /mall/user/bank/info': call => {
    const { accounts, accountOf } = call.world.qualifications
    const id = call.number('bankId')
    if (!id) {
      // The role is worked out before the right to read is checked, because overseen needs it. A
      // member without an account gets an empty answer and no refusal.
      const role = accountRole(call, subject(call), call.text('role'))
      const account = accountOf(overseen(call, role).id, role)
      return account && accountRow(call, asWritten(account))
    }
    // An id out of reach is refused in the same words as one that does not exist, so the answer
    // does not tell the two apart.
    const account = found(
      accounts.records.find(record => record.id === id && call.keeps(accounts.ownerOf(record))),
      '结算账户',
    )
    call.world.people.named(account.memberId)
    return accountRow(call, asWritten(account))
  },
  'GET /mall/user/banks': call =>
    call.world.qualifications.payoutAccounts(call.me.id).map(account => ({
      ...accountRow(call, account),
      userType: roleTable[account.role].type,
      userRole: account.role,
    })),
  'POST /mall/user/apply/bank': saveAccount,

  'GET /mall/user/real/info': call => {
    const member = overseen(call)
    const identity = asWritten(call.world.qualifications.identityOf(member.id))
    // Without an identity the defaults make an empty form with realId 0, and identify stays 0.
    const { id = 0, name = '', idcardNo = '', idcardPicF = '', idcardPicB = '' } = identity ?? {}
    // Only roles one can apply for are passed on; any other text leaves the role undefined.
    const role = appliedRoles.find(role => role === call.text('role'))
    const identify = identity ? call.world.applications.itemState(call.me, role, identity) : 0
    const { rejectDescribe } = identity ?? {}
    return { realId: id, name, idcardNo, idcardPicF, idcardPicB, identify, rejectDescribe } satisfies RealIdentity
  },
  'PUT /mall/user/apply/real': ({ world, me, body }) => {
    const { identities, identityOf } = world.qualifications
    // Falls back to the identity the member already has, so a form without an id changes that one
    // and does not create another.
    const id = Number(body.realId) || identityOf(me.id)?.id
    const { memberId } = identities.save(me, texts(body, 'name', 'idcardNo', 'idcardPicF', 'idcardPicB'), id)
    // The application that goes on is the one of the record's owner; the flag tells whether he
    // saved it himself or somebody else did.
    world.applications.goOn(world.people.byId(memberId), memberId === me.id)
    return 1
  },
}
