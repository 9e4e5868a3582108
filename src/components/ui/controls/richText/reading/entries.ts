import type { Delta } from 'quill/core'
import { isBlock, isText } from '@/presentation/html/markup'
import { NewLine } from '@/components/ui/controls/richText/formats'
import { hasBreak } from '@/components/ui/controls/richText/typing/putLines'

const isBlank = (node: Node) => isText(node) && !/[^ \t\r\n\f]/.test(node.data)
const isBox = (node?: Node | null) => /^(?:P|DIV)$/.test(node?.nodeName ?? '')

function skipBlanks(node: Node) {
  let next = node.nextSibling
  while (next && isBlank(next)) next = next.nextSibling
  return next
}

/** The library overlooks that a list begins behind a bold word, a picture or a mention. */
export function endLine(node: Node, delta: Delta) {
  const next = isBlock(node) || !delta.length() || hasBreak(delta) ? null : skipBlanks(node)
  return next && isBlock(next) ? delta.insert('\n') : delta
}

/** What stands behind a node in the same line of an entry. */
export function findNext(node: Node): Node | undefined {
  const next = skipBlanks(node)
  if (next) return isBlock(next) ? undefined : next
  const around = node.parentNode
  return around && !isBlock(around) ? findNext(around) : undefined
}

/** To the editor, an entry of a list is one line: it keeps the breaks within it as signs. */
export function joinEntries(page: ParentNode) {
  for (const box of page.querySelectorAll('li > :is(p, div) + :is(p, div):not(.kept)')) {
    let before = box.previousSibling!
    while (isBlank(before)) before = before.previousSibling!
    if (!isBox(before) || [before, box].some((each) => [...each.childNodes].some(isBlock))) continue
    before.appendChild(NewLine.create())
    ;(before as Element).append(...box.childNodes)
    box.remove()
  }
  for (const end of page.querySelectorAll('li br')) {
    if (!findNext(end) || end.closest('.kept')) continue
    // The page shows no blank that begins a line.
    const next = end.nextSibling
    if (next && isText(next)) next.data = next.data.replace(/^[ \t\r\n\f]+/, '')
    end.replaceWith(NewLine.create())
  }
}
