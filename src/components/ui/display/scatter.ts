export interface Scatter {
  /** Pixels from the middle, to which each shape adds a random part of the range. */
  radius: number
  count: number
  randomRangeMinus: number
  randomRangeMax: number
  colors?: string[]
}

const kinds = ['plus', 'circle', 'square', 'disc', 'frame']
const partyColors = ['#FAC700', '#F6513B', '#30CCD6', '#B4C8D6', '#FFFFFF']

const drawNumber = (from: number, to: number) =>
  Math.ceil(from) + Math.floor(Math.random() * (Math.floor(to) - Math.ceil(from)))

/** Shapes all around the middle of a box, at equal angles. */
export const scatter = (
  { radius, count, randomRangeMinus, randomRangeMax, colors = partyColors }: Scatter,
  width: number,
  height: number,
) =>
  Array.from({ length: count }, (_, index) => {
    const angle = (2 * Math.PI * index) / count
    const distance = radius + drawNumber(randomRangeMinus, randomRangeMax)
    return {
      kind: kinds[index % kinds.length],
      x: width / 2 + distance * Math.cos(angle) - 5,
      y: height / 2 + distance * Math.sin(angle) - 5,
      color: colors[index % colors.length],
      delay: `.${drawNumber(25, 85)}s`,
    }
  })
