/*
 * Clicks on links in a real document and checks who follows them: the router, whose go is replaced
 * by a spy, or the browser. The listeners of routeInternalLinks sit on the document, and one on
 * the window, which a bubbling click reaches later, notes whether the click was still uncancelled.
 * A routed click is stopped before it gets there, so isLeftToBrowser keeps the false that click()
 * has set.
 */
import { beforeAll, beforeEach, expect, test, vi, type MockInstance } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { Route, router } from '@/core/router/router'
import { registerStates } from '@/core/router/states'
import { routeInternalLinks } from './links'

let go: MockInstance
let isLeftToBrowser = false

beforeAll(() => {
  setUpPlatform()
  registerStates([
    { name: 'auth', url: '?askChangePassword', abstract: true },
    { name: 'auth.tag', url: '/tags/:name?page&color' },
    { name: 'auth.admin.**', url: '/admin', lazyStates: async () => ({ states: [] }) },
  ])
  // With an empty name, routeInternalLinks would look for no state and leave the links to the
  // browser.
  Route.name = 'auth'
  routeInternalLinks()
  addEventListener('click', (event) => {
    isLeftToBrowser = !event.defaultPrevented
    event.preventDefault() // jsdom can't follow links
  })
})

beforeEach(() => {
  go = vi.spyOn(router.stateService, 'go').mockResolvedValue(undefined as never)
})

function click(link: string, options: MouseEventInit = {}) {
  isLeftToBrowser = false
  document.body.innerHTML = link
  // An <i> inside the link is pressed if there is one, which shows that the link is found along
  // the event's path.
  const target = document.querySelector('i') ?? document.querySelector('a')!
  target.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, composed: true, ...options }))
}

test('a click on an internal link, or on something inside it, becomes a state change', () => {
  click('<a href="/tags/caf%C3%A9%2525/?page=2&color=a%3D&askChangePassword=true"><i>Café</i></a>')
  // The path loses its last slash and is decoded once: %C3%A9 becomes é, and %2525 becomes %25.
  // askChangePassword is null although the address says true, as the handler overwrites it.
  const params = { name: 'café%25', page: '2', color: 'a=', askChangePassword: null }
  expect(go).toHaveBeenCalledWith('auth.tag', params, expect.objectContaining({ reload: true, inherit: false }))
  expect(isLeftToBrowser).toBe(false)

  click('<a href="/tags/a" data-reload="false" data-inherit="true">A</a>')
  expect(go.mock.lastCall![2]).toMatchObject({ reload: false, inherit: true })
})

test.each<[string, MouseEventInit?]>([
  ['<a href="/tags/a" data-target="_blank">new window</a>'],
  ['<a href="/tags/a">held Ctrl</a>', { ctrlKey: true }],
  ['<a href="/admin/users">a part with a page life of its own</a>'],
  ['<a href="/unknown">no state</a>'],
  ['<a href="/tags/%">unreadable</a>'],
  ['<a href="https://elsewhere.test/tags/a">elsewhere</a>'],
  ['<a href="mailto:lea@demo.test">mail</a>'],
])('%s is left to the browser', (link, options) => {
  click(link, options)
  expect(go).not.toHaveBeenCalled()
  expect(isLeftToBrowser).toBe(true)
})

test('before there is a screen, the browser leads there itself: the start would go on to its own address', () => {
  Route.name = ''
  click('<a href="/tags/a">a</a>')
  // Set back before the checks, so that a failure here doesn't spread to the tests below.
  Route.name = 'auth'
  expect(go).not.toHaveBeenCalled()
  expect(isLeftToBrowser).toBe(true)
})

// Only an http or https address that matches no state gets a new window. /admin/users matches one,
// so its target stays empty even though the browser follows it.
test.each([
  ['https://www.demo.test/intranet/conges', '_blank'],
  ['mailto:lea@demo.test', ''],
  ['/admin/users', ''],
])('%s in a written text opens in the window "%s"', (address, target) => {
  click(`<p class="stored-html"><a href="${address}">x</a></p>`)
  expect(document.querySelector('a')!.target).toBe(target)
  expect(isLeftToBrowser).toBe(true)
})

test('a link with a harmful scheme leads nowhere', () => {
  click('<a href="javascript:alert(1)">x</a>')
  // Nothing routes this click, so false comes from the capturing listener, which has cancelled it.
  expect(isLeftToBrowser).toBe(false)
})
