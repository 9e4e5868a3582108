import { nextTick } from 'vue'

const openers = 'button:is([aria-expanded=false]:not([aria-haspopup]), [data-opens-field])'
const writing =
  'textarea, select, [contenteditable=true], input:not([type=checkbox], [type=radio], [type=range], [type=file])'

const findFields = () =>
  [...document.querySelectorAll<HTMLElement>(writing)].filter(
    (field) => !field.matches(':disabled, [readonly]') && field.getClientRects().length,
  )

/**
 * Whoever opens a field writes in it next: on its button, the first blank would close it again. This goes for buttons that
 * unfold something, and for others with `data-opens-field`. On a phone, the keyboard would cover a form of several fields.
 */
export function focusOpened() {
  let opener: Element | null = null
  let focused: Element | null = null
  let known = new Set<HTMLElement>()
  addEventListener(
    'click',
    ({ target }) => {
      opener = (target as Element).closest(openers)
      focused = document.activeElement
      known = new Set(opener ? findFields() : [])
    },
    true,
  )
  addEventListener('click', async () => {
    if (!opener) return
    await nextTick()
    if (![focused, document.body].includes(document.activeElement)) return // somebody knows a better place
    const [field, ...others] = findFields().filter((each) => !known.has(each))
    if (field && !(others.length && matchMedia('(pointer: coarse)').matches)) field.focus()
  })
}
