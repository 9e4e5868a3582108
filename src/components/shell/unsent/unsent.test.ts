/*
 * Follows a press from the click to the sheet that tells of it. `press` clicks a real button,
 * which the listeners of `pressed.ts` note, then announces what begins from it through `Broadcast`
 * and moves the fake clock on. The tests then look at the stored notes, for what is kept, or at
 * the open sheet, for what is told.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import { setUpPlatform } from '@/core/config/setup'
import { Connection } from '@/core/sending/connection'
import '@/core/sending/delivery' // it comes at once then
import { Broadcast, type Begun } from '@/core/dispatcher'
import { answerRequests, refuse } from '@/core/testing'
import { RoleStore } from '@/core/roles'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { tellUnsent } from './unsent'

const getStored = () => localStorage.getItem('quorvel.pressed') ?? '{}'
/**
 * With 401 a part stays missing. After another failure it is dropped, as long as the same person
 * is there.
 */
const lost = { status: 401, data: null }
/** All that waits runs, and what follows from it. */
const pass = () => vi.advanceTimersByTimeAsync(5000)

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-02-03T13:05:00Z') })
  setUpPlatform()
  localStorage.clear()
  User.user = { id: 1 } as UserRecord
  User.setIsLoggedIn(true)
  // The heading becomes the title of each press. The value of the field stands for what must never
  // reach the storage.
  document.body.innerHTML = `
    <section role="dialog" aria-labelledby="title">
      <h2 id="title">Nouveau compte</h2>
      <label>Mot de passe <input value="sésame"></label>
      <button>Valider</button>
      <button>Inviter</button>
    </section>`
})
afterEach(async () => {
  Alert.dropDialogs()
  User.forget()
  // What the lines above set off still runs here, which needs the fake clock: real timers come
  // back only afterwards.
  await pass()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/** Somebody presses this, and these follow from it. */
async function press(name: string, parts: Partial<Begun>[], end: unknown = lost) {
  const button = [...document.querySelectorAll('button')].find(({ textContent }) => textContent === name)!
  button.click()
  // All are dispatched before anything is awaited, so they join one press, found by the id of the
  // click. A part may bring its own `ended`, as it is spread last.
  for (const part of parts) Broadcast.dispatch('press:begun', { ended: Promise.resolve(end), ...part })
  await pass()
}

function hide() {
  // It stays hidden until the mocks are restored, so a press that begins later is held at once.
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  document.dispatchEvent(new Event('visibilitychange'))
}

function getSheet() {
  Alert.showNext()
  return Alert.dialog?.type === 'actionsheet' ? Alert.dialog : null
}
/**
 * The hint also has the date, after the dot; only the title is compared.
 */
const getLabels = () => getSheet()?.buttons.map(({ label, hint }) => `${label}, ${hint?.split(' · ')[0]}`) ?? []

test('each thing that has not left is told by its button and dialog, and stays until it is taken up or dismissed', async () => {
  const field = document.querySelector('input')!
  field.focus()
  field.dispatchEvent(new Event('input', { bubbles: true }))
  for (let time = 0; time < 2; time++) await press('Valider', [{}, { isWrite: true }]) // told once
  await press('Inviter', [{ isWrite: true }])
  expect(getStored()).not.toContain('sésame')
  expect(getLabels()).toEqual([]) // somebody is writing
  field.blur()
  await pass()
  expect(getLabels()).toEqual(['Valider, Nouveau compte', 'Inviter, Nouveau compte'])
  // Both notes of "Valider" go with this choice. "Inviter" stays noted, but isn't told again yet.
  Alert.end(getSheet()!.buttons[0].callback)
  await pass()
  expect(getLabels()).toEqual([])
  // Ending with null means no failure. Something is done now, so `noteDone` brings up the others.
  await press('Valider', [{ isWrite: true }], null)
  expect(getLabels()).toEqual(['Inviter, Nouveau compte'])
  Alert.cancel()
  await pass()
  expect(getStored()).toBe('{}')
})

// A part that has left without an id is taken as arrived, so no note is made. With an id it is
// noted, and the server is asked: 1.a is found and forgotten, 1.b isn't and is told. In the last
// case the write succeeded, so the lost read beside it no longer counts.
test.each<[string, boolean, Partial<Begun>[]]>([
  ['was refused', true, [{ isWrite: true }]],
  ['has left, where the server knows no ids', false, [{ isWrite: true, hasLeft: true }]],
  ['has arrived', false, [{ isWrite: true, hasLeft: true, write: '1.a' }]],
  ['has never arrived', true, [{ isWrite: true, hasLeft: true, write: '1.b' }]],
  ['was stored, and could not be read again', false, [{}, { isWrite: true, ended: Promise.resolve() }]],
])('what %s is told when its session is lost: %s', async (_case, isTold, parts) => {
  RoleStore.replace(['HAS_WRITE_IDS'])
  answerRequests({
    'GET /writes/1.a': { found: { status: 200, data: {} } },
    'GET /writes/1.b': refuse(404, { found: null }),
  })
  await press('Valider', parts)
  expect(getLabels()).toHaveLength(Number(isTold))
})

test('what waits for the line is noted until it has left', async () => {
  let answer = (_failure?: unknown) => {}
  const begun: Begun = { isWrite: true, ended: new Promise((resolve) => (answer = resolve)) }
  // Cut before the press, so that `follow` writes the note as the part begins, not when it ends.
  Connection.isCut = true
  await press('Valider', [begun])
  expect(getStored()).toContain('Valider')
  Connection.isCut = false
  answer()
  await pass()
  expect(getStored()).toBe('{}')
})

test('what has left, and is looked for once the line is back, is not told as unsent by the next page', async () => {
  const answer = Promise.resolve({ status: 0 })
  // The first part never ends and keeps the press open. The second has left, so the press counts
  // as stored and its note would be empty, even when the cut line and the hidden page both ask for
  // one.
  await press('Valider', [{ ended: new Promise(() => {}) }, { isWrite: true, hasLeft: true, ended: answer }])
  Connection.isCut = true
  await pass()
  hide()
  expect(getStored()).toBe('{}')
  Connection.isCut = false
})

test('what goes on or begins in a hidden page is noted until it has ended', async () => {
  let end = () => {}
  const file = new Promise<void>((resolve) => (end = resolve))
  await press('Valider', [{ ended: file }])
  // In a visible page with the line up, a part that is still going on needs no note.
  expect(getStored()).toBe('{}')
  hide()
  expect(getStored()).toContain('Valider')
  await press('Inviter', [{ ended: file }])
  expect(getStored()).toContain('Inviter')
  end()
  await pass()
  expect(getStored()).toBe('{}')
})

test('the notes of the release before are told without what was typed', async () => {
  const note = { key: '/admin/users sésame Valider', words: 'sésame', title: 'Nouveau compte', address: '/admin/users' }
  const dates = { at: 0, date: new Date().toISOString(), user_id: 1 }
  localStorage.setItem('quorvel.unsent', JSON.stringify({ [note.key]: { ...note, ...dates } }))
  // Not awaited: it settles only once the sheet is answered, and the clock has to move before
  // that.
  void tellUnsent()
  await pass()
  expect(JSON.stringify(localStorage)).not.toContain('sésame')
  // Former notes have no name of a button, so the title takes its place.
  expect(getSheet()?.buttons[0].label).toBe('Nouveau compte')
})
