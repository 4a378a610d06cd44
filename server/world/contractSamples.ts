/** The contracts that go with each role, and how sample accounts sign them. */
import { ContractType, appliedRoles } from '../../src/types/onboarding'
import { roleTable, type RoleName } from '../../src/types/user'
import { at } from '../clock'
import type { Contracts } from './contracts'
import type { World } from './parts'
import type { Member } from './people'
import { pictureNamed } from './pictureSamples'

const { CONTRACT_ONLINE_SIGN, CONTRACT_SCAN_UPLOAD } = ContractType

/**
 * Only the first clause differs from role to role, by the name put into it.
 */
const paragraphs = (name: string) => [
  '甲方：朔棠集科技有限公司。乙方：在平台申请入驻并签署本文件的用户。',
  `第一条 乙方申请以${name}身份入驻平台，并保证所提交的资料真实、准确、完整。`,
  '第二条 乙方应按平台公示的规则提供商品或服务，及时处理订单、退款与申诉。',
  '第三条 平台按约定的比例收取服务费，其余收益在订单完成后可申请提现。',
  '第四条 因乙方原因造成用户损失的，由乙方承担赔偿责任；平台可先行从保证金中垫付。',
  '第五条 任何一方可提前三十日书面通知对方终止本协议，已成立的订单继续履行。',
  '第六条 本协议适用中华人民共和国法律，争议由甲方所在地人民法院管辖。',
]

/**
 * Gives every applied role one contract of each kind, signed online or uploaded as a scan. This
 * has to run before `signContracts`, which finds nothing to sign otherwise.
 */
export function fillContracts({ ids, contracts: { contracts } }: World) {
  for (const role of appliedRoles)
    for (const type of [CONTRACT_ONLINE_SIGN, CONTRACT_SCAN_UPLOAD]) {
      // Taken first, because the path of the file contains it: id 7 gives
      // /documents/contract/7.pdf.
      const contractId = ids.next()
      const name = `${roleTable[role].name}${type === CONTRACT_ONLINE_SIGN ? '入驻协议' : '合作合同'}`
      const file = `/documents/contract/${contractId}.pdf`
      contracts.push({ contractId, name, type, file, role, paragraphs: paragraphs(roleTable[role].name) })
    }
}

/** Signs all that a role needs. */
export function signContracts(contracts: Contracts, member: Member, role: RoleName) {
  // Runs at the time the member joined, so the steps bear that date. It calls `sign` directly and
  // not `write`, which would look for the files among the uploads.
  at(member.createTime, () => {
    for (const contract of contracts.for(role)) {
      contracts.read(member, contract)
      contracts.sign(
        member,
        contract,
        contract.type === CONTRACT_ONLINE_SIGN ? pictureNamed('papers/signature') : contract.file,
      )
    }
  })
}
