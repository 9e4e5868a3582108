/*
 * Checks the default bar as a line of text: the names of the visible entries, each menu followed
 * by its own. The places are registered once for all tests, then each person gets roles and a user
 * record, and one set of entries is read at two widths. The last test looks at the target of the
 * metrics entry alone.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { Config } from '@/core/config/config'
import { descriptors, lazyStates } from '@/core/navbar/descriptors'
import { Navbar } from '@/core/navbar/navbar'
import type { NavbarContext, NavbarEntry } from '@/core/navbar/records'
import { RoleStore } from '@/core/roles'
import { registerStates } from '@/core/router/states'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { Viewport } from '@/core/viewport'
import { getDefaultEntries } from './defaultEntries'

/**
 * The directory label must not be empty, or the entries of the named phonebook would stay hidden.
 */
const bar = {
  user: { first_name: 'Léa', last_name: 'Roy' },
  isActive: () => false,
  directoryLabel: 'Qui fait quoi',
} as unknown as NavbarContext

beforeAll(() => {
  const screen = async () => ({ default: {} })
  const places = Object.keys({ ...descriptors, ...lazyStates }).filter((name) => !/homepage|logout/.test(name))
  // A nested place needs its parents: "auth.admin.users" adds "auth" and "auth.admin" as well. The
  // set drops the repeated ones.
  const all = new Set(
    places.flatMap((name) => name.split('.').map((_, index, parts) => parts.slice(0, index + 1).join('.'))),
  )
  // Sorting puts a parent before its children, as its name is the beginning of theirs.
  registerStates([...all].sort().map((name) => ({ name, url: `/${name}`, component: screen })))
  Config.homeStateName = 'posts.feed'
})

/**
 * The menus have no name. The first is known by its label, UI_MORE; the personal one has only a
 * function for its label, so its icon stands in.
 */
const getName = (entry: NavbarEntry) => entry.name ?? entry.label ?? entry.icon!

/** The names of what shows, with the entries of a menu after it. */
function getShown(entries: NavbarEntry[]): string[] {
  // The entries of a hidden menu aren't looked at, so on phones neither menu adds anything.
  const shown = entries.filter((entry) => Navbar.isEntryVisible(bar, entry))
  return shown.flatMap((entry) => [getName(entry).replace(/^auth\./, ''), ...getShown(entry.children ?? [])])
}

const platform = ['HAS_QV', 'HAS_CHANNELS', 'HAS_EMPLOYEE_DIRECTORY', 'HAS_HELPDESK', 'HAS_STATS']

/**
 * In each row: the person, the roles added to those of the platform, the user's own fields, then
 * the bar on a desktop and on a phone.
 */
const people: [string, string[], Partial<UserRecord>, string, string][] = [
  [
    'an external person',
    [],
    {},
    'posts.feed notifications icon-navigation-menu my-profile directory.list helpdesk.categories logout',
    'posts.feed notifications',
  ],
  [
    'an employee',
    ['ROLE_INTERNAL'],
    {},
    'posts.feed ranking notifications chat.channels phonebook icon-navigation-menu my-profile phonebook helpdesk.categories logout',
    'posts.feed ranking notifications chat.channels phonebook',
  ],
  [
    'a manager',
    ['ROLE_INTERNAL', 'ROLE_RS', 'ROLE_SUPER_MISSION'],
    { hasAccessReviews: true },
    'posts.feed ranking UI_MORE dashboard.campaigns.home dashboard.missions.home posts.review notifications chat.channels phonebook icon-navigation-menu my-profile phonebook helpdesk.categories logout',
    'posts.feed ranking notifications chat.channels phonebook',
  ],
  [
    'an administrator of a platform with a directory of its own',
    ['ROLE_INTERNAL', 'ROLE_ADMIN', 'HAS_EMPLOYEE_DIRECTORY_V2', 'HAS_BLOG'],
    {},
    'posts.feed ranking UI_MORE stats notifications chat.channels phonebookv2 icon-navigation-menu my-profile phonebookv2 helpdesk.categories admin.users logout blog.articles',
    'posts.feed ranking notifications chat.channels phonebookv2',
  ],
]

beforeEach(() => vi.restoreAllMocks())

test.each(people)('the bar of %s', (_, roles, record, onDesktop, onPhone) => {
  RoleStore.replace([...platform, ...roles])
  User.user = { id: 1, roles: [], ...record } as unknown as UserRecord
  const width = vi.spyOn(Viewport, 'is').mockImplementation((name) => name === 'gt-xs')
  const entries = getDefaultEntries(bar)
  expect(getShown(entries).join(' ')).toBe(onDesktop)
  // The entries aren't built again: their visibility must follow the new width by itself.
  width.mockImplementation((name) => name === 'xs')
  expect(getShown(entries).join(' ')).toBe(onPhone)
})

test('who sees some levels only begins the metrics with those', () => {
  RoleStore.replace(['ROLE_ADMIN', 'HAS_METRICS', 'HAS_DASHBOARD_METRICS'])
  vi.spyOn(Viewport, 'is').mockReturnValue(true)
  // Builds the bar at each call, since the name of the metrics entry is settled while it is built.
  const getTarget = () => {
    const [menu] = getDefaultEntries(bar).filter(({ label }) => label === 'UI_MORE')
    return menu.children!.find(({ name }) => name?.startsWith('auth.metrics'))?.name
  }
  expect(getTarget()).toBe('auth.metrics.dashboard')
  User.user!.restrictedLevelConfigs = [{}]
  expect(getTarget()).toBe('auth.metrics.levels')
})
