import { href } from '@/core/router/router'
import { getControlName } from '@/core/shell/controlName'
import { WindowTitle } from '@/core/shell/windowTitle'
import { ofPerson } from '@/core/user/person'
import { Posts } from '@/services/posts/posts'

/** What somebody has pressed, in the page's own words: nothing of what they have typed. */
export interface Pressed {
  name: string
  /** Of its card, its dialog or its page. */
  title: string
  address: string
  /** The data feed for which a new post was written. */
  workspace?: number
}

const fields = 'input, textarea, select, [contenteditable=true]'
const controls = `a, button, summary, [role=option], ${fields}`
const longestName = 80

const getLabel = (element?: Element | null) =>
  document.getElementById(element?.getAttribute('aria-labelledby') ?? '')?.textContent.trim()

/** The text in a field is its writer's own. */
function getName(control: Element) {
  const label = control.ariaLabel || (control as HTMLInputElement).labels?.[0]?.textContent.trim() || getLabel(control)
  return ((control.matches(fields) ? label : getControlName(control)) ?? '').slice(0, longestName)
}

/** A post has a page of its own, as others may have come before it in its feed. A dialog may have one, too. */
function findAddress(control: Element) {
  const own = control.closest<HTMLElement>('[data-page]')?.dataset.page
  if (own) return own
  const { id, workspace } = Posts.find(Number(control.closest<HTMLElement>('[data-post]')?.dataset.post)) ?? {}
  if (!workspace?.category) return location.pathname + location.search
  return href('auth.posts.post', { category: workspace.category.id, workspace: workspace.id, post: id })
}

/** A dialog that is about no record of its own, as the one for documents, belongs to the new post below it. */
const findPlace = (control: Element) =>
  control.closest<HTMLElement>('[data-new-post], [data-page], [data-post]') ??
  (control.closest('[role=dialog]') && document.querySelector<HTMLElement>('[data-new-post]'))

const latest = ofPerson<{ value: Pressed | null; id: string }>({ value: null, id: '' })
export const getPressed = () => latest

function describe(control: Element): Pressed {
  const name = getName(control)
  const question = control.closest('.alert-box')
  // "Yes" says nothing: its question does, and that is about what was pressed before.
  if (latest.value && question)
    return {
      ...latest.value,
      name: (control.closest('footer') && question.querySelector('h2')?.textContent.trim()) || name,
    }
  const title = control.closest('article')?.ariaLabel ?? getLabel(control.closest('[role=dialog]'))
  const workspace = Number(findPlace(control)?.dataset.newPost)
  return {
    name,
    title: title ?? WindowTitle.subtitle ?? document.title,
    address: findAddress(control),
    ...(workspace && { workspace }),
  }
}

function notePress(event: Event) {
  const control = (event.target as Element).closest?.(controls)
  if (!control || (event instanceof KeyboardEvent && event.key !== 'Enter')) return
  Object.assign(latest, { value: describe(control), id: `${Date.now()} ${Math.random()}` })
}
for (const name of ['pointerdown', 'click', 'change', 'keydown']) addEventListener(name, notePress, true)
