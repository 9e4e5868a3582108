/*
 * Checks how the platform's record comes about from the build, the page and the browser, and what
 * Config answers from it: internal links, the first screen, how links open. Roles, the token and
 * Config are shared by all tests, so they are set anew before each one. Two tests go through the
 * user's modules, which read the same record: one for barred domains, one for changing to another
 * server by an instance code.
 */
import build from '@build-config'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { RoleStore } from '@/core/roles'
import { answerRequests } from '@/core/testing'
import { Welcome } from '@/core/user/welcome'
import { User } from '@/core/user/user'
import { detectBrowser } from './browser'
import { isDomainAllowed } from '@/core/user/ownPassword'
import { Config } from './config'
import { computePlatform, getOrigin, setUpPlatform } from './setup'

// Keys that an earlier test added to Config survive this, unless the build's record has them too.
beforeEach(() => {
  setUpPlatform()
  RoleStore.replace([])
  User.resetToken()
})

// openUrl removes its link only later, so one may still be in the page when a test ends.
afterEach(() => document.body.replaceChildren())

// A page leaves its port empty when it is the usual one: the origin spells it out for http and
// https alone.
test.each([
  ['https:', '', 'https://quorvel.test:443'],
  ['http:', '', 'http://quorvel.test:80'],
  ['https:', '8443', 'https://quorvel.test:8443'],
  ['capacitor:', '', 'capacitor://quorvel.test'],
])('a page of %s and port "%s" has the origin %s', (protocol, port, origin) => {
  expect(getOrigin({ protocol, port, hostname: 'quorvel.test' })).toBe(origin)
})

test('the platform talks to the server of its build, or to the one that it came from', () => {
  const page = new URL('https://front.test/posts') as unknown as Location
  // A limit of 0 counts as none, which is why 20 is expected below.
  const record = { ...build, dynamic_url: false, serverUrl: 'https://back.test', max_people_limit: 0 }
  expect(computePlatform(record, page, '')).toMatchObject({
    apiUrl: 'https://back.test/api',
    staticUrl: '/api/',
    socket: { server: 'https://back.test/', path: '/socket' },
    hostnames: ['front.test', 'back.test'],
    maxPeopleLimit: 20,
    isSafari: false,
  })
  // Now the page's own origin takes the place of serverUrl, which is no longer among the hostnames
  // either.
  expect(computePlatform({ ...record, dynamic_url: true }, page, '')).toMatchObject({
    apiUrl: 'https://front.test:443/api',
    staticUrl: 'https://front.test:443/api/',
    hostnames: ['front.test'],
  })
})

// The third has version 12, below the limit of 13, but Android keeps it out of the Safari family.
test.each([
  ['Mozilla/5.0 (iPhone; CPU iPhone OS 13_3 like Mac OS X) AppleWebKit/605.1 Version/13.0 Mobile Safari/604.1', true],
  ['Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X) AppleWebKit/605.1 Version/17.0 Mobile Safari/604.1', false],
  ['Mozilla/5.0 (Linux; Android 10) AppleWebKit/537.36 Chrome/12.0 Mobile Safari/537.36', false],
  ['something else', false],
])('%s is an old iPhone: %s', (userAgent, isOld) => {
  expect(detectBrowser(userAgent).isIOS13OrOlder).toBe(isOld)
})

// A host has to equal a known one or end with a dot and that name: the same letters without the
// dot, or at the beginning, don't count.
test.each([
  ['http://localhost/posts', true],
  ['https://cdn.localhost/a', true],
  [`https://intranet.${build.trustedLinkDomain}/a`, true],
  [`https://not${build.trustedLinkDomain}/a`, false],
  ['https://localhost.elsewhere.test/a', false],
])('%s is internal: %s', (address, expected) => {
  expect(Config.isInternalLink(address)).toBe(expected)
})

// The home "posts.feed" counts like none: roles then choose the view, stacked before essential.
// Any other home wins over them.
test.each([
  ['posts.feed', [], 'auth.posts.feed'],
  [undefined, ['HAS_ESSENTIAL_VIEW_DEFAULT'], 'auth.essentials.feed'],
  ['posts.feed', ['HAS_ESSENTIAL_VIEW_DEFAULT', 'HAS_STACKED_VIEW_DEFAULT'], 'auth.stacked.feed'],
  ['notifications', ['HAS_STACKED_VIEW_DEFAULT'], 'auth.notifications'],
])('with the home "%s" and %j one starts at %s', (homeStateName, roles, expected) => {
  // An undefined home is copied as well, and so replaces the one that the case before has set.
  Config.overrideCurrentPlatform({ homeStateName })
  RoleStore.replace(roles)
  expect(Config.getHomeStateName()).toBe(expected)
})

test('a key that a later record lacks stays readable and is no longer stored', () => {
  // This needs a build without a blog_title: its record then replaces the stored one, while Config
  // keeps the key.
  Config.setCurrentPlatform({ ...Config.currentPlatform!, blog_title: 'Le mag' })
  setUpPlatform()
  expect(Config.blog_title).toBe('Le mag')
  expect(JSON.parse(localStorage.getItem('quorvel.currentPlatform')!)).not.toHaveProperty('blog_title')
})

test('people of barred e-mail domains recover their password elsewhere', () => {
  Config.overrideCurrentPlatform({ domain_not_allow_to_use_forgot_password: ['Firm.test'] })
  expect(['lea@firm.TEST', 'lea@other.test', undefined].map(isDomainAllowed)).toEqual([false, true, true])
})

test('an instance code leads to its own server and nowhere else', async () => {
  Config.overrideCurrentPlatform({ instance_url: 'https://{domain}.quorvel.test/api/instance' })
  const instance = { name: 'Acme', serverUrl: 'https://acme.quorvel.test', max_people_limit: 0 }
  const answer = vi.fn((): unknown => instance)
  answerRequests({ 'GET /instance': answer })

  // Each of these would change the host in the address, or leave it without a name, so they have
  // to fail before anything is asked.
  for (const code of ['evil.test/', 'a.b', '', 'a@evil']) await expect(Welcome.getInstance(code)).rejects.toThrow()
  expect(answer).not.toHaveBeenCalled()
  // This host merely begins like the right one. The refusal must come before the record is taken
  // over, so the title is still the build's.
  answer.mockReturnValue({ ...instance, serverUrl: 'https://acme.quorvel.test.evil.test' })
  await expect(Welcome.getInstance('acme')).rejects.toBeUndefined()
  expect(Config.title).toBe(build.title)

  answer.mockReturnValue(instance)
  await Welcome.getInstance('ACME')
  expect(Config).toMatchObject({
    title: 'Acme',
    apiUrl: 'https://acme.quorvel.test/api',
    staticUrl: 'https://acme.quorvel.test/api/',
    socket: { server: 'https://acme.quorvel.test/' },
    maxPeopleLimit: 20,
  })
})

test('links open in a window of their own, but for the phone application, which has one', async () => {
  const targets: string[] = []
  const follow = (event: Event) => {
    targets.push((event.target as HTMLAnchorElement).target)
    // The click shall only be observed: the page must not try to leave.
    event.preventDefault()
  }
  document.addEventListener('click', follow)
  for (const isPhoneShell of [false, true]) {
    Config.isPhoneShell = isPhoneShell
    await Config.openUrl('https://elsewhere.test/')
  }
  document.removeEventListener('click', follow)
  Config.isPhoneShell = false
  expect(targets).toEqual(['_blank', '_self'])
})
