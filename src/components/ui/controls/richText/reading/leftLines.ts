import { Delta } from 'quill/core'

const align = 'left'
const isLeft = (element: HTMLElement) =>
  /^left$/i.test(element.getAttribute('align') ?? '') ||
  /text-align:\s*(?:left|start)/i.test(element.getAttribute('style') ?? '')

/** Lines on the left are those without a format, so within a box in the middle the library would read them as centred. */
export const markLeft = (node: Node, delta: Delta) =>
  isLeft(node as HTMLElement)
    ? new Delta(delta.ops.map((op) => ({ ...op, attributes: { align, ...op.attributes } })))
    : delta

/** Once all boxes are read. */
export const unmarkLeft = ({ ops }: Delta) =>
  new Delta(
    ops.map((op) => {
      if (op.attributes?.align !== align) return op
      const { align: _, ...attributes } = op.attributes
      return Object.keys(attributes).length ? { ...op, attributes } : { insert: op.insert }
    }),
  )
