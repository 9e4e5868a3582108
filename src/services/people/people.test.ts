/*
 * Checks the rules that decide what people see of each other and of their own settings: directory
 * access, contact lines, profile texts, preferences and workspace subscriptions. Several of these
 * read shared state (`RoleStore`, `User.user`, `Config`) instead of taking it as an argument, so
 * the setup before each test puts roles and user back to a known start. Records are partial and
 * cast, holding little more than the fields a case needs.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import { Config } from '@/core/config/config'
import { setUpPlatform } from '@/core/config/setup'
import { RoleStore } from '@/core/roles'
import type { SettingEntry } from '@/core/settings/catalogue/records'
import { createCatalogue } from '@/core/settings/catalogue/catalogue'
import type { UserRecord, WorkspaceRule } from '@/core/user/records'
import { User } from '@/core/user/user'
import type { AuthorizedWorkspaceRules, Workspace } from '@/services/workspaces/records'
import type { Collection, TreeNode } from '@/services/workspaces/tree/records'
import { getDirectoryState } from './directory/access'
import { canChatWith, getAccountId, getContacts, getLevelLines, type Person } from './directory/card'
import { getLevelFilters, readIds, replaceLevels } from './directory/levels'
import { getOffered, getSections, isShown } from './preferences'
import { getIdentityLines, getInformation } from './profile/identity'
import { getFeeds, isUnfolded, mayChange } from '@/services/workspaces/subscriptions'

// Roles start empty and the signed-in user has id 1. The chat test relies on that id, and tests
// that need roles replace the empty list themselves.
beforeEach(() => {
  setUpPlatform()
  RoleStore.replace([])
  User.user = { id: 1, roles: [] } as unknown as UserRecord
})

describe('the directory', () => {
  // The rows fix the precedence: the hiding role beats the rest, and version 2 beats the older
  // directory when both roles are present. Version 2 without `ROLE_INTERNAL` gives no state,
  // whereas the older role alone still leads to the plain list.
  it.each([
    [['ROLE_HIDE_LIST_USERS', 'ROLE_INTERNAL', 'HAS_EMPLOYEE_DIRECTORY_V2'], null],
    [['ROLE_INTERNAL', 'HAS_EMPLOYEE_DIRECTORY', 'HAS_EMPLOYEE_DIRECTORY_V2'], 'auth.phonebookv2'],
    [['HAS_EMPLOYEE_DIRECTORY_V2'], null],
    [['ROLE_INTERNAL', 'HAS_EMPLOYEE_DIRECTORY'], 'auth.phonebook'],
    [['HAS_EMPLOYEE_DIRECTORY'], 'auth.directory.list'],
    [['ROLE_INTERNAL'], 'auth.directory.list'],
  ])('with %j is %s', (roles, state) => {
    RoleStore.replace(roles)
    expect(getDirectoryState()).toBe(state)
  })

  const configs = [
    { id: 1, index: 2, name: 'Magasin', show_in_directory: true },
    { id: 2, index: 1, name: 'Région', show_in_directory: false },
  ]
  // Level 9 has no name, "angers" starts with a small letter and dimension 3 has no config, so
  // that filtering, sorting and unknown dimensions are covered by one list.
  const levels = [
    { id: 7, index: 2, name: 'Nantes' },
    { id: 8, index: 2, name: 'angers' },
    { id: 9, index: 2, name: '' },
    { id: 5, index: 1, name: 'Ouest' },
    { id: 6, index: 3, name: 'Vente' },
  ]

  it('filters by the dimensions that it shows', () => {
    const [filter, ...others] = getLevelFilters(levels, configs)
    // Dimension 1 is configured but not shown, so one filter remains. In it the nameless level 9
    // is gone and "angers" (8) comes before "Nantes" (7) despite its small letter.
    expect([filter.levels.map(({ id }) => id), others]).toEqual([[8, 7], []])
    expect(getLevelFilters(levels, configs, () => false)).toEqual([])
    // Replacing works on one dimension: 7 belongs to dimension 2 and gives way to 8, 6 belongs to
    // dimension 3 and stays, and 404 is no known level and is dropped.
    expect(replaceLevels(readIds('6,7,404'), levels, 2, [levels[1]])).toEqual([8, 6])
  })

  it('tells of somebody what they and the platform let it tell', () => {
    const person = {
      id: 3,
      email: 'a@b.c',
      show_email_in_directory: false,
      phone_number: '01 02',
      employee: { levels: [levels[0], levels[3]] },
    } as unknown as Person
    // The person also has "Ouest", but its dimension isn't shown in the directory.
    expect(getLevelLines(person, configs)).toEqual([{ label: 'Magasin', value: 'Nantes' }])
    expect(getContacts(person)).toEqual([{ icon: 'phone', text: '01 02', address: 'tel:0102' }])
    expect(getContacts({ ...person, show_email_in_directory: true })).toHaveLength(2)
    // `Config` is shared by the tests, so the switch is cleared again at the end of this one.
    Config.hide_phone = true
    expect(getContacts(person)).toEqual([])
    Config.hide_phone = undefined
  })

  it('knows which number is that of an account', () => {
    // An entry of the staff register may have no account, and its own id may be that of another person's account.
    expect(getAccountId({ id: 1, user_id: null } as Person)).toBeNull()
    // `user_id` wins where it is present, and a null one means no account. The record's own id
    // counts just where `user_id` is missing altogether.
    expect(getAccountId({ id: 1, user_id: 4 } as Person)).toBe(4)
    expect(getAccountId({ id: 4 } as Person)).toBe(4)
    RoleStore.replace(['ROLE_INTERNAL', 'HAS_CHANNELS'])
    // Even with these roles there is no chat without an account, nor with oneself: 1 is the
    // signed-in user.
    expect([canChatWith(null), canChatWith(1)]).toEqual([false, false])
  })
})

it.each<[string, boolean, string]>([
  ['level_2', false, 'Nantes'],
  ['level_4', false, ''],
  ['email', true, 'a@b.c'],
  ['email', false, ''],
  ['phone', false, '01'],
  ['city', false, ''],
])('shows %s below a name', (show, show_email_in_directory, text) => {
  // The level's index is text here, as a server may send it. The city is filled in so that the
  // last row proves it is ignored, not merely empty.
  const user = {
    email: 'a@b.c',
    phone_number: '01',
    city: 'Lyon',
    employee: { levels: [{ index: '2', name: 'Nantes' }] },
  }
  expect(getInformation({ ...user, show_email_in_directory, user_informations: { show } } as never)).toBe(text)
})

it('leaves out of a profile what is empty or hidden', () => {
  const answers = ['', 'Breton'].map((value, id) => ({ profile_content: { id, field_name: `Champ ${id}` }, value }))
  const user = { job: 'Vendeur', city: '', email: 'a@b.c', user_profile_contents: answers } as unknown as UserRecord
  // The e-mail is missing because `show_email_in_directory` isn't set, which counts as hidden. The
  // first answer, "Champ 0", is empty and therefore left out.
  expect(getIdentityLines(user)).toEqual([
    { label: 'JOB', value: 'Vendeur' },
    { label: 'Champ 1', value: 'Breton' },
  ])
})

describe('preferences', () => {
  // Builds the stored values from name and value pairs. The same platform list goes to both
  // functions, as sections check their requirements against the platform and not against the
  // person's choices.
  const offer = (platform: [string, number][], own: [string, number][] = []) => {
    const toList = (values: [string, number][]) => values.map(([name, value]) => ({ name, value }))
    const stored = { platform: toList(platform), own: toList(own), ownTexts: [] }
    const offered = getOffered(createCatalogue(), stored)
    return { offered, sections: getSections(offered, stored.platform) }
  }
  const find = (offered: SettingEntry[], name: string) => offered.find((entry) => entry.name === name)

  it('offer what is personal, and what the platform has on', () => {
    const name = 'HAS_STACKED_VIEW_DEFAULT'
    // The three cases: off on the platform means not offered; on means offered with the platform's
    // value; and the person's own 0 then overrides the 1 without removing the entry.
    expect(find(offer([[name, 0]]).offered, name)).toBeUndefined()
    expect(find(offer([[name, 1]]).offered, name)?.value).toBe(1)
    expect(find(offer([[name, 1]], [[name, 0]]).offered, name)?.value).toBe(0)
    expect(
      offer([[name, 1]])
        .sections.at(-1)!
        .settings.map((entry) => entry.name),
    ).toContain(name)
  })

  it('show reports while the platform sends them, and what depends on another choice with it', () => {
    // Index 3 is the activity report, the fourth entry of `named` in the preferences, so
    // reordering that list breaks this lookup.
    const countReports = (platform: [string, number][]) => offer(platform).sections[3].settings.length
    expect([countReports([]), countReports([['HAS_ACTIVITY_REPORT', 1]])]).toEqual([0, 1])
    const { offered } = offer([])
    const dependent = find(offered, 'HAS_DO_NOT_DISTURB_PRIVATE_MESSAGE')!
    expect(isShown(dependent, offered)).toBe(false)
    // `find` returns the entry itself, so this change reaches the `offered` list that `isShown`
    // reads on the next line.
    find(offered, 'HAS_DO_NOT_DISTURB')!.value = true
    expect(isShown(dependent, offered)).toBe(true)
  })
})

describe('subscriptions', () => {
  const readable = { id: 1, is_readable: true } as WorkspaceRule
  const openToAll = { id: 1, subscription_management_read_by_user: true, silent_mode: true } as Workspace

  it('can be changed where the workspace and the own unit allow it', () => {
    // A missing unit flag doesn't block a change, but an explicit false does. Muted following
    // needs more than the workspace's silent mode: the person must already have a readable rule.
    expect(mayChange('is_readable', openToAll)).toBe(true)
    expect(mayChange('is_readable', { ...openToAll, is_user_in_ous_for_read_management: false })).toBe(false)
    expect(mayChange('is_writable', openToAll)).toBe(false)
    expect([mayChange('is_half_readable', openToAll), mayChange('is_half_readable', openToAll, readable)]).toEqual([
      false,
      true,
    ])
  })

  it('stand by category, from the tree and from the rules', () => {
    const workspace = (id: number, position: number, more = {}) =>
      ({ ...openToAll, id, position, ...more }) as Workspace
    const category = (id: number, position: number) => ({ id, name: `${id}`, position })
    const tree = {
      cat_1: { category: category(1, 5), workspaces: { 3: { workspace_data: { workspace: workspace(3, 2) } } } },
      cat_9: { category: category(9, 1), workspaces: {} },
    } as unknown as Collection<TreeNode>
    const rules = (...workspaces: Workspace[]) => ({
      name: '',
      workspaceRules: workspaces.map((each) => ({ workspace: each })),
    })
    const authorized = {
      1: rules(workspace(4, 1), workspace(5, 0, { subscription_management_read_by_user: false })),
      2: rules(workspace(6, 0, { category: category(2, 3) })),
      3: { name: 'Some servers leave empty lists out' },
    } as unknown as AuthorizedWorkspaceRules
    // Categories follow their position: 2 (at 3) precedes 1 (at 5), and 9 vanishes for lack of
    // workspaces. In category 1, workspace 4 from the rules joins 3 from the tree and precedes it
    // by position, while 5 is dropped because readers can't manage its subscription.
    const feeds = getFeeds(tree, authorized, [])
    expect(feeds.map((each) => [each.category.id, each.workspaces.map(({ id }) => id)])).toEqual([
      [2, [6]],
      [1, [4, 3]],
    ])
  })

  it.each([
    ['all-opened', [], [true, true]],
    ['all-closed', [], [false, false]],
    ['first-opened', [], [true, false]],
    ['one-opened', ['40'], [false, true]],
    ['anything', [], [true, true]],
  ])('unfold with "%s" %j', (open, ids, expected) => {
    // The ids arrive as text, yet '40' must match the number 40. An unknown setting unfolds
    // everything.
    expect([12, 40].map((id, index) => isUnfolded(open, ids, id, index))).toEqual(expected)
  })
})
