import { lighten } from './burdens'
import { fitWidth } from './styles'

/** Before an element loses what it may not keep. */
export function prepare(element: Element) {
  // Under its own name, a place that links of its text lead to could stand for something of the page.
  const place = element.attributes.getNamedItem('id') ?? element.attributes.getNamedItem('name')
  if (place?.value && element instanceof HTMLElement) element.dataset.place = place.value
  if (!(element instanceof HTMLTableElement)) return
  lighten(element)
  const width = parseInt(element.width)
  if (width && !element.width.endsWith('%') && !element.style.width) element.style.width = fitWidth(`${width}px`)
}
