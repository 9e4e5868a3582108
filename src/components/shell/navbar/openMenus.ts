import { onBeforeUnmount, ref, watch } from 'vue'
import type { NavbarEntry } from '@/core/navbar/records'
import { isUnderWay } from '@/core/router/moves'

/** Opens in a new bar what stands open in the one that it replaces. */
function reopen(entries: NavbarEntry[], before: NavbarEntry[]) {
  for (const [index, { name, isClicked, children = [] }] of before.entries()) {
    const entry = entries[index]
    if (!isClicked || !entry || entry.name !== name) continue
    entry.isClicked = true
    reopen(entry.children ?? [], children)
  }
}

/** What somebody has opened while the page that is here now was still on its way. */
let opened: NavbarEntry[] = []

/** The entries of a bar. Neither the next page nor a bar that comes late closes what somebody has just opened. */
export function useEntries(getOwn: () => NavbarEntry[], getComposed: () => NavbarEntry[] | undefined) {
  const entries = ref(getComposed() ?? getOwn())
  reopen(entries.value, opened)
  opened = []

  let isOpenedOnTheWay = false
  watch(
    () => entries.value.some(({ isClicked }) => isClicked),
    (isOpen) => (isOpenedOnTheWay = isOpen && isUnderWay()),
    { flush: 'sync' },
  )
  watch(getComposed, (composed) => {
    if (!composed) return
    reopen(composed, entries.value)
    entries.value = composed
  })
  onBeforeUnmount(() => (opened = isOpenedOnTheWay ? entries.value : []))
  return entries
}
