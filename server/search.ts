/** Texts that hold every part of what was searched. */
export const matches = (keywords: string, ...texts: (string | undefined)[]) =>
  keywords
    .toLowerCase()
    .split(/\s+/)
    .every(word => texts.some(text => text?.toLowerCase().includes(word)))
