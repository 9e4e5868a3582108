/** A tree as HTML. Written in a template: in an element of the page, pictures would load and handlers run. */
export function toMarkup(content: DocumentFragment) {
  const template = document.createElement('template')
  template.content.append(content)
  return template.innerHTML
}
