import type { Badge } from '@/core/user/records'
import { readColor } from '@/components/ui/controls/readColor'

const round = (value: number) => Math.round(value * 100) / 100

/** An eight-pointed star around the middle of the 87 × 87 drawing, its corners rounded. */
function drawStar() {
  // The rounding draws the corners in, to radius 40.8 outside and 32.5 inside.
  const corners = Array.from({ length: 16 }, (_, index) => {
    const radius = index % 2 ? 31.5 : 42.5
    const angle = (index * Math.PI) / 8
    return [43.5 + radius * Math.sin(angle), 43.5 - radius * Math.cos(angle)]
  })
  const between = ([x, y]: number[], [otherX, otherY]: number[]) =>
    `${round(x + (otherX - x) / 4)} ${round(y + (otherY - y) / 4)}`
  const curves = corners.map((corner, index) => {
    const before = corners.at(index - 1)!
    const after = corners[(index + 1) % corners.length]
    return `${between(corner, before)}Q${round(corner[0])} ${round(corner[1])} ${between(corner, after)}`
  })
  return `M${curves.join('L')}Z`
}

export const outlines: Record<Badge['shape'], string> = {
  hexagon: 'm8.5 63.448v-40.378l35-20.184 35 20.184v40.378l-35 20.65-35-20.65z',
  octagram: drawStar(),
}

/** Of the page: the parts of each colour. */
const channelsOf = new Map<string, number[] | null>()

/** Remembered, because a colour is read by painting it, which takes a while. */
function getChannels(color: string) {
  if (!channelsOf.has(color)) {
    const channels = readColor(color)
    channelsOf.set(color, channels)
    if (!channels) console.error('Not a valid color')
  }
  return channelsOf.get(color)
}

/** The gradient's two ends and the outline. */
export function getBadgeColors(badgeColor = '') {
  const channels = getChannels(badgeColor)
  const start = channels ? badgeColor : '#8a93a6'
  const [red, green, blue] = channels ?? [0, 0, 0]
  const isLight = red * 0.299 + green * 0.587 + blue * 0.114 > 150
  return {
    start,
    end: `color-mix(in srgb, ${start} 85%, ${isLight ? 'black' : 'white'})`,
    outline: `color-mix(in srgb, ${start}, white)`,
  }
}
