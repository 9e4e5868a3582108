/*
 * Builds pictures as strings of SVG markup on a canvas 1200 wide and 800 high. Small helpers join
 * shapes into things such as a truck or a row of houses, and the exported table maps a subject's
 * key to a function that joins them into a whole picture. SVG paints later markup over earlier, so
 * the order of the `+` terms decides what stands in front. The turn picks from fixed lists by
 * remainder, while the chance object supplies smaller differences. A picture's parts draw from
 * that one object in sequence, so adding or moving a draw changes what the later parts receive.
 */
import type { Chance } from '../chance'
import {
  type Hour,
  at,
  box,
  bush,
  carton,
  cloud,
  crate,
  crowd,
  disc,
  faded,
  flowerBed,
  hills,
  lights,
  line,
  pane,
  pendant,
  person,
  pine,
  poster,
  pot,
  room,
  shape,
  shelf,
  sign,
  sky,
  sofa,
  table,
  times,
  tree,
} from './parts'

/** Draws a subject with small differences each time: another hour, other people, other plants. */
type Scene = (chance: Chance, turn: number) => string

/**
 * The remainder makes the list start again: with 'day' and 'dawn', turn 0 gives 'day', 1 'dawn'
 * and 2 'day'. The turn must be a whole number from 0 up and the list must not be empty, or the
 * result is undefined.
 */
const hour = (turn: number, ...hours: Hour[]) => hours[turn % hours.length]
const walls = ['#f3e7da', '#dfe9e4', '#f6dfd3', '#e4e6f1', '#efe6c8']
const floors = ['#c9a27c', '#b98f68', '#d5b491']
/**
 * Five walls and three floors have no common factor, so a pair returns only after 15 turns. Scenes
 * add their own offset to the turn, so two of them can have different rooms on the same turn.
 */
const inside = (turn: number) => room(walls[turn % walls.length], floors[turn % floors.length])
/**
 * The height is what remains down to the bottom edge, so a lawn from 450 is 350 high.
 */
const lawn = (y: number) => box(0, y, 1200, 800 - y, '#8dbf7f') + faded(0.2, disc(600, y + 10, 900, '#fff', 30))
/**
 * The joints fan out towards the viewer: the first runs from 0 to -90, the middle one from 600 to
 * 590 and the last from 1200 to 1270.
 */
const paving = (y: number) =>
  box(0, y, 1200, 800 - y, '#cdbfae') + times(9, (i) => line(`M${i * 150} ${y} L${i * 170 - 90} 800`, '#bfae9a', 3))

/**
 * The pale sheet of glass lies over the sky and hills, so it must follow them, and the white bars
 * follow the glass to stay bright. The bars start 5 left of each multiple of 150 because they are
 * 10 wide. The slanted ones rise to -60, beyond the top edge, so their ends stay out of view.
 */
const greenhouse = (turn: number) =>
  sky(hour(turn, 'day', 'dawn'), 520) +
  hills(470, 90, '#a7cfa8', turn) +
  box(0, 470, 1200, 330, '#d9c8ae') +
  faded(0.35, box(0, 0, 1200, 480, '#eafaf4')) +
  times(9, (i) => box(i * 150 - 5, 0, 10, 490, '#fff')) +
  line('M0 170 H1200 M0 330 H1200', '#fff', 8) +
  line('M-60 170 L300 -60 M300 170 L660 -60 M600 170 L960 -60 M900 170 L1260 -60', '#fff', 8)

/**
 * `y` is both the height given to the pots and the top of the board. The board spans 30 to 1170,
 * which leaves room for nine pots placed from 90 to 1114.
 */
const bench = (y: number, chance: Chance, kind?: string) =>
  times(9, (i) => pot(90 + i * 128, y, 1 + 0.25 * chance.next(), chance, kind)) +
  box(30, y, 1140, 18, '#a9774b', 4) +
  times(4, (i) => box(90 + i * 330, y + 18, 16, 130, '#86592f'))

/**
 * The sign is 380 wide, so taking 190 from the middle centres it: with x 150 and w 900 it runs
 * from 410 to 790. The wall ends at 630, where the caller has to start the ground.
 */
const facade = (x: number, w: number, colour: string, name: string) =>
  box(x, 230, w, 400, colour) + box(x - 14, 210, w + 28, 30, '#fff', 4) + sign(x + w / 2 - 190, 262, 380, 66, name)
/**
 * The width is rounded to whole stripes of 60, so 360 gives six and 300 gives five. Even stripes
 * take the colour, so an odd number of stripes has it at both ends. The arc closes each stripe
 * with a round hem.
 */
const awning = (x: number, w: number, y: number, colour: string) =>
  times(Math.round(w / 60), (i) => shape(`M${x + i * 60} ${y} h60 v52 a30 22 0 0 1 -60 0z`, i % 2 ? '#fff7ec' : colour))
/**
 * The origin is on the ground under the left wheel, whose centre is 42 up with a radius of 40. The
 * wheels are circles without a fill, so the background shows through them.
 */
const bicycle = (x: number, y: number, s: number, colour: string) =>
  at(
    [x, y],
    s,
    times(2, (i) => `<circle cx="${i * 130}" cy="-42" r="40" fill="none" stroke="#2b2d42" stroke-width="7"/>`) +
      line('M0 -42 L44 -108 H104 L60 -42 H0 M60 -42 L40 -118 M104 -108 L130 -42 M104 -108 L98 -132 H120', colour, 7) +
      box(24, -126, 34, 9, '#5c4a3d', 4),
  )
/**
 * The wheels have their centre at -34 and a radius of 34, so they touch the ground exactly at `y`.
 * The list of wheels is joined with an empty string, since adding an array to a string would put
 * commas in the markup.
 */
const truck = (x: number, y: number, s: number) =>
  at(
    [x, y],
    s,
    box(0, -230, 360, 190, '#f4f1ec', 8) +
      sign(80, -170, 200, 54, 'ORIVAL') +
      shape('M366 -180 h74 l46 66 v74 h-120z', '#0f8a5f') +
      shape('M382 -164 h50 l32 48 h-82z', '#cfeaf6') +
      [70, 290, 430].map((wheel) => disc(wheel, -34, 34, '#2b2d42') + disc(wheel, -34, 14, '#cbd5e1')).join(''),
  )
/**
 * Drawn around its middle, from -88 to 88, with its foot near 0, so callers pass the middle of the
 * laptop and the height of the table top.
 */
const laptop = (x: number, y: number, s: number) =>
  at(
    [x, y],
    s,
    box(-70, -92, 140, 88, '#33415c', 6) +
      box(-62, -84, 124, 72, '#cfeaf6') +
      shape('M-62 -30 L-20 -56 L10 -40 L62 -70 V-12 H-62z', '#81b29a') +
      box(-88, -6, 176, 10, '#94a3b8', 4),
  )
/**
 * The content is not moved or clipped. It uses the coordinates of the whole picture and has to fit
 * the white area, from 346 to 854 across and 136 to 414 down.
 */
const board = (content: string) => box(330, 120, 540, 310, '#86592f', 8) + box(346, 136, 508, 278, '#fdfcf8') + content
const bars = (chance: Chance) =>
  times(6, (i) => {
    // Each bar starts 22 higher than the one before, but the draw can add more than that, so a bar
    // may still be lower than its left neighbour.
    const height = 50 + i * 22 + chance.below(36)
    // Taking the height from 384 gives all bars the same base: a bar of 100 starts at 284. The
    // line over them is fixed and does not follow their heights.
    return box(400 + i * 70, 384 - height, 44, height, ['#81b29a', '#f2cc8f', '#e07a5f'][i % 3], 4)
  }) + line('M390 330 L490 286 L600 300 L700 230 L820 170', '#3d5a80', 7)
/**
 * The balls follow the cone of the tree. At scale 1 the first hangs 168 above the foot within a
 * width of about 22, the last 36 above it within about 90. The star comes last, at 186, to lie
 * over the top. Every offset is multiplied by `s`, so the decoration grows with the tree.
 */
const fir = (x: number, y: number, s: number, chance: Chance) =>
  pine(x, y, s) +
  times(12, (i) =>
    disc(
      x + (chance.next() - 0.5) * 74 * s * (i / 12 + 0.3),
      y - (168 - i * 12) * s,
      5 * s,
      chance.pick(['#ffd166', '#e63946', '#fff']),
    ),
  ) +
  at([x, y - 186 * s], s, shape('M0 -14 L4 -4 L14 -4 L6 3 L9 13 L0 7 L-9 13 L-6 3 L-14 -4 L-4 -4z', '#ffd166'))
const candles = (x: number, y: number, chance: Chance) =>
  times(7, (i) => {
    // Drawn once and kept, because the glow, the candle and the flame must agree on it. With y 640
    // and a height of 100 the candle starts at 540, and its flame runs from 506 to 536.
    const height = 60 + chance.below(110)
    return (
      faded(0.25, disc(x + i * 74 + 20, y - height - 20, 40, '#ffe9a8')) +
      box(x + i * 74, y - height, 42, height, chance.pick(['#fff7ec', '#f2cc8f', '#e5989b']), 6) +
      shape(`M${x + i * 74 + 21} ${y - height - 34} q12 16 0 30 q-12 -14 0 -30z`, '#f9b44d')
    )
  })
/**
 * A plain string made once when the module loads, shared by `ville` and `camion`. It can be shared
 * because it depends on neither the turn nor chance.
 */
const road = box(0, 640, 1200, 160, '#6b7280') + times(8, (i) => box(40 + i * 160, 714, 80, 10, '#f8fafc', 4))
/**
 * Seven rungs stand an eighth of the height apart, and each moves 6 to the right to follow the
 * leaning left rail. With a height of 520 they are 65 apart, over which that rail moves 6.25.
 */
const ladder = (x: number, y: number, h: number) =>
  line(`M${x} ${y} L${x + 50} ${y - h} M${x + 90} ${y} L${x + 110} ${y - h}`, '#d9a05b', 10) +
  times(7, (i) => line(`M${x + 6 + i * 6} ${y - 40 - i * (h / 8)} h80`, '#d9a05b', 7))
/**
 * Eleven houses, 112 apart from -10, reach beyond both edges, so no gap shows at the sides. The
 * windows go in two columns by `w % 2` and three rows by `w / 2` rounded down: window 3 is the
 * right one of the second row.
 */
const houses = (y: number, chance: Chance) =>
  times(11, (i) => {
    // In a house of 130, the lowest, the third row of windows ends at 146, which is 16 below `y`.
    // `ville` and `marche` paint their ground from `y` afterwards and cover that.
    const height = 130 + chance.below(190)
    const x = i * 112 - 10
    return (
      box(x, y - height, 104, height, chance.pick(['#e9c9a7', '#d98f74', '#f1dfc6', '#b9c6cf', '#a9b8a2'])) +
      shape(
        `M${x - 8} ${y - height} L${x + 52} ${y - height - 46} L${x + 112} ${y - height}z`,
        chance.pick(['#8c5a45', '#56657a']),
      ) +
      times(6, (w) =>
        box(
          x + 18 + (w % 2) * 42,
          y - height + 24 + Math.floor(w / 2) * 46,
          24,
          30,
          chance.pick(['#fff3c4', '#cfeaf6']),
          3,
        ),
      )
    )
  })

/**
 * Each key names a subject. A key that is not here still passes the type check, but the lookup
 * gives undefined.
 */
export const scenes: Record<string, Scene> = {
  equipe: (c, t) => facadeScene(c, t) + crowd([250, 400, 540, 670, 810, 950], 740, 330, c),
  retraite: (c, t) =>
    inside(t + 2) +
    lights(70, c) +
    pane(130, 180, 220, 250) +
    sign(440, 170, 420, 90, 'MERCI !', '#b83280') +
    crowd([300, 470, 640, 800, 960], 720, 340, c, { pose: 'cheer' }),
  boutique: (c, t) => facadeScene(c, t) + flowerBed(110, 735, 300, c, 1.4) + crowd([900], 750, 260, c),
  // Crate and plant repeat the same height, which keeps the plant on top, so change both together.
  // On turn 1 the crates are 140, 210 and 70 high and the plants stand at 496, 426 and 566. The
  // pale stripes follow the goods to look like reflections on the glass.
  vitrine: (c, t) =>
    box(0, 0, 1200, 800, ['#31506b', '#7c2d12', '#23694b'][t % 3]) +
    box(110, 90, 980, 570, '#fff7ec', 10) +
    box(130, 110, 940, 530, ['#f6dfd3', '#dfe9e4', '#fbe3cc'][t % 3]) +
    lights(170, c, 40) +
    [250, 600, 930]
      .map((x, i) => crate(x - 90, 636, 180, 70 + ((i + t) % 3) * 70) + pot(x, 636 - (70 + ((i + t) % 3) * 70), 1.7, c))
      .join('') +
    faded(0.12, shape('M200 110 H420 L260 640 H130 V330z M820 110 h90 L760 640 h-90z', '#fff')) +
    paving(690),
  // The table is painted after the seated row and hides its lower part. The laptops follow, with
  // their foot at 694, just below the table's upper edge of 690.
  reunion: (c, t) =>
    inside(t) +
    board(bars(c)) +
    person(940, 640, 350, c, { apron: false, pose: 'wave' }) +
    crowd([230, 420, 610, 790], 800, 320, c, { apron: false }) +
    box(120, 690, 800, 130, '#c8925f', 14) +
    laptop(300, 694, 0.8) +
    laptop(680, 694, 0.8),
  // The three lines on the board get shorter, 260, 220 and 180, and stay within its white area.
  formation: (c, t) =>
    inside(t + 1) +
    board(
      times(
        3,
        (i) =>
          disc(450, 200 + i * 76, 20, ['#81b29a', '#f2cc8f', '#e07a5f'][i]) +
          box(500, 190 + i * 76, 260 - i * 40, 18, '#cbd5e1', 9),
      ),
    ) +
    person(230, 690, 390, c, { pose: 'wave' }) +
    crowd([560, 740, 920, 1090], 860, 380, c, { pose: 'hold' }),
  // Takes nothing from chance, so the turn alone decides how it differs.
  panneaux: (_, t) =>
    sky(hour(t, 'day', 'dawn')) +
    disc(960, 150, 62, '#ffd166') +
    faded(0.25, disc(960, 150, 105, '#ffd166')) +
    cloud(230, 150, 1.1) +
    hills(520, 120, '#a7cfa8', t) +
    shape('M120 620 L320 360 H1000 L1090 620z', '#e9dccb') +
    times(15, (i) => {
      // The fifteen panels fill three rows of five: panel 7 is in row 1, column 2.
      const row = Math.floor(i / 5)
      // Lower rows start further left and have wider steps, which makes the roof seem to lean
      // back. Panel 7 gets 330 - 58 + 2 * 137 = 546.
      const x = 330 - row * 58 + (i % 5) * (122 + row * 15)
      // The lower edge is longer than the upper one and starts 12 further left, in every row,
      // because both widths grow by 13 per row.
      return (
        shape(`M${x} ${384 + row * 76} h${108 + row * 13} l10 62 h-${130 + row * 13}z`, '#2b4a7a') +
        line(`M${x + 52} ${386 + row * 76} v60 M${x - 5} ${414 + row * 76} h${120 + row * 13}`, '#6f95c9', 2)
      )
    }) +
    box(90, 620, 1020, 180, '#f4f1ec') +
    sign(420, 660, 360, 72, 'ORIVAL'),
  // The tram moves 120 per turn. It is 420 long and starts at 240, so it still fits on turn 4 and
  // crosses the right edge on turn 5. The road must come after the houses and before the tram.
  ville: (c, t) =>
    sky(hour(t, 'dusk', 'dawn', 'day')) +
    cloud(840, 130) +
    houses(640, c) +
    road +
    at(
      [240 + t * 120, 690],
      1,
      box(0, -104, 420, 96, '#0f8a5f', 22) +
        times(5, (i) => box(22 + i * 78, -90, 62, 44, '#dff2fa', 6)) +
        disc(80, -6, 16, '#2b2d42') +
        disc(340, -6, 16, '#2b2d42'),
    ),
  // The flakes are scattered down to 700 and painted early, so the snow on the ground, the trees
  // and the stall cover those behind them. The right tree grows by 0.2 per turn.
  noel: (c, t) =>
    sky('night') +
    times(70, () => disc(c.below(1200), c.below(700), 2 + c.below(3), '#fff')) +
    lights(110, c) +
    box(0, 660, 1200, 140, '#eef4f8') +
    fir(240, 700, 2.5, c) +
    fir(1000, 690, 2 + t * 0.2, c) +
    at(
      [600, 668],
      1,
      box(-170, -190, 340, 190, '#8c5a45') +
        awning(-190, 380, -230, '#c1272d') +
        times(5, (i) => disc(-120 + i * 60, -74, 17, c.pick(['#ffd166', '#e63946', '#81b29a']))) +
        box(-180, -52, 360, 18, '#c8925f'),
    ) +
    crowd([480, 740, 850], 770, 230, c),
  // The person stands between the bench and the front row of pots, at 300, 600 or 900 on the first
  // three turns. Turn 3 would put them on the right edge.
  serre: (c, t) =>
    greenhouse(t) +
    bench(560, c) +
    person(300 + t * 300, 760, 390, c, { pose: 'hold' }) +
    times(6, (i) => pot(100 + i * 210, 800, 1.2, c)),
  // Each seedling is scaled around its own foot in the soil, so a larger one grows upwards and
  // does not sink into the tray. The positions inside a tray are relative to it.
  semis: (c, t) =>
    greenhouse(t + 1) +
    box(0, 600, 1200, 200, '#c8925f') +
    times(2, (r) =>
      times(9, (i) =>
        at(
          [70 + i * 132, 640 + r * 120],
          1,
          box(-52, 0, 104, 46, '#4a4e69', 8) +
            box(-46, -4, 92, 14, '#5a3d2b', 4) +
            times(4, (k) =>
              at(
                [-33 + k * 22, -2],
                0.9 + c.next() * 0.7,
                line('M0 0 V-34', '#4c9a63', 5) +
                  shape('M0 -30 C-26 -54 -30 -30 0 -26 C30 -30 26 -54 0 -30z', '#6fbf73'),
              ),
            ),
        ),
      ),
    ),
  // The beds go from back to front, each 58 lower and larger by 0.3, so a near row covers the
  // stems of the one behind it.
  massif: (c, t) =>
    sky(hour(t, 'day', 'dawn')) +
    cloud(300, 140) +
    hills(460, 100, '#a7cfa8', t) +
    lawn(450) +
    tree(180, 520, 2) +
    tree(1060, 500, 1.6, '#5aa36b') +
    times(5, (r) => flowerBed(60 - r * 18, 560 + r * 58, 1160, c, 1.1 + r * 0.3)),
  // The colour is picked once per bed and passed as a list of one, which keeps the flowers in a
  // crate alike. The crate follows its flowers and covers their lower part.
  fleurs: (c) =>
    box(0, 0, 1200, 800, '#eaf3ee') +
    times(
      4,
      (r) =>
        crate(0, 0, 0, 0) +
        times(
          6,
          (i) =>
            flowerBed(20 + i * 200, 250 + r * 165, 165, c, 1.35, [
              c.pick(['#f2617a', '#f9b44d', '#fff4e0', '#9b6bd3', '#ef8354', '#e5989b']),
            ]) + crate(10 + i * 200, 300 + r * 165, 185, 62),
        ),
    ),
  plantes: (c, t) =>
    inside(t + 1) +
    pane(470, 110, 260, 300, 'dawn') +
    shelf(90, 130, 300, 440, 3, c, ['plant']) +
    shelf(820, 130, 300, 440, 3, c, ['plant']) +
    times(5, (i) => pot(180 + i * 210, 760, 1.5 + c.next() * 0.7, c)),
  // Each jet starts a little further right and falls further than the one before. The first ends
  // at 480, 566 and the last at 600, 654, among the flower beds, which start at 380.
  arrosage: (c, t) =>
    sky('day') +
    disc(1010, 130, 70, '#ffd166') +
    hills(430, 80, '#b6d7a8', t) +
    lawn(430) +
    times(3, (r) => flowerBed(380, 570 + r * 70, 820, c, 1.3)) +
    person(270, 740, 420, c, { pose: 'hold' }) +
    at(
      [330, 520],
      1,
      shape('M-30 -30 h70 l8 70 h-86z M44 0 l64 -44 l10 12 l-66 62z', '#3d5a80') +
        times(9, (i) =>
          line(`M${120 + i * 7} ${-34 + i * 3} q${26 + i * 5} ${16 + i * 4} ${30 + i * 8} ${80 + i * 8}`, '#9bd0ea', 4),
        ),
    ),
  // The fruit colour depends on the row, so each row holds one crop, while the leaves vary from
  // plant to plant.
  potager: (c, t) =>
    sky(hour(t, 'dawn', 'day')) +
    hills(400, 90, '#a7cfa8', t) +
    lawn(390) +
    times(
      3,
      (r) =>
        box(40, 500 + r * 100, 1120, 66, '#6b4a35', 30) +
        times(
          11,
          (i) =>
            bush(100 + i * 100, 530 + r * 100, 0.8 + r * 0.1, c.pick(['#4c9a63', '#6fae6b', '#8ab661'])) +
            disc(90 + i * 100, 512 + r * 100, 9 + r, ['#e63946', '#f9b44d', '#9b6bd3'][r]),
        ),
    ) +
    person(980, 690, 340, c, { pose: 'hold' }),
  // The white veil pales only what is already there, so the houses look distant and the railing
  // stays dark. The floor starts at 660 and covers the last 10 of the bars.
  balcon: (c, t) =>
    sky(hour(t, 'dusk', 'day', 'dawn')) +
    houses(560, c) +
    faded(0.25, box(0, 0, 1200, 570, '#fff')) +
    times(25, (i) => box(i * 50, 440, 8, 230, '#33415c')) +
    box(0, 430, 1200, 16, '#33415c') +
    box(0, 660, 1200, 140, '#c9a27c') +
    lights(90, c) +
    [120, 290, 860, 1050].map((x) => pot(x, 740, 1.9 + c.next() * 0.5, c)).join('') +
    table(470, 560, 240, 170, '#f4f1ec') +
    pot(590, 560, 0.9, c, 'bloom'),
  // The new tree comes after the people and the soil, so it stands in front of both.
  arbres: (c, t) =>
    sky(hour(t, 'grey', 'dawn', 'day')) +
    hills(470, 130, '#a3c5a0', t) +
    lawn(480) +
    [120, 330, 1090].map((x, i) => tree(x, 540 + i * 8, 1.2, c.pick(['#d98f4e', '#c96f4a', '#7fae62']))).join('') +
    crowd([450, 590, 860], 730, 330, c) +
    disc(720, 722, 80, '#6b4a35', 20) +
    tree(720, 720, 1.5, '#6fae6b'),
  // The heap inside a crate uses picture coordinates, so it must move with its crate: 320 is the
  // middle of 160 to 480, and 468 lies near the rim at 470.
  compost: (c, t) =>
    sky('day') +
    hills(420, 80, '#a7cfa8', t) +
    lawn(420) +
    tree(1080, 520, 1.9) +
    crate(
      160,
      720,
      320,
      250,
      disc(320, 468, 150, '#5a3d2b', 44) +
        times(9, () => disc(210 + c.below(220), 446 + c.below(24), 11, c.pick(['#e07a5f', '#8ab661', '#f2cc8f']))),
    ) +
    crate(560, 720, 270, 210, disc(695, 508, 120, '#6b4a35', 30)) +
    person(920, 740, 380, c, { pose: 'hold' }),
  // All four tool heads are built for each handle and the index keeps one. They use no chance, so
  // the unused ones do not disturb later draws. On turn 1 the row starts with the second head.
  outils: (c, t) =>
    box(0, 0, 1200, 800, ['#dfe9e4', '#f3e7da'][t % 2]) +
    times(7, (i) =>
      at(
        [130 + i * 156, 120],
        1,
        disc(0, -20, 7, '#4a4e69') +
          box(-7, 0, 14, 300, '#c8925f', 6) +
          [
            shape('M-34 300 h68 v70 l-34 44 l-34 -44z', '#64748b'),
            times(4, (k) => box(-34 + k * 20, 300, 8, 92, '#64748b', 3)) + box(-36, 294, 72, 12, '#64748b'),
            shape('M-62 300 h124 v20 h-124z', '#64748b') + times(6, (k) => box(-58 + k * 22, 318, 6, 36, '#64748b')),
            shape('M-44 300 q44 -34 88 0 l-12 76 h-64z', '#0f8a5f'),
          ][(i + t) % 4],
      ),
    ) +
    table(60, 640, 1080, 150) +
    times(5, (i) => pot(170 + i * 215, 640, 1, c)),
  // Rug and sofa both follow the turn modulo 3, so their colours change as fixed pairs, while the
  // window alternates between day and dusk.
  salon: (c, t) =>
    inside(t) +
    pane(110, 130, 240, 270, hour(t, 'day', 'dusk')) +
    poster(760, 120, 150, 190, c) +
    poster(950, 150, 120, 150, c) +
    disc(600, 735, 430, ['#e9d8c3', '#c7d6cf', '#e5c6bb'][t % 3], 46) +
    sofa(600, 700, 1.35, ['#c96f4a', '#6b9080', '#3d5a80'][t % 3]) +
    pendant(600, 130, 1, '#33415c') +
    pot(1060, 740, 2.4, c, 'leafy') +
    pot(160, 730, 1.8, c, 'tall'),
  // The bed is built in layers: headboard, mattress, blanket, then pillows. Another order would
  // hide the pillows or the blanket.
  chambre: (c, t) =>
    inside(t + 3) +
    poster(500, 110, 200, 160, c) +
    pane(880, 140, 190, 250, 'night') +
    box(270, 380, 620, 170, '#86592f', 26) +
    box(280, 480, 600, 210, '#fff7ec', 18) +
    box(280, 560, 600, 150, ['#e5989b', '#81b29a', '#98c1d9'][t % 3], 14) +
    box(330, 450, 210, 76, '#fff', 22) +
    box(610, 450, 210, 76, '#fff', 22) +
    table(110, 560, 130, 130) +
    pot(175, 560, 0.9, c, 'round') +
    pendant(175, 220, 0.6, '#f2cc8f') +
    pot(1030, 740, 1.9, c, 'leafy'),
  // The worktop ends at 474 and overlaps the cupboards, which start at 470, so no gap shows
  // between them. All cupboards share the colour of the turn.
  cuisine: (c, t) =>
    inside(t + 1) +
    shelf(130, 110, 420, 230, 2, c, ['vase', 'tin', 'plant']) +
    pane(690, 120, 330, 210) +
    times(
      7,
      (i) =>
        box(70 + i * 152, 470, 146, 260, ['#6b9080', '#33415c', '#c96f4a'][t % 3], 6) +
        box(190 + i * 152, 500, 8, 60, '#f4f1ec', 4),
    ) +
    box(50, 440, 1100, 34, '#f4f1ec', 6) +
    [240, 420].map((x) => pot(x, 440, 0.9, c)).join('') +
    at(
      [860, 440],
      1,
      disc(0, -6, 92, '#f2cc8f', 16) +
        times(6, (i) => disc(-60 + i * 24, -26, 18, c.pick(['#e63946', '#f9b44d', '#8ab661']))),
    ),
  // The 5 must equal the number of walls. Each tin repeats its list of colours for the paint and
  // for the label, so both lists must stay in the same order.
  peinture: (c, t) =>
    box(0, 0, 1200, 800, walls[(t + 2) % 5]) +
    times(5, (i) => box(60 + i * 120, 90, 108, 330, ['#98c1d9', '#6f9fc0', '#4b7fa6', '#31618a', '#234a6d'][i], 6)) +
    box(700, 0, 500, 560, '#e07a5f') +
    faded(0.4, box(700, 0, 500, 560, ['#f2cc8f', '#e07a5f', '#81b29a'][t % 3])) +
    box(0, 620, 1200, 180, '#e9d8c3') +
    times(5, (i) =>
      at(
        [150 + i * 130, 720],
        1,
        box(-46, -92, 92, 92, '#f4f1ec', 6) +
          disc(0, -92, 46, ['#4b7fa6', '#e07a5f', '#f2cc8f', '#81b29a', '#6d597a'][i], 12) +
          box(-46, -62, 92, 26, ['#4b7fa6', '#e07a5f', '#f2cc8f', '#81b29a', '#6d597a'][i]),
      ),
    ) +
    ladder(980, 740, 520) +
    person(860, 760, 440, c, { pose: 'wave' }),
  // Height, size and colour repeat after 3, 2 and 4 lamps, so the six lamps all differ. On turn 1
  // the first hangs at 200 and takes the second colour.
  lampes: (c, t) =>
    box(0, 0, 1200, 800, ['#33415c', '#4a3f55', '#23424a'][t % 3]) +
    [130, 320, 520, 700, 890, 1070]
      .map((x, i) =>
        pendant(
          x,
          110 + ((i + t) % 3) * 90,
          0.9 + (i % 2) * 0.35,
          ['#f2cc8f', '#e07a5f', '#f4f1ec', '#81b29a'][(i + t) % 4],
        ),
      )
      .join('') +
    table(160, 640, 880, 150) +
    pot(300, 640, 1, c) +
    pot(880, 640, 1.2, c),
  // The wide glow goes under the table top and the candles, so it tints only the wall and the
  // lights.
  bougies: (c, t) =>
    box(0, 0, 1200, 800, ['#5c4a3d', '#4a3f55'][t % 2]) +
    lights(120, c) +
    faded(0.12, disc(600, 520, 560, '#ffe9a8', 260)) +
    box(0, 640, 1200, 160, '#86592f') +
    candles(340, 640, c) +
    pot(180, 640, 1.6, c, 'round') +
    pot(1020, 640, 1.5, c, 'leafy'),
  rayon: (c, t) =>
    box(0, 0, 1200, 800, '#eef1ee') +
    shape('M380 800 L520 330 H680 L820 800z', '#dcd3c6') +
    shelf(30, 130, 450, 600, 4, c, t % 2 ? ['tin', 'box'] : ['tin', 'vase', 'box']) +
    shelf(720, 130, 450, 600, 4, c, ['tin', 'box', 'plant']) +
    sign(480, 60, 240, 60, ['ALLÉE 4', 'PEINTURE', 'MAISON'][t % 3]) +
    person(600, 750, 420, c, { pose: 'hold' }),
  // The first person comes before the counter and stands behind it; the second comes last and
  // stands in front as the customer.
  caisse: (c, t) =>
    box(0, 0, 1200, 800, walls[t % 5]) +
    shelf(760, 100, 380, 360, 3, c) +
    sign(120, 90, 260, 70, 'ACCUEIL') +
    person(380, 660, 430, c, { pose: 'wave' }) +
    box(200, 520, 560, 280, '#c8925f', 10) +
    box(190, 500, 580, 30, '#f4f1ec', 8) +
    laptop(560, 502, 0.8) +
    pot(270, 500, 0.8, c, 'bloom') +
    person(930, 790, 440, c, { apron: false, pose: 'hold' }),
  // Boxes and beam use the same height, 230 + r * 190, so the boxes rest on the beam. The last box
  // reaches at most 1186, within the beam's end at 1190.
  entrepot: (c, t) =>
    box(0, 0, 1200, 800, '#dfe3e6') +
    box(0, 640, 1200, 160, '#b9bfc4') +
    times(
      3,
      (r) =>
        times(8, (i) => carton(30 + i * 148, 230 + r * 190, 120 - c.below(20), 90 + c.below(50))) +
        box(10, 230 + r * 190, 1180, 14, '#d97706'),
    ) +
    times(4, (i) => box(10 + i * 388, 60, 16, 600, '#33415c')) +
    person(500 + t * 120, 760, 380, c, { pose: 'hold' }) +
    carton(700 + t * 100, 770, 150, 110),
  camion: (c, t) =>
    sky(hour(t, 'dawn', 'grey')) +
    cloud(250, 120) +
    box(0, 250, 470, 400, '#e9dccb') +
    box(60, 380, 330, 270, '#8a97a3') +
    times(6, (i) => line(`M60 ${400 + i * 42} h330`, '#77848f', 4)) +
    road +
    truck(520, 690, 1.25) +
    crowd([210, 360], 730, 320, c, { pose: 'hold' }) +
    carton(420, 735, 96, 80),
  // The people come before the bench, which hides part of them, and the pots come after it to
  // stand on its top at 560.
  atelier: (c, t) =>
    inside(t + 2) +
    shelf(90, 110, 340, 330, 2, c, ['tin', 'box']) +
    poster(880, 130, 190, 230, c) +
    crowd([280, 500, 720, 940], 740, 390, c, { pose: 'hold' }) +
    box(120, 560, 960, 60, '#c8925f', 8) +
    times(5, (i) => pot(210 + i * 195, 560, 0.9, c)) +
    box(150, 620, 20, 180, '#9c6b41') +
    box(1030, 620, 20, 180, '#9c6b41'),
  // The handle repeats the choice of colour made for the cup, so the two must change together.
  cafe: (c, t) =>
    inside(t) +
    pane(120, 130, 260, 270, 'dawn') +
    shelf(820, 110, 300, 300, 2, c, ['vase', 'plant']) +
    times(3, (i) =>
      at(
        [300 + i * 300, 690],
        1.5,
        faded(0.5, line('M-14 -118 q12 -18 0 -34 M12 -118 q12 -18 0 -34', '#fff', 6)) +
          box(-42, -92, 84, 86, ['#e07a5f', '#f4f1ec', '#3d5a80'][(i + t) % 3], 12) +
          disc(0, -90, 42, '#5c3a28', 10) +
          `<circle cx="52" cy="-50" r="19" fill="none" stroke="${['#e07a5f', '#f4f1ec', '#3d5a80'][(i + t) % 3]}" stroke-width="9"/>`,
      ),
    ) +
    box(0, 680, 1200, 120, '#c8925f'),
  // Each layer of icing is painted over its cake, and the candles come last. A flame is centred on
  // its candle: -62 plus half of 6 is -59.
  gateau: (c, t) =>
    inside(t + 2) +
    lights(60, c) +
    crowd([220, 390, 820, 990], 730, 370, c, { pose: 'cheer', apron: t % 2 === 0 }) +
    box(180, 640, 840, 170, '#fff7ec', 10) +
    at(
      [600, 640],
      1.3,
      box(-130, -80, 260, 80, '#f2cc8f', 10) +
        box(-130, -86, 260, 30, '#fff', 12) +
        box(-84, -144, 168, 62, '#e5989b', 10) +
        box(-84, -150, 168, 22, '#fff', 10) +
        times(5, (i) => box(-62 + i * 30, -182, 6, 34, '#3d5a80') + disc(-59 + i * 30, -190, 6, '#f9b44d', 10)),
    ),
  // The banner runs from 150 to 1050, exactly the outer sides of the two posts.
  course: (c, t) =>
    sky(hour(t, 'dawn', 'day')) +
    houses(500, c) +
    faded(0.35, box(0, 0, 1200, 500, '#fff')) +
    hills(560, 50, '#8dbf7f', t) +
    box(0, 590, 1200, 210, '#9aa3ad') +
    box(150, 130, 22, 480, '#33415c') +
    box(1028, 130, 22, 480, '#33415c') +
    sign(150, 130, 900, 96, 'ARRIVÉE', '#c2410c') +
    crowd([330, 470, 620, 760, 900], 740, 310, c, { pose: 'cheer', apron: false, shirt: '#0f8a5f' }),
  // Each strip of grass is wider at the bottom than at the top, and the next one covers the
  // overlap. The goal has no fill, so the trees and grass stay visible through it.
  football: (c, t) =>
    sky(hour(t, 'dusk', 'day')) +
    times(12, (i) => tree(i * 110, 400, 0.9, '#4c9a63')) +
    times(8, (i) => shape(`M${i * 150} 390 h150 l-20 410 h-180z`, i % 2 ? '#7fb56f' : '#74ab65')) +
    `<path d="M760 420 V200 H1130 V420" fill="none" stroke="#fff" stroke-width="14"/>` +
    crowd([220, 430, 640], 700, 320, c, { apron: false, shirt: '#c2410c' }) +
    crowd([860, 1010], 640, 290, c, { apron: false, shirt: '#2449b3', pose: 'cheer' }) +
    disc(730, 716, 24, '#fff') +
    disc(730, 716, 9, '#2b2d42'),
  // The books are 22 high and 24 apart. Each is 12 narrower than the one below, and every second
  // one is shifted by 12 so that the pile looks uneven.
  livres: (c, t) =>
    inside(t + 4) +
    shelf(150, 90, 900, 480, 3, c, ['book', 'book', 'book', 'book', 'plant']) +
    table(360, 640, 480, 150) +
    times(5, (i) =>
      box(
        430 + (i % 2) * 12,
        616 - i * 24,
        220 - i * 12,
        22,
        ['#e07a5f', '#3d5a80', '#81b29a', '#f2cc8f', '#6d597a'][i],
        3,
      ),
    ) +
    pot(760, 640, 1, c, 'round'),
  chat: (c, t) =>
    inside(t + 1) +
    shelf(90, 100, 360, 420, 3, c, ['vase', 'box', 'plant']) +
    disc(730, 700, 300, '#c8925f', 70) +
    disc(730, 680, 260, ['#e5989b', '#98c1d9'][t % 2], 56) +
    at(
      [730, 670],
      1.9,
      shape('M-92 0 C-100 -80 40 -92 76 -40 C92 -14 84 0 72 0z', '#d98a45') +
        disc(78, -52, 34, '#d98a45', 30) +
        shape('M54 -72 l2 -30 l20 16z M84 -82 l20 -20 l4 30z', '#d98a45') +
        line('M66 -54 q5 6 10 0 M86 -54 q5 6 10 0', '#4a3222', 3) +
        line('M-88 -8 q-40 -14 -22 -52', '#d98a45', 15) +
        faded(0.3, line('M-40 -72 l4 28 M-14 -76 l4 30 M12 -76 l2 28', '#7a4d24', 8)),
    ) +
    pot(1050, 760, 2, c, 'leafy'),
  // The remainder scatters the waves without chance: they start at 0, 173, 346 and so on, and the
  // seventh at 1038 - 1000 = 38.
  mer: (_, t) =>
    sky(hour(t, 'dusk', 'dawn', 'day')) +
    disc(820, 330, 58, '#fff0c9') +
    box(0, 380, 1200, 250, '#4b86a8') +
    times(9, (i) => faded(0.35, line(`M${(i * 173) % 1000} ${410 + i * 20} q40 -10 80 0 t80 0`, '#fff', 4))) +
    shape('M0 400 Q180 270 360 384 L420 400z', '#5f7f70') +
    shape('M0 800 V640 Q400 560 800 640 T1200 620 V800z', '#ecd9b4') +
    at(
      [560, 430],
      1,
      shape('M-60 0 h120 l-20 30 h-80z', '#f4f1ec') + shape('M-4 -8 V-150 L-60 -8z M6 -8 V-150 L70 -8z', '#fff7ec'),
    ) +
    at(
      [960, 730],
      1,
      line('M0 0 V-170', '#86592f', 8) +
        shape('M-120 -160 Q0 -260 120 -160z', '#e07a5f') +
        shape('M-40 -160 Q0 -260 40 -160z', '#fff7ec'),
    ),
  // The hills go from the farthest to the nearest, each lower in the picture and darker. The pines
  // come before the last range, so it can cover their feet.
  paysage: (c, t) =>
    sky(hour(t, 'dawn', 'day', 'dusk')) +
    disc(880, 190, 54, '#fff0c9') +
    cloud(250, 150, 1.1) +
    hills(430, 250, '#b8cfd6', t) +
    hills(500, 190, '#93bda7', t + 1.3) +
    hills(600, 150, '#6fa281', t + 2.2) +
    times(9, (i) => pine(70 + i * 130 + c.below(60), 690 + c.below(40), 0.8 + c.next() * 0.6)) +
    hills(780, 90, '#4f8763', t + 3) +
    crowd([380, 450, 520], 770, 130, c, { apron: false }),
  // The barrel follows the downpipe and hides its lower end. The rain falls over house and barrel
  // but comes before the person, so no streak crosses them.
  pluie: (c, t) =>
    sky('grey') +
    cloud(300, 140, 1.8) +
    cloud(800, 110, 2) +
    hills(480, 90, '#94b89b', t) +
    lawn(480) +
    box(700, 300, 400, 330, '#e9dccb') +
    shape('M660 310 L900 170 L1140 310z', '#8c5a45') +
    line('M690 316 V610', '#64748b', 14) +
    box(570, 520, 170, 200, '#3d5a80', 16) +
    box(560, 510, 190, 22, '#2f4766', 8) +
    times(60, () => {
      const x = c.below(1200)
      const y = 200 + c.below(560)
      return faded(0.55, line(`M${x} ${y} l-9 34`, '#7fa8bf', 4))
    }) +
    person(380, 740, 350, c, { pose: 'cheer' }),
  // Each seller is painted before the awning, the posts and the crates, and so stands inside the
  // stall. The fruit stays within its crate: a centre 20 to 83 from the stall's edge with a radius
  // of 15 spans 5 to 98, and the first crate spans 6 to 98.
  marche: (c, t) =>
    sky(hour(t, 'day', 'dawn')) +
    houses(440, c) +
    paving(440) +
    [70, 450, 830]
      .map(
        (x, i) =>
          person(x + 150, 640, 330, c) +
          awning(x, 300, 260, ['#c2410c', '#0f8a5f', '#6d28d9'][(i + t) % 3]) +
          box(x + 4, 312, 10, 380, '#86592f') +
          box(x + 286, 312, 10, 380, '#86592f') +
          times(3, (k) =>
            crate(
              x + 6 + k * 97,
              690,
              92,
              92,
              times(6, () =>
                disc(
                  x + 20 + k * 97 + c.below(64),
                  592 + c.below(10),
                  15,
                  ['#e63946', '#f9b44d', '#8ab661', '#9b6bd3'][(k + i) % 4],
                ),
              ),
            ),
          ),
      )
      .join(''),
  // On even turns the empty string stands for no person; leaving it out would put a word such as
  // "false" in the markup.
  velo: (c, t) =>
    sky(hour(t, 'dawn', 'day')) +
    hills(440, 90, '#a7cfa8', t) +
    tree(130, 590, 2) +
    tree(1080, 580, 1.7) +
    paving(590) +
    [250, 500, 750]
      .map(
        (x, i) =>
          line(`M${x + 70} 650 v-90 q0 -30 30 -30 t30 30 v90`, '#64748b', 10) +
          bicycle(x, 720, 1.25, ['#c2410c', '#2449b3', '#0f8a5f'][(i + t) % 3]),
      )
      .join('') +
    (t % 2 ? person(1010, 740, 340, c, { apron: false }) : ''),
  // The dot lies on the last point of the curve, 960 190, so move the two together.
  courbe: (c, t) =>
    box(0, 0, 1200, 800, ['#e4e6f1', '#dfe9e4'][t % 2]) +
    box(130, 90, 940, 560, '#fff', 18) +
    times(5, (i) => line(`M200 ${190 + i * 90} H1000`, '#e5e7eb', 3)) +
    times(8, (i) =>
      box(
        230 + i * 98,
        550 - (90 + i * 34 + c.below(50)),
        56,
        90 + i * 34 + c.below(10),
        ['#98c1d9', '#81b29a'][i % 2],
        6,
      ),
    ) +
    line('M240 470 L360 430 L470 450 L590 360 L710 330 L830 260 L960 190', '#c2410c', 9) +
    disc(960, 190, 15, '#c2410c') +
    pot(1080, 790, 1.8, c, 'leafy'),
  ordinateur: (c, t) =>
    inside(t + 3) +
    pane(130, 110, 260, 260) +
    shelf(830, 100, 280, 300, 2, c, ['book', 'plant']) +
    person(600, 760, 560, c, { apron: false, pose: 'hold' }) +
    box(0, 620, 1200, 180, '#c8925f') +
    laptop(600, 640, 2.1) +
    pot(950, 640, 1, c) +
    at([270, 640], 1, box(-34, -66, 68, 66, '#e07a5f', 8)),
  // Tiles are 104 by 68 in cells of 110 by 74, so the background shows as joints. Comparing the
  // parity of row and column gives the chequered pattern.
  fuite: (c, t) =>
    box(0, 0, 1200, 800, '#e8eef0') +
    times(7, (r) =>
      times(11, (i) => box(i * 110 + 3, r * 74 + 3, 104, 68, r % 2 === i % 2 ? '#f6f9fa' : '#eef3f5', 4)),
    ) +
    box(180, 250, 840, 46, '#cbd5e1', 12) +
    line('M600 296 V400 Q600 460 660 460 H760 V560', '#94a3b8', 34) +
    times(6, (i) => shape(`M${600 + (i % 2) * 10} ${470 + i * 32} q13 20 0 30 q-13 -10 0 -30z`, '#5ba4cf')) +
    at(
      [605, 760],
      1,
      shape('M-90 -90 H90 L70 0 H-70z', ['#c2410c', '#2449b3'][t % 2]) + disc(0, -90, 90, '#8fc9e8', 16),
    ) +
    disc(880, 770, 110, '#b6dcef', 16) +
    pot(130, 740, 1.2, c),
  // The sliding door moves 40 to the right per turn and loses 40 in width, so its right side stays
  // at 880. Its width reaches 0 on turn 6, so the turn must stay below that.
  porte: (c, t) =>
    box(0, 0, 1200, 800, '#e9dccb') +
    paving(660) +
    box(300, 130, 600, 540, '#33415c', 6) +
    box(320, 150, 270, 510, '#cfeaf6') +
    box(640 + t * 40, 150, 240 - t * 40, 510, '#bfe0ee') +
    faded(0.3, shape('M350 150 h90 L370 660 h-50z', '#fff')) +
    sign(420, 50, 360, 66, 'ENTRÉE') +
    pot(200, 740, 2, c, 'round') +
    pot(1000, 740, 2, c, 'round') +
    (t % 2 ? person(760, 750, 360, c) : ''),
  // The bars of the basket are 25 apart at the top and 21 at the bottom, which follows its
  // narrowing sides.
  chariot: (c, t) =>
    box(0, 0, 1200, 800, '#dfe3e6') +
    box(0, 600, 1200, 200, '#b9bfc4') +
    times(4, (i) =>
      at(
        [190 + i * 215, 720],
        1.15,
        line('M-100 -210 H-66 L-40 -60 H90', '#c2410c', 10) +
          shape('M-62 -180 H110 L92 -84 H-44z', '#94a3b8') +
          times(6, (k) => line(`M${-46 + k * 25} -176 L${-34 + k * 21} -88`, '#e2e8f0', 4)) +
          disc(-26, -20, 17, '#2b2d42') +
          disc(78, -20, 17, '#2b2d42'),
      ),
    ) +
    (t % 2 ? person(1080, 760, 340, c, { pose: 'hold' }) : ''),
  // A cone is 66 wide at its foot and its band 44, so the band starts 11 further right to be
  // centred.
  chantier: (c, t) =>
    sky(hour(t, 'day', 'grey')) +
    cloud(900, 120) +
    box(120, 250, 700, 450, '#e9dccb') +
    shape('M80 260 L470 100 L860 260z', '#8c5a45') +
    pane(230, 350, 150, 150) +
    pane(540, 350, 150, 150) +
    box(0, 700, 1200, 100, '#b9bfc4') +
    ladder(850, 710, 470) +
    person(1040, 740, 380, c, { pose: 'hold', apron: false, shirt: '#f97316' }) +
    times(
      4,
      (i) => shape(`M${120 + i * 130} 740 l24 -76 h18 l24 76z`, '#f97316') + box(131 + i * 130, 694, 44, 14, '#fff'),
    ),
}

/**
 * Paints the shop front shared by `equipe` and `boutique`, which add people or flowers in front.
 * Wall, windows and door all end at 630, where the paving starts, so that height must change
 * everywhere at once. The door and windows follow the facade, or it would hide them, and each
 * group of four pots stands within the width of its window.
 */
function facadeScene(chance: Chance, turn: number) {
  return (
    sky(hour(turn, 'day', 'dawn', 'dusk')) +
    cloud(170, 110) +
    hills(520, 60, '#a7cfa8', turn) +
    paving(630) +
    facade(150, 900, ['#f3e7da', '#e7ded2', '#f6dfd3'][turn % 3], 'ORIVAL') +
    awning(180, 360, 360, '#0f8a5f') +
    awning(660, 360, 360, '#0f8a5f') +
    box(190, 420, 340, 210, '#cfeaf6', 4) +
    box(670, 420, 340, 210, '#cfeaf6', 4) +
    box(556, 390, 88, 240, '#33415c', 4) +
    box(566, 400, 68, 230, '#bfe0ee') +
    times(4, (i) => pot(240 + i * 80, 630, 0.9, chance)) +
    times(4, (i) => pot(720 + i * 80, 630, 0.9, chance)) +
    tree(70, 690, 1.7) +
    tree(1130, 690, 1.7)
  )
}
