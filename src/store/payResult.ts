import { orderResult } from '../api/cart'
import { setLoading } from './page'

const second = 1000

/**
 * What became of a bill, asked once, a second after the user is back from paying. Fails without a reason when
 * the answer takes longer than another second.
 */
export async function getPayResult(billOrderId: number) {
  setLoading(true)
  try {
    await new Promise(resolve => setTimeout(resolve, second))
    const late = new Promise<never>((_, reject) => setTimeout(reject, second))
    return await Promise.race([orderResult(billOrderId).catch(() => late), late])
  } finally {
    setLoading(false)
  }
}
