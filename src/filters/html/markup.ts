const blocks = new Set(
  `ADDRESS ARTICLE ASIDE BLOCKQUOTE CAPTION CENTER DD DETAILS DIV DL DT FIGCAPTION FIGURE FOOTER H1 H2 H3 H4 H5 H6
  HEADER HR LI MAIN NAV OL P PRE SECTION SUMMARY TABLE TBODY TD TFOOT TH THEAD TR UL`.split(/\s+/),
)

// "a <b", "Ana <ana@example.org>": the browser would take these for tags, and the words in them would be gone.
const looseBracket = /<(?![!?]|\/?([a-z]\w*:)?[a-z][\w-]*([\s/]("[^"]*"|'[^']*'|[^"'<>])*)?>)/gi

/** Markup as a tree that loads and runs nothing. */
export function parse(html: string) {
  const template = document.createElement('template')
  template.innerHTML = html.replace(looseBracket, '&lt;')
  return template
}

/** A tree as markup. In an element of the page itself, its pictures would load and its handlers run. */
export function toMarkup(content: DocumentFragment) {
  const template = document.createElement('template')
  template.content.append(content)
  return template.innerHTML
}

export const isText = (node: Node): node is Text => node.nodeType === Node.TEXT_NODE

/** A cell stands beside the one before it, yet its text is no continuation of that one's. */
export const isBlock = (node: Node) => blocks.has(node.nodeName)

/** Every text below a node, in reading order; the list stays valid while the tree changes. */
export function getTexts(root: Node) {
  const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT)
  const texts: Text[] = []
  while (walker.nextNode()) texts.push(walker.currentNode as Text)
  return texts
}
