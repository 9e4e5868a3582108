import { isBlock } from './markup'

/** Whether the text begins a line anyway, so that its first line break isn't needed. */
function startsLine({ previousSibling, parentNode }: Text) {
  if (previousSibling) return previousSibling.nodeName === 'BR' || isBlock(previousSibling)
  return parentNode !== null && isBlock(parentNode)
}

/** Shows the line breaks of a text, except those that only lay out the markup. */
export function breakLines(node: Text) {
  const text = startsLine(node) ? node.data.replace(/^\s*[\r\n]/, '') : node.data
  const lines = text.split(/\r\n|\n\r|\r|\n/)
  if (lines.length > 1)
    node.replaceWith(...lines.flatMap((line, index) => (index ? [document.createElement('br'), line] : [line])))
}
