/*
 * Builds pictures as strings of SVG, from simple shapes up to plants, people and furniture. Larger
 * parts are composed of smaller ones, and whatever comes later in a string covers what came
 * before, so the order of concatenation is the order of layers. Variation comes from the Chance
 * that is passed in: adding, removing or moving a draw changes everything drawn after it from the
 * same generator. The only state of the module is the counter for gradient names.
 */
import type { Chance } from '../chance'

/** Everything is drawn on a sheet of 1200 × 800. */
export const sheet = { width: 1200, height: 800 }

type Point = [x: number, y: number]
/**
 * Places content that was drawn around its own origin. SVG applies the list from right to left:
 * the content is turned, then scaled, then moved, so the turn is around the origin of the part, in
 * degrees and clockwise.
 */
const at = ([x, y]: Point, scale: number, content: string, turn = 0) =>
  `<g transform="translate(${x} ${y}) scale(${scale}) rotate(${turn})">${content}</g>`

export const box = (x: number, y: number, w: number, h: number, fill: string, r = 0) =>
  `<rect x="${x}" y="${y}" width="${w}" height="${h}" rx="${r}" fill="${fill}"/>`
/**
 * A circle unless a separate vertical radius is given.
 */
export const disc = (x: number, y: number, r: number, fill: string, ry = r) =>
  `<ellipse cx="${x}" cy="${y}" rx="${r}" ry="${ry}" fill="${fill}"/>`
export const shape = (d: string, fill: string) => `<path d="${d}" fill="${fill}"/>`
export const line = (d: string, stroke: string, width: number) =>
  `<path d="${d}" fill="none" stroke="${stroke}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`
export const times = (count: number, draw: (index: number) => string) =>
  Array.from({ length: count }, (_, i) => draw(i)).join('')
/**
 * The opacity applies to the group as a whole. Overlapping shapes within it, like the three discs
 * of a cloud, don't show darker seams.
 */
export const faded = (opacity: number, content: string) => `<g opacity="${opacity}">${content}</g>`

// Outside

const skies = {
  dawn: ['#fbd7b5', '#fdf0df'],
  day: ['#bfe3f5', '#eef8fc'],
  dusk: ['#6d6aa8', '#f6b48f'],
  night: ['#1c2541', '#3a506b'],
  grey: ['#b9c6cf', '#e3e9ec'],
}
export type Hour = keyof typeof skies
/**
 * Gives each sky an id of its own. With equal ids in one document, the second sky would get the
 * colours of the first.
 */
let gradients = 0

/**
 * The gradient runs from top to bottom of the box, so with a smaller height the full change of
 * colour still fits in it.
 */
export function sky(hour: Hour, height = sheet.height) {
  const id = `sky${gradients++}`
  const [top, bottom] = skies[hour]
  return `<linearGradient id="${id}" x2="0" y2="1"><stop stop-color="${top}"/><stop offset="1" stop-color="${bottom}"/></linearGradient>
${box(0, 0, sheet.width, height, `url(#${id})`)}`
}

export const cloud = (x: number, y: number, s = 1) =>
  at([x, y], s, faded(0.85, disc(0, 0, 46, '#fff', 26) + disc(42, -16, 40, '#fff', 32) + disc(88, 0, 50, '#fff', 24)))

/** Hills from the left edge to the right. A larger `height` makes them steeper. */
export function hills(y: number, height: number, fill: string, phase = 0) {
  // 25 points, 50 apart, reach from 0 to 1200. The product of sine and cosine lies between -1 and
  // 1, so the ridge stays between y - height and y. With y 600, height 100 and phase 0, it starts
  // at 550.
  const points = Array.from({ length: 25 }, (_, i) => {
    const x = i * 50
    return `${x} ${(y - height * (0.5 + 0.5 * Math.sin(x / 170 + phase) * Math.cos(x / 410 + phase * 2))).toFixed(0)}`
  })
  // Closes the outline along the bottom of the sheet, so that the ground below the ridge is
  // filled.
  return shape(`M${points.join(' L')} L1200 800 L0 800z`, fill)
}

/**
 * (x, y) is the foot of the trunk, and everything grows upwards into negative numbers. At scale 1
 * the crown ends 176 above it.
 */
export function tree(x: number, y: number, s: number, fill = '#3f8f5b') {
  const crown = disc(0, -118, 52, fill, 58) + disc(-34, -92, 34, fill) + disc(34, -90, 36, fill)
  return at([x, y], s, box(-7, -70, 14, 70, '#7b5a41', 4) + crown + faded(0.18, disc(16, -130, 26, '#fff', 30)))
}
export const pine = (x: number, y: number, s: number, fill = '#2f6f57') =>
  at(
    [x, y],
    s,
    box(-6, -24, 12, 24, '#6b4a35') +
      shape('M0 -180 L34 -112 H-34z M0 -140 L46 -66 H-46z M0 -98 L58 -18 H-58z', fill) +
      faded(0.14, shape('M0 -180 L34 -112 H0z M0 -140 L46 -66 H0z M0 -98 L58 -18 H0z', '#000')),
  )
export const bush = (x: number, y: number, s: number, fill = '#4c9a63') =>
  at([x, y], s, disc(0, -24, 40, fill, 30) + disc(-32, -16, 26, fill, 20) + disc(34, -16, 28, fill, 22))

const blooms = ['#f2617a', '#f9b44d', '#fff4e0', '#9b6bd3', '#ef8354']
/**
 * The default colour is drawn from chance only when none is passed, so giving a fill also leaves
 * the generator where it was.
 */
function flower(x: number, y: number, s: number, chance: Chance, fill = chance.pick(blooms)) {
  // 1.257 is about a fifth of a full turn in radians, which spreads the five petals evenly around
  // the heart at (0, -46).
  const petals = times(5, (i) => disc(9 * Math.cos(i * 1.257), -46 + 9 * Math.sin(i * 1.257), 7, fill))
  return at(
    [x, y],
    s,
    line('M0 0 V-44', '#3f8f5b', 3) +
      shape('M0 -14 q14 -16 20 -4 q-10 10 -20 4z', '#3f8f5b') +
      petals +
      disc(0, -46, 6, '#fbe08a'),
  )
}
/**
 * One flower for every 26 units at scale 1, so a width of 260 gives ten. They are set in three
 * rows, each 9 lower than the one before. The size is drawn before the colour, as arguments are
 * evaluated from left to right.
 */
export const flowerBed = (x: number, y: number, w: number, chance: Chance, s = 1, fills = blooms) =>
  times(Math.round(w / (26 * s)), (i) =>
    flower(x + i * 26 * s, y + (i % 3) * 9 * s, s * (0.85 + 0.4 * chance.next()), chance, chance.pick(fills)),
  )

// Plants in pots

const leaf = (turn: number, s: number, fill: string) =>
  at(
    [0, 0],
    s,
    shape('M0 0 C16 -18 16 -52 0 -74 C-16 -52 -16 -18 0 0z', fill) + line('M0 -4 V-64', 'rgba(255,255,255,.25)', 2),
    turn,
  )
const greens = ['#2f7d55', '#4c9a63', '#6fae6b', '#23694b']
const clays = ['#c96f4a', '#e6d5c3', '#3d5a80', '#d9a05b', '#f4f1ec']

export function pot(
  x: number,
  y: number,
  s: number,
  chance: Chance,
  kind = chance.pick(['leafy', 'tall', 'round', 'bloom']),
) {
  // Both colours are drawn for every kind, even where the green isn't used, so the kind doesn't
  // shift these two draws.
  const clay = chance.pick(clays)
  const green = chance.pick(greens)
  // Functions, so that only the chosen plant is drawn. Making all four at once would take extra
  // colours from chance for the flowers. Another kind than these has no function and makes the
  // call below throw.
  const plants: Record<string, () => string> = {
    leafy: () =>
      [-62, 62, -38, 38, -14, 14].map((turn, i) => leaf(turn, 0.9 + (i % 3) * 0.12, greens[(i + 1) % 4])).join(''),
    tall: () =>
      [-16, 14, -6, 4]
        .map((turn, i) => at([turn, 0], 1, shape('M-6 0 L-4 -96 L0 -118 L5 -92 L7 0z', greens[i]), turn / 2))
        .join(''),
    round: () => disc(0, -44, 40, green, 38) + faded(0.2, disc(12, -54, 20, '#fff', 18)),
    bloom: () => disc(0, -26, 32, green, 20) + times(6, (i) => flower(-30 + i * 12, -14 - (i % 2) * 8, 0.7, chance)),
  }
  const body =
    shape('M-30 0 H30 L23 50 H-23z', clay) +
    box(-34, -6, 68, 13, clay, 3) +
    faded(0.12, shape('M4 0 H30 L23 50 H4z', '#000'))
  // The origin of the drawing is the rim, and the pot is 50 deep, so moving it up by 50 * s puts
  // its bottom at y. The plant comes first, so that the pot hides the ends of its stems.
  return at([x, y - 50 * s], s, plants[kind]() + body)
}

// People

const skins = ['#f6d3bd', '#eebd9c', '#d99b74', '#a86e4c', '#7a4d34']
const hairs = ['#2b211c', '#4a3222', '#8a5a33', '#c9a15c', '#6d6a6a']
const shirts = ['#f4f1ec', '#e07a5f', '#3d5a80', '#f2cc8f', '#98c1d9', '#e5989b', '#6d597a']
type Pose = 'stand' | 'wave' | 'hold' | 'cheer'

/** (x, y) is the position of the feet. */
export function person(
  x: number,
  y: number,
  height: number,
  chance: Chance,
  { pose = 'stand' as Pose, apron = true, shirt = '' } = {},
) {
  // Skin, hair, shirt, trousers and hair style are drawn in this order. A given shirt saves one
  // draw, so the trousers and all that follows may differ from those of the same seed without it.
  const skin = chance.pick(skins)
  const hair = chance.pick(hairs)
  const top = shirt || chance.pick(shirts)
  const trousers = chance.pick(['#33415c', '#4a4e69', '#5c4a3d'])
  // For each pose, the line of both arms from shoulder to hand, and the centre of the hand.
  // Everything is in hundredths of the person's height, with the feet at 0 and up being negative.
  const arms: Record<Pose, [string, Point][]> = {
    stand: [
      ['M-11 -72 L-15 -54 L-13 -41', [-13, -39]],
      ['M11 -72 L15 -54 L13 -41', [13, -39]],
    ],
    wave: [
      ['M-11 -72 L-15 -54 L-13 -41', [-13, -39]],
      ['M11 -72 L20 -82 L21 -97', [21, -99]],
    ],
    hold: [
      ['M-11 -72 L-15 -58 L-4 -54', [-3, -54]],
      ['M11 -72 L15 -58 L4 -54', [3, -54]],
    ],
    cheer: [
      ['M-11 -72 L-20 -86 L-18 -100', [-18, -102]],
      ['M11 -72 L20 -86 L18 -100', [18, -102]],
    ],
  }
  // 1 adds longer hair behind the head, 2 adds a bun, and 0 leaves just the fringe.
  const style = chance.below(3)
  const behind = style === 1 ? shape('M-9 -92 C-12 -112 12 -112 9 -92 L10 -76 H-10z', hair) : ''
  const fringe = shape('M-8.4 -89 C-10 -106 10 -106 8.4 -89 C6 -96 -2 -97 -8.4 -89z', hair)
  const bun = style === 2 ? disc(0, -103, 4, hair) : ''
  // Dividing by 100 turns the height into a scale: 430 gives 4.3. The layers go from back to
  // front, with the hair behind first, then legs, shirt, apron and arms, and the head with its
  // fringe over them.
  return at(
    [x, y],
    height / 100,
    disc(0, 0, 18, 'rgba(0,0,0,.12)', 3) +
      behind +
      shape('M-10.5 -46 H10.5 L10 -2 H2 L0.6 -36 H-0.6 L-2 -2 H-10z', trousers) +
      box(-11, -4, 10, 4, '#2b2d42', 2) +
      box(1, -4, 10, 4, '#2b2d42', 2) +
      box(-3, -84, 6, 9, skin) +
      shape('M-13 -71 Q-13 -79 -5 -79 H5 Q13 -79 13 -71 L11.5 -43 H-11.5z', top) +
      (apron
        ? shape('M-6 -72 H6 V-62 L10 -36 H-10 L-6 -62z', '#0f8a5f') +
          line('M-6 -72 L-4 -79 M6 -72 L4 -79', '#0b6b4a', 1.5)
        : '') +
      arms[pose].map(([arm, [hx, hy]]) => line(arm, top, 6) + disc(hx, hy, 3.2, skin)).join('') +
      disc(0, -90, 7.6, skin, 8.8) +
      fringe +
      bun +
      disc(-2.7, -89, 0.9, '#2b211c') +
      disc(2.7, -89, 0.9, '#2b211c') +
      line('M-2.4 -85.4 Q0 -83.6 2.4 -85.4', '#a3524a', 0.9),
  )
}
/**
 * Every second person stands 10 lower, so that the feet don't form a straight line. Options come
 * after the drawn pose and can replace it, but the draw is still made, which keeps the rest of the
 * crowd the same.
 */
export const crowd = (xs: number[], y: number, height: number, chance: Chance, options = {}) =>
  xs
    .map((x, i) =>
      person(x, y + (i % 2) * 10, height * (0.93 + 0.12 * chance.next()), chance, {
        pose: chance.pick<Pose>(['stand', 'hold', 'stand', 'wave']),
        ...options,
      }),
    )
    .join('')

// Inside

export const room = (wall: string, floor: string, horizon = 590) =>
  box(0, 0, 1200, horizon, wall) +
  box(0, horizon, 1200, 800 - horizon, floor) +
  faded(0.25, box(0, horizon - 12, 1200, 12, '#fff'))
/**
 * The nested svg cuts off the bushes outside at the edge of the glass, and its coordinates start
 * at the corner of the window. The bar and the sill come last, over the view.
 */
export const pane = (x: number, y: number, w: number, h: number, hour: Hour = 'day') =>
  box(x - 12, y - 12, w + 24, h + 24, '#fff', 6) +
  box(x, y, w, h, { dawn: '#fbe3cc', day: '#cfeaf6', dusk: '#f3b79a', night: '#26324f', grey: '#cdd6db' }[hour]) +
  `<svg x="${x}" y="${y}" width="${w}" height="${h}">${disc(w * 0.3, h, w * 0.34, '#8fc09a', h * 0.3) + disc(w * 0.75, h, w * 0.25, '#75ad86', h * 0.22)}</svg>` +
  box(x + w / 2 - 4, y, 8, h, '#fff') +
  box(x - 18, y + h + 8, w + 36, 12, '#f4efe8', 4)
/**
 * (x, y) is where the cord meets the shade. The beam is translucent and spreads downwards, so it
 * tints whatever was drawn before the lamp.
 */
export const pendant = (x: number, y: number, s: number, fill: string) =>
  line(`M${x} 0 V${y}`, '#4a4e69', 3) +
  at(
    [x, y],
    s,
    faded(0.22, shape('M-46 36 L-130 260 H130 L46 36z', '#ffe9a8')) +
      shape('M-14 0 H14 L52 38 H-52z', fill) +
      disc(0, 40, 15, '#fff3c4', 11),
  )
/**
 * y is the floor, give or take the feet, and x the middle of the seat.
 */
export const sofa = (x: number, y: number, s: number, fill: string) =>
  at(
    [x, y],
    s,
    box(-190, -140, 380, 90, fill, 30) +
      box(-210, -100, 60, 92, fill, 22) +
      box(150, -100, 60, 92, fill, 22) +
      box(-165, -72, 330, 48, fill, 14) +
      faded(0.12, box(-165, -34, 330, 20, '#000', 8)) +
      box(-178, -12, 16, 14, '#5c4a3d') +
      box(162, -12, 16, 14, '#5c4a3d') +
      at([-105, -86], 1, box(-32, -32, 64, 58, '#f2cc8f', 12), -8) +
      at([105, -86], 1, box(-32, -32, 64, 58, '#fff7ec', 12), 7),
  )
/**
 * Unlike most furniture here, y is the upper side of the top. The legs end at y + 20 + h.
 */
export const table = (x: number, y: number, w: number, h: number, fill = '#c8925f') =>
  box(x, y, w, 20, fill, 6) + box(x + 24, y + 20, 14, h, '#9c6b41') + box(x + w - 38, y + 20, 14, h, '#9c6b41')

/** Boards with pots, boxes, books or tins on them. */
export function shelf(
  x: number,
  y: number,
  w: number,
  h: number,
  rows: number,
  chance: Chance,
  kinds = ['box', 'tin', 'vase', 'plant'],
) {
  // Distance between boards: a height of 380 with 3 rows gives about 127. The goods stand on the
  // boards, and the last board lies at y + h.
  const gap = h / rows
  const colours = ['#e07a5f', '#3d5a80', '#f2cc8f', '#81b29a', '#f4f1ec', '#98c1d9', '#d9a05b']
  let goods = ''
  for (let row = 0; row < rows; row++) {
    const board = y + (row + 1) * gap
    // Fills the row from left to right with goods of varying width, and stops when less than about
    // 40 is left before the side.
    for (let left = x + 18; left < x + w - 40;) {
      const kind = chance.pick(kinds)
      const width = kind === 'book' ? 12 + chance.below(12) : 30 + chance.below(22)
      const height = gap * (0.38 + 0.3 * chance.next())
      const colour = chance.pick(colours)
      // The tallest plant with its pot measures 168 at scale 1, so dividing by 190 keeps it below
      // the next board.
      if (kind === 'plant') goods += pot(left + width / 2, board, gap / 190, chance)
      else if (kind === 'vase')
        goods += shape(
          `M${left + width * 0.35} ${board - height} h${width * 0.3} q-4 ${height * 0.3} ${width * 0.3} ${height * 0.55} q0 ${height * 0.45} -${width * 0.3} ${height * 0.45} h-${width * 0.3} q-${width * 0.3} 0 -${width * 0.3} -${height * 0.45} q${width * 0.34} -${height * 0.25} ${width * 0.3} -${height * 0.55}z`,
          colour,
        )
      else
        goods +=
          box(left, board - height, width, height, colour, kind === 'tin' ? 5 : 2) +
          faded(0.5, box(left + 3, board - height * 0.7, width - 6, height * 0.25, '#fff'))
      // Books stand almost against each other, other goods have some space between them.
      left += width + (kind === 'book' ? 3 : 16)
    }
    goods += box(x, board, w, 10, '#9c6b41', 2)
  }
  // The sides come last and cover goods that reach the edge. They are 10 longer than h, the
  // thickness of the lowest board.
  return (
    faded(0.08, box(x, y, w, h, '#000')) +
    goods +
    box(x - 8, y, 10, h + 10, '#86592f') +
    box(x + w - 2, y, 10, h + 10, '#86592f')
  )
}
/**
 * T mirrors the control point, so the cord hangs below y in the left half and rises above it in
 * the right half.
 */
export const lights = (y: number, chance: Chance, sag = 60) =>
  line(`M0 ${y} Q300 ${y + sag} 600 ${y} T1200 ${y}`, '#4a4e69', 3) +
  times(16, (i) => {
    const x = 38 + i * 75
    // A quadratic curve reaches half the offset of its control point. With a sag of 60, the cord
    // is 30 below y at x = 300, and the sine follows that closely enough for the bulbs to hang on
    // it.
    const depth = Math.abs(Math.sin((x / 600) * Math.PI)) * sag * 0.5
    const low = x < 600 ? y + depth : y - depth
    return (
      faded(0.3, disc(x, low + 14, 24, '#ffe9a8')) +
      disc(x, low + 14, 9, chance.pick(['#ffd166', '#ffe9a8', '#f9b44d']), 11)
    )
  })
/**
 * The letters follow the height alone: a sign 84 high gets a size of about 47. The width has to be
 * chosen to suit the text.
 */
export const sign = (x: number, y: number, w: number, h: number, text: string, fill = '#0f8a5f') =>
  box(x, y, w, h, fill, 8) +
  `<text x="${x + w / 2}" y="${y + h * 0.7}" font-family="Montserrat, DejaVu Sans, sans-serif" font-weight="700" font-size="${h * 0.56}" fill="#fff" text-anchor="middle" letter-spacing="2">${text}</text>`
/**
 * y is the bottom. The content is drawn first, so the front of the crate hides its lower part.
 */
export const crate = (x: number, y: number, w: number, h: number, content = '') =>
  content +
  box(x, y - h, w, h, '#c8925f', 4) +
  times(3, (i) => box(x, y - h + (i * h) / 3 + 3, w, 3, '#9c6b41')) +
  box(x, y - h, 8, h, '#9c6b41') +
  box(x + w - 8, y - h, 8, h, '#9c6b41')
/**
 * y is the bottom here too: with y 720 and h 150, the box reaches from 570 to 720.
 */
export const carton = (x: number, y: number, w: number, h: number) =>
  box(x, y - h, w, h, '#d2a679', 3) +
  box(x + w / 2 - 9, y - h, 18, h * 0.45, '#e8cda9') +
  faded(0.1, box(x + w * 0.75, y - h, w * 0.25, h, '#000'))
/**
 * The frame lies 8 outside the given measures. The dark hill comes after the disc and may cover
 * its lower edge.
 */
export const poster = (x: number, y: number, w: number, h: number, chance: Chance) =>
  box(x - 8, y - 8, w + 16, h + 16, '#5c4a3d', 3) +
  box(x, y, w, h, chance.pick(['#fff7ec', '#e9f1ee', '#f9e2d2'])) +
  disc(x + w * 0.4, y + h * 0.42, w * 0.22, chance.pick(['#e07a5f', '#f2cc8f', '#81b29a'])) +
  shape(`M${x} ${y + h} V${y + h * 0.7} Q${x + w * 0.5} ${y + h * 0.5} ${x + w} ${y + h * 0.78} V${y + h}z`, '#3d5a80')
export { at }
