import { breakLines } from '@/presentation/html/breaks'
import { getTexts, isBlock, toMarkup } from '@/presentation/html/markup'
import { read } from '@/presentation/html/read'

/** What the editor has no format for. */
const pieces = 'table, pre, hr, figure, dl, details, video, audio'

/** Whether a line is of so many pieces that the editor, which compares each with the others, would take minutes over it. */
function isHeavy(content: ParentNode) {
  let count = 0
  for (const element of content.querySelectorAll('*')) {
    count = isBlock(element) || element.matches('br:not(li *)') ? 0 : count + 1
    if (count > 2000) return true
  }
  return false
}

/** Some of a stored text as the editor reads it. What the editor can't write itself stays in one piece. */
export function toEditorForm(stored: string, isTyped = false) {
  const { content } = read(stored)
  // Elsewhere, the name of our pieces means something else.
  content.querySelectorAll('.kept, .new-line').forEach(({ classList }) => classList.remove('kept', 'new-line'))
  if (isTyped) getTexts(content).forEach((text) => breakLines(text))
  if (isHeavy(content)) return `<div class="kept">${toMarkup(content)}</div>`
  for (const line of content.querySelectorAll<HTMLElement>('[style]')) {
    if (!isBlock(line) || [...line.children].some(isBlock)) continue
    line.dataset.line = line.getAttribute('style')!
    line.style.textIndent = '' // the library writes a tab for it
  }
  for (const piece of content.querySelectorAll(pieces)) {
    if (piece.parentElement?.closest(pieces)) continue
    const frame = document.createElement('div')
    frame.className = 'kept'
    piece.replaceWith(frame)
    frame.append(piece)
  }
  return toMarkup(content)
}
