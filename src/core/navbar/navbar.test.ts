/*
 * Runs the descriptors and the `Navbar` service against real roles, globs and registered states. A
 * small bar stands in for the navigation bar and matches globs against `Route.name`, so a test
 * chooses the current place by setting that name and the person's rights by filling `RoleStore`.
 * The states are registered once, while roles, users and route are set anew before each test.
 */
import { beforeAll, beforeEach, expect, test } from 'vitest'
import { RoleStore } from '@/core/roles'
import { matchesGlob, Route } from '@/core/router/router'
import { registerStates } from '@/core/router/states'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { descriptors, lazyStates } from './descriptors'
import { Navbar } from './navbar'
import type { NavbarContext } from './records'

const isActive = (globs: string[]) => globs.some((glob) => matchesGlob(Route.name, glob))
/**
 * Holds only what the tested functions read; the cast hides that the other members are absent, so
 * a descriptor that calls one of them would fail here.
 */
const bar = { isActive, user: { first_name: 'Léa', last_name: 'Roy' } } as unknown as NavbarContext
const screen = async () => ({ default: {} })

// Of the names in `descriptors`, only `auth.my-profile` gets a state, which the last test relies
// on. The lazy `auth.admin.**` stands for the states below it before they are loaded.
beforeAll(() =>
  registerStates([
    { name: 'auth', url: '', abstract: true, component: screen },
    { name: 'auth.my-profile', url: '/me', component: screen },
    { name: 'auth.admin.**', url: '/admin', lazyStates: async () => ({ states: [] }) },
  ]),
)
// New user objects each time keep `restrictedLevelConfigs`, which one test sets, from reaching the
// next.
beforeEach(() => {
  RoleStore.replace([])
  // An administrator who assists somebody: the store holds that person's roles.
  User.user = { id: 1, roles: ['ROLE_INTERNAL', 'ROLE_ADMIN'] } as unknown as UserRecord
  User.switchedUser = { id: 2, roles: [] } as unknown as UserRecord
  Route.name = 'auth.posts.feed'
})

test.each([
  ['auth.phonebook', 'ROLE_INTERNAL HAS_EMPLOYEE_DIRECTORY', true],
  ['auth.phonebook', 'ROLE_INTERNAL HAS_EMPLOYEE_DIRECTORY HAS_EMPLOYEE_DIRECTORY_V2', false],
  ['auth.directory.list', 'ROLE_INTERNAL', true],
  ['auth.directory.list', 'ROLE_INTERNAL HAS_EMPLOYEE_DIRECTORY', false],
  ['auth.directory.list', 'ROLE_HIDE_LIST_USERS', false],
  ['auth.directory.list', 'HAS_EMPLOYEE_DIRECTORY_V2', false],
  ['auth.dashboard.activities.home', 'ROLE_DELEGATE_RS', true],
  ['auth.dashboard.activities.home', 'ROLE_DELEGATE_RS ROLE_SUPER_SURVEY', false],
  ['auth.metrics.global', 'HAS_METRICS ROLE_METRICS', true],
  ['auth.metrics.global', 'ROLE_ADMIN', false],
  ['auth.chat.channels', 'ROLE_INTERNAL HAS_CHANNELS', true],
  ['auth.chat.channels', 'HAS_CHANNELS', false],
])('%s for %s: %s', (name, roles, isVisible) => {
  RoleStore.replace(roles.split(' '))
  // The two records are merged because the table names places from both.
  expect({ ...descriptors, ...lazyStates }[name].isVisible(bar, {})).toBe(isVisible)
})

test('restricted levels close the general metrics and leave the levels open', () => {
  RoleStore.replace(['HAS_METRICS', 'ROLE_METRICS'])
  User.user!.restrictedLevelConfigs = [{}]
  const isVisible = (name: string) => descriptors[name].isVisible(bar, {})
  expect(['global', 'dashboard', 'levels'].map((screen) => isVisible(`auth.metrics.${screen}`))).toEqual([
    false,
    false,
    true,
  ])
})

test.each([
  ['auth.my-profile', 'auth.my-profile.settings', true],
  ['auth.my-profile', 'auth.profile', true],
  ['auth.posts.feed', 'auth.essentials.feed', true],
  ['auth.posts.feed', 'auth.posts.review', false],
])('%s is the current place within %s: %s', (name, current, expected) => {
  Route.name = current
  expect(descriptors[name].isActive(bar, {})).toBe(expected)
})

test('the home page is current anywhere beside the state that it stands for', () => {
  // The service finds the home page although no state has this name, since lazy places are listed
  // without asking the router.
  const { isActive } = Navbar.getNavbarStateForName('auth.homepage')!
  expect(isActive(bar, { name: 'auth.posts.feed' })).toBe(true)
  expect(isActive(bar, { name: 'auth.stacked.feed' })).toBe(false)
})

test('states with a place are listed before the built-in ones; an entry waits for its state', () => {
  const names = Navbar.getStates().map(({ name }) => name)
  expect(names).toEqual(['auth.my-profile', ...Object.keys(lazyStates)])
  expect(Navbar.getNavbarStateForName('auth.stats')).toBeUndefined()
  // Only `auth.stats` is hidden, for want of a state. `auth.logout` is exempt from that check, and
  // an entry without a name has no state to wait for. None of these entries brings an `isVisible`,
  // so roles play no part.
  const shown = ['auth.stats', 'auth.my-profile', 'auth.admin.users', 'auth.logout', undefined]
  expect(shown.filter((name) => Navbar.isEntryVisible(bar, { name }))).toEqual(shown.slice(1))
})
