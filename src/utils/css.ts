/** Sizes inside style values, from layout units (750 to the screen's width) to what a browser reads. */
export const layoutUnits = (css: string) => css.replace(/(-?[\d.]+)rpx/g, 'calc($1 * var(--rpx))')

/**
 * The head of a page as a background. What the picture shows ends 282 layout units down, and stands on the first card,
 * which has this much `room` above it, below the bar. Where the phone's own bar is so high that the picture begins below
 * its top, the plain left half fills the gap.
 */
export function headGround(picture: string, room = 200) {
  const top = `var(--nav-bottom) + ${room - 282}rpx`
  return `url(${picture}) no-repeat 0 calc(${top}) / 100% auto, url(${picture}) no-repeat 0 0 / 200% calc(1.5 * max(0px, ${top}))`
}

/** A picture as a background; the address can't end the value early. */
export const backgrounUrl = (address: string, rest = 'no-repeat 0 0 / contain') =>
  `url(${address.replace(/["'()\s\\]/g, character => `%${character.charCodeAt(0).toString(16).padStart(2, '0')}`)}) ${rest}`
