/** The emoji of the chat; one of them has always been written with a hyphen behind its name. */
const emojiNames =
  'daxiao huaixiao jianxiao tiaopi weixiao 666 chigua dabing em fendou guzhang haixiu han heiha jizhi- kelian ku languo nansou ok qinqin shehui ye zhiya zoumei'.split(
    ' ',
  )

export const piPeienjoySrc = (name: string) =>
  emojiNames.includes(name) ? `/static/drawable-xxhdpi/enjoy/${name}.png` : undefined

/** As the panel shows them: one has always stood there twice. */
export const enjoyList = [...emojiNames.slice(0, 5), 'zhiya', ...emojiNames.slice(5)]
