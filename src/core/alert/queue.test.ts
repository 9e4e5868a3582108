/*
 * Checks in which order toasts and dialogs show, and for how long. The tests put entries into the
 * one shared `Alert`, start it with `showNext`, and move a fake clock on instead of waiting. Waits
 * such as 3300 ms are the 3000 ms that a short text stays, plus 300 ms in which the next entry
 * takes its place.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Translate } from '@/core/translations/translate'
import { Alert, isCancelled } from './alert'
import { tell } from './questions'

const pass = (duration: number) => vi.advanceTimersByTime(duration)
/**
 * The toast whose turn it is comes first, then the lasting ones; without a toast, `flatMap` drops
 * the empty list.
 */
const getToasts = () => [Alert.toast, ...Alert.lastingToasts].flatMap((toast) => toast?.text ?? [])

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  Alert.end()
  // `Alert` outlives a test, so what still waits gets a minute to run out, while the clock is
  // still the fake one.
  pass(60_000)
  vi.useRealTimers()
})

test('a notice that is over before its turn has come never shows', () => {
  Alert.showToast({ text: 'first' })
  Alert.showNext()
  Alert.showToast({ text: 'sending', duration: -1 })
  // "sending" ends while "first" is still read, so "done" must follow "first" directly.
  Alert.showToast({ text: 'done' })
  Alert.endLastingToast()
  pass(3300)
  expect(getToasts()).toEqual(['done'])
})

test('the end of a session is told at once, and nothing more of what was under way', () => {
  for (const text of ['saving', 'goes on']) Alert.showToast({ text, duration: 7000 })
  Alert.showNext()
  Alert.dropToasts()
  Alert.showToast({ text: 'signed out', duration: 3000 })
  pass(300)
  expect(getToasts()).toEqual(['signed out'])
  pass(3300)
  expect(getToasts()).toEqual([])
})

test('nothing waits for a notice that lasts', () => {
  Alert.showToast({ text: 'sending', duration: -1 })
  Alert.showToast({ text: 'copied' })
  Alert.showActionSheet({ title: 'menu' })
  Alert.showNext()
  expect(getToasts()).toEqual(['copied', 'sending'])
  pass(3300)
  // The menu was asked for after "copied" and opens once that is over, while "sending" still
  // stands.
  expect([getToasts(), Alert.dialog]).toMatchObject([['sending'], { title: 'menu' }])
  Alert.endLastingToast()
  expect(getToasts()).toEqual([])
})

test('a menu opens at once while a toast is read; the next toast comes beside it, and a later one after it', () => {
  for (const text of ['long', 'next']) Alert.showToast({ text, duration: 7000 })
  Alert.showNext()
  pass(1000)
  Alert.showActionSheet({ title: 'menu' })
  Alert.showNext()
  expect([getToasts(), Alert.dialog]).toMatchObject([['long'], { title: 'menu' }])
  Alert.showToast({ text: 'later' })
  // 1000 + 6300 = 7300 ms: "long" has had its 7000, and "next", asked for before the menu, shows
  // beside it. "later" was asked for after the menu and waits until that closes.
  pass(6300)
  expect([getToasts(), Alert.dialog]).toMatchObject([['next'], { title: 'menu' }])
  pass(7300)
  expect(getToasts()).toEqual([])
  Alert.end()
  pass(300)
  expect(getToasts()).toEqual(['later'])
})

test('a question that comes between two toasts waits for neither', () => {
  for (const text of ['one', 'two', 'three']) Alert.showToast({ text, duration: 1500 })
  Alert.showNext()
  // "one" ended at 1500 ms, so the menu is asked for in the gap before "two".
  pass(1600)
  Alert.showActionSheet({ title: 'menu' })
  Alert.showNext()
  pass(300)
  expect([getToasts(), Alert.dialog]).toMatchObject([['two'], { title: 'menu' }])
  Alert.end()
  pass(300)
  expect(Alert.dialog).toBeNull()
})

test('a click beside a form tells that it was dismissed, unless something was typed', async () => {
  const field = { value: 'a' }
  const answer = Alert.showTextArea({ textAreas: [field] }).catch(({ message }) => message)
  Alert.showNext()
  // `isKept` compares the current texts with those at the start. "ab" differs from "a", so the
  // click does nothing; with "a" typed back, it dismisses the form.
  field.value = 'ab'
  Alert.dismiss()
  expect(Alert.dialog).not.toBeNull()
  field.value = 'a'
  Alert.dismiss()
  expect([await answer, Alert.dialog]).toEqual(['cancelBackdrop', null])
})

test('a question that comes by itself can be kept until it is read', async () => {
  const readAt = Date.now() + 2000
  const answer = Alert.showConfirm({ isKept: () => Date.now() < readAt }).catch(({ message }) => message)
  Alert.showNext()
  Alert.dismiss()
  expect(Alert.dialog).not.toBeNull()
  // The fake clock also moves `Date.now()`. At exactly 2000 ms, `Date.now() < readAt` is false,
  // and the question can be dismissed.
  pass(2000)
  Alert.dismiss()
  expect([await answer, Alert.dialog]).toEqual(['cancelBackdrop', null])
})

test('a newer answer to an action takes the place of the older one', () => {
  Alert.showToast({ text: 'refused', about: ['sign-in'] })
  Alert.showNext()
  Alert.showToast({ text: 'other', about: ['save'] })
  // Takes away the first refusal, though it is on screen. Each call passes a new array, so `about`
  // has to match by its content.
  Alert.showToast({ text: 'refused again', about: ['sign-in'] })
  pass(300)
  expect(getToasts()).toEqual(['other'])
  Alert.dropToast(['sign-in'])
  pass(3600)
  expect(getToasts()).toEqual([])
})

test('the same done to one entry after the other is told once, and what follows right behind it', () => {
  for (const id of [1, 2, 3]) {
    Alert.showToast({ text: 'published', about: [id] })
    Alert.showNext()
  }
  // The three "published" differ in `about` but not in text. They take up the time of one, so
  // "deleted" shows after 3300 ms.
  Alert.showToast({ text: 'deleted', about: [4] })
  pass(3300)
  expect(getToasts()).toEqual(['deleted'])
})

test('what happens again is told for as long as the first time, unless others wait', () => {
  const refuse = () => {
    Alert.showToast({ text: 'refused', duration: 3000 })
    Alert.showNext()
    pass(2000)
  }
  for (let press = 0; press < 3; press++) refuse()
  // The presses come at 0, 2000 and 4000 ms, and each starts the 3000 anew: at 6000 ms the toast
  // still stands, until 7000.
  expect(getToasts()).toEqual(['refused'])
  Alert.showToast({ text: 'other' })
  // With "other" waiting, this press adds no time: the refusal ends at 7000 ms, and at 8000
  // "other" is on screen.
  refuse()
  expect(getToasts()).toEqual(['other'])
})

test('a question that stands there already is asked once', async () => {
  // Gives the subject when confirmed, and true when rejected as cancelled, which is how a repeated
  // question ends.
  const ask = (subject: string) => Alert.showConfirm({ title: 'Sure?', subject }).then(() => subject, isCancelled)
  const answers = ['one', 'one', 'other'].map(ask)
  Alert.showNext()
  answers.push(ask('one'))
  // Two rounds are enough, for "one" and "other": the repeated questions never open a dialog.
  for (let round = 0; round < 2; round++) {
    Alert.end(Alert.dialog?.type === 'confirm' ? Alert.dialog.confirm : undefined)
    pass(300)
  }
  expect([await Promise.all(answers), Alert.dialog]).toEqual([['one', true, 'other', true], null])
})

test('a notice of the catalogue keeps its own time, also with values; anything else stays until it is read', () => {
  const refusal = 'Le contenu contient un mot interdit.'
  const long = `${refusal} ${refusal} ${refusal}`
  const texts = { COMMENT_ADDED: 'Commentaire ajouté', EDITED: `${long} {{ name }}`, UI_GONE: long }
  Object.assign(Translate.texts, texts)
  const getTime = (...told: Parameters<typeof tell>) => {
    tell(...told)
    Alert.showNext()
    const shownAt = Date.now()
    // Nothing else moves the clock, so the time is measured in steps of 100 ms.
    while (Alert.toast) pass(100)
    const time = Date.now() - shownAt
    pass(300)
    return time
  }
  expect([getTime('COMMENT_ADDED'), getTime(['EDITED', { name: 'Zoé' }], 2000)]).toEqual([1500, 2000])
  expect(getTime(refusal)).toBeGreaterThanOrEqual(3000)
  // `long` has 110 characters, which makes about 1000 + 60 × 111 = 7660 ms, against 3220 for the
  // 36 of `refusal`. "UI_GONE" has a text too, but its prefix keeps it out of the catalogue, so
  // the 1500 is ignored.
  for (const words of [long, 'UI_GONE']) expect(getTime(words, 1500)).toBeGreaterThan(2 * getTime(refusal))
})
