import { computed, onScopeDispose, shallowRef, watch } from 'vue'

/** A hand that has rested for so long isn't about to press, in ms. */
const rest = 2000
/** Whoever presses sooner after a change has aimed before it, in ms. */
const glance = 400

/**
 * For a list that changes by itself, as the conversations do with each message. While somebody moves or presses in it, all
 * that is listed stays where it is; it catches up when the hand has left. `hand` are the listeners of its element.
 */
export function holdStill<Entry>(getLatest: () => Entry[]) {
  const latest = computed(getLatest)
  const held = shallowRef<Entry[] | null>(null)
  const shown = computed(() => held.value ?? latest.value)
  let last = { entries: [] as Entry[], endedAt: 0 }
  let timer: ReturnType<typeof setTimeout> | undefined
  watch(shown, (_, entries) => (last = { entries, endedAt: performance.now() }))

  function release() {
    clearTimeout(timer)
    held.value = null
  }
  onScopeDispose(release)

  /** As long as it presses, it is there. */
  function hold({ buttons }: Partial<PointerEvent>) {
    clearTimeout(timer)
    if (!buttons) timer = setTimeout(release, rest)
    const isAimedAtLast = last.entries.length > 0 && performance.now() - last.endedAt < glance
    held.value ??= isAimedAtLast ? last.entries : latest.value
  }
  /** A finger that is lifted may come again. */
  const leave = (event: PointerEvent) => (event.pointerType === 'mouse' ? release() : hold(event))
  return {
    shown,
    hand: { pointermove: hold, pointerdown: hold, pointerup: hold, scrollCapture: hold, pointerleave: leave },
  }
}
