const blocks = new Set(
  `ADDRESS ARTICLE ASIDE BLOCKQUOTE CAPTION CENTER DD DETAILS DIV DL DT FIGCAPTION FIGURE FOOTER H1 H2 H3 H4 H5 H6
  HEADER HR LI MAIN NAV OL P PRE SECTION SUMMARY TABLE TBODY TD TFOOT TH THEAD TR UL`.split(/\s+/),
)

// In "a <b" or "Ana <ana@example.org>", the browser would read a tag and the words would disappear.
const looseBracket = /<(?![!?]|\/?([a-z]\w*:)?[a-z][\w-]*([\s/]("[^"]*"|'[^']*'|[^"'<>])*)?>)/gi

/** Parses HTML without loading its pictures or running its scripts. */
export function parse(html: string) {
  const template = document.createElement('template')
  template.innerHTML = html.replace(looseBracket, '&lt;')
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
