/*
 * Checks where the back button leads, when the bar hides and how the tab's title is put together.
 * `Top`, `Route` and `WindowTitle` are shared by all the tests, so the buttons and the route are
 * set back before each one.
 */
import { beforeAll, beforeEach, expect, test } from 'vitest'
import { Config } from '@/core/config/config'
import { Route } from '@/core/router/router'
import { Top } from './top'
import { WindowTitle } from './windowTitle'

beforeAll(() => Object.assign(Config, { title: 'Quorvel', homeStateName: 'posts.feed' }))
beforeEach(() => {
  Top.removeAllButtons()
  Object.assign(Route, { name: 'auth.ranking', params: {}, previous: { name: '', params: {} } })
})

const elsewhere = { name: 'auth.stats', params: { week: 3 } }
/**
 * Has the name of the open screen, so `chooseBackTarget` passes over it as the screen before.
 */
const itself = { name: 'auth.ranking', params: {} }

test.each([
  ['a given target', { targetState: 'auth.slots', fallbackState: 'auth.blog' }, elsewhere, 'auth.slots', {}],
  ['other parameters of the same screen', { targetParams: { tab: 'a' } }, elsewhere, 'auth.ranking', { tab: 'a' }],
  ['the screen before', { fallbackState: 'auth.blog' }, elsewhere, 'auth.stats', { week: 3 }],
  ['a fallback after a reload', { fallbackState: 'auth.blog' }, itself, 'auth.blog', {}],
  ['the home page when opened by its address', {}, { name: '', params: {} }, 'auth.posts.feed', {}],
])('the back button leads to %s', (_, options, previous, targetState, targetParams) => {
  Route.previous = previous
  expect(Top.addBackButton(options)).toEqual({ targetState, targetParams })
})

test('the bar hides on the way down and comes back at the first step up', () => {
  const content = document.createElement('div')
  const stop = Top.init(content)
  const scrollTo = (position: number) => {
    content.scrollTop = position
    content.dispatchEvent(new Event('scroll'))
    return Top.isHidden
  }
  // 299 is a step up from 300 and shows the bar, 320 hides it again. -20 is remembered as 0, so
  // the return to 0 is no step down.
  expect([1, 300, 299, 320, -20, 0].map(scrollTo)).toEqual([true, true, false, true, false, false])
  stop()
  // With the listener still attached, this jump down would give true.
  expect(scrollTo(500)).toBe(false)
})

test('the window title puts what is unread first, then the screen and its page', () => {
  Route.params = { page: 3 }
  WindowTitle.setUnreadNotifications(2)
  WindowTitle.setUnreadMessages(1)
  Top.setTitle('Classements')
  expect(document.title).toBe('(3) Classements · UI_PAGE_LABEL 3 · Quorvel')
  Route.params = { page: 1 }
  WindowTitle.reset()
  expect(document.title).toBe('Quorvel')
})
