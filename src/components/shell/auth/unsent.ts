/**
 * What somebody has pressed goes with its page, or with their session. So it stands in the browser from when it waits for
 * the line or is lost with the session, until the server has answered, and the next page or sign-in says what hasn't left.
 */
import { Alert, isCancelled } from '@/core/alert/alert'
import { toMark } from '@/core/checksum'
import type { Pressed } from '@/core/connection'
import { Broadcast } from '@/core/dispatcher'
import { Http, quietly } from '@/core/http'
import { wait } from '@/core/later'
import type { closed } from '@/core/outcomes'
import { Modal } from '@/core/modal/modal'
import { matchAddress } from '@/core/page/links'
import { go, href } from '@/core/router/router'
import { getControlName } from '@/core/shell/controlName'
import { WindowTitle } from '@/core/shell/windowTitle'
import { t } from '@/core/translations/translate'
import { ofPerson, watchPerson } from '@/core/user/person'
import { User } from '@/core/user/user'
import { alone } from '@/services/drafts/alone'
import { Drafts } from '@/services/drafts/drafts'
import { Posts } from '@/services/posts/posts'

/** What somebody has pressed, and what never left: the next start or sign-in tells them, and leads back there. */
interface Unsent {
  at: number
  /** The same for whoever does the same in another window. */
  key: string
  /** What was typed there, or what the control is called. */
  words: string
  title: string
  address: string
  /** What its form held: whoever has that before them again needs no reminder. */
  form?: string
  /** Its id, if the server may have it. */
  write?: string
}

/** The notes belong to whoever is signed in when they are opened. */
const openUnsent = () => new Drafts<Unsent>('unsent')

interface Press {
  note: Unsent
  typed?: string
  /** Answers a question of the page, which is about the press before. */
  isAnswer: boolean
  /** How much of what it has set going hasn't ended yet. */
  open: number
  /** Something of it has gone with the session. */
  isLost: boolean
}

const texts = 'textarea, [contenteditable=true]'
const lines = 'input:not([type]), input[type=text]'
const controls = `button, input, select, [role=option], ${texts}`
const forms = 'form, [data-form], [role=dialog]'
const longestWords = 80
/** Other windows hear a moment later of what has been removed. */
const delay = 200

/** The latest ones: of some, one learns after a while that they don't get through. */
const presses = ofPerson(new Set<Press>())

/** A post has a page of its own, as others may have come before it in its feed. */
function findAddress(post?: string) {
  const { id, workspace } = Posts.find(Number(post)) ?? {}
  if (!workspace?.category) return location.pathname + location.search
  return href('auth.posts.post', { category: workspace.category.id, workspace: workspace.id, post: id })
}

const getText = (field: Element) => ('value' in field ? String(field.value) : (field.textContent ?? '')).trim()

/** Fields in which somebody has written on this page. */
const touched = new WeakSet<EventTarget>()
addEventListener('input', ({ target }) => target && touched.add(target), true)

/** What they have written there, else what names the record. */
function findWords(control: Element, form: Element | null) {
  const fields = [control, ...(form?.querySelectorAll(`${texts}, ${lines}`) ?? [])]
  const find = (kind: string) => fields.filter((field) => field.matches(kind))
  const written = [...find(texts), ...find(lines)].filter((field) => touched.has(field))
  const words = [...written, ...find(lines), ...find(texts)].map(getText)
  return words.find(Boolean)?.slice(0, longestWords)
}

/** What is chosen and typed in a form, to know it again. Nothing if there is none of that. */
function toContent(form: Element) {
  const fields = [...form.querySelectorAll(`${texts}, input:not([type=password]), select`)]
  const isChosen = (field: Element) => !field.matches('[type=checkbox], [type=radio]') || field.matches(':checked')
  const content = fields.filter(isChosen).map((field) => getText(field).replace(/\s+/g, ''))
  return content.some(Boolean) ? toMark(content.filter(Boolean)) : undefined
}

const getDialogTitle = (control: Element) =>
  document.getElementById(control.closest('[role=dialog]')?.getAttribute('aria-labelledby') ?? '')?.textContent.trim()

function describe(control: Element): Press {
  const { post, record } = control.closest<HTMLElement>('[data-post], [data-record]')?.dataset ?? {}
  const form = control.closest(forms)
  const typed = findWords(control, form)
  const name = getControlName(control) ?? ''
  const note = {
    at: Date.now(),
    key: `${post ?? record ?? `${location.pathname} ${typed}`} ${name}`,
    words: typed ?? name,
    title: control.closest('article')?.ariaLabel ?? getDialogTitle(control) ?? WindowTitle.subtitle ?? document.title,
    address: findAddress(post),
    form: form ? toContent(form) : undefined,
  }
  const isAnswer = Boolean(control.closest('.alert-box'))
  const asked = isAnswer && !typed && [...presses].findLast((press) => !press.isAnswer)
  if (asked) {
    const { key, title, address, form } = asked.note
    // "Yes" says nothing: the form under the question does, or else the question.
    const words = asked.typed ?? (control.closest('footer') ? note.title : name)
    Object.assign(note, { key: `${key} ${name}`, words, title, address, form })
  }
  return { note, typed, isAnswer, open: 0, isLost: false }
}

function forget(key: string) {
  const notes = openUnsent()
  if (notes.get(key)) notes.remove(key)
}

function notePress(event: Event) {
  const control = (event.target as Element).closest(controls)
  if (!control || (event instanceof KeyboardEvent && (event.key !== 'Enter' || !control.matches(texts)))) return
  const press = describe(control)
  const { note } = press
  // Nobody needs to be reminded of what they do again.
  if (![...presses].some(({ note: { key }, open }) => open && key === note.key)) forget(note.key)
  presses.add(press)
  if (presses.size > 20) presses.delete([...presses][0])
}
for (const name of ['click', 'keydown']) addEventListener(name, notePress, true)

const toLock = (key: string) => `unsent ${key}`

/** What an action sends belongs to it, whatever else was pressed since. */
const findOpen = () => [...presses].findLast(({ open }) => open)

/** Several things may follow from one press: it has ended when they all have. */
async function follow({ at, ended, write }: Pressed, isWaiting: boolean, action?: Press) {
  const press = action ?? [...presses].findLast(({ note }) => note.at <= at)
  if (!press) return
  const { note } = press
  const notes = openUnsent()
  const isSame = watchPerson()
  press.open++
  if (isWaiting) notes.set(note.key, { ...note, write })

  async function settle() {
    const outcome = Object(await ended) as typeof closed
    const isGone = isCancelled(outcome) && !isSame() && !outcome.isDone
    press!.isLost ||= isGone || outcome.status === 401
    if (--press!.open) return false
    const isNoted = notes.get(note.key)
    if (press!.isLost && !isNoted) notes.set(note.key, note)
    if (!press!.isLost && isNoted) {
      notes.remove(note.key)
      await wait(delay)
    }
    return press!.isLost
  }
  const isLost = await (navigator.locks?.request(toLock(note.key), { mode: 'shared' }, settle) ?? settle())
  // They may be back before it has ended.
  if (isLost && User.isLoggedIn()) await tellUnsent()
}
Broadcast.addListener('action:begun', (action) => follow(action, false))
Broadcast.addListener('write:begun', (write) => follow(write, false, findOpen()))
Broadcast.addListener('connection:awaited', (pressed) => pressed.isKept || follow(pressed, true))

/** Another page still sees to it. */
async function isHeld({ key }: Unsent) {
  const { held = [] } = (await navigator.locks?.query()) ?? {}
  return held.some(({ name }) => name === toLock(key))
}

const hasArrived = async ({ write }: Unsent) =>
  Boolean(write && (await quietly(Http.findAnswer(write)).catch(() => undefined)))

/** The page has what it loads, its forms have their drafts, and nobody is in the middle of something. */
async function untilQuiet() {
  for (let pauses = 0, quiet = 0; quiet < 3; pauses++) {
    await wait(250)
    quiet = Modal.hasModalOpened() || (Http.pendingCount && pauses < 20) ? 0 : quiet + 1
  }
}

function isInWindow(element: Element) {
  const { top, bottom } = element.getBoundingClientRect()
  return bottom > 0 && top < innerHeight
}
/** Its form stands before them again, as they have left it. */
const isInSight = ({ form }: Unsent) =>
  Boolean(form) && [...document.querySelectorAll(forms)].some((each) => isInWindow(each) && toContent(each) === form)

/** Nothing while they are in the middle of something: it may be what they take up again. */
async function takeUnsent() {
  const unsent: Unsent[] = []
  for (const note of openUnsent().getAll().values()) {
    if (await isHeld(note)) continue
    if (await hasArrived(note)) forget(note.key)
    else unsent.push(note)
  }
  if (unsent.length && Modal.hasModalOpened()) return null
  for (const { key } of unsent) forget(key)
  return unsent.filter((note) => !isInSight(note))
}

function goTo(address: string) {
  const match = matchAddress(new URL(address, location.origin))
  if (match) go(match.state, match.params)
}

/** Tells their writer once, and leads back to where it was pressed. */
export async function tellUnsent() {
  if (new Drafts('channel.notes').getAll().size) (await import('@/services/chat/outbox')).sendLeft()
  let unsent: Unsent[] | null = null
  while (!unsent) {
    if (openUnsent().getAll().size) await untilQuiet()
    unsent = await alone('unsent', takeUnsent)
  }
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
