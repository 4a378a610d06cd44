// The frames of the sample world's pictures: what sellers, workmen and writers would have uploaded.
import { type Colour, blossom, icon, object, palette, shade, standing, svg, text } from './paint'
import { type Family, first, tintOf } from './shown'

/** A scene of 600 by 600 stands at the foot of a higher picture, whose upper part goes on in one colour. */
const scene = (height: number, above: string, drawing: string) =>
  svg(
    600,
    height,
    `<rect width="600" height="${height}" fill="${above}"/><g transform="translate(0 ${height - 600})">${drawing}</g>`,
  )
/** The thing itself, and two smaller ones before it. */
const group = async ([main, left, right]: string[], foot = 530) =>
  [
    await standing(main!, { x: 300, y: foot, size: 390 }),
    left ? await standing(left, { x: 122, y: foot + 30, size: 180 }) : '',
    right ? await standing(right, { x: 484, y: foot + 30, size: 170 }) : '',
  ].join('')

/** A studio shot: wall, floor, the thing with its shadow, smaller things in front. */
export const goods: Family = async ({ objects, colour, size: [, height] = [600, 600] }) => {
  // With an empty list first throws, which rejects the promise of this async function. The second
  // and third object may be left out; their places then stay empty.
  const [main, left, right] = [first(objects, 'object'), objects[1], objects[2]]
  // A colour written in the row wins. Without one tintOf adds up the vivid hues of the object's
  // pixels and takes the heaviest, or blue if there are none. The other families that read a
  // colour fall back on a fixed one.
  const { light, soft } = palette[colour ?? (await tintOf(main))]
  // The wall's gradient starts in soft, the colour that scene also gets for the part above, so no
  // seam shows between them. A height of 800 moves this drawing down by 200; one of 450 moves it
  // up by 150 and cuts its top. The width in the row's size is not read, as scenes are 600 wide.
  // With a second object the main one moves from 300 to 320 and shrinks from 390 to 370 to make
  // room on the left.
  return scene(
    height,
    soft,
    `
    <defs>${shade}<linearGradient id="wall" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="${soft}"/><stop offset="1" stop-color="${light}"/></linearGradient></defs>
    <rect width="600" height="600" fill="url(#wall)"/>
    <circle cx="300" cy="270" r="215" fill="#fff" opacity="0.45"/>
    <path d="M0 440H600V600H0Z" fill="#fff" opacity="0.55"/>
    ${await standing(main, { x: left ? 320 : 300, y: 500, size: left ? 370 : 390 })}
    ${left ? await standing(left, { x: 150, y: 536, size: 180 }) : ''}
    ${right ? await standing(right, { x: 480, y: 544, size: 150 }) : ''}`,
  )
}

/** A room with a window, a person or the thing that is seen to, and the tools. */
export const service: Family = async ({ objects, colour = 'blue', size: [, height] = [600, 600] }) => {
  const { light, soft, strong } = palette[colour]
  const [main, left, right] = [first(objects, 'object'), objects[1], objects[2]]
  // Painted from back to front. The four window panes, 72 wide at 66 and 150, leave 12 of the
  // white rectangle between them as the frame. The main object stands at 530 and the smaller two
  // at 560, nearer to the viewer, so they must come after it.
  return scene(
    height,
    soft,
    `
    <defs>${shade}</defs>
    <rect width="600" height="600" fill="${soft}"/>
    <rect x="54" y="60" width="180" height="220" rx="14" fill="#fff"/><path d="M66 72h72v92H66zM150 72h72v92h-72zM66 176h72v92H66zM150 176h72v92h-72z" fill="${light}"/>
    <rect x="400" y="120" width="150" height="12" rx="6" fill="#fff"/><circle cx="436" cy="96" r="24" fill="${strong}" opacity="0.25"/><rect x="476" y="72" width="44" height="48" rx="8" fill="${strong}" opacity="0.35"/>
    <path d="M0 430H600V600H0Z" fill="${light}"/><path d="M0 424H600V436H0Z" fill="#fff"/>
    ${await standing(main, { x: 300, y: 530, size: 400 })}
    ${left ? await standing(left, { x: 124, y: 560, size: 190 }) : ''}
    ${right ? await standing(right, { x: 484, y: 560, size: 180 }) : ''}`,
  )
}

/** What hangs on a wall, and below it who or what sees to it. */
export const fixture: Family = async ({ objects, colour = 'blue' }) => {
  const { light, soft, strong } = palette[colour]
  const [main, left, right] = [first(objects, 'object'), objects[1], objects[2]]
  // The main object is hung with object, not set down with standing, at 300, 206, about the middle
  // of the pale panel that spans 70 to 530 and 40 to 370. No size is read, so the picture is 600
  // by 600 whatever the row says.
  return svg(
    600,
    600,
    `
    <defs>${shade}</defs>
    <rect width="600" height="600" fill="${soft}"/><rect x="70" y="40" width="460" height="330" rx="24" fill="#fff" opacity="0.4"/>
    <path d="M0 470H600V600H0Z" fill="${light}"/><path d="M0 464H600V476H0Z" fill="#fff"/><path d="M20 400h56v26H20z" fill="${strong}" opacity="0.2"/>
    ${await object(main, { x: 300, y: 206, size: 390 })}
    ${left ? await standing(left, { x: 180, y: 566, size: 220 }) : ''}
    ${right ? await standing(right, { x: 420, y: 566, size: 180 }) : ''}`,
  )
}

/** Out of doors: sky, the roofs of a town, a road with what stands or drives on it. */
export const street: Family = async ({ objects, colour = 'blue', size: [, height] = [600, 600] }) => {
  const { light, soft, strong } = palette[colour]
  const [main, left, right] = [first(objects, 'object'), objects[1], objects[2]]
  // Left edge, top and width of each house. All are 300 high, and the road, painted later from 440
  // down, hides their feet: the one that starts highest runs from 160 to 460. A top smaller than
  // 140 would leave a gap of sky above the road.
  const houses = [
    [0, 250, 90],
    [84, 190, 96],
    [176, 270, 70],
    [420, 220, 84],
    [498, 160, 102],
  ]
  return scene(
    height,
    soft,
    `
    <defs>${shade}<linearGradient id="sky" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="${soft}"/><stop offset="1" stop-color="${light}"/></linearGradient></defs>
    <rect width="600" height="600" fill="url(#sky)"/>
    <g fill="#fff" opacity="0.85"><circle cx="290" cy="110" r="34"/><circle cx="336" cy="92" r="46"/><circle cx="384" cy="112" r="32"/><rect x="262" y="108" width="150" height="36" rx="18"/></g>
    ${houses.map(([x, y, width]) => `<rect x="${x}" y="${y}" width="${width}" height="300" rx="8" fill="${strong}" opacity="0.22"/>`).join('')}
    <path d="M0 446H600V600H0Z" fill="#DDE1E8"/><path d="M0 440H600V454H0Z" fill="#fff"/><path d="M20 578H600" stroke="#fff" stroke-width="9" stroke-dasharray="70 46"/>
    ${await standing(main, { x: left ? 310 : 300, y: 534, size: 400 })}
    ${left ? await standing(left, { x: 116, y: 556, size: 170 }) : ''}
    ${right ? await standing(right, { x: 494, y: 560, size: 160 }) : ''}`,
  )
}

/** A laid table under lamps. */
export const table: Family = async ({ objects, colour = 'orange', size: [, height] = [600, 600] }) => {
  const { light, soft, strong } = palette[colour]
  // Each cone of light widens from 30 to 150 on either side, so the two meet at 150 + 150 = 450 -
  // 150 = 300, the middle. The cord starts at -200, above the scene, and so still reaches the
  // upper edge of a picture up to 800 high.
  const lamps = [150, 450].map(
    x => `<path d="M${x - 30} 92 ${x - 150} 470H${x + 150}L${x + 30} 92Z" fill="#fff" opacity="0.3"/>
    <path d="M${x} -200V46" stroke="${strong}" stroke-width="5"/><path d="M${x - 56} 96a56 50 0 0 1 112 0Z" fill="${strong}"/><ellipse cx="${x}" cy="96" rx="24" ry="7" fill="#fff"/>`,
  )
  // No wall is painted, since the soft ground from scene shows behind the lamps. The table comes
  // after them and covers the ends of their cones, which run to 470 while its top begins at 440.
  return scene(
    height,
    soft,
    `<defs>${shade}</defs>${lamps.join('')}
    <path d="M0 440H600V600H0Z" fill="#E8C49A"/><path d="M0 440H600V456H0Z" fill="#F5DDBE"/><path d="M0 520H600" stroke="${light}" stroke-width="3" opacity="0.5"/>
    ${await group(objects)}`,
  )
}

/** In the light of an evening: a stage with its two beams. */
export const stage: Family = async ({ objects, colour = 'violet', size: [, height] = [600, 600] }) => {
  const { soft, strong, deep } = palette[colour]
  // The gradient starts in deep, like the part above, so the dark runs on upwards. The lights
  // alternate by index: even ones are large and hang at 150, odd ones are small and hang at 90.
  // The deep ellipse lies 18 lower than the soft one and shows below it as the stage's edge. A
  // foot of 534 puts the small objects at 564, still on the soft ellipse, which reaches down to
  // 578.
  return scene(
    height,
    deep,
    `<defs>${shade}<linearGradient id="g" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="${deep}"/><stop offset="1" stop-color="${strong}"/></linearGradient></defs>
    <rect width="600" height="600" fill="url(#g)"/>
    <path d="M60 -200 120 500H480L540 -200 300 60Z" fill="#fff" opacity="0.1"/><path d="M-40 0 180 500H420L640 0 300 120Z" fill="#fff" opacity="0.1"/>
    ${[70, 180, 420, 530].map((x, i) => `<circle cx="${x}" cy="${i % 2 ? 90 : 150}" r="${i % 2 ? 12 : 20}" fill="${soft}" opacity="0.6"/>`).join('')}
    <ellipse cx="300" cy="530" rx="330" ry="74" fill="${deep}"/><ellipse cx="300" cy="512" rx="320" ry="66" fill="${soft}"/>
    ${await group(objects, 534)}`,
  )
}

/** In the open country: hills under a sun. */
export const land: Family = async ({ objects, colour = 'green', size: [, height] = [600, 600] }) => {
  const { light, soft, strong } = palette[colour]
  // Laid from far to near: sky, sun, ridge, two hills, things. The ridge runs from -20 to 620, so
  // its ends lie outside the picture, and the first hill hides its foot at 460. The row's colour
  // tints the sky and the ridge, while the hills keep their own greens.
  return scene(
    height,
    soft,
    `<defs>${shade}<linearGradient id="g" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="${soft}"/><stop offset="1" stop-color="${light}"/></linearGradient></defs>
    <rect width="600" height="600" fill="url(#g)"/><circle cx="470" cy="120" r="60" fill="#fff" opacity="0.8"/>
    <path d="M-20 460 130 210 250 380 370 170 620 460Z" fill="${strong}" opacity="0.28"/>
    <path d="M0 430Q160 380 330 420T600 410V600H0Z" fill="#BFE3B4"/><path d="M0 500Q220 450 600 500V600H0Z" fill="#A5D69B"/>
    ${await group(objects)}`,
  )
}

/**
 * The sitter is a finished piece of SVG laid over the gradient. avatar places it near the middle
 * with object; bust uses standing at 256, which is 16 below the edge of a picture 240 high, and so
 * the edge cuts it.
 */
const portrait = (colour: Colour, sitter: string) => {
  const { light, soft } = palette[colour]
  return svg(
    240,
    240,
    `
    <defs>${shade}<linearGradient id="g" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="${light}"/><stop offset="1" stop-color="${soft}"/></linearGradient></defs>
    <rect width="240" height="240" fill="url(#g)"/>${sitter}`,
  )
}

/** A face that fills the picture. */
export const avatar: Family = async ({ objects, colour = 'blue' }) =>
  portrait(colour, await object(first(objects, 'object'), { x: 120, y: 128, size: 200 }))

/** A person down to the chest, cut by the lower edge. */
export const bust: Family = async ({ objects, colour = 'blue' }) =>
  portrait(colour, await standing(first(objects, 'object'), { x: 120, y: 256, size: 228 }))

/** A shop front: the board with the trade's name, a striped awning, what is sold. A tag may cover its foot. */
export const shop: Family = async ({ objects, colour = 'red', words }) => {
  const { light, soft, strong, deep } = palette[colour]
  // Eight stripes of 50 fill the width of 400, from strong at the left to white at the right. Each
  // ends in a half circle of radius 25 and so hangs down to 185. They start at 116, and the board,
  // painted later down to 118, covers the join.
  const stripes = Array.from(
    { length: 8 },
    (_, i) => `<path d="M${i * 50} 116h50v44a25 25 0 0 1-50 0Z" fill="${i % 2 ? '#fff' : strong}"/>`,
  ).join('')
  // The name's x is the middle at 200 plus half its spacing of 10, since the gap behind the last
  // character counts towards a centred word. A lone object stands at 200; with a second one it
  // moves to 166. Further objects are not drawn.
  return svg(
    400,
    400,
    `
    <defs>${shade}<linearGradient id="g" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="${soft}"/><stop offset="1" stop-color="${light}"/></linearGradient></defs>
    <rect width="400" height="400" fill="url(#g)"/>
    <path d="M0 340H400V400H0Z" fill="#fff" opacity="0.6"/>${stripes}
    <rect width="400" height="118" fill="${deep}"/>${text(first(words, 'text'), { x: 205, y: 70, size: 66, spacing: 10 })}
    ${await standing(first(objects, 'object'), { x: objects[1] ? 166 : 200, y: 356, size: 166 })}
    ${objects[1] ? await standing(objects[1], { x: 282, y: 360, size: 104 }) : ''}`,
  )
}

/** A brand's mark: what it is known for and its name, both within the circle to which pages cut it. */
export const brand: Family = async ({ objects, colour = 'red', words }) => {
  const { light, soft, deep } = palette[colour]
  const name = first(words, 'name')
  // The name shrinks with its length: up to four characters get 72, five get 310 / 5 = 62, eight
  // get 38.75. Wide characters then take up about 310 together, which fits the circle, about 334
  // across at the height of 282.
  return svg(
    400,
    400,
    `
    <rect width="400" height="400" fill="${soft}"/><circle cx="200" cy="200" r="186" fill="${light}"/>
    ${await object(first(objects, 'object'), { x: 200, y: 148, size: 176 })}
    ${text(name, { x: 202, y: 282, size: Math.min(72, 310 / name.length), fill: deep, serif: true, spacing: 3 })}`,
  )
}

/** A name written by hand on a white sheet. */
export const signature: Family = () =>
  svg(
    600,
    300,
    `<rect width="600" height="300" fill="#fff"/><g fill="none" stroke="#222" stroke-linecap="round" stroke-linejoin="round">
    <path stroke-width="9" d="M96 96Q150 84 214 78M150 44Q146 120 82 214M128 130Q176 170 226 208"/>
    <path stroke-width="8" d="M272 62 258 122M252 92Q300 82 340 80M298 50Q300 140 292 226M250 152Q300 140 352 138M268 198Q240 220 232 232M322 176Q342 200 352 222"/>
    <path stroke-width="8" d="M412 70Q450 62 492 62 470 100 440 122M398 140Q460 124 532 122M462 122Q468 180 452 228 440 226 424 212"/></g>`,
  )

/** An official paper, photographed on a table: its title, the emblem, lines of writing, the seal. */
export const paper: Family = ({ colour = 'red', words }) => {
  const { strong, soft } = palette[colour]
  // The widths are looked up by index, so a sixth line would need a sixth width. The last two
  // lines end at 216 + 180 = 396 and 216 + 130 = 346, short of the seal, whose left edge is near
  // 410.
  const lines = [0, 1, 2, 3, 4].map(i => {
    const y = 214 + i * 38
    return `<rect x="120" y="${y}" width="76" height="12" rx="6" fill="#B9B2A6"/><rect x="216" y="${y}" width="${[250, 210, 264, 180, 130][i]}" height="12" rx="6" fill="#D9D4CB"/>`
  })
  // Nothing here waits for an object's picture, so the string is returned at once, which Family
  // allows; without a title first throws directly instead of rejecting a promise. The two frames
  // follow the row's colour, while emblem and seal stay red. The seal goes last at 0.8 opacity, so
  // what lies under it shows through.
  return svg(
    600,
    450,
    `
    <rect width="600" height="450" fill="#CFC8BC"/><rect x="46" y="34" width="516" height="390" rx="4" fill="#8F8778" opacity="0.35"/>
    <rect x="40" y="26" width="520" height="390" rx="4" fill="#FFFDF6"/>
    <rect x="58" y="44" width="484" height="354" fill="none" stroke="${soft}" stroke-width="8"/><rect x="68" y="54" width="464" height="334" fill="none" stroke="${strong}" stroke-width="2"/>
    <circle cx="300" cy="92" r="25" fill="${palette.red.strong}"/>${text('★', { x: 300, y: 91, size: 32, fill: '#FFE08A' })}
    ${text(first(words, 'title'), { x: 303, y: 158, size: 46, fill: '#333', serif: true, spacing: 6 })}
    ${lines.join('')}
    <g transform="rotate(-10 452 334)" opacity="0.8"><circle cx="452" cy="334" r="42" fill="none" stroke="${palette.red.strong}" stroke-width="5"/>${text('★', { x: 452, y: 333, size: 36, fill: palette.red.strong })}</g>`,
  )
}

/** An identity card, photographed on a table: the side with the portrait, or the one with the emblem. */
export const identity: Family = async ({ objects, words }) => {
  const { light, soft, strong } = palette.blue
  // Read before the side is chosen, so a row for the portrait side has to name a title as well,
  // although just the emblem side writes it.
  const title = first(words, 'title')
  // Five lines, 44 apart, end at 306 + 14 = 320, above the long bar at 340. The widest reaches 84
  // + 210 = 294 and stays clear of the portrait's frame at 356.
  const lines = (x: number, widths: number[]) =>
    widths.map(
      (width, i) =>
        `<rect x="${x}" y="${130 + i * 44}" width="${width}" height="14" rx="7" fill="${strong}" opacity="0.45"/>`,
    )
  // The presence of an object chooses the side: with one the portrait, without one the emblem. The
  // row's colour is not read.
  return svg(
    600,
    450,
    `
    <rect width="600" height="450" fill="#CFC8BC"/><rect x="54" y="74" width="504" height="320" rx="24" fill="#8F8778" opacity="0.4"/>
    <defs><linearGradient id="g" x1="0" y1="0" x2="1" y2="1"><stop offset="0" stop-color="${light}"/><stop offset="1" stop-color="${soft}"/></linearGradient></defs>
    <rect x="48" y="66" width="504" height="320" rx="24" fill="url(#g)"/>
    ${
      objects[0]
        ? `${lines(84, [120, 170, 210, 180, 130]).join('')}<rect x="356" y="112" width="160" height="190" rx="8" fill="#fff"/>
    ${await object(objects[0], { x: 436, y: 212, size: 150 })}<rect x="84" y="340" width="420" height="16" rx="8" fill="#333" opacity="0.6"/>`
        : `<circle cx="130" cy="144" r="46" fill="${palette.red.strong}"/>${text('★', { x: 130, y: 142, size: 58, fill: '#FFE08A' })}
    ${text(title, { x: 356, y: 150, size: 50, fill: '#333', serif: true, spacing: 6 })}
    <rect x="150" y="286" width="300" height="16" rx="8" fill="#333" opacity="0.5"/><rect x="150" y="326" width="240" height="16" rx="8" fill="#333" opacity="0.5"/>`
    }`,
  )
}

/** A wide advertisement: slogan and line on the left, the things on the right. */
export const poster: Family = async ({ objects, colour = 'red', words, size: [width, height] = [750, 320] }) => {
  const { soft, strong, deep } = palette[colour]
  const [main, left, right] = [first(objects, 'object'), objects[1], objects[2]]
  const floor = height * 0.86
  // A low banner is read from as far away as a high one.
  const letter = height * (width > height * 3 ? 0.25 : 0.18)
  // Places across are shares of the width and sizes are shares of the height, so another shape
  // moves the things apart or together without stretching them. At 750 by 320 the slogan gets 320
  // * 0.18 = 57.6; at 1125 by 300 the width is over three times the height and it gets 75. The y
  // of the optional second line grows with letter, so a larger slogan pushes it down.
  return svg(
    width,
    height,
    `
    <defs>${shade}<linearGradient id="g" x1="0" y1="0" x2="1" y2="1"><stop offset="0" stop-color="${strong}"/><stop offset="1" stop-color="${deep}"/></linearGradient></defs>
    <rect width="${width}" height="${height}" fill="url(#g)"/>
    <circle cx="${width * 0.77}" cy="${height * 0.52}" r="${height * 0.56}" fill="#fff" opacity="0.12"/>
    <circle cx="${width * 0.77}" cy="${height * 0.52}" r="${height * 0.4}" fill="#fff" opacity="0.16"/>
    ${blossom(width * 0.52, height * 0.2, height * 0.12, '#fff', soft, 0.5)}${blossom(width * 0.05, height * 0.92, height * 0.3, '#fff', soft, 0.14)}
    ${await standing(main, { x: width * 0.77, y: floor, size: height * 0.66 })}
    ${left ? await standing(left, { x: width * 0.63, y: floor + height * 0.04, size: height * 0.32 }) : ''}
    ${right ? await standing(right, { x: width * 0.91, y: floor + height * 0.04, size: height * 0.32 }) : ''}
    ${text(first(words, 'text'), { x: width * 0.06, y: height * 0.38, size: letter, anchor: 'start', spacing: 2 })}
    ${words[1] ? text(words[1], { x: width * 0.06, y: height * 0.4 + letter * 1.35, size: letter * 0.5, anchor: 'start', weight: 400, spacing: 1 }) : ''}`,
  )
}

/** An article's cover: paper with a coloured corner, the subject large, no words, since the title stands beside it. */
export const cover: Family = async ({ objects, icons, colour = 'red' }) => {
  const { light, soft, strong } = palette[colour]
  const [main, left, right] = [first(objects, 'object'), objects[1], objects[2]]
  // The icon is optional and goes, half faded, into the circle at the upper right. The smaller
  // objects stand about 20 lower than the main one and are painted after it, so they come in
  // front.
  return svg(
    720,
    405,
    `
    <defs>${shade}</defs>
    <rect width="720" height="405" fill="${light}"/>
    <path d="M0 405V250Q180 330 360 270T720 230V405Z" fill="${soft}"/><circle cx="610" cy="84" r="140" fill="${soft}"/>
    ${icons[0] ? icon(icons[0], { x: 610, y: 92, size: 96, opacity: 0.55 }, strong) : ''}
    ${await standing(main, { x: 350, y: 340, size: 250 })}
    ${left ? await standing(left, { x: 168, y: 360, size: 140 }) : ''}
    ${right ? await standing(right, { x: 536, y: 362, size: 140 }) : ''}`,
  )
}

/** What a seller tells below his goods: a heading with the thing, and lines of "label：text". */
export const facts: Family = async ({ objects, colour = 'red', words: [title = '', ...lines] }) => {
  const { light, soft, deep } = palette[colour]
  const rows = lines.map((line, i) => {
    // The full-width colon parts label and text; a line without one is drawn as a label alone.
    // Just the first two pieces are used, so the text itself must not hold another such colon.
    const [label = '', said = ''] = line.split('：')
    const y = 320 + i * 112
    // The first row has no rule above it; later ones get theirs 56 higher, halfway to the row
    // before. The text starts at 210, which leaves the label 160: room for four wide characters of
    // 36, not for five.
    return `${i ? `<path d="M50 ${y - 56}H700" stroke="${light}" stroke-width="3"/>` : ''}
    ${text(label, { x: 50, y, size: 36, fill: deep, anchor: 'start' })}${text(said, { x: 210, y, size: 36, fill: '#333', anchor: 'start', weight: 400 })}`
  })
  // The height grows with the lines: three give 300 + 3 * 112 = 636, with the last one at 544. The
  // white ground is therefore 100% high, not a fixed number. Without words the heading stays blank
  // and the height is 300.
  return svg(
    750,
    300 + lines.length * 112,
    `
    <defs>${shade}</defs><rect width="100%" height="100%" fill="#fff"/><path d="M0 0H750V230H0Z" fill="${soft}"/><circle cx="610" cy="120" r="150" fill="#fff" opacity="0.45"/>
    ${text(title, { x: 50, y: 118, size: 60, fill: deep, anchor: 'start', spacing: 2 })}
    ${await standing(first(objects, 'object'), { x: 610, y: 218, size: 180 })}
    ${rows.join('')}`,
  )
}
