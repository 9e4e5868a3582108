import { lighten } from './burdens'
import { fitWidth } from './styles'

/** A picture that gets less width than it asks for is less high, too. */
function keepProportions({ style }: HTMLElement) {
  const [width, height] = [style.width, style.height].map((length) => /^(?:min\()?([\d.]+)px/.exec(length)?.[1])
  if (width && height) style.cssText += `; height: auto; aspect-ratio: ${width} / ${height}`
}

/** Before an element loses what it may not keep. */
export function prepare(element: Element) {
  // Under its own name, an anchor that links of its text lead to could stand for something of the page.
  const anchor = element.attributes.getNamedItem('id') ?? element.attributes.getNamedItem('name')
  if (anchor?.value && element instanceof HTMLElement) element.dataset.anchor = anchor.value
  if (element instanceof HTMLImageElement) keepProportions(element)
  if (!(element instanceof HTMLTableElement)) return
  lighten(element)
  const width = parseInt(element.width)
  if (width && !element.width.endsWith('%') && !element.style.width) element.style.width = fitWidth(`${width}px`)
}
