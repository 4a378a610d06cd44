// Things for which there is no emoji, drawn to stand beside the 3D objects: round edges, light from the upper left.
// A table row names them by their Chinese name.
const grounds = {
  white: ['#FFFFFF', '#D5DDE9'],
  grey: ['#C9D1DC', '#8793A4'],
  dark: ['#5A6475', '#2C3442'],
  steel: ['#EEF2F6', '#A9B5C4'],
  blue: ['#8CC4FF', '#3F86E0'],
  red: ['#FF8A73', '#D63E30'],
  wood: ['#F0BE8A', '#C07E45'],
  deepWood: ['#C98B54', '#8F5527'],
  green: ['#86DDA4', '#349B5F'],
  gold: ['#FFDF8A', '#E79A26'],
  violet: ['#B9A4F5', '#7556CB'],
  pink: ['#FFC2D6', '#E86F9A'],
} as const
/**
 * Each name here does double duty: it is a key of the table above and the id of the gradient that
 * drawnObject builds from that entry. A new entry can therefore be used in a drawing at once, and
 * a misspelt name passed to a helper is caught by the type check. Names written by hand inside raw
 * markup, such as url(#blue) in the flames of 燃气灶, are not checked, so search for those before
 * renaming a key.
 */
type Ground = keyof typeof grounds

/**
 * x and y are the upper left corner. A name found in the table turns into a reference to its
 * gradient, while a string such as '#8793A4' is no key there and goes into the fill as it stands.
 * Only rx is written, since SVG takes ry from it. A radius of half the shorter side gives round
 * ends: 热水器 has a tank 196 high with radius 98.
 */
const box = (x: number, y: number, width: number, height: number, radius: number, ground: Ground | `#${string}`) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${ground in grounds ? `url(#${ground})` : ground}"/>`
/**
 * Here x and y are the middle, unlike in box, so the corner is moved back by the radius: disc(336,
 * 150, 8, 'green') becomes a box at 328, 142 with sides of 16 and corners of 8, which is a full
 * circle. Rings and dials are built by stacking discs from large to small. Later pieces paint over
 * earlier ones, so turning the order round would hide the inner ones.
 */
const disc = (x: number, y: number, radius: number, ground: Ground | `#${string}`) =>
  box(x - radius, y - radius, 2 * radius, 2 * radius, radius, ground)
/** The light along an upper edge. */
const shine = (x: number, y: number, width: number) =>
  `<rect x="${x}" y="${y}" width="${width}" height="7" rx="3.5" fill="#fff" opacity="0.7"/>`
/**
 * The colour goes straight into the stroke, so it has to be a plain colour and not a name from the
 * table. A gradient measured by the shape's own box would not paint at all on a straight upright
 * or level line, whose box has no width or no height. Without fill="none" SVG would fill the bends
 * with black. Round ends add half the width at each tip: a fringe of 地毯 from 342 to 360, 6 wide,
 * covers 339 to 363.
 */
const line = (path: string, colour: string, width: number) =>
  `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`
/**
 * Takes only names from the table, which is why drawings that need a flat colour on a path write
 * the path element out themselves. The gradient stretches over the box round each path, so the two
 * halves of 窗帘 are each lit from their own upper left and are not mirror images in shade.
 */
const shape = (path: string, ground: Ground) => `<path d="${path}" fill="url(#${ground})"/>`
/**
 * The index runs from 0 to count - 1, and the pieces are joined with nothing between them, as the
 * default comma would end up in the markup. Grids take column and row from the one index: in 平板,
 * index 5 gives column 2 and row 1, so x = 92 + 2 * 80 = 252 and y = 90 + 82 = 172. Its list of
 * nine colours has to grow with the count, because the "!" after the lookup keeps the compiler
 * from reporting a missing entry.
 */
const repeat = (count: number, piece: (index: number) => string) =>
  Array.from({ length: count }, (_, i) => piece(i)).join('')

/** Each on a square of 400. */
const drawings: Record<string, string> = {
  空调: `${box(14, 90, 372, 150, 34, 'white')}${shine(50, 104, 300)}${box(40, 188, 320, 30, 15, 'dark')}
    ${box(52, 194, 296, 8, 4, '#8793A4')}${disc(336, 150, 8, 'green')}${box(262, 143, 54, 14, 7, 'grey')}
    ${[90, 170, 250, 330].map(x => line(`M${x - 20} 254q16 22 0 44t0 44`, '#7DBDF7', 12)).join('')}`,
  冰箱: `${box(88, 8, 224, 376, 30, 'steel')}${box(96, 16, 208, 128, 22, 'white')}${box(96, 154, 208, 222, 22, 'white')}
    ${shine(120, 26, 150)}${box(116, 70, 14, 56, 7, 'grey')}${box(116, 176, 14, 96, 7, 'grey')}${box(232, 44, 48, 30, 8, 'dark')}${disc(256, 59, 6, 'blue')}
    ${box(108, 380, 44, 14, 5, 'dark')}${box(248, 380, 44, 14, 5, 'dark')}`,
  洗衣机: `${box(50, 24, 300, 356, 32, 'white')}${shine(80, 36, 230)}${box(74, 54, 100, 38, 10, 'steel')}${disc(230, 74, 19, 'grey')}${box(264, 60, 62, 28, 8, 'dark')}
    <path d="M50 112H350" stroke="#C3CDDA" stroke-width="4"/>
    ${disc(200, 240, 108, 'steel')}${disc(200, 240, 88, 'dark')}${disc(200, 240, 76, 'blue')}
    <path d="M126 250q36-28 74 0t74 0a76 76 0 0 1-148 0Z" fill="#fff" opacity="0.75"/>${disc(168, 214, 13, '#ffffff')}${disc(216, 200, 8, '#ffffff')}${disc(240, 222, 11, '#ffffff')}
    ${box(72, 376, 44, 16, 6, 'dark')}${box(284, 376, 44, 16, 6, 'dark')}`,
  热水器: `${box(18, 84, 364, 196, 98, 'white')}${shine(100, 98, 200)}${box(54, 84, 10, 196, 0, '#C3CDDA')}${box(336, 84, 10, 196, 0, '#C3CDDA')}
    ${box(150, 154, 100, 58, 14, 'dark')}<text x="200" y="197" font-family="Noto Sans CJK SC" font-weight="700" font-size="40" fill="#FFB45E" text-anchor="middle">55°</text>
    ${box(118, 276, 22, 78, 8, 'red')}${box(260, 276, 22, 78, 8, 'blue')}${disc(129, 354, 16, 'steel')}${disc(271, 354, 16, 'steel')}`,
  燃气灶: `${box(14, 200, 372, 140, 26, 'steel')}${box(14, 180, 372, 84, 26, 'dark')}
    ${[108, 292].map(x => `<ellipse cx="${x}" cy="216" rx="66" ry="20" fill="#12161e"/>${repeat(5, i => `<path d="M${x - 52 + i * 26} 212q-15-26 0-56 15 30 0 56Z" fill="url(#blue)"/><path d="M${x - 52 + i * 26} 212q-6-12 0-26 6 14 0 26Z" fill="#fff"/>`)}${box(x - 70, 150, 140, 12, 6, 'dark')}`).join('')}
    ${disc(108, 302, 24, 'dark')}${disc(292, 302, 24, 'dark')}${box(104, 282, 8, 22, 4, 'white')}${box(288, 282, 8, 22, 4, 'white')}`,
  油烟机: `${box(142, 10, 116, 170, 14, 'steel')}${shine(158, 20, 84)}${shape('M120 168H280L384 286H16Z', 'white')}${box(10, 280, 380, 62, 20, 'steel')}${shine(36, 288, 320)}
    ${[150, 200, 250].map(x => disc(x, 314, 11, 'dark')).join('')}${box(60, 340, 120, 14, 7, 'gold')}${box(220, 340, 120, 14, 7, 'gold')}`,
  衣柜: `${box(40, 14, 320, 356, 20, 'deepWood')}${box(54, 28, 142, 328, 10, 'wood')}${box(204, 28, 142, 328, 10, 'wood')}
    ${box(72, 48, 106, 190, 8, 'deepWood')}${box(222, 48, 106, 190, 8, 'deepWood')}${box(78, 54, 94, 178, 6, 'wood')}${box(228, 54, 94, 178, 6, 'wood')}
    ${box(176, 180, 10, 60, 5, 'gold')}${box(214, 180, 10, 60, 5, 'gold')}${box(60, 366, 40, 24, 6, 'deepWood')}${box(300, 366, 40, 24, 6, 'deepWood')}`,
  窗帘: `${box(96, 50, 208, 270, 8, 'blue')}<path d="M200 50V320M96 180H304" stroke="#fff" stroke-width="12"/>
    ${shape('M24 40H176Q172 170 104 236 84 260 96 372H24Z', 'red')}${shape('M376 40H224Q228 170 296 236 316 260 304 372H376Z', 'red')}
    ${[56, 92, 130].map(x => `<path d="M${x} 40Q${x} 170 ${50 + x * 0.25} 236" stroke="#A92A20" stroke-width="5" fill="none" opacity="0.5"/><path d="M${400 - x} 40Q${400 - x} 170 ${350 - x * 0.25} 236" stroke="#A92A20" stroke-width="5" fill="none" opacity="0.5"/>`).join('')}
    ${box(22, 230, 88, 18, 9, 'gold')}${box(290, 230, 88, 18, 9, 'gold')}${box(6, 22, 388, 20, 10, 'wood')}${disc(14, 32, 16, 'deepWood')}${disc(386, 32, 16, 'deepWood')}`,
  地毯: `${shape('M60 190H330L394 340H6Z', 'red')}<path d="M84 206H308L352 324H46Z" fill="none" stroke="#FFE3A8" stroke-width="9"/>
    <path d="M198 222 270 264 198 308 126 264Z" fill="#FFE3A8"/><path d="M198 240 240 264 198 290 156 264Z" fill="#3F86E0"/>
    ${repeat(20, i => line(`M${14 + i * 19.6} 342v18`, '#F1D9B0', 6))}${box(52, 134, 286, 66, 33, 'red')}${shine(80, 144, 220)}<ellipse cx="326" cy="167" rx="20" ry="33" fill="#A92A20"/><ellipse cx="326" cy="167" rx="10" ry="18" fill="#FFE3A8"/>`,
  保险柜: `${box(36, 30, 328, 320, 34, 'dark')}${box(60, 54, 280, 272, 20, 'grey')}${box(74, 68, 252, 244, 14, 'steel')}
    ${disc(180, 190, 70, 'grey')}${disc(180, 190, 54, 'white')}${repeat(12, i => `<rect x="177" y="142" width="6" height="14" fill="#5A6475" transform="rotate(${i * 30} 180 190)"/>`)}${disc(180, 190, 22, 'dark')}
    ${box(276, 130, 22, 120, 11, 'gold')}${box(66, 344, 56, 28, 8, 'dark')}${box(278, 344, 56, 28, 8, 'dark')}`,
  晾衣架: `${box(16, 30, 368, 22, 11, 'steel')}${box(70, 0, 10, 40, 5, 'grey')}${box(320, 0, 10, 40, 5, 'grey')}
    ${line('M108 52v18l-46 34M108 70l46 34', '#8793A4', 8)}${line('M286 52v18l-54 34M286 70l54 34', '#8793A4', 8)}
    ${shape('M78 92H138L176 118 162 160 144 152V300H72V152L54 160 40 118Z', 'blue')}<path d="M86 92q22 26 44 0" fill="#3F86E0"/>
    ${shape('M256 92H316L344 220H364L350 340H222L208 220H228Z', 'pink')}<path d="M264 92q22 30 44 0" fill="#E86F9A"/>${box(230, 200, 112, 14, 7, 'gold')}`,
  主板: `${box(28, 46, 344, 308, 24, 'green')}${box(120, 120, 120, 120, 12, 'dark')}${box(138, 138, 84, 84, 6, 'grey')}
    ${repeat(6, i => `${line(`M${130 + i * 20} 112V76`, '#C9F2D6', 5)}${line(`M${130 + i * 20} 248v36`, '#C9F2D6', 5)}${line(`M112 ${130 + i * 20}H68`, '#C9F2D6', 5)}`)}
    ${[274, 300, 326].map(x => box(x, 76, 16, 170, 5, 'dark')).join('')}${disc(82, 316, 18, 'gold')}${disc(132, 316, 18, 'gold')}${box(180, 300, 160, 30, 8, 'gold')}${repeat(9, i => box(190 + i * 16, 306, 6, 18, 2, '#A8701C'))}`,
  墙纸: `${shape('M70 90H300V384H70Z', 'pink')}${repeat(12, i => `<g transform="translate(${104 + (i % 3) * 80} ${150 + Math.floor(i / 3) * 62})">${repeat(5, turn => `<ellipse cy="-11" rx="7" ry="10" fill="#fff" transform="rotate(${turn * 72})"/>`)}<circle r="5" fill="#FFC94D"/></g>`)}
    ${box(48, 30, 296, 84, 42, 'pink')}${shine(80, 42, 210)}<ellipse cx="326" cy="72" rx="22" ry="42" fill="#fff"/><ellipse cx="326" cy="72" rx="12" ry="24" fill="#E86F9A"/>`,
  平板: `${box(40, 30, 320, 340, 34, 'dark')}${box(58, 50, 284, 300, 18, 'blue')}${repeat(9, i => box(92 + (i % 3) * 80, 90 + Math.floor(i / 3) * 82, 54, 54, 14, (['white', 'gold', 'green', 'red', 'white', 'violet', 'pink', 'white', 'gold'] as const)[i]!))}`,
  书桌: `${box(10, 150, 380, 34, 12, 'wood')}${shine(30, 156, 330)}${box(36, 184, 30, 200, 8, 'deepWood')}${box(226, 184, 138, 126, 8, 'wood')}${box(334, 184, 30, 200, 8, 'deepWood')}${box(238, 196, 92, 44, 6, 'deepWood')}${box(238, 250, 92, 44, 6, 'deepWood')}${disc(284, 218, 7, 'gold')}${disc(284, 272, 7, 'gold')}
    ${box(60, 118, 110, 32, 6, 'red')}${box(70, 90, 96, 28, 6, 'blue')}${box(290, 138, 70, 14, 7, 'dark')}${line('M325 138 306 84 262 50', '#5A6475', 10)}${shape('M286 22 226 44 244 92Z', 'gold')}`,
  咖啡机: `${box(60, 20, 270, 120, 26, 'red')}${shine(86, 32, 200)}${box(240, 100, 90, 240, 10, 'red')}${box(46, 330, 300, 50, 18, 'dark')}${box(60, 322, 180, 14, 5, 'steel')}
    ${disc(108, 80, 24, 'white')}${disc(108, 80, 8, 'dark')}${disc(176, 80, 14, 'gold')}${disc(216, 80, 14, 'green')}${box(112, 138, 86, 34, 8, 'steel')}${box(20, 146, 96, 18, 9, 'dark')}${box(150, 172, 10, 70, 4, '#7A4A26')}
    ${shape('M106 238H204V282Q204 322 155 322 106 322 106 282Z', 'white')}${line('M206 254q28 0 24 24-4 18-28 18', '#D5DDE9', 10)}`,
  户型图: `${box(20, 30, 360, 340, 10, 'white')}<g fill="none" stroke="#2C3442" stroke-width="13" stroke-linejoin="round" stroke-linecap="round"><path d="M52 62H348V338H230M170 338H52V62M52 200H150M200 200V62M200 200H240M290 200H348M200 250V338"/></g><path d="M170 338A60 60 0 0 1 230 278V338" fill="none" stroke="#8793A4" stroke-width="5"/>
    ${box(72, 84, 92, 70, 10, 'blue')}${box(80, 92, 28, 54, 6, 'white')}${box(226, 84, 102, 26, 6, 'steel')}${disc(252, 97, 7, 'dark')}${disc(280, 97, 7, 'dark')}${disc(270, 154, 20, 'wood')}${box(72, 262, 34, 56, 8, 'red')}${box(122, 266, 42, 44, 6, 'wood')}${disc(316, 304, 17, 'green')}${box(228, 226, 76, 26, 8, 'gold')}`,
  快递柜: `${box(16, 30, 368, 330, 18, 'gold')}${repeat(12, i => `${box(32 + (i % 4) * 86, 94 + Math.floor(i / 4) * 84, 78, 76, 8, i === 6 ? 'dark' : 'white')}${i === 6 ? '' : disc(98 + (i % 4) * 86, 132 + Math.floor(i / 4) * 84, 5, 'dark')}`)}
    ${box(32, 44, 250, 38, 8, 'dark')}${box(296, 44, 72, 38, 8, 'blue')}${box(214, 200, 50, 46, 5, 'wood')}${box(234, 200, 10, 46, 0, 'deepWood')}${box(40, 356, 50, 22, 6, 'dark')}${box(310, 356, 50, 22, 6, 'dark')}`,
  电钻: `${box(10, 92, 110, 14, 7, 'steel')}${shape('M96 66H150V132H96L82 116V82Z', 'dark')}${box(140, 36, 224, 126, 34, 'gold')}${shine(172, 48, 150)}${box(196, 66, 12, 66, 6, '#A8701C')}${box(222, 66, 12, 66, 6, '#A8701C')}${box(248, 66, 12, 66, 6, '#A8701C')}
    ${shape('M236 150H340L362 300H262Z', 'dark')}${shape('M214 160H248L252 214Q220 206 214 160Z', 'red')}${box(226, 290, 164, 86, 20, 'gold')}${box(226, 290, 164, 26, 13, 'dark')}`,
}

/** The drawing of that name as a square picture with a clear ground. */
export function drawnObject(name: string): Buffer | undefined {
  // The name must match a key exactly. Finding nothing is an ordinary answer and not an error:
  // objectPicture asks here first and goes on to the emoji files when it gets undefined, so
  // throwing here would break every emoji. It also means that a drawing in this table wins over an
  // emoji file of the same name.
  const drawing = drawings[name]
  if (!drawing) return undefined
  // Every picture carries all the gradients, used or not, so a drawing may name any ground without
  // declaring it. The direction is given in fractions of the painted shape: for the body of 空调, a
  // box at 14, 90 of 372 by 150, light starts at x 51.2 on the upper edge and reaches the deep
  // colour at x 237.2 on the lower one. Short ids like "red" cannot clash with those of a
  // surrounding picture, since paint.ts turns the object into PNG before placing it.
  const colours = Object.entries(grounds).map(
    ([id, [light, deep]]) =>
      `<linearGradient id="${id}" x1="0.1" y1="0" x2="0.6" y2="1"><stop offset="0" stop-color="${light}"/><stop offset="1" stop-color="${deep}"/></linearGradient>`,
  )
  // Drawings count in units of 400 and come out at 800 pixels, two to a unit, which leaves detail
  // to spare when they are scaled down to their place. No ground is painted, so whatever lies
  // behind shows through. The result has to be a Buffer: sharp reads a string as the path of a
  // file, which is how objectPicture hands over the emoji, and would look for a file named like
  // this markup.
  return Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" width="800" height="800" viewBox="0 0 400 400"><defs>${colours.join('')}</defs>${drawing}</svg>`,
  )
}
