import type { ObjectDirective } from 'vue'

/** `v-focus-me="isOpen"`: takes the focus each time the value becomes true. */
export const vFocusMe: ObjectDirective<HTMLElement, boolean> = {
  mounted: (element, { value }) => void (value && element.focus()),
  updated: (element, { value, oldValue }) => void (value && !oldValue && element.focus()),
}
