import { Delta } from 'quill/core'
import type { Line } from './lines'
import { getTags, isList, isMark, type Box, type Slice } from './reading/split'

type Read = (slice: Slice) => Delta[]

export const isFrame = (box: Box) => !isMark(box) && !isList(box)

interface Given {
  isInMiddle: boolean
  color?: string
  background?: string
}

const given = new WeakMap<Box, Given>()

/** What lines have from the boxes around them, unless they say something else: they may stand in the middle, or be red. */
export function getGiven({ boxes }: Slice, read: Read): Given {
  const frames = boxes.filter(isFrame)
  const inner = frames.at(-1)
  if (!inner) return { isInMiddle: false }
  if (!given.has(inner)) {
    const { ops } = read({ source: 'a', boxes: frames })[0]
    given.set(inner, { ...ops[0].attributes, isInMiddle: Boolean(ops.at(-1)!.attributes?.align) })
  }
  return given.get(inner)!
}

/** On a coloured ground, words have its colours whether they say so or not. */
export function dropGround({ ops }: Delta, { color, background }: Given) {
  if (!background) return new Delta(ops)
  return ops.reduce((lines, { insert, attributes }) => {
    const own = { ...attributes }
    if (own.color === color) delete own.color
    if (own.background === background) delete own.background
    return lines.insert(insert!, own)
  }, new Delta())
}

const names = ['--ground', '--on-ground']

export function hideGround({ dataset, style }: HTMLElement) {
  delete dataset.ground
  names.forEach((name) => style.removeProperty(name))
}

/** Shows lines on the colour of the box in which readers find them, also those that have only come there. */
export function showGround(lines: Line[], home: Slice, read: Read) {
  const mayHave = /background|bgcolor/i.test(getTags(home.boxes))
  const { background = '', color = '' } = mayHave ? getGiven(home, read) : {}
  const colors = background ? [background, color] : ['', '']
  for (const { domNode } of lines) {
    const { style, dataset } = domNode as HTMLElement
    if (names.every((name, index) => style.getPropertyValue(name) === colors[index])) continue
    names.forEach((name, index) => style.setProperty(name, colors[index]))
    if (background) dataset.ground = ''
    else delete dataset.ground
  }
}
