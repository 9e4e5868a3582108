import { computed, nextTick, onScopeDispose, shallowRef, watch } from 'vue'
import { glance } from '@/core/page/glance'

/** A hand that has rested for so long isn't about to press, in ms. */
const rest = 2000

/**
 * For a list that changes by itself, as the conversations do with each message. While somebody moves or presses in it, all
 * that is listed stays where it is; it catches up when the hand has left or rests. A press right after that is for what lay
 * there before. `hand` are the listeners of its element, which has `data-still`.
 */
export function holdStill<Entry>(getLatest: () => Entry[]) {
  const latest = computed(getLatest)
  const held = shallowRef<Entry[] | null>(null)
  const shown = computed(() => held.value ?? latest.value)
  let last = { entries: [] as Entry[], endedAt: 0 }
  let aimedAt: Entry[] | null = null
  let timer: ReturnType<typeof setTimeout> | undefined
  watch(shown, (now, entries) => {
    if (entries.every((entry, index) => entry === now[index])) return
    const endedAt = performance.now()
    // Nobody has seen what was listed for less than a glance.
    last = { entries: endedAt - last.endedAt < glance ? last.entries : entries, endedAt }
  })

  function release() {
    clearTimeout(timer)
    held.value = null
  }
  onScopeDispose(release)

  /** What was listed a moment ago, if it has just changed. */
  const findAim = () =>
    !held.value && last.entries.length > 0 && performance.now() - last.endedAt < glance ? last.entries : null

  /** As long as it presses, it is there. */
  function hold({ buttons }: Partial<PointerEvent>) {
    clearTimeout(timer)
    if (!buttons) timer = setTimeout(release, rest)
    held.value ??= findAim() ?? latest.value
  }
  /** Nothing moves between press and release: a browser makes a click only of two on the same entry. */
  function press(event: PointerEvent) {
    aimedAt = findAim()
    held.value ??= latest.value
    hold(event)
  }
  async function click(event: MouseEvent) {
    if (!aimedAt || !event.detail) return // a key is for what has the focus
    held.value = aimedAt
    aimedAt = null
    event.preventDefault()
    event.stopPropagation()
    await nextTick()
    const { clientX, clientY, ctrlKey, metaKey, shiftKey } = event
    const init = { bubbles: true, cancelable: true, ctrlKey, metaKey, shiftKey }
    document.elementFromPoint(clientX, clientY)?.dispatchEvent(new MouseEvent('click', init))
  }
  /** A finger that is lifted may come again. */
  const leave = (event: PointerEvent) => (event.pointerType === 'mouse' ? release() : hold(event))
  return {
    shown,
    hand: {
      pointermove: hold,
      pointerdown: press,
      pointerup: hold,
      clickCapture: click,
      scrollCapture: hold,
      pointerleave: leave,
    },
  }
}
