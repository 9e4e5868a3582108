import { findBeginning } from '@/core/shell/focus'

/** The content is the one thing that scrolls, by the wheel over the bars, too. */
export function scrollByWheel(content: HTMLElement | null, { target, deltaY, deltaMode, ctrlKey }: WheelEvent) {
  // The lists that a bar opens scroll by themselves.
  if (!content || ctrlKey || content.contains(target as Node) || (target as Element).closest('.panel')) return
  const top = deltaMode === WheelEvent.DOM_DELTA_LINE ? deltaY * 16 : deltaY
  // On a phone the springboard lies over it.
  const shown = content.inert ? [document.querySelector('.springboard')] : [content, findBeginning(content)]
  for (const area of new Set(shown)) area?.scrollBy({ top })
}
