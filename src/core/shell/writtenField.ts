import { nextTick } from 'vue'
import { Broadcast } from '@/core/dispatcher'
import { focusOn } from './focus'

/** What people write in, unlike a box to tick. */
export const textFields =
  'textarea, [contenteditable=true], input:not([type=checkbox], [type=radio], [type=range], [type=file])'

interface Place {
  written: HTMLElement
  field: Element | null
}

/** An editor may have come in the place of a plain field. */
const findField = ({ written, field }: Place) =>
  written.isConnected ? written : field?.querySelector<HTMLElement>(textFields)
const isThere = (place: Place) => findField(place)?.isConnected

/**
 * Whoever is asked before they leave, and stays, goes on in the text field where they wrote last. On a phone, the keyboard
 * would cover what they look at.
 */
export function goOnWriting() {
  /** The last one first: a search, for example, may have gone. */
  let places: Place[] = []
  document.addEventListener(
    'input',
    ({ target }) => {
      const written = target as HTMLElement
      if (!written.matches(textFields)) return
      const others = places.filter((place) => place.written !== written && isThere(place))
      places = [{ written, field: written.closest('.field') }, ...others]
    },
    true,
  )
  Broadcast.addListener('leaving:refused', async () => {
    await nextTick() // the question gives the focus back first
    const place = places.find(isThere)
    if (place && !matchMedia('(pointer: coarse)').matches) focusOn(findField(place))
  })
}
