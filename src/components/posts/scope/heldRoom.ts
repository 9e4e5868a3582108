import { shallowRef, watch, type Ref } from 'vue'

/** A filter may leave next to nothing: the page stays as long as the filters need to stand where they are pressed. */
export function holdRoom(getChoice: () => unknown, frame: Readonly<Ref<HTMLElement | null>>) {
  const minHeight = shallowRef<string>()
  watch(getChoice, () => {
    const end = frame.value?.closest('.scrollable')?.getBoundingClientRect().bottom
    if (end) minHeight.value = `${end - frame.value!.getBoundingClientRect().top}px`
  })
  return minHeight
}
