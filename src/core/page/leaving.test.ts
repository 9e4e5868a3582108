/*
 * Follows unsent drafts through the ways off a page: a move of the router, a reload that asks
 * agreesToLeave, and the browser's beforeunload. The two drafts are registered once and stay so
 * for all tests, which only change their text and isSending. Questions land in Alert.alerts, where
 * answer() takes them out and replies. A test has to end without a draft that raises a question,
 * or the move in beforeEach would wait for a reply.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { Alert } from '@/core/alert/alert'
import type { AlertEntryOf } from '@/core/alert/records'
import { Http } from '@/core/http'
import { Connection } from '@/core/sending/connection'
import { go, reloadState, Route, router, setParams } from '@/core/router/router'
import { RouterView } from '@/core/router/RouterView'
import { registerStates } from '@/core/router/states'
import { LastingStore } from '@/core/storage'
import { User } from '@/core/user/user'
import { listenToBack } from './back'
import { agreesToLeave, askBeforeLeaving } from './leaving'

const component = async () => ({ default: { render: () => null } })
/**
 * A timer runs after all promise callbacks that are already due, so the hooks behind a reply get
 * to finish.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 20))
const answer = async (name: 'confirm' | 'cancel') => {
  ;(Alert.alerts.pop() as AlertEntryOf<'confirm'>)[name]()
  await settled()
}

const drafts = [
  { text: '', isSending: false },
  { text: '', isSending: false },
]
/**
 * dispatchEvent returns false for a cancelled event, so true here means that the browser would
 * ask.
 */
const closesTab = () => !dispatchEvent(new Event('beforeunload', { cancelable: true }))

beforeAll(() => {
  // As a dynamic parameter, the query changes without exiting the state, and leavesPage then sees
  // no move away.
  registerStates([
    { name: 'feed', url: '/feed?query', params: { query: { dynamic: true } }, component },
    { name: 'post', url: '/post', component },
  ])
  createApp(RouterView).mount(document.createElement('div'))
  router.urlService.listen()
  listenToBack()
  for (const draft of drafts)
    askBeforeLeaving({
      isThere: () => draft.text !== '',
      question: 'SURE',
      isOnItsWay: () => draft.isSending,
      forget: () => (draft.text = ''),
    })
})
beforeEach(async () => {
  User.setIsLoggedIn(true)
  await go('feed')
})

test('asks once for all that is unsent, and lets people stay', async () => {
  drafts.forEach((draft) => (draft.text = 'Bonjour'))
  // Neither a new query nor a reload of the state counts as leaving, so both can be awaited with
  // drafts on the page. The browser would still ask, as closing the tab loses them.
  await setParams({ query: 'a' })
  await reloadState()
  expect(Alert.alerts).toEqual([])
  expect(closesTab()).toBe(true)

  // Not awaited, since the move stays pending until the question has its reply. Two drafts hold
  // text, yet one alert is expected.
  go('post')
  await vi.waitFor(() => expect(Alert.alerts).toHaveLength(1))
  await answer('cancel')
  expect([Route.name, drafts[1].text]).toEqual(['feed', 'Bonjour'])

  go('post')
  await vi.waitFor(() => expect(Alert.alerts).toHaveLength(1))
  await answer('confirm')
  // Agreeing calls forget on both drafts, not just on the one whose question was shown. With
  // nothing left, the browser has no reason to ask either.
  expect([Route.name, drafts[0].text, drafts[1].text, closesTab()]).toEqual(['post', '', '', false])
})

test('keeps nobody who has signed out', async () => {
  drafts[0].text = 'Bonjour'
  User.setIsLoggedIn(false)
  // Can be awaited because no question holds the move up.
  await go('post')
  expect([Route.name, Alert.alerts.length]).toEqual(['post', 0])
})

test('asks before the page loads anew, and then no more', async () => {
  drafts[0].text = 'Bonjour'
  // The refusal goes first: agreeing sets isGoing, which silences beforeunload until agreesToLeave
  // runs again.
  for (const reply of ['cancel', 'confirm'] as const) {
    const isAgreed = agreesToLeave()
    await answer(reply)
    expect([await isAgreed, closesTab()]).toEqual(reply === 'confirm' ? [true, false] : [false, true])
  }
  // agreesToLeave never calls forget, so the text is still there after the agreement.
  drafts[0].text = ''
  // Without a question, it doesn't stop agreesToLeave, but it keeps isGoing false, so that the
  // browser asks in its place.
  const stop = askBeforeLeaving({ isThere: () => true }) // a left form, on its way
  expect([await agreesToLeave(), closesTab()]).toEqual([true, true])
  stop()
})

test('nobody is asked about a draft that is kept when the page loads anew', async () => {
  // Returns undefined by default, which counts as kept in full; only false says that a part stays
  // out.
  const keep = vi.fn<() => unknown>()
  const stop = askBeforeLeaving({ isThere: () => true, question: 'SURE', keep })
  async function asks() {
    const isAgreed = agreesToLeave()
    await settled()
    const isAsked = Alert.alerts.length > 0
    if (isAsked) await answer('cancel')
    expect(await isAgreed).toBe(!isAsked)
    return isAsked
  }
  expect(await asks()).toBe(false)
  // Once is enough: isAtRisk calls keep a single time here, and the refusal ends agreesToLeave
  // before it looks at the input again.
  keep.mockReturnValueOnce(false)
  expect(await asks(), 'a part stays out of it').toBe(true)
  const end = Http.countRequest()
  expect(await asks(), 'a film still uploads').toBe(true)
  // Each condition is taken back before the next, so that a question can only come from the one
  // being tried.
  end()
  User.switch = 'lea@demo.test'
  expect(await asks(), 'while one assists somebody').toBe(true)
  User.switch = null
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('Full', 'QuotaExceededError')
  })
  // The void hides what set returns. The question then has to come from LastingStore.isFull, which
  // isAtRisk reads after it has called keep.
  keep.mockImplementation(() => void LastingStore.set('draft', 'Bonjour'))
  expect(await asks(), 'without room').toBe(true)
  full.mockRestore()
  stop()
})

test('the address is that of the page while somebody thinks about leaving it', async () => {
  // Puts an entry for the post after that of the feed, so that history.back() has the feed to
  // return to.
  await go('post')
  drafts[0].text = 'Bonjour'
  const press = async () => {
    history.back()
    // The browser goes back asynchronously, so the question is not there yet when back() returns.
    await vi.waitFor(() => expect(Alert.alerts).toHaveLength(1))
    expect(location.pathname).toBe('/post')
  }
  await press()
  await answer('cancel')
  await vi.waitFor(() => expect([Route.name, location.pathname]).toEqual(['post', '/post']))
  await settled()
  await press()
  await answer('confirm')
  await vi.waitFor(() => expect([Route.name, drafts[0].text]).toEqual(['feed', '']))
})

test('what is being sent holds nobody back, but for a page that would be loaded anew', async () => {
  Object.assign(drafts[0], { text: 'Bonjour', isSending: true })
  // isOnItsWay matters to the router's hook alone. A reload would cut the sending off, so
  // agreesToLeave asks all the same.
  const asked = agreesToLeave()
  await vi.waitFor(() => expect(Alert.alerts).toHaveLength(1))
  await answer('cancel')
  expect(await asked).toBe(false)
  await go('post')
  expect([Route.name, Alert.alerts.length]).toEqual(['post', 0])
})

test('the browser asks before a page goes on which something waits for the line', () => {
  Object.assign(drafts[0], { text: '', isSending: false })
  // No draft holds text, and the last agreesToLeave was refused, which left isGoing false: the
  // number waiting alone decides.
  const asks = [0, 1, 0].map((waiting) => {
    vi.spyOn(Connection, 'waiting', 'get').mockReturnValue(waiting)
    return closesTab()
  })
  expect(asks).toEqual([false, true, false])
})
