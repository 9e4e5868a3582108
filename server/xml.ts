/**
 * The elements with one of the names, such as "a:p" or "text:[ph]", of which none lies within another. Each end is
 * looked for once, whatever a file leaves open.
 */
export function* readElements(xml: string, names: string) {
  const opening = new RegExp(`<(${names})(\\s[^<>]*?)?(/?)>`, 'g')
  for (let found = opening.exec(xml); found; found = opening.exec(xml)) {
    const [, name, attributes = '', isEmpty] = found
    const start = opening.lastIndex
    const closing = new RegExp(`</${name}\\s*>`, 'g')
    closing.lastIndex = start
    const end = isEmpty ? start : closing.exec(xml)?.index
    if (end === undefined) return
    yield { attributes, content: xml.slice(start, end) }
    opening.lastIndex = end
  }
}
