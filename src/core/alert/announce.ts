import { shallowReactive } from 'vue'
import { later } from '@/core/later'

/** What the alert layer holds for screen readers. */
export const announced = shallowReactive<{ text: string }[]>([])

/** Says something to whoever doesn't see the page change. */
export function announce(text: string) {
  const line = { text }
  announced.push(line)
  later(() => announced.splice(announced.indexOf(line), 1), 1000)
}
