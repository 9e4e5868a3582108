import { findBeginning } from '@/core/shell/focus'

/** The content is the one thing that scrolls, by the wheel over what stands around it, too. */
export function scrollByWheel() {
  const scroll = ({ target, deltaY, deltaMode, ctrlKey }: WheelEvent) => {
    const content = document.querySelector('main')
    if (!content?.parentElement!.contains(target as Node) || content.contains(target as Node)) return
    // The lists that a bar opens scroll by themselves.
    if (ctrlKey || (target as Element).closest('.panel')) return
    const top = deltaMode === WheelEvent.DOM_DELTA_LINE ? deltaY * 16 : deltaY
    // On a phone the springboard lies over it.
    const shown = content.inert ? [document.querySelector('.springboard')] : [content, findBeginning(content)]
    for (const area of new Set(shown)) area?.scrollBy({ top })
  }
  addEventListener('wheel', scroll, { passive: true })
}
