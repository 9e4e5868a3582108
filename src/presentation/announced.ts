import type { ObjectDirective } from 'vue'
import { announce } from '@/core/alert/announce'

const texts = new WeakMap<HTMLElement, string>()

function tell(element: HTMLElement, { value = true }: { value?: boolean }) {
  if (!value) return
  const text = element.textContent.trim()
  if (text && text !== texts.get(element)) announce(text)
  texts.set(element, text)
}

/** `v-announced`: a text that appears while the page shows is said aloud as well, and each time that it changes. */
export const vAnnounced: ObjectDirective<HTMLElement, boolean | undefined> = { mounted: tell, updated: tell }
