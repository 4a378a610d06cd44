/** What members fill in and sign to get a role. */
import {
  SignStatus,
  appliedRoles,
  type ContractFlow,
  type ExperienceInfo,
  type SignedContract,
} from '../../src/types/onboarding'
import { VerifyStatus } from '../../src/types/options'
import { administrators, isServing, keepsShop, roleOfType, roleTable, type RoleName } from '../../src/types/user'
import type { Call, Routes } from '../kit'
import { idList } from '../lists'
import { Refused, found, movedOn } from '../refused'
import { isMobile, texts } from '../shapes'
import { matches } from '../search'
import { pdf } from '../pdf'
import { isSame } from '../world/audits'
import { homeDistrict, type Member } from '../world/people'
import { district } from '../world/regions'
import { asPerson, idInRole, namedPersona } from '../world/roles'
import { asWritten } from '../world/shelves'
import { overseen } from './people'
import { kindPaths, readShop } from '../world/shopForms'
import { brandForm, companyForm } from './qualifications'

/** The role that an application is for, by the number that the call names. */
function appliedRole(userType: unknown): RoleName {
  // A role that exists but cannot be applied for is treated like an unknown number: both reach
  // `found` as undefined.
  const role = roleOfType(Number(userType))
  return found(role && appliedRoles.includes(role) ? role : undefined, '入驻身份')
}

/** Saves an item and lets the applications that it completes go on. */
const item = (save: (call: Call) => { memberId: number; role?: RoleName }) => (call: Call) => {
  // The save has to throw when it fails, since whatever it returns makes the applications go on.
  // The member is looked up from the saved record because it may belong to someone other than the
  // caller; the second argument below says whether it is his own.
  const { memberId, role } = save(call)
  call.world.applications.goOn(call.world.people.byId(memberId), memberId === call.me.id, role)
  return 1
}

function saveBasics({ world, me, body }: Call) {
  const { tel, ...form } = texts(body, 'nickName', 'icon', 'tel', 'address', 'position', 'region')
  if (!isMobile(tel)) throw new Refused('请输入正确的联系电话')
  // Called for its check alone; the result is not used.
  district(form.position, '请选择所在地区')
  if (!world.warehouses.some(({ region }) => region === form.region)) throw new Refused('请选择入驻的云仓基地')
  // A registration that exists keeps its role, whatever `userType` the call names. The number from
  // the call is read only when no registration is found.
  const id = Number(body.id)
  const role = world.qualifications.registrations.find(id)?.role
  return world.qualifications.register(me, { role: role ?? appliedRole(body.userType), tel, ...form }, id)
}

function saveExperience(call: Call) {
  const { me, body } = call
  const { experiences, experienceOf } = call.world.qualifications
  const id = Number(body.experId)
  // Without an id the member's record for this role is taken, so saving twice changes one record
  // instead of adding a second.
  const old = id ? experiences.own(me, id) : experienceOf(me.id, appliedRole(body.userType))
  const kinds = kindPaths(call.world, idList(body.serveTypes))
  // Who does more than that goes on with it.
  const most = Math.max(3, idList(asWritten(old)?.serveTypes).length)
  // The limit is three, or as many as were written before: who had five may keep five, who had two
  // may go up to three. An empty or unreadable list is refused as well.
  if (!kinds.length || kinds.length > most) throw new Refused('请选择服务类型，最多3个')
  const workYears = Number(body.workYears)
  // Written as a negated range because NaN fails both comparisons, so text that is no number is
  // refused too. 0 and 80 are both accepted.
  if (!(workYears >= 0 && workYears <= 80)) throw new Refused('请输入工作年限')
  const form = { workYears, ...texts(body, 'detail', 'photo', 'qualificationPic?') }
  const role = old?.role ?? appliedRole(body.userType)
  // Stores the ids of the kinds that were found, not the list as it was sent.
  return experiences.save(me, { role, serveTypes: kinds.map(({ id }) => id).join(), ...form }, old?.id)
}

function experience(call: Call): ExperienceInfo | null {
  const asked = appliedRole(call.number('userType'))
  // `overseen` settles whose record is shown, so the caller need not be the member himself. A
  // member without a record for the role gets null and not an error.
  const record = asWritten(call.world.qualifications.experienceOf(overseen(call, asked).id, asked))
  if (!record) return null
  const { id, role, serveTypes, workYears, detail, photo, qualificationPic, rejectDescribe } = record
  const names = kindPaths(call.world, idList(serveTypes)).map(({ path }) => path)
  const form = { serveTypes, workYears, detail, photo, qualificationPic }
  const identify = call.world.applications.itemState(call.me, role, record)
  return { experId: id, serveTypeNameCh: names.join(';'), identify, rejectDescribe, ...form }
}

/** The shop of an application, with the company behind it and the brands that it brings along. */
function saveShop(call: Call) {
  const { world, me, body } = call
  const { companies, brands } = world.qualifications
  const asked = body.userType === undefined ? undefined : appliedRole(body.userType)
  // A missing role, or one that keeps no shop, falls back to 'business'. An existing shop goes by
  // its own role further down.
  const role = keepsShop(asked) ? asked : 'business'
  const old = Number(body.shopId) ? world.shops.own(me, Number(body.shopId)) : world.shops.applied(me.id, role)
  const written = asWritten(old)
  // Company and brands belong to the shop's owner and not to whoever saves, so both are looked up
  // and saved under him.
  const owner = old ? world.people.byId(old.memberId) : me
  const home = world.qualifications.registration(me.id, role)?.position ?? homeDistrict(me)
  const form = readShop(world, body, old?.role ?? role, written, home)
  const isMerchant = isServing(old?.role ?? role)
  // A single brand and a list of them both end up as a flat list, and a missing one as an empty
  // list. Serving roles bring no brands, so theirs are ignored.
  const entries: Record<string, unknown>[] = isMerchant ? [] : [body.brands ?? []].flat()
  if (!isMerchant && !entries.length) throw new Refused('请添加至少一个品牌')

  // Everything is read before anything is kept.
  const company = companyForm(body)
  // Each brand is only read here. An entry with a form is saved below, and one with just an id is
  // kept as it is. A new entry takes the id that `brands.same` finds for the owner, so that
  // sending it twice can lead to the same brand.
  const forms = entries.map(entry => {
    const id = Number(entry.brandId)
    if (!id) {
      const form = brandForm(call, entry)
      return { form, id: brands.same(owner, form) }
    }
    // The brand has to belong to the shop's owner, or another member's brand could be attached by
    // its number.
    const known = found(
      brands.records.find(one => one.id === id && one.memberId === owner.id),
      '品牌',
    )
    const { name, logo, qualificationPic } = asWritten(known)
    // What is sent back unchanged needs no new audit.
    return isSame({ name, logo, qualificationPic }, entry) ? { id } : { id, form: brandForm(call, entry) }
  })
  // Only the company that the shop already names is considered. Without an earlier shop this is
  // undefined, and the company is saved as a new one.
  const known = asWritten(
    companies.records.find(({ id, memberId }) => id === written?.companyId && memberId === owner.id),
  )
  // One that was refused waits again, also as it was.
  const isSettled = known && known.verifyStatus !== VerifyStatus.VERIFY_FAILED && isSame(company, known)
  const companyId = (isSettled ? known : companies.save(owner, company, known?.id)).id
  // Runs in the order of the entries, so the ids keep the order in which the brands were sent. An
  // entry without a form has its id for certain, hence the assertion.
  const brandIds = forms.map(({ id, form }) => (form ? brands.save(owner, form, id).id : id!))
  return world.shops.keep(me, role, { ...form, companyId, brandIds }, old)
}

const contractStates = [
  { value: 'CONTRACT_READ', name: '已阅读', isDone: false },
  { value: 'CONTRACT_DONE', name: '已签署', isDone: true },
]

function contractList(call: Call) {
  call.need(...administrators)
  const { contracts } = call.world
  // An unknown state is not found and leaves its filter off, as does an empty role.
  const [state, role] = [contractStates.find(({ value }) => value === call.text('selectType')), call.text('userType')]
  // Access is checked with the role of each contract, so an administrator may see one contract of
  // a member and not another.
  const rows = contracts.signings.filter(
    ({ member, contract }) =>
      !call.world.people.hasLeft(member.id) &&
      call.oversees({ memberId: member.id, role: contract.role }) &&
      (!state || contracts.isComplete(member, contract) === state.isDone) &&
      (!role || contract.role === role) &&
      matches(call.text('keywords'), member.nickname, contract.name),
  )
  // The paragraphs are left out because a list does not need the whole text. The role is sent as
  // its number and its name instead of its key.
  return call.pageOf(rows, ({ member, contract: { role, paragraphs: _, ...contract } }): SignedContract => ({
    ...contract,
    adminId: idInRole(member, role),
    userName: member.nickname,
    userPhoto: member.icon,
    userType: roleTable[role].type,
    userTypeCh: roleTable[role].name,
  }))
}

/** The own steps, or for an administrator those of the account `adminId`. */
function contractFlows(call: Call): ContractFlow[] {
  const { contracts, people } = call.world
  const adminId = call.number('adminId')
  const signer = adminId ? namedPersona(people, adminId).member : call.me
  const contract = contracts.byId(call.id())
  // Everyone may see his own steps. For another signer the right is checked with the contract's
  // role, which is why the contract is read first.
  if (signer !== call.me && !call.oversees({ memberId: signer.id, role: contract.role })) throw new Refused('没有权限')
  return contracts.flows(signer, contract)
}

/**
 * There is no message before signing has begun; the status route then sends an empty response.
 */
const signMessages: Partial<Record<SignStatus, string>> = {
  [SignStatus.SIGN_WAITING]: '签约短信已发送，请按短信提示完成签约',
  [SignStatus.SIGN_REVIEWING]: '资料已提交，支付渠道审核中',
  [SignStatus.SIGN_DONE]: '签约成功',
}
/** How long the payment channel takes for each step. */
const channelTime = 4000

/** The member and the payment channel go on by themselves once an administrator has begun. */
function sign(member: Member) {
  // The first step is set at once, the second after 4000 ms and the third after 8000 ms. The first
  // must not wait: `SIGN_NONE` is what allows signing to begin, so a second call arriving before
  // the change would start the steps again.
  const steps = [SignStatus.SIGN_WAITING, SignStatus.SIGN_REVIEWING, SignStatus.SIGN_DONE]
  steps.forEach((step, index) => {
    // `unref` lets the process end although a step is still to come.
    if (index) setTimeout(() => void (member.signStatus = step), index * channelTime).unref()
    else member.signStatus = step
  })
}

export const applicationRoutes: Routes = {
  'GET /mall/user/apply/flows': call =>
    call.world.applications.flows(call.me, roleOfType(call.number('userType'))).map(step => ({ step })),
  'GET /mall/user/apply/status': call => call.world.applications.status(call.me, appliedRole(call.number('userType'))),
  'POST /mall/user/apply/basic': item(saveBasics),
  'GET /mall/user/experience/info': experience,
  'POST /mall/user/apply/experience': item(saveExperience),
  'POST /mall/user/apply/shop': item(saveShop),

  'GET /mall/user/contract': call =>
    call.world.contracts
      .for(roleOfType(call.number('userType')))
      .map(({ role: _, paragraphs: __, ...contract }) => contract),
  'GET /documents/contract/:file': call => {
    // `parseInt` reads the leading digits and stops at the extension, so '12.pdf' gives contract
    // 12.
    const { name, paragraphs } = call.world.contracts.byId(parseInt(call.path.file))
    return pdf(name, paragraphs)
  },
  'POST /mall/user/contract/read': ({ world, me, body }) => {
    world.contracts.read(me, world.contracts.byId(Number(body.contractId)))
    return 1
  },
  'POST /mall/user/contract/write': item(({ world, me, body }) => {
    // Goes through `item`, unlike the reading of a contract, because a signature can be the last
    // thing that an application waits for.
    const contract = world.contracts.byId(Number(body.contractId))
    world.contracts.write(me, contract, Number(body.flowStatus), String(body.remarks ?? ''))
    return { memberId: me.id, role: contract.role }
  }),
  'GET /mall/user/contract/:id/detail': contractFlows,
  'GET /mall/user/contract/list': contractList,
  'GET /mall/user/contract/status/select': () => contractStates.map(({ name, value }) => ({ name, value })),

  'GET /mall/user/getLaborDispatch': call => {
    const { signStatus } = overseen(call)
    const msg = signMessages[signStatus]
    return { status: signStatus, response: msg ? JSON.stringify({ msg }) : '' }
  },
  'POST /mall/bill/sign/add': call => {
    call.need(...administrators)
    const member = call.world.people.named(Number(call.body.memberId))
    if (!call.oversees(asPerson(member.id))) throw new Refused('没有权限')
    // Signing can only be begun once; any later state is reported back with the refusal.
    if (member.signStatus !== SignStatus.SIGN_NONE) throw movedOn('该用户已发起签约', member.signStatus)
    sign(member)
    return 1
  },
}
