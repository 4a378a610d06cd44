/** Amounts are texts or numbers in yuan; whatever is computed with them is computed in whole cents. */
type Amount = number | string | null | undefined

export const cents = (amount: Amount) => Math.round(Number(amount ?? 0) * 100) || 0
export const yuan = (amountInCents: number) => amountInCents / 100
export const addMoney = (...amounts: Amount[]) => yuan(amounts.reduce<number>((sum, amount) => sum + cents(amount), 0))

/** Sign, whole part and decimals, as a price shows them in two sizes; cents only where there are some. */
export function priceParts(amount: Amount) {
  const value = cents(amount)
  const rest = Math.abs(value) % 100
  return {
    sign: value < 0 ? '-' : '',
    whole: String(Math.floor(Math.abs(value) / 100)),
    decimals: rest ? `.${String(rest).padStart(2, '0')}`.replace(/0$/, '') : '',
  }
}

/** An amount as users type it: no sign, no leading zero, at most two decimals. */
export const isAmount = (typed: unknown) => /^(0|[1-9]\d*)(\.\d{0,2})?$/.test(String(typed))

/** The earlier price of which today's is a part: `struck(39.9, 0.6)` is "67". */
export const struck = (amount: Amount, part: number, decimals = 0) => {
  const scale = 10 ** decimals
  // Whole cents by whole per cents: so a half is a half, and goes up.
  return (Math.round((cents(amount) * scale) / Math.round(part * 100)) / scale).toFixed(decimals)
}
