import { nextTick, shallowRef, watch, type Ref } from 'vue'
import { Top } from '@/core/shell/top'

/**
 * A filter may leave next to nothing: below it, the page stays as long as the filters need to stand where they are pressed.
 * Whoever has scrolled on to the list before it changes reads the new one from its beginning, unless they are still in the
 * filters, which may stand beside it.
 */
export function holdRoom(
  getChoice: () => unknown,
  list: Readonly<Ref<HTMLElement | null>>,
  filters?: Readonly<Ref<{ $el: Element } | null>>,
) {
  const minHeight = shallowRef<string>()
  watch(getChoice, async () => {
    const area = list.value?.closest('.scrollable')
    if (!area) return
    const { top, bottom } = area.getBoundingClientRect()
    const line = top + parseFloat(getComputedStyle(area).paddingTop)
    const start = list.value!.getBoundingClientRect().top
    const isAtFilters = start >= line || (filters?.value?.$el.getBoundingClientRect().bottom ?? 0) > line
    minHeight.value = `${bottom - (isAtFilters ? start : line)}px`
    if (isAtFilters) return
    const position = area.scrollTop + start - line
    await nextTick()
    Top.scrollFor(area, position)
  })
  return minHeight
}
