import type { Commission } from '../../../types/promotion'
import { addMoney } from '../../../utils/money'

/** What is left to the promoter after the discount that he gives. */
export const keptCommission = ({ sellerProfit, reducePrice }: Commission) => addMoney(sellerProfit, -reducePrice)
