import { nextTick } from 'vue'
import { textFields } from './writtenField'

const openers = '[aria-expanded=false]:not([aria-haspopup]), [data-opens-field]'
const magnifier = '.icon-search'
const writing = `select, ${textFields}`

const findFields = (box: ParentNode | null | undefined = document) =>
  [...(box?.querySelectorAll<HTMLElement>(writing) ?? [])].filter(
    (field) => !field.matches(':disabled, [readonly]') && field.getClientRects().length,
  )

/**
 * Whoever opens a field writes in it next: on its button, the first blank would close it again. This goes for buttons that
 * unfold something, for others with `data-opens-field`, and for magnifiers, also beside a search that is still empty. On a
 * phone, the keyboard would cover a form of several fields: only a magnifier promises one.
 */
export function focusOpened() {
  let opener: HTMLButtonElement | null = null
  let focused: Element | null = null
  let known = new Set<HTMLElement>()
  addEventListener(
    'click',
    ({ target }) => {
      const button = (target as Element).closest('button')
      opener = button?.matches(openers) || button?.querySelector(magnifier) ? button : null
      focused = document.activeElement
      known = new Set(opener ? findFields() : [])
    },
    true,
  )
  addEventListener('click', async () => {
    if (!opener) return
    const isSearch = opener.querySelector(magnifier) !== null
    const [beside] = isSearch ? findFields(opener.parentElement) : []
    await nextTick()
    const { activeElement } = document
    const isPlaced = isSearch ? activeElement?.matches(writing) : ![focused, document.body].includes(activeElement)
    if (isPlaced) return // somebody knows a better place
    const [field, ...others] = findFields().filter((each) => !known.has(each))
    if (field && (isSearch || !others.length || !matchMedia('(pointer: coarse)').matches)) field.focus()
    else if (beside instanceof HTMLInputElement && !beside.value) beside.focus()
  })
}
