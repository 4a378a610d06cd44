/** The contracts that go with the roles, and the steps by which members sign them. */
import { ContractFlowStatus, ContractType, type Contract, type ContractFlow } from '../../src/types/onboarding'
import type { RoleName } from '../../src/types/user'
import { now } from '../clock'
import { timeText } from '../format'
import { Refused, found } from '../refused'
import type { Member } from './people'
import type { World } from './parts'

const { CONTRACT_ONLINE_SIGN, CONTRACT_SCAN_UPLOAD } = ContractType
const { CONTRACT_FLOW_SIGNED, CONTRACT_FLOW_UPLOADED, CONTRACT_FLOW_DOWNLOADED } = ContractFlowStatus
/**
 * A step known only here, beside those of `ContractFlowStatus`; its number must differ from
 * theirs, as they share the keys of `stepNames`.
 */
const contractRead = 10

interface StoredContract extends Contract {
  role: RoleName
  paragraphs: string[]
}
/**
 * One per member and contract, made with the first step; `flows` grows in the order in which the
 * steps are taken.
 */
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

export function createContracts({ uploads }: World) {
  const contracts: StoredContract[] = []
  const signings: Signing[] = []

  const byId = (id: number) =>
    found(
      contracts.find(({ contractId }) => contractId === id),
      '合同',
    )
  // Compares the objects themselves, so callers must pass the stored member and contract, not
  // copies of them.
  const signingOf = (member: Member, contract: StoredContract) =>
    signings.find(signing => signing.member === member && signing.contract === contract)

  // The first step creates the signing and puts it at the front. Later steps only add to its
  // flows, so "newest first" goes by when a signing was begun. Empty remarks are left out of the
  // step.
  function add(member: Member, contract: StoredContract, flowStatus: number, remarks?: string) {
    let signing = signingOf(member, contract)
    if (!signing) signings.unshift((signing = { member, contract, flows: [] }))
    const flowStatusCh = stepNames[flowStatus]
    signing.flows.push({ flowStatus, flowStatusCh, timeCh: timeText(now()), ...(remarks && { remarks }) })
  }
  const has = (signing: Signing | undefined, step: number) =>
    !!signing?.flows.some(({ flowStatus }) => flowStatus === step)
  // The kind of contract decides: one signed online needs the signature, a scanned one the upload.
  // Having read or downloaded it doesn't count.
  const isComplete = (member: Member, contract: StoredContract) =>
    has(signingOf(member, contract), completing[contract.type].step)

  /** Takes the step that completes a contract. */
  const sign = (member: Member, contract: StoredContract, file: string) =>
    add(member, contract, completing[contract.type].step, file)

  return {
    contracts,
    byId,
    /** Newest first. */
    signings,
    // Without a role the list is empty, since every contract has one.
    for: (role: RoleName | undefined) => contracts.filter(contract => contract.role === role),
    flows: (member: Member, contract: StoredContract) => signingOf(member, contract)?.flows ?? [],
    isComplete,
    // Contracts of other roles are passed over, so a role that has no contracts counts as signed.
    areSigned: (member: Member, role: RoleName) =>
      contracts.every(contract => contract.role !== role || isComplete(member, contract)),
    /** Reading is one step, however often it is done. */
    read(member: Member, contract: StoredContract) {
      if (!has(signingOf(member, contract), contractRead)) add(member, contract, contractRead)
    },
    sign,
    // A download is noted for either kind, as often as it happens, and completes nothing. Any
    // other step must be the one that completes this kind, so a signature on a scanned contract is
    // refused. Only then is the file looked at, and nothing is added unless it passes.
    write(member: Member, contract: StoredContract, flowStatus: number, remarks = '') {
      const { step, file, missing } = completing[contract.type]
      if (flowStatus === CONTRACT_FLOW_DOWNLOADED) return add(member, contract, flowStatus)
      if (flowStatus !== step) throw new Refused('该合同不能这样签署')
      // Uploads are looked up by the last part of the path: /a/b/x.pdf asks for x.pdf. Empty
      // remarks ask for an empty name.
      const stored = uploads.get(remarks.split('/').at(-1)!)
      // An upload that isn't found is refused with the same words as one of the wrong type. For
      // signatures the beginning image/ is enough, so image/png passes.
      if (!stored?.type.startsWith(file)) throw new Refused(missing)
      sign(member, contract, remarks)
    },
  }
}
export type Contracts = ReturnType<typeof createContracts>
