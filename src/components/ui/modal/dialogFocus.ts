import { watch, type ShallowRef } from 'vue'
import {
  awaitField,
  dropTyping,
  goOnTyping,
  isTextMeant,
  letKeysGoOn,
  passTyping,
  stopGuessing,
} from '@/core/modal/earlyWords'
import { whenPainted } from '@/core/later'
import { closePopups } from '@/core/modal/popups'
import { beginTyping, getFocused, holdTyping, isHeldFor } from '@/core/modal/typingAhead'
import { focusOn } from '@/core/shell/focus'
import { keepFocus, noteFocus } from '@/core/shell/keptFocus'
import { focusOpened } from '@/core/shell/openedField'
import { goOnWriting, textFields } from '@/core/shell/writtenField'
import { t } from '@/core/translations/translate'

keepFocus()
focusOpened()
goOnWriting()

/** The dialogs that hold the page, the top one last. */
const holders: HTMLElement[] = []
/** Of these, the ones that lie above every other dialog, also one that opens after them. */
const alerts = new WeakSet<HTMLElement>()
/** Marks what this file has made inert: what a screen has made inert itself stays so. */
const mark = 'dialog'
const changes = new MutationObserver(shutOffTheRest)

/** Of several radio buttons, the chosen one stands for all. */
const isStop = (element: HTMLElement, box: HTMLElement) =>
  element.tabIndex >= 0 &&
  !(
    element.matches('[type=radio]:not(:checked)') &&
    box.querySelector(`[name="${CSS.escape((element as HTMLInputElement).name)}"]:checked`)
  )

/** Stand at both ends of the page, so that the key which leaves the dialog comes in again on its other side. */
const guards = ['first', 'last'].map((end) => {
  const guard = document.createElement('span')
  guard.tabIndex = 0
  guard.dataset.besideDialogs = ''
  guard.style.position = 'fixed'
  guard.addEventListener('focus', ({ relatedTarget }) => {
    const box = holders.at(-1)!
    const isLeaving = box.contains(relatedTarget as Node | null)
    const elements = [...box.querySelectorAll<HTMLElement>('*')].filter((element) => isStop(element, box))
    if ((end === 'first') === isLeaving) elements.reverse()
    // Only the browser knows which of them can be reached: the first that takes the focus.
    for (const element of [...elements, box]) {
      element.focus()
      if (document.activeElement !== guard) return
    }
  })
  return guard
})

function placeGuards() {
  const { body } = document
  if (!holders.length) return guards.forEach((guard) => guard.remove())
  if (body.firstChild !== guards[0]) body.prepend(guards[0])
  if (body.lastChild !== guards[1]) body.append(guards[1])
}

/**
 * Nothing outside the top dialog can be reached, except its backdrop and the notices. What is shut off already stays as it
 * is: the browser would style all of it anew.
 */
function shutOffTheRest() {
  changes.disconnect()
  placeGuards()
  const kept = [...holders.slice(-1), ...document.querySelectorAll('[data-beside-dialogs]')]
  const shut = new Set<Element>()
  const visit = (parent: Element) => {
    changes.observe(parent, { childList: true })
    for (const child of parent.children) {
      if (kept.includes(child) || (child.getAttribute('inert') ?? mark) !== mark) continue
      if (kept.some((each) => child.contains(each))) visit(child)
      else shut.add(child)
    }
  }
  if (holders.length) visit(document.body)
  for (const element of document.querySelectorAll(`[inert=${mark}]`))
    if (!shut.delete(element)) element.removeAttribute('inert')
  for (const element of shut) element.setAttribute('inert', mark)
}

const fields =
  ':is(form, .alert-box, .custom-form) :is(input:not([type=hidden], [hidden]), textarea, select, [role=textbox], [role=tree])'

/** Whether a field is on its way: it can't be written in yet, or all of the form is loading. Some show nothing until then. */
function isLoading(box: HTMLElement) {
  const first = box.querySelector(`${fields}, [aria-busy=true]`)
  if (first) return first.ariaBusy === 'true'
  if (!(box.querySelector('.content') ?? box).querySelector(':not(.loader, [role=status]:empty)')) return true
  return [...box.querySelectorAll('[role=status]')].some(({ textContent }) => textContent.includes(t('UI_LOADING')))
}

/** What one fills in first. A field that is filled in and can't be changed is for reading; an empty one may still be loading. */
function findFirst(box: HTMLElement) {
  const isForReading = (field: HTMLElement) => field.matches(':disabled') && Boolean((field as HTMLInputElement).value)
  const all = [...box.querySelectorAll<HTMLElement>(fields)].filter((field) => !isForReading(field))
  return isTextMeant(box) ? all.find((field) => field.matches(textFields)) : all[0]
}

/** Words that were typed early wait for it: some forms are drawn first, and can be filled in later. */
function isComing(box: HTMLElement) {
  const field = findFirst(box)
  return isLoading(box) || Boolean(field?.matches(textFields) && field.matches(':disabled'))
}

/** The first field, if it is in view. Otherwise keys would scroll away from what the person is reading. */
export function findFirstField(box: HTMLElement) {
  // On a phone the keyboard would cover half of the dialog before anybody has read it.
  if (matchMedia('(pointer: coarse)').matches && !isHeldFor(box)) return null
  const field = findFirst(box)
  if (!field?.matches(textFields) || field.matches(':disabled, [readonly], [inert] *')) return null
  const { top, height } = field.getBoundingClientRect()
  return height && top < box.getBoundingClientRect().bottom ? field : null
}

/**
 * The field of a form that is still loading takes the focus when it comes, unless the person has done something. Words that
 * they type are for it. `isText`: they have pressed "write", but not yet begun to.
 */
function awaitFirstField(box: HTMLElement, focused: HTMLElement, isText: boolean) {
  const acts = ['keydown', 'pointerdown', 'wheel']
  const changes = new MutationObserver(() => {
    if (document.activeElement !== focused && !isHeldFor(box)) return stop()
    const field = findFirstField(box)
    if (!field) return stopGuessing(box, () => isComing(box))
    stop()
    focusOn(field)
    passTyping(box, field)
  })
  function act(event: Event) {
    if (isHeldFor(box)) return
    const isLetter = event instanceof KeyboardEvent && /^\S$/u.test(event.key) && !(event.ctrlKey || event.metaKey)
    const isAhead = isLoading(box) || (isText && !box.querySelector(fields))
    if (!isLetter || !isAhead || document.activeElement !== focused) return stop()
    holdTyping(box, undefined, !isText)
    beginTyping()
    letKeysGoOn(focused, () => isComing(box))
  }
  function stop() {
    changes.disconnect()
    for (const name of acts) removeEventListener(name, act, true)
  }
  changes.observe(box, { childList: true, subtree: true, attributeFilter: ['disabled', 'contenteditable'] })
  for (const name of acts) addEventListener(name, act, true)
  return stop
}

/** What one fills in first takes the focus, also if it comes later. Until then, and where there is nothing, `place` has it. */
function focusFirstField(box: HTMLElement, element = box, name?: string) {
  const field = box.querySelector<HTMLElement>('[autofocus]') ?? findFirstField(box)
  const isText = isTextMeant(name)
  if (!field) awaitField(name, box, element, () => isComing(box))
  if (field || !isHeldFor(box)) focusOn(field ?? element)
  if (!field) return awaitFirstField(box, element, isText)
  passTyping(name, field)
  return null
}

interface Options {
  /** Whether it takes the focus now. */
  takesFocus?: () => boolean
  /** Whether nothing else can be reached meanwhile. */
  holdsPage?: () => boolean
  isAlert?: boolean
  /** By which it was opened. */
  name?: string
}

/** Returns whether the dialog is the top one. */
function hold(element: HTMLElement, isAlert: boolean) {
  if (isAlert) alerts.add(element)
  const above = isAlert ? -1 : holders.findIndex((holder) => alerts.has(holder))
  holders.splice(above < 0 ? holders.length : above, 0, element)
  return above < 0
}

/** Where the focus has gone from closed dialogs: those that were opened from them give it back there, too. */
const returns = new WeakMap<Element, () => HTMLElement | null>()

/** Takes the focus into a dialog while it is drawn, and gives it back where it was, or beside that. */
export function useDialogFocus(
  box: Readonly<ShallowRef<HTMLElement | null>>,
  { takesFocus = () => true, holdsPage = () => true, isAlert = false, name }: Options = {},
) {
  watch(
    () => (takesFocus() ? box.value : null),
    (element, _, onCleanup) => {
      if (!element) return
      if (holdsPage()) closePopups()
      const before = getFocused()
      const findNeighbour = noteFocus(before)
      const opener = before?.closest('[role=dialog]')
      const findReturn = () => {
        const goBack = opener && returns.get(opener)
        if (goBack) return goBack()
        return before?.isConnected && before !== document.body ? before : findNeighbour()
      }
      returns.delete(element)
      const isOnTop = !holdsPage() || hold(element, isAlert)
      placeGuards()
      void whenPainted().then(shutOffTheRest) // has all of the page styled anew, which the press needn't wait for
      // Scrolling content gets the focus, so that the keys scroll it.
      const scrolled = element.querySelector<HTMLElement>('.scrollable[tabindex]') ?? element
      const stopWaiting = isOnTop ? focusFirstField(element, scrolled, name) : null

      onCleanup(() => {
        stopWaiting?.()
        returns.set(element, findReturn)
        if (holders.includes(element)) holders.splice(holders.indexOf(element), 1)
        shutOffTheRest()
        dropTyping(element)
        if (goOnTyping()) return
        const focused = document.activeElement
        if (focused && focused !== document.body && !element.contains(focused)) return
        const top = holders.at(-1)
        const next = findReturn()
        focusOn(top && !top.contains(next) ? top : next)
      })
    },
    { flush: 'post' },
  )
}
