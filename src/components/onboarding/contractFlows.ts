import { ref } from 'vue'
import { userContractDetail } from '../../api/onboarding'
import { payload } from '../../core/outcome'
import type { ContractFlow } from '../../types/onboarding'
import type { UserType } from '../../types/user'

/** The steps of a contract, its signer's own or those of the account `adminId`. A failed load leaves what was there. */
export function useContractFlows(contractId: number, userType?: UserType, adminId?: number) {
  const flows = ref<ContractFlow[]>([])
  const load = async () =>
    (flows.value = (await payload(userContractDetail(contractId, userType, adminId))) ?? flows.value)
  void load()
  return { flows, load }
}
