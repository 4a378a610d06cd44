/** Sizes inside style values, from layout units (750 to the screen's width) to what a browser reads. */
export const layoutUnits = (css: string) => css.replace(/(-?[\d.]+)rpx/g, 'calc($1 * var(--rpx))')

/** A picture as a background; the address can't end the value early. */
export const backgrounUrl = (address: string, rest = 'no-repeat 0 0 / contain') =>
  `url(${address.replace(/["'()\s\\]/g, character => `%${character.charCodeAt(0).toString(16).padStart(2, '0')}`)}) ${rest}`
