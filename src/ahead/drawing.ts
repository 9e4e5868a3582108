import { withoutHeaps } from '@/core/accents'
import { isFileAddress, parseAddress } from '@/core/fileAddress'

// For the scripts that draw a page's text before the client is there.

/** What the page has asked for already, by a part of its address. */
export const findAnswer = (path: string) =>
  [...(window.answersAhead ?? [])].find(([address]) => address.includes(path))?.[1]

export function create(tag: string, className: string, ...content: (Node | string)[]) {
  const element = document.createElement(tag)
  element.className = className
  element.append(...content)
  return element
}

const plain = new Set('P H1 H2 H3 H4 H5 H6 UL OL LI BLOCKQUOTE STRONG B EM I U S BR DIV SPAN'.split(' '))

/** Copies only elements that can do no harm, because the code that cleans texts loads with the client. */
export function copyPlain(source: Node, files: string): (Node | string)[] {
  return [...source.childNodes].flatMap((node) => {
    if (node.nodeType === Node.TEXT_NODE) return [withoutHeaps(node.textContent ?? '')]
    if (!(node instanceof HTMLElement)) return []
    if (node instanceof HTMLImageElement) return createPicture(node.getAttribute('src') ?? '', files, node.alt)
    if (node.tagName === 'A') return copyPlain(node, files)
    if (!plain.has(node.tagName)) return []
    const twin = create(node.tagName, /^(cols|col col-\d+|ql-[\w-]+)$/.test(node.className) ? node.className : '')
    if (node.dataset.list) twin.dataset.list = node.dataset.list
    twin.append(...copyPlain(node, files))
    return [twin]
  })
}

/** The platform's own pictures only. */
export function createPicture(address: string, files: string, alt = '') {
  const home = new URL(files, location.href)
  const url = parseAddress(address, home)
  if (url?.origin !== home.origin || !isFileAddress(url)) return []
  return [Object.assign(create('img', ''), { src: url.href, alt })]
}

/** Keeps the scroll position when the client draws the same text. */
export function handOver(element: HTMLElement, content: string) {
  let position = 0
  element.addEventListener('scroll', () => element.clientHeight && (position = element.scrollTop))
  const client = document.getElementById('app')!
  const observer = new MutationObserver(() => {
    const scroller = client.querySelector(content)?.closest('.scrollable')
    if (!scroller) return
    observer.disconnect()
    scroller.scrollTop = position
    element.replaceChildren()
  })
  observer.observe(client, { childList: true, subtree: true })
}
