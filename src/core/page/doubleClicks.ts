import { toRaw } from 'vue'

/** Sooner than this, nobody has seen what the first click has done, in ms. */
const reaction = 350

/** Of the page: when somebody last pressed anything. */
let pressedAt = -Infinity
/** Of the page: whether that came so soon after another that it may be a double click, or Enter being held. */
let isQuick = false
addEventListener(
  'mousedown',
  ({ detail, timeStamp }) => {
    // Some phones count every tap as a first one.
    isQuick = timeStamp - pressedAt < reaction && (detail > 1 || matchMedia('(pointer: coarse)').matches)
    pressedAt = timeStamp
  },
  true,
)
addEventListener('keydown', ({ key, repeat }) => (isQuick = repeat && key !== ' '), true)

/** Whether this press may be the second half of a double click. */
export const isDoubled = () => isQuick

/** Of the page: what was pressed last. */
let last: unknown[] = []

/** Whether a press on this is the second half of a double click, which means the same thing once. */
export function isSecondClick(record: object, name: string) {
  const press = [toRaw(record), name]
  const isIt = isQuick && press.every((each, index) => each === last[index])
  last = press
  isQuick = false // what follows from the first click still counts
  return isIt
}
