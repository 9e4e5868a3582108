const skins = ['#f6d3bd', '#eebd9c', '#d99b74', '#b97a53', '#8a5638', '#6b4129']
const hairs = ['#2b211c', '#4a3222', '#7a4f2c', '#a9713a', '#c9a15c', '#6d6a6a']
const clothes = ['#2f5bd7', '#0f8a5f', '#c2410c', '#7a3fb0', '#31506b', '#a33b5f']
const grounds = ['#dfe8fb', '#dcefe6', '#fbe6d8', '#ece1f5', '#e3e9ee', '#f7e0e7']

const longHair = '<path d="M28 50c0-30 44-30 44 0v30H28z"/>'
const bun = '<circle cx="50" cy="17" r="9"/>'
const beard = '<path d="M34 52c2 22 30 22 32 0-4 8-28 8-32 0z"/>'

const pick = (list: string[], seed: number) => list[seed % list.length]

/** A drawn head and shoulders; the same number always gives the same face. */
export function drawPortrait(seed: number, feminine: boolean) {
  const mixed = Math.imul(seed + 7, 2654435761) >>> 8
  const skin = pick(skins, mixed)
  const hair = pick(hairs, mixed >> 3)
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">
<rect width="100" height="100" fill="${pick(grounds, seed)}"/>
<g fill="${hair}">${feminine ? (mixed & 64 ? bun : longHair) : ''}</g>
<path d="M14 100c0-22 16-28 36-28s36 6 36 28z" fill="${pick(clothes, mixed >> 5)}"/>
<path d="M42 60h16v14c0 8-16 8-16 0z" fill="${skin}"/>
<ellipse cx="50" cy="46" rx="17" ry="21" fill="${skin}"/>
<g fill="${hair}">${!feminine && mixed & 128 ? beard : ''}<path d="M32 44c-2-28 38-28 36 0-4-12-12-14-18-14s-14 2-18 14z"/></g>
<g fill="#2b211c"><circle cx="43" cy="46" r="1.8"/><circle cx="57" cy="46" r="1.8"/></g>
<path d="M44 56c3 3 9 3 12 0" fill="none" stroke="#8c3f35" stroke-width="1.8" stroke-linecap="round"/>
</svg>`
}

export function drawInitials(initials: string, seed: number, ground = pick(clothes, seed)) {
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">
<rect width="100" height="100" fill="${ground}"/>
<text x="50" y="52" fill="#fff" font-family="sans-serif" font-size="40" font-weight="600" text-anchor="middle" dominant-baseline="middle">${initials}</text>
</svg>`
}
