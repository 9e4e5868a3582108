/*
 * Draws avatars as SVG text, either a face put together from fixed parts or a coloured square with
 * initials. A face starts from one number, which is mixed and then used up piece by piece, each
 * draw choosing one part. Nothing is stored or random, so a picture can be drawn again at any time
 * from its number. That also means that changing the length of a list, the range of a draw or the
 * order of the draws changes existing faces.
 */
import { html } from '../html'

const skins = ['#f7d7c0', '#efc1a0', '#e0a67e', '#c68a60', '#9c6540', '#6f4630']
/** Hair colours for the skin colour at the same position, and how they change with age. */
const hairs = [
  ['#c9a15c', '#8a5a33', '#3a2a22', '#b5532a'],
  ['#6b4327', '#2e2320', '#a9713a', '#4a3222'],
  ['#2b211c', '#4a3222', '#6b4327', '#1f1a18'],
  ['#1f1a18', '#2e2320', '#3a2a22', '#4a3222'],
  ['#1f1a18', '#171413', '#2b211c', '#3a2a22'],
  ['#171413', '#1f1a18', '#241d1a', '#2b211c'],
]
/**
 * Three colours meet a draw of four values, so the first is twice as likely as each of the others:
 * pick turns 3 back into 0.
 */
const grey = ['#9b9793', '#c4c0bb', '#7b7672']
const clothes = ['#2f5bd7', '#0f8a5f', '#c2410c', '#7a3fb0', '#31506b', '#a33b5f', '#e0a030', '#4b5563', '#0e7490']
const grounds = ['#dfe8fb', '#dcefe6', '#fbe6d8', '#ece1f5', '#e3e9ee', '#f7e0e7', '#fdf1d3', '#d9f0f2']

/** For each hairstyle: the part behind the head, and the part over the forehead. */
const womensHair: [behind: string, before: string][] = [
  [
    '<path d="M27 48c0-32 46-32 46 0v34q-23 8-46 0z"/>',
    '<path d="M32 45c0-26 36-26 36 0-5-10-13-14-22-15-5 5-9 9-14 15z"/>',
  ],
  ['<circle cx="50" cy="17" r="10"/>', '<path d="M32 45c-2-28 38-28 36 0-4-11-12-14-18-14s-14 3-18 14z"/>'],
  [
    '<path d="M27 47c0-31 46-31 46 0 1 8 0 14-3 19H30c-3-5-4-11-3-19z"/>',
    '<path d="M32 46v-6c3-20 33-20 36 0v6c-2-4-3-7-4-10H36c-1 3-2 6-4 10z"/>',
  ],
  [
    '<path d="M58 23c24 1 27 31 18 49-5-2-8-7-9-13z"/>',
    '<path d="M32 46c-2-28 38-29 36 0-6-6-10-11-12-16-6 6-15 9-24 16z"/>',
  ],
  [
    '<g><circle cx="32" cy="34" r="11"/><circle cx="68" cy="34" r="11"/><circle cx="50" cy="24" r="14"/><circle cx="27" cy="48" r="10"/><circle cx="73" cy="48" r="10"/><circle cx="30" cy="61" r="8"/><circle cx="70" cy="61" r="8"/></g>',
    '<path d="M33 42c0-20 34-20 34 0-6-7-28-7-34 0z"/>',
  ],
  [
    '<path d="M28 50c-2-34 46-34 44 0l5 26q-8 4-12-2V50H35v24q-4 6-12 2z"/>',
    '<path d="M31 47c1-27 37-27 38 0-6-4-15-9-19-17-4 8-13 13-19 17z"/>',
  ],
  ['', '<path d="M31 48c-4-32 42-34 39-2-3-3-4-7-5-11-10 2-20 1-28-3-1 6-3 11-6 16z"/>'],
]
const mensHair: [behind: string, before: string][] = [
  ['', '<path d="M32 44c-2-28 38-28 36 0-4-12-12-14-18-14s-14 2-18 14z"/>'],
  ['', '<path d="M31 45c-3-27 30-33 37-14 2 4 1 9 0 14-2-5-3-8-5-11-9 1-19 0-26-4-2 5-4 9-6 15z"/>'],
  ['', '<path d="M33 40c1-18 33-18 34 0-5-6-12-8-17-8s-12 2-17 8z"/>'],
  ['', '<path d="M32 50c-2-4-2-9 0-13 1 3 2 7 2 10zM68 50c2-4 2-9 0-13-1 3-2 7-2 10z"/>'],
  ['<path d="M29 46c0-29 42-29 42 0v14H29z"/>', '<path d="M32 44c-1-25 37-25 36 0-5-6-9-9-11-14-6 6-15 9-25 14z"/>'],
  [
    '',
    '<g><circle cx="37" cy="31" r="7"/><circle cx="45" cy="26" r="8"/><circle cx="55" cy="26" r="8"/><circle cx="63" cy="31" r="7"/><circle cx="33" cy="38" r="4"/><circle cx="67" cy="38" r="4"/></g>',
  ],
  ['', '<path d="M32 43c-1-12 4-20 12-22 11-5 25 2 24 22-2-4-4-8-6-10-9 2-14-1-18-4-4 4-9 8-12 14z"/>'],
]
/**
 * Fewer entries than the draw has values: three out of seven results give a man a beard, the other
 * four find nothing and leave him without. Glasses work the same way, with two out of seven.
 */
const beards = [
  '<path d="M33 48c0 30 34 30 34 0-2 8-6 10-10 9-4-2-10-2-14 0-4 1-8-1-10-9z"/>',
  '<path d="M41 56q9-6 18 0-4 2-9 1-5 1-9-1z"/>',
  '<path d="M42 60q8-3 16 0-1 9-8 9t-8-9z"/>',
]
const glasses = [
  '<g fill="none" stroke="#2b2d42" stroke-width="1.5"><circle cx="42.5" cy="46" r="5.5"/><circle cx="57.5" cy="46" r="5.5"/><path d="M48 45q2-1.5 4 0"/></g>',
  '<g fill="none" stroke="#8a3b2f" stroke-width="1.7"><rect x="36.5" y="41.5" width="11.5" height="8.5" rx="2.5"/><rect x="52" y="41.5" width="11.5" height="8.5" rx="2.5"/><path d="M48 44h4"/></g>',
]
const mouths = [
  '<path d="M43.5 56.500c3 3.5 10 3.5 13 0"/>',
  '<path d="M43 56c3 6 11 6 14 0z" fill="#fff"/>',
  '<path d="M45 57.500c3 1.5 7 1.5 10-.5"/>',
]
/**
 * Read directly with a draw of four, without pick's wrapping. With fewer than four entries, the
 * word undefined would end up in the drawing.
 */
const collars = [
  '', // a jumper
  '<path d="M40 72l10 12 10-12 4 3-8 15-6-6-6 6-8-15z" fill="#fff"/>',
  '<path d="M38 73q12 16 24 0l-3-2q-9 9-18 0z" fill="#fff" opacity=".55"/>',
  '<path d="M34 74l4-2v12h24V72l4 2v26H34z" fill="#0b6b4b"/>',
]

/**
 * Wraps round at the end of the list, so any whole number from zero up is a valid seed. An empty
 * list or a negative seed can give undefined.
 */
const pick = <T>(list: T[], seed: number) => list[seed % list.length]

/**
 * Draws a head and shoulders. The same number always gives the same face, and the first few thousand faces are all
 * different.
 */
export function drawPortrait(seed: number, feminine: boolean) {
  // Mixes the number, so that neighbouring numbers give very different faces.
  let rest = Math.imul(seed + 7, 2654435761) >>> 0
  // Takes the next choice off the number like a digit in a changing base: with 47 left, next(10)
  // returns 7 and leaves 4 for the following draw. The draws for a man multiply to about 26.7
  // million combinations, well below the 32 bits available, so the last ones still vary. Further
  // draws use up that reserve.
  const next = (count: number) => {
    const value = rest % count
    rest = Math.floor(rest / count)
    return value
  }
  // The repeated entries are weights: the first two tones come up three times in ten each, the
  // other four once in ten. The tone also selects the row of hair colours.
  const tone = [0, 0, 0, 1, 1, 1, 2, 3, 4, 5][next(10)]
  const skin = skins[tone]
  // One value in six gives grey hair. Both branches draw exactly once more, which keeps the later
  // draws in step.
  const hair = next(6) ? hairs[tone][next(4)] : pick(grey, next(4))
  const [behind, before] = pick(feminine ? womensHair : mensHair, next(7))
  // No draw is made for women, so from here on the same number reads different digits for a woman
  // than for a man.
  const beard = feminine ? '' : (beards[next(7)] ?? '')
  const worn = glasses[next(7)] ?? ''
  // Later shapes cover earlier ones: back hair, shoulders, neck, collar, face, then beard and
  // front hair, with the glasses last. The remaining draws happen inside the text from top to
  // bottom, so moving a line can change faces as well as layers. The background uses the unmixed
  // number, so neighbours in a list differ in colour.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">
<rect width="100" height="100" fill="${pick(grounds, seed)}"/>
<g fill="${hair}">${behind}</g>
<path d="M13 100c0-21 15-28 37-28s37 7 37 28z" fill="${pick(clothes, next(9))}"/>
<path d="M42 60h16v14c0 8-16 8-16 0z" fill="${skin}"/>
${collars[next(4)]}
<g fill="${skin}"><circle cx="32.5" cy="48" r="4"/><circle cx="67.5" cy="48" r="4"/><ellipse cx="50" cy="46" rx="${17 + next(3) / 2}" ry="21"/></g>
<g fill="${hair}">${beard}${before}</g>
<g fill="none" stroke="${hair}" stroke-width="1.8" stroke-linecap="round"><path d="M39 40.500q3.5-2.5 7-.5M54 40q3.5-2 7 .5"/></g>
<g fill="#2b211c"><circle cx="42.5" cy="46" r="1.9"/><circle cx="57.5" cy="46" r="1.9"/></g>
<path d="M50 48q2.5 4-.5 4.5" fill="none" stroke="#000" stroke-opacity=".25" stroke-width="1.5" stroke-linecap="round"/>
<g fill="none" stroke="#8c3f35" stroke-width="1.7" stroke-linecap="round" stroke-linejoin="round">${pick(mouths, next(3))}</g>
${worn}
</svg>`
}

/**
 * Without a given ground, the seed picks the colour, so it stays the same for that seed: 10 gives
 * the second of the nine clothes colours.
 */
export const drawInitials = (initials: string, seed: number, ground = pick(clothes, seed)) =>
  String(
    html`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">
      <rect width="100" height="100" fill="${ground}" />
      <text
        x="50"
        y="52"
        fill="#fff"
        font-family="sans-serif"
        font-size="40"
        font-weight="600"
        text-anchor="middle"
        dominant-baseline="middle"
      >
        ${initials}
      </text>
    </svg>`,
  )
