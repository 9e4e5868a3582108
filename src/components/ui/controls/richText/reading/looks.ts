import { Delta } from 'quill/core'

/** What browsers make of elements that the editor has no format for, as styles that it reads. */
const looks = {
  mark: 'background-color: yellow',
  del: 'text-decoration: line-through',
  ins: 'text-decoration: underline',
  small: 'font-size: smaller',
  big: 'font-size: larger',
  'address, cite, dfn, var': 'font-style: italic',
}
const sizes = ['x-small', 'small', 'medium', 'large', 'x-large', 'xx-large', 'xxx-large']

function describeFont(font: Element) {
  const [color, face, size = ''] = ['color', 'face', 'size'].map((name) => font.getAttribute(name)?.trim())
  const index = Number(size) + (/^[+-]/.test(size) ? 2 : -1)
  return [
    color && `color: ${/^[\da-f]{6}$/i.test(color) ? '#' : ''}${color}`,
    face && `font-family: ${face}`,
    size && `font-size: ${sizes[Math.min(Math.max(index, 0), 6)] ?? ''}`,
  ]
    .filter(Boolean)
    .join('; ')
}

/** Gives the elements of a text from elsewhere the look that they have for its readers. What has a style keeps it. */
export function giveLooks(page: ParentNode) {
  function give(selector: string, describe: (element: Element) => string) {
    for (const element of page.querySelectorAll(selector))
      if (!element.closest('.kept'))
        element.setAttribute('style', `${describe(element)}; ${element.getAttribute('style') ?? ''}`)
  }
  for (const [selector, style] of Object.entries(looks)) give(selector, () => style)
  give('font', describeFont)
  give('img:is([align="left" i], [align="right" i])', (picture) => `float: ${picture.getAttribute('align')}`)
  give('[align]:not(img)', (element) => `text-align: ${element.getAttribute('align')}`)
  page.querySelectorAll('.ql-direction-rtl').forEach((line) => line.setAttribute('dir', 'rtl'))
  page.querySelectorAll('code, kbd, samp, tt').forEach(({ classList }) => classList.add('ql-font-monospace'))
}

/** To the editor's library, this element holds no lines. */
export function centerLines(_center: Node, { ops }: Delta) {
  const last = ops.at(-1)?.insert
  const lines = typeof last === 'string' && !last.endsWith('\n') ? [...ops, { insert: '\n' }] : ops
  return new Delta(lines.map((op) => ({ ...op, attributes: { align: 'center', ...op.attributes } })))
}
