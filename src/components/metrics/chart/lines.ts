import type { Series } from '@/services/metrics/levelSeries'

const dashes = [[], [9, 5], [2, 4], [10, 4, 2, 4]]

/** Lines differ in more than their colour: in their dashes, and every second four in their points. */
export const getLook = (position: number) => ({
  dash: dashes[position % dashes.length],
  hasPoints: Math.floor(position / dashes.length) % 2 === 1,
})

export const getName = ({ name, label }: Series) => name ?? label
