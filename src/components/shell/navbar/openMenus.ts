import { ref, watch } from 'vue'
import type { NavbarEntry } from '@/core/navbar/records'
import { closeWithPage } from '@/core/router/moves'
import { Route } from '@/core/router/router'

/** Opens in a new bar what stands open in the one that it replaces. */
function reopen(entries: NavbarEntry[], before: NavbarEntry[]) {
  for (const [index, { name, isClicked, children = [] }] of before.entries()) {
    const entry = entries[index]
    if (!isClicked || !entry || entry.name !== name) continue
    entry.isClicked = true
    reopen(entry.children ?? [], children)
  }
}

function closeAll(entries: NavbarEntry[]) {
  for (const entry of entries) {
    if (entry.isClicked) entry.isClicked = false
    closeAll(entry.children ?? [])
  }
}

/**
 * The entries of a bar, which follow the settings. The next page closes what stood open, but neither it nor a bar that
 * comes late closes what somebody has opened since they went on.
 */
export function useEntries(getEntries: () => NavbarEntry[]) {
  const entries = ref(getEntries())
  watch(getEntries, (next) => {
    reopen(next, entries.value)
    entries.value = next
  })

  const isOpen = () => entries.value.some(({ isClicked }) => isClicked)
  const close = closeWithPage(isOpen, () => closeAll(entries.value))
  watch(() => Route.previous, close)
  return entries
}
