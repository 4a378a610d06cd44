/** Amounts that somebody typed or has read. */
import { cents } from './format'
import { Refused, checkRead } from './refused'

/** In cents: what a bill can still hold when many are bought at once. */
const highest = 100_000_000

/** Yuan as they were typed, in cents: from 0 to a million yuan. */
export function typedAmount(typed: unknown, name = '金额') {
  if (!/^\d+(\.\d{0,2})?$/.test(String(typed))) throw new Refused(`${name}不正确`)
  const amount = cents(String(typed))
  if (amount > highest) throw new Refused(`${name}不能超过100万元`)
  return amount
}

/**
 * What is paid is what the payer has read, in yuan, where he tells it; else he is told how he gets to see what is due
 * now, in cents.
 */
export function expectRead(read: number | undefined, due: number, next: string) {
  checkRead(read && cents(read), due, `价格有变化，${next}`)
}
