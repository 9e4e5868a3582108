import type { WidgetConfig } from './widgets/records'

export interface Section {
  id?: number | null
  /** The places of its two markers in the list. */
  startIndex: number
  endIndex: number
  children: WidgetConfig[]
}

const isMarker = ({ type }: WidgetConfig) => type === 'section-start' || type === 'section-end'

/** The widgets between two markers. The n-th beginning belongs to the n-th end; a pair in the wrong order is none. */
export function findSections(items: WidgetConfig[]): Section[] {
  const placesOf = (type: string) => items.flatMap((item, index) => (item.type === type ? [index] : []))
  const [starts, ends] = [placesOf('section-start'), placesOf('section-end')]
  if (starts.length !== ends.length) return []
  return starts
    .map((startIndex, pair) => ({ startIndex, endIndex: ends[pair] }))
    .filter(({ startIndex, endIndex }) => startIndex < endIndex)
    .map(({ startIndex, endIndex }) => ({
      id: items[startIndex].id,
      startIndex,
      endIndex,
      children: items.slice(startIndex + 1, endIndex),
    }))
}

/** What a grid draws itself: its sections draw their own. Without any section all markers go. */
export function getItemsWithoutSections(items: WidgetConfig[], sections: Section[]) {
  if (!sections.length) return items.filter((item) => !isMarker(item))
  const isInside = (place: number) =>
    sections.some(({ startIndex, endIndex }) => startIndex < place && place < endIndex)
  return items.filter((item, index) => item.type === 'section-start' || !(isMarker(item) || isInside(index)))
}

export const getSectionChildren = (sections: Section[], id?: number | null) =>
  sections.find((section) => section.id === id)?.children

const shares: Record<string, number> = { 'one-third': 1 / 3, 'one-half': 1 / 2, 'two-third': 2 / 3 }

/** Widgets that stand side by side make one slide. */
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
