import { useUserStore } from '../../../store/user'

/** Buyers pay less through a promoter; other promoters read what they would earn themselves. */
export const reductionWord = () => (useUserStore().userInfo.isSeller ? '赚' : '减')
