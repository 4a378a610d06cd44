/** One account for each step of an application, and what the other sample accounts have filled in for their roles. */
import { ApplyFlowStep, appliedRoles, registerItemsOf } from '../../src/types/onboarding'
import { VerifyStatus } from '../../src/types/options'
import { ServicePlace } from '../../src/types/services'
import { keepsShop, type RoleName } from '../../src/types/user'
import { signContracts } from './contractSamples'
import type { World } from './parts'
import type { Member } from './people'
import { sampleAccounts, sampleHash } from './peopleSamples'
import { pictureNamed, pictureOf } from './pictureSamples'
import { newShop } from './shops'

/** By the step at which all their applications stand; the last digit of the phone number names it. */
const applicants = ['何初一', '苏晚晴', '许知远', '唐一帆', '宋小满', '秦时雨']
const [position, street] = ['430102', '湖南省长沙市芙蓉区八一路228号']

/**
 * Three groups are filled in turn: accounts that already hold roles get passed papers, one
 * merchant gets services with a SKU each, and each applicant is walked to his own step through the
 * same calls that real applications use. The calls build on each other, so their order matters,
 * above all inside the applicants' loop.
 */
export function fillApplications({
  ids,
  people,
  qualifications,
  shops,
  services,
  goods,
  types,
  contracts,
  school,
  applications,
  workmen,
}: World) {
  // Needs a first REGISTER entry that has childs; the ids of its first two serve wherever a member
  // has no kinds of his own.
  const kinds = types.REGISTER[0].childs!.slice(0, 2).map(({ id }) => id)

  /** What the role asks for and the member has not stored yet. */
  function complete(member: Member, role: RoleName, verifyStatus: VerifyStatus) {
    const { identities, accounts, experiences, companies, brands } = qualifications
    const { nickname, phone, icon } = member
    // A function, so that each record gets its own id and creation time; one shared object would
    // give papers of different sorts the same id.
    const base = () => ({
      id: ids.next(),
      memberId: member.id,
      verifyStatus,
      rejectDescribe: '',
      createTime: new Date(),
    })
    // Looked up by member alone, while account, experience and shop are looked up by role too:
    // whoever holds several roles proves his identity once.
    if (!qualifications.identityOf(member.id)) {
      const idcard = {
        idcardNo: '430102199003074515',
        idcardPicF: pictureNamed('papers/identity-front'),
        idcardPicB: pictureNamed('papers/identity-back'),
      }
      identities.records.push({ ...base(), name: nickname, ...idcard })
      member.realIdentify = verifyStatus === VerifyStatus.VERIFY_PASSED
    }
    if (!qualifications.accountOf(member.id, role)) {
      const bank = { bankNo: '6217002920108000018', bankName: '中国银行', bankAddress: '中国银行芙蓉支行' }
      accounts.records.push({ ...base(), type: 2, bankOwner: nickname, bankTel: phone, ...bank, role })
    }
    if (registerItemsOf(role).includes('EXPER') && !qualifications.experienceOf(member.id, role)) {
      // Who works already has learnt what he does.
      const known = workmen.of(member, role)
      const detail = known.detail || '从业八年，持证上岗，细心负责。'
      // An empty list is truthy, so its length is tested. The ids are stored as one string: 3 and
      // 5 become '3,5'.
      const serveTypes = (known.kinds.length ? known.kinds : kinds).join()
      const pictures = { photo: icon, qualificationPic: pictureNamed('papers/trademark') }
      experiences.records.push({ ...base(), role, serveTypes, workYears: 8, detail, ...pictures })
    }
    if (keepsShop(role) && !shops.applied(member.id, role)) {
      // Built ahead of the shop, which refers to it by company.id. The number takes the last four
      // digits of the phone: 13800000023 gives 91430102MA4L00232Y.
      const company = {
        ...base(),
        qualiName: `长沙${nickname.slice(0, 3)}商贸有限公司`,
        qualificationNo: `91430102MA4L${phone.slice(-4)}2Y`,
      }
      const papers = {
        qualificationPic: pictureNamed('papers/business-licence'),
        bankPic: pictureNamed('papers/bank-permit'),
      }
      companies.records.push({ ...company, qualiAddress: street, artificialPerson: nickname, ...papers })
      const brand = {
        ...base(),
        ...qualifications.brandPool[0],
        proxy: 1 as const,
        qualificationPic: pictureNamed('papers/brand-proxy'),
      }
      // Only a business stores the brand, and only its shop lists it; other shops keep service
      // kinds as their categoryIds instead of goods categories.
      if (role === 'business') brands.records.push({ ...brand, relBrandId: brand.brandId })
      shops.records.push({
        ...base(),
        role,
        organization: 1,
        name: `${nickname}的店`,
        tel: phone,
        address: street,
        lal: '28.193,112.989',
        photo: pictureNamed('shops/noodle-house'),
        region: position,
        companyId: company.id,
        brandIds: role === 'business' ? [brand.id] : [],
        categoryIds: role === 'business' ? goods.categories[0].children.slice(0, 2).map(({ id }) => id) : kinds,
        ...newShop(),
      })
    }
    // Outside the checks above, so it also runs for a member whose papers were all there. An
    // application with an unsigned contract or an unread required rule stays open in goOn.
    signContracts(contracts, member, role)
    for (const rule of school.required(role)) rule.readers.add(member.id)
  }

  const holders = sampleAccounts(people)
  for (const member of holders)
    for (const role of appliedRoles.filter(role => member.roles.includes(role)))
      complete(member, role, VerifyStatus.VERIFY_PASSED)

  const merchant = people.byPhone('13800000007')!
  const [dining] = [...services.kinds.values()].filter(({ serveTypeName }) => serveTypeName === '美食')
  for (const [serviceName, price] of Object.entries({ 小炒双人餐: 98, 家宴八人桌: 688, 招牌剁椒鱼头: 128 })) {
    const pic = pictureOf(serviceName, dining.serveTypeName)
    // The SKU below needs the serviceId that this returns, so the service is saved first.
    const { serviceId } = services.save(merchant, {
      id: 0,
      serviceId: 0,
      serviceName,
      address: street,
      lal: '28.193,112.989',
      description: `巷口小馆的${serviceName}，选用当天采购的新鲜食材，到店现做，口味可以告诉服务员。`,
      serveTypeId: dining.id,
      servicePlace: ServicePlace.inShop,
      albumPics: pic,
      detailHtml: pic,
      serviceIds: '',
      templateId: '',
      isBooking: '0',
      isTending: '0',
      isCombination: '0',
      verifyStatus: VerifyStatus.VERIFY_PENDING,
    })
    const sku = { serviceId, skuId: 0, skuData: serviceName, spuData: '到店现做，周末通用', pic, price }
    services.saveSku(merchant, { ...sku, unit: 'set', unitCh: '套', limitNum: 0 })
  }

  // The index is the step itself and the last digit of the phone: 许知远 at index 2 has 13800000022.
  // Reordering the names moves each account to another step.
  for (const [step, nickname] of applicants.entries()) {
    const member = people.addMember(`1380000002${step}`, nickname)
    member.passwordHash = sampleHash
    const { phone: tel, icon } = member
    people.saveAddress(member, { name: nickname, phone: tel, region: position, detailAddress: street })
    for (const role of appliedRoles) {
      const face = { nickName: nickname, icon, tel, address: street, position, region: position }
      // Has to come before goOn, which walks only the registrations that a member already has.
      const registration = qualifications.register(member, { role, ...face })
      // Leaves before complete and goOn, so nothing is submitted for this applicant.
      if (step === ApplyFlowStep.STEP_FILL) {
        contracts.read(member, contracts.for(role)[0])
        continue
      }
      // A disabled application has to pass first and is disabled at the end, so its papers count
      // as passed too. For the other steps, the refused one included, they stay pending.
      const isPassed = step === ApplyFlowStep.STEP_PASSED || step === ApplyFlowStep.STEP_DISABLED
      complete(member, role, isPassed ? VerifyStatus.VERIFY_PASSED : VerifyStatus.VERIFY_PENDING)
      // Goes over all the member's applications, not just this role's. With false, one that was
      // refused in an earlier turn of the loop stays refused; the default could submit it again.
      applications.goOn(member, false)
      // From here each step builds on the one before: submitted, seen, decided, disabled. An
      // applicant leaves the loop body as soon as his own is reached.
      if (step === ApplyFlowStep.STEP_SUBMITTED) continue
      qualifications.seen(registration.id)
      if (step === ApplyFlowStep.STEP_REVIEWING) continue
      qualifications.registrations.decide(registration.id, isPassed, '联系地址与证照不符，请核实后重新提交')
      if (step === ApplyFlowStep.STEP_DISABLED) qualifications.disable(registration)
    }
  }

  // Looks after another base than the first one does.
  const neighbour = people.addMember('13800000012', '岳麓区管理员', ['regionAdmin'])
  neighbour.passwordHash = holders[0].passwordHash
  const { nickname: nickName, icon, phone: tel } = neighbour
  const base = { address: '岳麓区云仓', position: '430104', region: '430104' }
  // Granted directly after registering, without complete, goOn or a verdict.
  qualifications.register(neighbour, { role: 'regionAdmin', nickName, icon, tel, ...base })
  qualifications.grant(neighbour, 'regionAdmin')
}
