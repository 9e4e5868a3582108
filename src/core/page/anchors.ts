import { nextTick } from 'vue'
import { decodePart } from '@/core/encoders'
import { getScrolling } from '@/core/viewport'

/** A link to an anchor in the same text, as a table of contents has them, leads there. To the browser it means the first page. */
export function leadWithinTexts() {
  const lead = async (event: MouseEvent) => {
    if (event.button === 2) return // opens the browser's menu
    const link = event.target instanceof Element && event.target.closest<HTMLElement>('.stored-html a[href^="#"]')
    if (!link || link.isContentEditable) return
    event.preventDefault()
    const name = link.getAttribute('href')!.slice(1)
    const anchors = [...link.closest('.stored-html')!.querySelectorAll<HTMLElement>('[data-anchor]')]
    const anchor = anchors.find(({ dataset }) => [name, decodePart(name)].includes(dataset.anchor!))
    if (!anchor) return
    await nextTick() // the press itself may unfold it
    const more = anchor.closest('.is-folded')?.nextElementSibling
    if (more instanceof HTMLButtonElement) more.click()
    await nextTick()
    anchor.scrollIntoView({ behavior: getScrolling() })
    // The next Tab goes on from here.
    anchor.tabIndex = -1
    anchor.focus({ preventScroll: true })
  }
  document.addEventListener('click', lead, true)
  document.addEventListener('auxclick', lead, true)
}
