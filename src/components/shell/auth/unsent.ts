/**
 * What somebody has pressed without a line goes with its page. So it stands in the browser until it has left, and the next
 * page says what hasn't.
 */
import { Alert } from '@/core/alert/alert'
import { Broadcast } from '@/core/dispatcher'
import { Http, quietly } from '@/core/http'
import { matchAddress } from '@/core/page/links'
import { go, href } from '@/core/router/router'
import { getControlName } from '@/core/shell/controlName'
import { WindowTitle } from '@/core/shell/windowTitle'
import { t } from '@/core/translations/translate'
import { ofPerson } from '@/core/user/person'
import { alone } from '@/services/drafts/alone'
import { Drafts } from '@/services/drafts/drafts'
import { openUnsent, type Unsent } from '@/services/drafts/unsentNotes'
import { Posts } from '@/services/posts/posts'

const texts = 'textarea, [contenteditable=true]'
const controls = `button, input, select, [role=option], ${texts}`
const longestWords = 80

/** The latest ones: of some, one learns after a while that they don't get through. */
const presses = ofPerson(new Set<Unsent>())
/** The keys of those that wait in this page. */
const waiting = ofPerson(new Set<string>())

/** A post has a page of its own, as others may have come before it in its feed. */
function findAddress(post?: string) {
  const { id, workspace } = Posts.find(Number(post)) ?? {}
  if (!workspace?.category) return location.pathname + location.search
  return href('auth.posts.post', { category: workspace.category.id, workspace: workspace.id, post: id })
}

function findTyped(control: Element) {
  const form = control.closest('form, [data-form], [role=dialog]')
  const fields = [control, ...(form?.querySelectorAll(texts) ?? [])].filter((field) => field.matches(texts))
  const typed = fields.map((field) => (field instanceof HTMLTextAreaElement ? field.value : field.textContent).trim())
  return typed.find(Boolean)?.slice(0, longestWords)
}

function describe(control: Element): Unsent {
  const { post, record } = control.closest<HTMLElement>('[data-post], [data-record]')?.dataset ?? {}
  const typed = findTyped(control)
  const name = getControlName(control) ?? ''
  return {
    at: Date.now(),
    key: `${post ?? record ?? `${location.pathname} ${typed}`} ${name}`,
    words: typed ?? name,
    title: control.closest('article')?.ariaLabel ?? WindowTitle.subtitle ?? document.title,
    address: findAddress(post),
  }
}

function forget(key: string) {
  const notes = openUnsent()
  if (notes.get(key)) notes.remove(key)
}

function follow(event: Event) {
  const control = (event.target as Element).closest(controls)
  if (!control || (event instanceof KeyboardEvent && (event.key !== 'Enter' || !control.matches(texts)))) return
  const press = describe(control)
  presses.add(press)
  if (presses.size > 20) presses.delete([...presses][0])
  // Nobody needs to be reminded of what they do again.
  if (!waiting.has(press.key)) forget(press.key)
}
for (const name of ['click', 'keydown']) addEventListener(name, follow, true)

const toLock = (key: string) => `unsent ${key}`

Broadcast.addListener('connection:awaited', ({ at, write, isKept, isOver }) => {
  const press = [...presses].findLast((each) => each.at <= at)
  if (!press || isKept) return
  const { key } = press
  waiting.add(key)
  openUnsent().set(key, { ...press, write })
  void alone(toLock(key), async () => {
    await isOver
    waiting.delete(key)
    forget(key)
  })
})

/** Another page still sees to it. */
async function isHeld({ key }: Unsent) {
  const { held = [] } = (await navigator.locks?.query()) ?? {}
  return held.some(({ name }) => name === toLock(key))
}

const hasArrived = async ({ write }: Unsent) =>
  Boolean(write && (await quietly(Http.findAnswer(write)).catch(() => undefined)))

async function takeUnsent() {
  const unsent: Unsent[] = []
  for (const note of openUnsent().getAll().values()) {
    if (await isHeld(note)) continue
    if (!(await hasArrived(note))) unsent.push(note)
    forget(note.key)
  }
  return unsent
}

function goTo(address: string) {
  const match = matchAddress(new URL(address, location.origin))
  if (match) go(match.state, match.params)
}

/** Tells their writer once, and leads back to where it was pressed. */
export async function tellUnsent() {
  if (new Drafts('channel.notes').getAll().size) (await import('@/services/chat/outbox')).sendLeft()
  const unsent = await alone('unsent', takeUnsent)
  if (!unsent.length) return
  Alert.showActionSheet({
    title: t('UI_UNSENT_TITLE'),
    text: t('UI_UNSENT_TEXT'),
    buttons: unsent.map(({ words, title, address }) => ({
      label: words,
      hint: title === words ? undefined : title,
      callback: () => goTo(address),
    })),
  })
}
