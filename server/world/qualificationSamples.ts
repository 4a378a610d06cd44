/** The sample records of members' qualifications: the sample accounts have enough to turn pages. */
import { ApplyFlowStep, type DictType } from '../../src/types/onboarding'
import { VerifyStatus } from '../../src/types/options'
import { administrators, type RoleName } from '../../src/types/user'
import { at, day, hour } from '../clock'
import { seeded } from '../random'
import type { Audited } from './audits'
import { introduction } from './introductionSamples'
import type { World } from './parts'
import type { Member } from './people'
import type { Shelf } from './shelves'
import { isSampleAccount } from './peopleSamples'
import { pictureNamed } from './pictureSamples'
import { isWorking } from './roles'
import { brandsOfOwner, poolBrands } from './shopSamples'

/**
 * The place of a text in its list decides how its record turns out, so moving or inserting one
 * changes which promises wait, were refused or are switched off. In the first list, place 4 is
 * refused, place 6 is switched off and place 8 waits.
 */
const promiseTexts: Record<DictType, [name: string, describe: string][]> = {
  PRODUCT_SERVE_PROMISE: [
    ['七天无理由退货', '签收后七天内，商品完好可无理由退货。'],
    ['坏单包赔', '生鲜商品签收24小时内如有损坏，拍照即赔。'],
    ['48小时发货', '付款后48小时内发出，超时赔付。'],
    ['假一赔十', '所售商品均为正品，假一赔十。'],
    ['顺丰包邮', '全国大部分地区顺丰包邮到家。'],
    ['一年质保', '自签收之日起一年内免费保修。'],
    ['破损补寄', '收到时有破损，拍照后当天补寄。'],
    ['冷链配送', '生鲜全程冷链，到手仍是低温。'],
    ['产地直发', '采摘当天从产地发出，不进中转仓。'],
    ['极速退款', '退货签收后24小时内退款。'],
    ['降价补差', '签收后七天内降价，补回差价。'],
    ['运费险', '退货运费由店铺承担。'],
    ['尺码可换', '尺码不合适，免费换一次。'],
    ['足斤足两', '少一两，补一斤。'],
    ['保质期过半不发', '只发保质期还剩一半以上的商品。'],
    ['环保包装', '纸箱和填充物都可回收。'],
    ['开箱验货', '当面开箱，满意再签收。'],
    ['免费试吃', '先尝随箱小样，不喜欢整箱退。'],
    ['送货上楼', '大件送到家门口，不加价。'],
    ['礼盒代写贺卡', '下单时留言，随礼盒附上手写贺卡。'],
    ['晚到必赔', '超过承诺时间送达，每天赔付五元。'],
    ['终身维修', '过保后只收配件成本。'],
  ],
  SERVICE_SERVE_PROMISE: [
    ['准时上门', '按预约时间准时上门，迟到按分钟赔付。'],
    ['明码标价', '先报价后服务，过程中不加价。'],
    ['90天质保', '服务完成后90天内同一问题免费返修。'],
    ['持证上岗', '师傅均经过实名认证和技能考核。'],
    ['不满意返工', '对结果不满意，三天内免费返工。'],
    ['自带工具', '工具和常用耗材由师傅带来，不另收费。'],
    ['完工清场', '离开前清理现场，带走垃圾。'],
    ['旧件归还', '换下的配件当面清点，交还客户。'],
    ['损坏照赔', '服务中损坏物品，按购买价赔付。'],
    ['两小时响应', '下单后两小时内电话联系。'],
    ['周末照常', '周末和节假日照常上门，不加价。'],
    ['全程留影', '开工和完工都拍照，随时可查。'],
    ['原厂配件', '只用原厂配件，可当面验码。'],
    ['穿鞋套进门', '进门穿鞋套，铺好垫布再开工。'],
    ['免费复检', '完工一个月后免费上门复检。'],
    ['修不好不收费', '没有修好，可以申请退款。'],
    ['老人优先', '家有老人的订单优先安排。'],
    ['夜间急修', '晚上十点前的急修当晚上门。'],
    ['先看后报', '看过现场再报价，不合适可以不做。'],
    ['固定师傅', '下次预约还是同一位师傅。'],
    ['环保材料', '胶水和涂料均有环保检测报告。'],
    ['保险保障', '每单含意外责任险。'],
  ],
  RETURN_REASON: [
    ['不想要了', '商品完好，不影响二次销售。'],
    ['商品破损', '签收时发现商品破损或变质。'],
    ['发错货', '收到的商品与订单不一致。'],
    ['少件漏发', '收到的商品数量不足。'],
    ['质量问题', '商品存在质量问题，无法正常使用。'],
    ['与描述不符', '商品与页面描述不一致。'],
    ['物流太慢', '超过承诺时间仍未收到商品。'],
    ['拍错了', '规格或数量拍错，需要重新下单。'],
    ['尺码不合适', '试穿后发现偏大或偏小。'],
    ['颜色有差异', '实物颜色与图片相差较大。'],
    ['口感不好', '味道与平时购买的不同。'],
    ['临近保质期', '收到时剩余保质期过短。'],
    ['包装破损', '外包装破损，影响送人。'],
    ['配件缺失', '缺少说明书、螺丝等配件。'],
    ['功能异常', '通电或使用后不能正常工作。'],
    ['赠品没收到', '页面承诺的赠品没有寄出。'],
    ['买贵了', '下单后不久商品降价。'],
    ['地址填错了', '收货地址有误，无法签收。'],
    ['重复下单', '同一商品多下了一单。'],
    ['联系不上商家', '多次联系商家没有回复。'],
    ['收到空包裹', '包裹内没有商品。'],
    ['计划有变', '暂时用不上了。'],
  ],
}
const banks = ['中国银行', '中国工商银行', '中国建设银行', '招商银行', '长沙银行']
const { VERIFY_PASSED: passed, VERIFY_PENDING: waiting, VERIFY_FAILED: refused } = VerifyStatus
/** Most have passed, some wait, some were turned down. */
const states = [passed, passed, waiting, passed, refused, passed]
/** Whose sample account keeps which entries. */
const promising: [RoleName, DictType][] = [
  ['business', 'PRODUCT_SERVE_PROMISE'],
  ['workman', 'SERVICE_SERVE_PROMISE'],
  ['admin', 'RETURN_REASON'],
]

/** One that passes the check of its last digit. */
function identityNumber(number: number) {
  // Seventeen digits as long as number stays below 900, since 100 + number must keep three digits.
  // The month runs from 01 to 09 and the day from 10 to 27, so the date exists in every month.
  const digits = `430102198${number % 10}0${(number % 9) + 1}${10 + (number % 18)}${100 + number}`
  // The weight of a place is a power of two modulo 11: 7 for the first digit, 9 for the second,
  // down to 2 for the seventeenth.
  const sum = [...digits].reduce((sum, digit, place) => sum + Number(digit) * (2 ** (17 - place) % 11), 0)
  // The remainder picks the last character, which is X for a remainder of 2. For number 0 the sum
  // is 154, the remainder 0 and the character 1.
  return digits + '10X98765432'[sum % 11]
}

/**
 * Goes through the members once and derives nearly all variety from their place in the list, so
 * members and warehouses must be complete before the call. A second call would add all records
 * again.
 */
export function fillQualifications(
  {
    ids,
    people,
    warehouses,
    workmen,
    qualifications: { registrations, identities, accounts, companies, brands, promises, brandPool },
  }: World,
  shopOwners: Map<string, Member>,
) {
  const random = seeded(23)

  /** Lays a record on its shelf, the newest first, and audits it unless it waits. */
  function put<Data extends object>(
    shelf: Shelf<Data>,
    member: Member,
    state: VerifyStatus,
    data: Data,
    { id = ids.next(), days = 0 } = {},
  ) {
    // Each record is five hours older than the one before it on the same shelf: the first dates
    // from 5 hours ago, the third from 15. With days = 200 it lies 200 days further back.
    const createTime = new Date(Date.now() - (shelf.records.length + 1) * 5 * hour - days * day)
    const audited: Audited = {
      id,
      memberId: member.id,
      verifyStatus: VerifyStatus.VERIFY_PENDING,
      rejectDescribe: '',
      createTime,
    }
    // Stored as pending even if a verdict follows, because the verdict is given by id and needs
    // the record on its shelf.
    shelf.records.push({ ...audited, ...data })
    // Going through the shelf's own verdict lets its consequences follow, such as realIdentify for
    // an identity or the step of a registration. The text is the reason for a refusal.
    if (state !== VerifyStatus.VERIFY_PENDING)
      at(createTime, () => shelf.decide(id, state === VerifyStatus.VERIFY_PASSED, '内容与资料不符，请修改后重新提交'))
  }

  // Must be filled before the members' brands, which look up their brandId here by name and count
  // on finding it.
  for (const { name, logo } of poolBrands) brandPool.push({ brandId: ids.next(), name, logo })

  people.members.forEach((member, number) => {
    const isSample = isSampleAccount(member)
    const roles = member.roles.filter(isWorking)
    const isBusiness = roles.includes('business')
    const home = member.addresses[0]
    // The sample accounts live in the first three.
    const place = isSample ? number % 3 : number % 3 && 1 + (number % 7)
    // A regionAdmin gets the first warehouse. Among the others who are no sample accounts,
    // multiples of 3 get the first too, and the rest one of places 1 to 7: member 8 gets place 2.
    // So there must be at least eight warehouses.
    const warehouse = warehouses[roles.includes('regionAdmin') ? 0 : place]

    // The registration takes the member's id for the role as its own, and creates that id if he
    // has none yet. It starts as submitted; only a verdict moves the step on, so a pending one
    // stays there.
    const register = (role: RoleName, state: VerifyStatus) =>
      put(
        registrations,
        member,
        state,
        {
          role,
          step: ApplyFlowStep.STEP_SUBMITTED,
          nickName: member.nickname,
          icon: member.icon,
          tel: member.phone,
          address: home?.detailAddress ?? `${warehouse.name}人民路${number}号`,
          position: role === 'workman' ? workmen.of(member).region : (home?.region ?? warehouse.region),
          region: warehouse.region,
          describe: introduction(member, role, number),
        },
        {
          id: (member.roleIds[`${role}Id`] ??= ids.next()),
          // Before anything that he has done in the role.
          days: state === VerifyStatus.VERIFY_PASSED ? 200 : 0,
        },
      )
    // Of the members without a working role, sample accounts get no identity, and the others do at
    // places such as 1, 4, 5 and 7.
    if (roles.length || (!isSample && (number % 3 === 1 || number % 4 === 1))) {
      put(
        identities,
        member,
        roles.length || member.realIdentify ? VerifyStatus.VERIFY_PASSED : VerifyStatus.VERIFY_PENDING,
        {
          name: member.nickname.slice(0, 3),
          idcardNo: identityNumber(number),
          idcardPicF: pictureNamed('papers/identity-front'),
          idcardPicB: pictureNamed('papers/identity-back'),
        },
      )
    }
    // The verdict finds the role already held, so it adds no second one.
    roles.forEach(role => register(role, VerifyStatus.VERIFY_PASSED))
    // These applicants for seller have an identity as well, as the same test on number let them in
    // above.
    if (!roles.length && !isSample && number % 3 === 1) register('seller', VerifyStatus.VERIFY_PENDING)

    const earning = roles.filter(role => !administrators.includes(role))
    for (const [place, role] of earning.slice(0, 3).entries()) {
      // A sample account's first two accounts have passed and the third waits. For others the
      // state changes every five members: 10 to 14 wait, 20 to 24 were refused.
      put(accounts, member, states[isSample ? place : Math.floor(number / 5) % states.length], {
        type: role === 'business' ? 1 : 2,
        bankOwner: member.nickname,
        bankNo: `62170029${String(10000000 + number * 7919).slice(-8)}`,
        bankName: random.pick(banks),
        bankAddress: `${warehouse.name}支行`,
        bankTel: member.phone,
        role,
      })
    }

    const sold = brandsOfOwner(member, shopOwners)
    // A slice to undefined keeps the whole list. Anybody else keeps one brand, which has passed,
    // as states starts with passed.
    for (const [index, { name, logo, isOwn }] of sold.slice(0, isSample ? undefined : 1).entries())
      put(brands, member, states[index % states.length], {
        proxy: isOwn ? 0 : 1,
        relBrandId: isOwn ? undefined : brandPool.find(brand => brand.name === name)!.brandId,
        name,
        logo,
        qualificationPic: pictureNamed(isOwn ? 'papers/trademark' : 'papers/brand-proxy'),
      })
    for (let index = 0; roles.length && (isSample || isBusiness) && index < (isSample ? 22 : 1); index++) {
      // Only the first company can bear the brand that the member's nickname starts with; the rest
      // take the pool's brands in turn.
      const own = index ? undefined : poolBrands.find(({ name }) => member.nickname.startsWith(name))
      const { name: trade } = own ?? poolBrands[(number * 3 + index) % poolBrands.length]
      // As index stays below 97, number * 97 + index is different for every company.
      put(companies, member, states[index % states.length], {
        qualiName: `${warehouse.name}${trade}${random.pick(['商贸', '食品', '服务'])}有限公司`,
        qualificationNo: `91430100MA4${100000 + number * 97 + index}X`,
        qualiAddress: `${warehouse.name}解放路${index + 1}号`,
        artificialPerson: member.nickname.slice(0, 3),
        qualificationPic: pictureNamed('papers/business-licence'),
        bankPic: pictureNamed('papers/bank-permit'),
      })
    }
    // The first match is the company of index 0, which has passed. The accounts were laid down
    // before it, so they can be tied to it only now; without a company relQualId stays undefined.
    const company = companies.records.find(one => one.memberId === member.id)
    for (const account of accounts.records)
      if (account.memberId === member.id && account.type === 1) account.relQualId = company?.id
    for (const [role, type] of promising.filter(([role]) => isSample && member.roles.includes(role))) {
      // Return reasons have all passed, while the promises run through states. Places 6, 13 and 20
      // get status 0, which inUse leaves out even when they have passed.
      for (const [index, [name, describe]] of promiseTexts[type].entries())
        put(promises, member, role === 'admin' ? VerifyStatus.VERIFY_PASSED : states[index % states.length], {
          type,
          role,
          name,
          describe,
          status: index % 7 === 6 ? 0 : 1,
        })
    }
  })
}
