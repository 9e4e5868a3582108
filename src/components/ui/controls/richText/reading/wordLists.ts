/** A word processor writes each entry of a list as a paragraph, with its sign or number as words before the others. */
export const hasWordLists = (html: string) => /mso-list:|MsoListParagraph/i.test(html)

const getStyle = (element: Element) => element.getAttribute('style') ?? ''
/** Narrow blanks in a font of their own keep the sign apart from the words. */
const isGap = (element: Element) => /7(?:\.0)?pt/.test(getStyle(element)) && !element.textContent.trim()

/** Takes the sign of an entry out of it. Without one, a paragraph goes on with the entry before it. */
function takeSign(entry: Element) {
  const end = entry.querySelector('[style*="mso-list" i]') ?? [...entry.querySelectorAll('span')].find(isGap)
  if (!end) return
  const range = entry.ownerDocument.createRange()
  range.setStart(entry, 0)
  range.setEndAfter(end)
  const sign = `${range}`.trim()
  if (!sign || sign.length > 8) return
  range.deleteContents()
  return sign
}

const isNumber = (sign: string) => /^\(?(?:\d{1,3}|[a-z]{1,5})[.)]/i.test(sign)

/** Where nothing else tells the level, it has an indent of 36 points. */
function getLevel(entry: HTMLElement) {
  const [, level] = /mso-list:[^;]*\blevel(\d)/i.exec(getStyle(entry)) ?? []
  return Number(level ?? Math.max(1, Math.round(parseFloat(entry.style.marginLeft) / 36) || 1)) - 1
}

export const hasStarts = (html: string) => /<ol\b[^<>]*\sstart=/i.test(html)

/** A list that a paragraph has parted goes on from its number. */
export function readStarts(page: Document) {
  for (const list of page.querySelectorAll<HTMLOListElement>('ol[start]:not(li *)')) {
    const entry = list.querySelector('li')
    if (entry && list.start > 1) entry.dataset.countsFrom = `${list.start}`
  }
}

/** Makes lists of such paragraphs. A numbered one goes on from where it stood. */
export function readWordLists(page: Document) {
  let list: Element | undefined
  let isCounted = false
  for (const entry of page.querySelectorAll<HTMLElement>('[style*="mso-list" i], [class*="MsoListParagraph"]')) {
    const sign = /^(?:P|DIV)$/.test(entry.nodeName) ? takeSign(entry) : undefined
    if (!sign) {
      // Such as a heading, whose number is one of its words.
      entry.setAttribute('style', getStyle(entry).replace(/mso-list:[^;]*;?/gi, ''))
      continue
    }
    const level = getLevel(entry)
    if (!list || entry.previousElementSibling !== list) {
      list = page.createElement('ul')
      entry.before(list)
      isCounted = false
    }
    const item = page.createElement('li')
    item.dataset.list = isNumber(sign) ? 'ordered' : 'bullet'
    if (level) item.className = `ql-indent-${Math.min(level, 5)}`
    else {
      const number = parseInt(sign.replace('(', ''))
      if (!isCounted && number > 1) item.dataset.countsFrom = `${number}`
      isCounted = isNumber(sign)
    }
    item.append(...entry.childNodes)
    list.append(item)
    entry.remove()
  }
}
