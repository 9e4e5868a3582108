import { untangle } from '@/core/untangle'

const blocks = new Set(
  `ADDRESS ARTICLE ASIDE BLOCKQUOTE CAPTION CENTER DD DETAILS DIV DL DT FIGCAPTION FIGURE FOOTER H1 H2 H3 H4 H5 H6
  HEADER HR LI MAIN NAV OL P PRE SECTION SUMMARY TABLE TBODY TD TFOOT TH THEAD TR UL`.split(/\s+/),
)

/** "<", and what the browser would read as the rest of a tag: a name, and all up to ">". */
const bracket = /<(?![!?])(\/?((?:[a-z]\w*:)?[a-z][\w-]*)((?:[\s/](?:"[^"]*"|'[^']*'|[^"'<>])*)?)>)?/gi
/** Attributes without a value. */
const flags = /^(controls|hidden|download|loop|muted|open|reversed|checked|disabled|nowrap|noshade|compact)$/i

/** Word's own elements have a colon in their names; nobody types those. */
const isElement = (name: string) =>
  name.includes(':') || !(document.createElement(name) instanceof HTMLUnknownElement || name.includes('-'))

const isTag = (name: string, attributes: string) =>
  /\w(=\S|\s*=\s*["'])/.test(attributes) ||
  (isElement(name) && attributes.split(/[\s/]+/).every((word) => !word || flags.test(word)))

/** In "a <b", "x <y et z> w" or "Ana <ana@example.org>" the browser would read a tag, and the words would disappear. */
const keepBrackets = (text: string) =>
  /<(svg|math)\b/i.test(text)
    ? text
    : text.replace(bracket, (found, tag: string | undefined, name: string, attributes: string) =>
        tag && isTag(name, attributes) ? found : `&lt;${found.slice(1)}`,
      )

/** Cleaning an element takes a time that grows with the square of its attributes. Nobody needs so many. */
function dropAttributes(element: Element) {
  if (element.attributes.length < 100) return
  const bare = document.createElement(element.localName)
  while (element.firstChild) bare.append(element.firstChild)
  element.replaceWith(bare)
}

/** What comes before the 20,000th tag. Reading more at once would hold up the page. */
export function getFirstPages(html: string) {
  let end = -1
  for (let count = 0; count < 20_000; count++) {
    end = html.indexOf('<', end + 1)
    if (end < 0) return html
  }
  return html.slice(0, end)
}

/** Parses HTML without loading its pictures or running its scripts. */
export function parse(html: string) {
  const template = document.createElement('template')
  template.innerHTML = untangle(keepBrackets(html))
  template.content.querySelectorAll('*').forEach(dropAttributes)
  return template
}

/** A tree as HTML. Written in a template: in an element of the page, pictures would load and handlers run. */
export function toMarkup(content: DocumentFragment) {
  const template = document.createElement('template')
  template.content.append(content)
  return template.innerHTML
}

export const isText = (node: Node): node is Text => node.nodeType === Node.TEXT_NODE

/** Whether the element starts a new line or, like a table cell, a separate text. */
export const isBlock = (node: Node) => blocks.has(node.nodeName)

/** Every text below a node, in reading order; the list stays valid while the tree changes. */
export function getTexts(root: Node) {
  const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT)
  const texts: Text[] = []
  while (walker.nextNode()) texts.push(walker.currentNode as Text)
  return texts
}
