/** The contracts that go with the roles, and the steps by which members sign them. */
import { ContractFlowStatus, ContractType, type Contract, type ContractFlow } from '../../src/types/onboarding'
import type { RoleName } from '../../src/types/user'
import { timeText } from '../format'
import { Refused, found } from '../refused'
import type { Ids } from '../ids'
import type { Member } from './people'
import { appliedRoles, roleNames } from './roles'
import type { Uploads } from './uploads'

const { CONTRACT_ONLINE_SIGN, CONTRACT_SCAN_UPLOAD } = ContractType
const { CONTRACT_FLOW_SIGNED, CONTRACT_FLOW_UPLOADED, CONTRACT_FLOW_DOWNLOADED } = ContractFlowStatus
const contractRead = 10

interface StoredContract extends Contract {
  role: RoleName
  paragraphs: string[]
}
interface Signing {
  member: Member
  contract: StoredContract
  flows: ContractFlow[]
}

const stepNames: Record<number, string> = {
  [contractRead]: '已阅读',
  [CONTRACT_FLOW_SIGNED]: '已签名',
  [CONTRACT_FLOW_UPLOADED]: '已上传签署文件',
  [CONTRACT_FLOW_DOWNLOADED]: '已下载',
}
/** The step that completes a contract, with the kind of file that it brings. */
const completing = {
  [CONTRACT_ONLINE_SIGN]: { step: CONTRACT_FLOW_SIGNED, file: 'image/', missing: '请先签名' },
  [CONTRACT_SCAN_UPLOAD]: { step: CONTRACT_FLOW_UPLOADED, file: 'application/pdf', missing: '请上传签署后的PDF文件' },
}

const paragraphs = (name: string) => [
  '甲方：朔棠集科技有限公司。乙方：在平台申请入驻并签署本文件的用户。',
  `第一条 乙方申请以${name}身份入驻平台，并保证所提交的资料真实、准确、完整。`,
  '第二条 乙方应按平台公示的规则提供商品或服务，及时处理订单、退款与申诉。',
  '第三条 平台按约定的比例收取服务费，其余收益在订单完成后可申请提现。',
  '第四条 因乙方原因造成用户损失的，由乙方承担赔偿责任；平台可先行从保证金中垫付。',
  '第五条 任何一方可提前三十日书面通知对方终止本协议，已成立的订单继续履行。',
  '第六条 本协议适用中华人民共和国法律，争议由甲方所在地人民法院管辖。',
]

export function createContracts(ids: Ids, uploads: Uploads) {
  const contracts = appliedRoles.flatMap(role =>
    [CONTRACT_ONLINE_SIGN, CONTRACT_SCAN_UPLOAD].map((type): StoredContract => {
      const contractId = ids.next()
      const name = `${roleNames[role]}${type === CONTRACT_ONLINE_SIGN ? '入驻协议' : '合作合同'}`
      const file = `/documents/contract/${contractId}.pdf`
      return { contractId, name, type, file, role, paragraphs: paragraphs(roleNames[role]) }
    }),
  )
  const signings: Signing[] = []

  const byId = (id: number) =>
    found(
      contracts.find(({ contractId }) => contractId === id),
      '合同',
    )
  const signingOf = (member: Member, contract: StoredContract) =>
    signings.find(signing => signing.member === member && signing.contract === contract)

  function add(member: Member, contract: StoredContract, flowStatus: number, remarks?: string, time = new Date()) {
    let signing = signingOf(member, contract)
    if (!signing) signings.unshift((signing = { member, contract, flows: [] }))
    const flowStatusCh = stepNames[flowStatus]
    signing.flows.push({ flowStatus, flowStatusCh, timeCh: timeText(time), ...(remarks && { remarks }) })
  }
  const has = (signing: Signing | undefined, step: number) =>
    !!signing?.flows.some(({ flowStatus }) => flowStatus === step)
  const isComplete = (member: Member, contract: StoredContract) =>
    has(signingOf(member, contract), completing[contract.type].step)

  return {
    byId,
    /** Newest first. */
    signings,
    for: (role: RoleName | undefined) => contracts.filter(contract => contract.role === role),
    flows: (member: Member, contract: StoredContract) => signingOf(member, contract)?.flows ?? [],
    isComplete,
    areSigned: (member: Member, role: RoleName) =>
      contracts.every(contract => contract.role !== role || isComplete(member, contract)),
    /** Reading is one step, however often it is done. */
    read(member: Member, contract: StoredContract) {
      if (!has(signingOf(member, contract), contractRead)) add(member, contract, contractRead)
    },
    write(member: Member, contract: StoredContract, flowStatus: number, remarks = '') {
      const { step, file, missing } = completing[contract.type]
      if (flowStatus === CONTRACT_FLOW_DOWNLOADED) return add(member, contract, flowStatus)
      if (flowStatus !== step) throw new Refused('该合同不能这样签署')
      const stored = uploads.get(remarks.split('/').at(-1)!)
      if (!stored?.type.startsWith(file)) throw new Refused(missing)
      add(member, contract, flowStatus, remarks)
    },
    /** Signs all that a role needs, for sample accounts. */
    signSample(member: Member, role: RoleName, picture: string) {
      for (const contract of contracts.filter(contract => contract.role === role)) {
        add(member, contract, contractRead, undefined, member.createTime)
        const { step } = completing[contract.type]
        add(member, contract, step, step === CONTRACT_FLOW_SIGNED ? picture : contract.file, member.createTime)
      }
    },
  }
}
export type Contracts = ReturnType<typeof createContracts>
