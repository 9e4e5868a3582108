import type { WidgetConfig } from './settings/records'

interface Section {
  start: WidgetConfig
  /** The positions of its two markers in the list. */
  startIndex: number
  endIndex: number
  children: WidgetConfig[]
}

const isMarker = ({ type }: WidgetConfig) => type === 'section-start' || type === 'section-end'

/**
 * Finds the widgets between two markers. The first start belongs to the first end, and so on. Pairs in the wrong order
 * are ignored.
 */
export function findSections(items: WidgetConfig[]): Section[] {
  const placesOf = (type: string) => items.flatMap((item, index) => (item.type === type ? [index] : []))
  const [starts, ends] = [placesOf('section-start'), placesOf('section-end')]
  if (starts.length !== ends.length) return []
  return starts
    .map((startIndex, pair) => ({ startIndex, endIndex: ends[pair] }))
    .filter(({ startIndex, endIndex }) => startIndex < endIndex)
    .map(({ startIndex, endIndex }) => ({
      start: items[startIndex],
      startIndex,
      endIndex,
      children: items.slice(startIndex + 1, endIndex),
    }))
}

/**
 * The widgets that the page draws itself. Those within a section are drawn by the section. If there are no sections,
 * all markers are removed.
 */
export function getItemsWithoutSections(items: WidgetConfig[], sections: Section[]) {
  if (!sections.length) return items.filter((item) => !isMarker(item))
  const isInside = (index: number) =>
    sections.some(({ startIndex, endIndex }) => startIndex < index && index < endIndex)
  return items.filter((item, index) => item.type === 'section-start' || !(isMarker(item) || isInside(index)))
}

/** New sections have no ids yet. */
export const getSectionChildren = (sections: Section[], widget: WidgetConfig) =>
  sections.find(({ start }) => (widget.id ? start.id === widget.id : start === widget))?.children ?? []

const shares: Record<string, number> = { 'one-third': 1 / 3, 'one-half': 1 / 2, 'two-third': 2 / 3 }

/** Groups the widgets of a row into one slide. */
export function groupIntoSlides(items: WidgetConfig[], getSize: (item: WidgetConfig) => string | null) {
  const slides: WidgetConfig[][] = []
  let filled = 1
  for (const item of items) {
    if (filled > 0.999) {
      slides.push([])
      filled = 0
    }
    slides.at(-1)!.push(item)
    filled += shares[getSize(item) ?? ''] ?? 1
  }
  return slides
}
