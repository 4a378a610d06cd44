/** Lists that records and calls hold as one text, with commas between. */
export const textList = (text: unknown) =>
  String(text ?? '')
    .split(',')
    .filter(Boolean)

/** The same where they name records: "3,5". */
export const idList = (text: unknown) => textList(text).map(Number).filter(Boolean)
