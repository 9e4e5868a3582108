import { isBlock, isText } from './markup'

export interface Limits {
  characters?: number
  /** For a preview: it has no sizes and colours of its own. */
  lines?: number
}

export const readMoreLimits = { characters: 280, lines: 15 }

export const omission = '…'
const media = ['IMG', 'HR', 'IFRAME', 'VIDEO', 'AUDIO']
let segmenter: Intl.Segmenter | undefined

/**
 * The last position up to `length` that splits no character. An emoji made of several parts counts as one character.
 */
export const findBorder = (text: string, length: number) =>
  (segmenter ??= new Intl.Segmenter()).segment(text).containing(length)?.index ?? text.length

/** Where a tree reaches its limits: a text with an offset, or the first node to leave out. */
function findEnd(root: Node, limits: Limits) {
  const { characters, lines } = { ...readMoreLimits, ...limits }
  let left = characters
  let line = 0
  let emptyLines = 0
  let isLineOpen = false

  function visit(node: Node): { node: Node; offset?: number } | undefined {
    const hasText = isText(node) && node.data.trim() !== ''
    if (isText(node) && !hasText && node.length > characters) return { node }
    if (hasText || media.includes(node.nodeName)) {
      if (!isLineOpen) line += 1 + emptyLines
      emptyLines = 0
      isLineOpen = true
      if (line > lines) return { node }
    }
    if (hasText) {
      if (node.length > left) return { node, offset: findBorder(node.data, left) }
      left -= node.length
    }
    if (node.nodeName === 'BR') {
      if (!isLineOpen && ++emptyLines > lines) return { node }
      isLineOpen = false
    }
    if (isBlock(node)) isLineOpen = false
    for (const child of node.childNodes) {
      const end = visit(child)
      if (end) return end
    }
    if (isBlock(node)) isLineOpen = false
  }

  return visit(root)
}

/** Adds the ellipsis after the last visible content and removes empty lines behind it. */
function markOmission(node: Node) {
  for (let last = node.lastChild; last; last = node.lastChild) {
    if (isText(last) && last.data.trim()) {
      last.data = last.data.trimEnd() + omission
      return true
    }
    if (media.includes(last.nodeName)) {
      node.appendChild(document.createTextNode(omission))
      return true
    }
    if (markOmission(last)) return true
    node.removeChild(last)
  }
  return false
}

/** Shortens a tree in place to so many characters of text and lines of writing. Returns whether it was longer. */
export function clipTree(root: Node, limits: Limits) {
  const end = findEnd(root, limits)
  if (!end) return false
  const rest = document.createRange()
  if (end.offset === undefined) rest.setStartBefore(end.node)
  else rest.setStart(end.node, end.offset)
  rest.setEnd(root, root.childNodes.length)
  rest.deleteContents()
  markOmission(root)
  return true
}
