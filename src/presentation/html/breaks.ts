import { isBlock } from './markup'

/** Whether the text begins a line anyway, so that its first line break isn't needed. */
function startsLine({ previousSibling, parentNode }: Text) {
  if (previousSibling) return /^(BR|COLGROUP)$/.test(previousSibling.nodeName) || isBlock(previousSibling)
  return parentNode !== null && isBlock(parentNode)
}

/** Shows the line breaks of a text, except those that only lay out the markup, and at most so many lines. */
export function breakLines(node: Text, most?: number) {
  const text = startsLine(node) ? node.data.replace(/^\s*[\r\n]/, '') : node.data
  const lines = text.split(/\r\n|\n\r|\r|\n/, most)
  if (lines.length < 2) return
  const parts = document.createDocumentFragment()
  lines.forEach((line, index) => {
    if (index) parts.append(document.createElement('br'))
    parts.append(line)
  })
  node.replaceWith(parts)
}
