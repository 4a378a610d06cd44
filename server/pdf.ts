/** A plain text document as a PDF. Its Chinese font is not embedded: every reader has one in its place. */
const [lineLength, linesOnPage] = [30, 36]

/**
 * Each character becomes two bytes with the high one first, as the font's UCS2 encoding reads
 * them: "A" gives 0041. Hex digits also keep a parenthesis or backslash in a text from ending a
 * PDF string early.
 */
const hex = (text: string) => Buffer.from(text, 'utf16le').swap16().toString('hex')
/**
 * The dot matches no line break, so one inside a paragraph ends the line and is dropped. An empty
 * text matches nothing and yields one empty line.
 */
const wrap = (text: string) => text.match(new RegExp(`.{1,${lineLength}}`, 'gu')) ?? ['']

export function pdf(title: string, paragraphs: string[]) {
  const lines = paragraphs.flatMap(text => [...wrap(text), ''])
  const pages: string[] = []
  while (lines.length) {
    // Lines go down by 20 from 740, so the 36th stands at 40, still on the page.
    const shown = lines.splice(0, linesOnPage).map(line => `<${hex(line)}> Tj T*`)
    const heading = pages.length ? '' : `BT /F 20 Tf 60 780 Td <${hex(title)}> Tj ET\n`
    pages.push(`${heading}BT /F 15 Tf 60 740 Td 20 TL\n${shown.join('\n')}\nET`)
  }
  const font = 4
  // Page and content take turns after the font: 5 and 6, then 7 and 8.
  const pageId = (index: number) => font + 1 + index * 2
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    `<</Type/Pages/Count ${pages.length}/Kids[${pages.map((_, index) => `${pageId(index)} 0 R`).join(' ')}]>>`,
    '<</Type/Font/Subtype/CIDFontType0/BaseFont/STSong-Light/CIDSystemInfo<</Registry(Adobe)/Ordering(GB1)/Supplement 4>>/DW 1000/FontDescriptor<</Type/FontDescriptor/FontName/STSong-Light/Flags 6/FontBBox[-25 -254 1000 880]/ItalicAngle 0/Ascent 880/Descent -120/CapHeight 880/StemV 93>>>>',
    '<</Type/Font/Subtype/Type0/BaseFont/STSong-Light-UniGB-UCS2-H/Encoding/UniGB-UCS2-H/DescendantFonts[3 0 R]>>',
    ...pages.flatMap((content, index) => [
      `<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Resources<</Font<</F ${font} 0 R>>>>/Contents ${pageId(index) + 1} 0 R>>`,
      `<</Length ${content.length}>>stream\n${content}\nendstream`,
    ]),
  ]
  let file = '%PDF-1.4\n'
  const places = objects.map((object, index) => {
    // Places must count bytes; length does so because texts are hex and all else is ASCII.
    const place = file.length
    file += `${index + 1} 0 obj${object}endobj\n`
    return `${String(place).padStart(10, '0')} 00000 n \n`
  })
  const size = objects.length + 1
  file += `xref\n0 ${size}\n0000000000 65535 f \n${places.join('')}trailer<</Size ${size}/Root 1 0 R>>\nstartxref\n${file.length}\n%%EOF`
  return new Response(file, { headers: { 'content-type': 'application/pdf' } })
}
