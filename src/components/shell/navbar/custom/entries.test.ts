/*
 * Builds navbar entries from widget settings as an administrator would store them, and checks
 * their names, badges, visibility and what pressing them does. Actions are replaced by spies,
 * while roles, configuration and the user are set on the shared stores before each test. Since
 * entries work out visibility when asked, many tests build once, then change a role or the kind of
 * screen and ask again.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { Alert } from '@/core/alert/alert'
import { Config } from '@/core/config/config'
import { registerActions } from '@/core/navbar/actions'
import { Navbar } from '@/core/navbar/navbar'
import type { NavbarContext, NavbarEntry } from '@/core/navbar/records'
import { RoleStore } from '@/core/roles'
import { registerStates } from '@/core/router/states'
import { answerRequests } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { Viewport } from '@/core/viewport'
import type { WidgetConfig } from '@/services/widgets/settings/records'
import { receiveMissionNotification } from './missionDots'
import { processStates, withAdministration } from './entries'
import { processCustomStyle } from './style'

/**
 * Read through a function by the entries, so a test may change it after building.
 */
let isMobile = false
/**
 * The counts differ, 2 conversations and 3 notifications, so a sum of 5 shows that both were
 * added.
 */
const context = {
  user: { first_name: 'Léa', last_name: 'Roy' },
  isActive: () => false,
  getTotalUnreadMessages: () => 2,
  hasUnreadNotifications: () => true,
  getUnreadNotifications: () => 3,
} as unknown as NavbarContext

/**
 * Settings hold their fields as a list of key and value pairs; this lets the tests write plain
 * objects.
 */
const toList = (values: Record<string, unknown>) => Object.entries(values).map(([key, value]) => ({ key, value }))
const widget = (type: string, fields: object = {}, styling: object = {}, more: Partial<WidgetConfig> = {}) => ({
  type,
  fields: toList({ ...fields }),
  styling: toList({ ...styling }),
  ...more,
})
/**
 * The array exists before its entries do, because they look up their neighbours through getEntries
 * when pressed. Being reactive, it hands out the same proxies that the tests inspect.
 */
function build(...widgets: WidgetConfig[]) {
  const entries: NavbarEntry[] = reactive([])
  entries.push(...processStates(widgets, { isMobile: () => isMobile, getEntries: () => entries }))
  return entries
}
const isVisible = (entry: NavbarEntry) => Navbar.isEntryVisible(context, entry)
/**
 * Does nothing for an entry without a callback, such as one that only leads to a state.
 */
const press = (entry: NavbarEntry) => entry.callback?.(context, entry)
const linkTo = (value: string) => ({ title: 'Lien', link: [{ name: value, value }] })

const actions = {
  openMissions: vi.fn(),
  openComposer: vi.fn(),
  chooseWorkspace: vi.fn(),
  setSpringboardOptions: vi.fn(),
  toggleSpringboard: vi.fn(),
}

beforeAll(() => {
  const screen = async () => ({ default: {} })
  // Places left out here, such as auth.nowhere and auth.stats, count as unknown, which some tests
  // rely on.
  const names = [
    'auth.my-profile',
    'auth.notifications',
    'auth.chat',
    'auth.chat.channels',
    'auth.stacked',
    'auth.admin',
    'auth.admin.users',
  ]
  registerStates([
    { name: 'auth', url: '', abstract: true, component: screen },
    ...names.map((name) => ({ name, url: `/${name}`, component: screen })),
    { name: 'auth.stacked.feed', url: '', component: screen },
  ])
  registerActions(actions)
})
beforeEach(() => {
  // Clears the recorded calls of the shared spies, so that each test counts its own.
  vi.clearAllMocks()
  isMobile = false
  Object.assign(Config, { homeStateName: 'posts.feed', apiUrl: '/api' })
  RoleStore.replace(['ROLE_INTERNAL', 'HAS_CHANNELS', 'HAS_STACKED_VIEW_DEFAULT'])
  User.user = { id: 7, roles: [] } as unknown as UserRecord
})

// The home link takes the name of the feed it ends up at. The link to an unregistered state is
// built all the same, but stays hidden.
test('a link behaves as the place that it leads to', () => {
  const targets = ['auth.homepage', 'auth.my-profile', 'auth.notifications', 'auth.nowhere']
  const [home, profile, notifications, nowhere] = build(...targets.map((name) => widget('link', linkTo(name))))
  expect(home.name).toBe('auth.stacked.feed')
  expect(profile.getLabel!(context, profile)).toBe('Léa Roy')
  expect(notifications.getBadge!(context, notifications)).toBe(3)
  expect(notifications).toMatchObject({ template: 'components_navbar_notifications', label: undefined })
  expect(notifications.classes).toContain('with-right-aligned-dropdown')
  expect([home, nowhere].map(isVisible)).toEqual([true, false])
})

test('whoever administers gets back there from any bar, by one entry', () => {
  const target = 'auth.admin.users'
  const own = widget('link', linkTo(target))
  // Counts the visible entries to one target after the administration entry may have been added.
  const countWays = (...widgets: WidgetConfig[]) =>
    withAdministration(build(...widgets), { isMobile: () => isMobile, getEntries: () => [] }).filter(
      (entry) => entry.name === target && isVisible(entry),
    ).length
  expect(countWays()).toBe(0)
  RoleStore.replace(['ROLE_ADMIN'])
  // A bar that already has its own link does not get a second visible one.
  expect([countWays(), countWays(own)]).toEqual([1, 1])
  // The own link is for phones and hidden on this wide screen, so the added entry is the one
  // counted.
  expect(countWays({ ...own, styling: toList({ visibility: 'mobile' }) })).toBe(1)
  isMobile = true // the top bar has it
  expect(countWays()).toBe(0)
})

// Separators show everywhere, whatever their setting; links obey it, and the same built links
// answer anew once the screen changes.
test('entries keep to the kind of screen that they are meant for', () => {
  const entries = build(...['all', 'web', 'mobile'].map((visibility) => widget('separator', {}, { visibility })))
  const links = build(
    ...['all', 'web', 'mobile'].map((visibility) => widget('externalLink', { link: 'x' }, { visibility })),
  )
  expect(entries.map(isVisible)).toEqual([true, true, true])
  expect(links.map(isVisible)).toEqual([true, true, false])
  isMobile = true
  expect(links.map(isVisible)).toEqual([true, false, true])
})

// The right to write in a feed is a role made of its number, so "2_WRITE" opens feeds[1], whose
// value is 2.
test('the composer opens where the person may write, and lets them choose between several places', () => {
  const feeds = [1, 2, 3].map((value) => ({ value, name: `Flux ${value}` }))
  const [button] = build(widget('button', { action: 'openComposer', feeds }))
  press(button)
  // Without a right to any of the three feeds, the press does nothing.
  expect(actions.openComposer).not.toHaveBeenCalled()
  RoleStore.replace(['2_WRITE'])
  press(button)
  expect(actions.openComposer).toHaveBeenCalledWith({ workspace: feeds[1] })
  RoleStore.replace(['2_WRITE', '3_WRITE'])
  press(button)
  // Only the two permitted feeds are offered; the first is left out.
  expect(actions.chooseWorkspace).toHaveBeenCalledWith([feeds[1], feeds[2]])
})

test('mission badges turn grey when seen and red with the next mission, in menus too', () => {
  const requests = answerRequests({ 'POST /navbars/clean/badge': {} })
  const row = (key: string, value: unknown) => ({ key, value })
  // A menu stores each child as a row of prefixed keys, with repeaterType telling which kind it
  // is.
  const children = [[row('repeaterType', 'button'), row('repeater-button-action', 'openMissions')]]
  // A button has its colour directly in extra_data, whereas a menu has it under the name of the
  // badge.
  const [button, menu] = build(
    widget('button', { action: 'openMissions' }, {}, { extra_data: { color: 'tomato' } }),
    widget('dropdown', { children }, {}, { extra_data: { missions: { color: 'tomato' } } }),
  )
  // Looks the dots up anew each time, for the button, the menu and the menu's child.
  const getColors = () => [button, menu, menu.children![0]].map(({ dots }) => dots?.mission)
  // One press on the button greys all three, since the whole bar is marked.
  press(button)
  expect(getColors()).toEqual(['grey', 'grey', 'grey'])
  // A notification of another type leaves the colours alone.
  receiveMissionNotification([button, menu], { type: 'social' })
  expect(getColors()).toEqual(['grey', 'grey', 'grey'])
  receiveMissionNotification([button, menu], { type: 'mission' })
  expect(getColors()).toEqual(['tomato', 'tomato', 'tomato'])
  expect(requests).toHaveLength(2)

  // Managing a level makes the person a reviewer, who is not offered the missions button.
  User.user!.missions_manager_levels_ids = [1]
  expect(isVisible(button)).toBe(false)
})

test('a menu adds up the badges of what it shows, and comes as a sheet on a phone', () => {
  // The row for auth.stats leads to no registered state, so it adds nothing to the badge and is
  // missing from the sheet.
  const rows = ['auth.notifications', 'auth.chat.channels', 'auth.stats', 'auth.my-profile'].map((name) => [
    { key: 'repeaterType', value: 'link' },
    { key: 'repeater-link-title', value: name },
    { key: 'repeater-link-link', value: [{ name, value: name }] },
    { key: 'repeaterIcon', value: [{ name: 'star', value: 'star' }] },
  ])
  const [menu, empty] = build(widget('dropdown', { children: rows }), widget('dropdown'))
  // 3 notifications and 2 unread conversations; the profile adds none.
  expect(menu.getBadge!(context, menu)).toBe(5)
  expect(menu.children![0].icon).toBe('icon-star')
  // A menu without children has nothing to open and is hidden.
  expect([menu, empty].map(isVisible)).toEqual([true, false])
  press(menu)
  expect(menu.isClicked).toBe(true)

  // The menu built for the wide screen now opens a sheet instead, because the press asks for the
  // kind of screen.
  isMobile = true
  const showActionSheet = vi.spyOn(Alert, 'showActionSheet').mockReturnValue()
  press(menu)
  // Those with something new have a dot.
  expect(showActionSheet.mock.calls[0][0].buttons!.map(({ label, icon }) => [label, icon?.type])).toEqual([
    ['auth.notifications', 'circle'],
    ['auth.chat.channels', 'circle'],
    ['Léa Roy', undefined],
  ])
})

test('the springboard has a button on the phones of those who have a springboard', () => {
  isMobile = true
  // Answers true to one call only; later ones get the real answer.
  vi.spyOn(Viewport, 'is').mockReturnValueOnce(true)
  const [button] = build(widget('button', { action: 'openMobileAnchor', displayMode: 'fixed' }))
  RoleStore.replace(['ROLE_INTERNAL', 'HAS_SPRINGBOARD'])
  expect(isVisible(button)).toBe(true)
  // The springboard role alone is not enough: without ROLE_INTERNAL the button goes away.
  RoleStore.replace(['HAS_SPRINGBOARD'])
  expect(isVisible(button)).toBe(false)
})

// The left margin of 0 becomes "0px", while the right one, which is not set, falls back to "15px".
// Custom colours become a style string of name and value.
test('the page style comes with the first widget; a margin of 0 is a margin', () => {
  const styling = toList({ marginLeft: 0, customColors: { '--navbar-badge-color': '#fde61a' } })
  expect(processCustomStyle(widget('link', {}, {}, { navbar_config: { styling } }))).toEqual({
    customStyle: { paddingLeft: '0px', paddingRight: '15px' },
    customColors: '--navbar-badge-color:#fde61a',
  })
  const background = (styling: object) => build(widget('image', {}, styling))[0].styles
  expect(background({ bgColor: '#fff' })).toMatchObject({ backgroundColor: '#fff' })
  // With the larger image size the same background colour yields no styles at all.
  expect(background({ bgColor: '#fff', imageSize: 'larger' })).toBeUndefined()
})
