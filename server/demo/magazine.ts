import { readFileSync } from 'node:fs'
import { join } from 'node:path'

/**
 * The format of texts/magazine.txt, which holds the articles of the demo's blog. "== fr serre" starts an article, with
 * its title on the next line. Its blocks are separated by blank lines:
 *
 *     ## a heading       > a quotation       - an entry of a list
 *     @serre words       a picture by its subject, and its caption
 *     [col-2]            a shortcode for columns
 */
interface MagazineText {
  name: string
  locale: string
  title: string
  blocks: string[]
}

export function readMagazine(): MagazineText[] {
  const text = readFileSync(join(import.meta.dirname, 'texts', 'magazine.txt'), 'utf8')
  return text
    .split(/^== /m)
    .filter(Boolean)
    .map((article) => {
      const [head, title, ...lines] = article.trim().split('\n')
      const [locale, name] = head.split(' ')
      return { name, locale, title, blocks: lines.join('\n').trim().split(/\n\n+/) }
    })
}

/** Puts non-breaking spaces before French punctuation marks. */
const bindMarks = (text: string) => text.replace(/ ([?!:;»%])/g, '\u00a0$1').replace(/« /g, '«\u00a0')
const toMarkup = (text: string) => bindMarks(text).replace(/\*\*(.+?)\*\*/g, '<strong>$1</strong>')

/** The HTML as the article editor writes it. `toAddress` returns the address of a picture by its subject. */
export function toArticle(blocks: string[], toAddress: (subject: string) => string) {
  const write = (line: string) => {
    const [, mark, rest] = line.match(/^(##|>|-|@\w{1,40})? ?(.*)$/)!
    if (mark === '##') return `<h2>${toMarkup(rest)}</h2>`
    if (mark === '>') return `<blockquote>${toMarkup(rest)}</blockquote>`
    if (mark === '-') return `<li data-list="bullet">${toMarkup(rest)}</li>`
    if (mark) return `<p><img src="${toAddress(mark.slice(1))}" alt="${bindMarks(rest)}"></p>`
    return `<p>${toMarkup(rest)}</p>`
  }
  return blocks
    .map((block) => {
      const written = block.split('\n').map(write).join('')
      return block.startsWith('- ') ? `<ol>${written}</ol>` : written
    })
    .join('')
}

export const toSlug = (title: string) =>
  title
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase()
    .replace(/œ/g, 'oe')
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '')
