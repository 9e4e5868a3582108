import { nextTick } from 'vue'

/** Once the press has been handled: a change that shows at once is there by then. */
const follow = (box: HTMLElement, { value: isStored }: { value: (index: number) => boolean }) => {
  box.onchange = () =>
    nextTick(() =>
      box.querySelectorAll<HTMLInputElement & HTMLOptionElement>('input,option').forEach((choice, index) => {
        choice.checked = choice.selected = isStored(index)
      }),
    )
}

/**
 * Native switches, ticks and choices keep what was pressed, also when their record hasn't taken it: a change that was
 * refused, or that a question has ended. With this on the element around them they show what the record holds. It is given
 * whether the one at a place is the stored one.
 */
export const vStored = { mounted: follow, updated: follow }
