/** Sizes inside style values, from layout units (750 to the screen's width) to what a browser reads. */
export const layoutUnits = (css: string) => css.replace(/(-?[\d.]+)rpx/g, 'calc($1 * var(--rpx))')

/**
 * The head of a page as a background: what it shows stands on the first card, which begins this many layout units below
 * the bar. Where a phone's own bar is high, it keeps to the top and leaves some room above the card.
 */
export const headGround = (picture: string, room: number) =>
  `url(${picture}) no-repeat 0 min(0px, var(--nav-bottom) + ${room - 282}rpx) / 100% auto`

/** A picture as a background; the address can't end the value early. */
export const backgrounUrl = (address: string, rest = 'no-repeat 0 0 / contain') =>
  `url(${address.replace(/["'()\s\\]/g, character => `%${character.charCodeAt(0).toString(16).padStart(2, '0')}`)}) ${rest}`
