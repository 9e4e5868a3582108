/*
 * Checks which people a change to a workspace lets in, and which of them the confirmation names.
 * The first table calls `findLetIn` and compares its list; the second runs the confirming
 * functions and takes the name out of the text handed to `Alert.showConfirm`. Both lean on the
 * spies set up before each test, and `named` carries the question's text from the spy to the
 * assertion.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import { readAnew } from '@/core/sending/readAnew'
import { createAccount, type WorkspaceRight } from '@/services/people/accounts/accountForm'
import { Posts } from '@/services/posts/posts'
import { WorkspaceAdministration } from './administration'
import { confirmCopy, confirmMove, confirmParticipants, confirmRights, confirmSettings, findLetIn } from './newReaders'
import type { Workspace } from './records'
import { Tree } from './tree/tree'

type Feed = Partial<Workspace>
const closed: Feed = { id: 1, name: 'Direction', is_secret: true }
const staff: Feed = { id: 1, name: 'Siège', readable_by_default_for_internals: true }
const everyone: Feed = { id: 1, readable_by_default: true }
const offered: Feed = { id: 1, subscription_management_read_by_user: true }
/**
 * Nobody but managers reads everything here, so its followers don't count as readers of older
 * posts.
 */
const toSome: Feed = { ...closed, subscription_less: true }
const groups = {
  subscription_management_read_by_user_ous: [
    { id: 4, name: 'Ouest' },
    { id: 5, name: 'Partenaires', for_externals: true },
  ],
}

/**
 * By workspace id. `TOM@test ` equals `tom@test` once trimmed and lowercased, so going from 1 to 2
 * leaves only zoe as new.
 */
const followers: Record<number, string[]> = { 1: ['lea@test', 'tom@test'], 2: ['TOM@test ', 'zoe@test'] }
const owner = { id: 7, first_name: 'Ali', last_name: 'Roy' }
let named = ''
beforeEach(() => {
  named = ''
  // The promise resolves instead of rejecting, so every question counts as confirmed while its
  // text is kept.
  vi.spyOn(Alert, 'showConfirm').mockImplementation(async ({ text }) => (named = text!) as never)
  // Workspace 3 has no posts, which ends `askAbout` before it can ask.
  vi.spyOn(Posts, 'getPostsCountByWorkspace').mockImplementation(async (id) => (id === 3 ? 0 : 8))
  // The first follower is also the manager: lea in workspace 1, which is why going from `toSome`
  // to `closed` lets in tom alone.
  vi.spyOn(WorkspaceAdministration, 'getAdmins').mockImplementation(async (id) => ({ users: [followers[id][0]] }))
  vi.spyOn(WorkspaceAdministration, 'getFollowerEmails').mockImplementation(async (id) => ({ users: followers[id] }))
  // Only zoe has a name to show, so tom stays an address. The angle brackets in her last name show
  // whether names are escaped in the question.
  vi.spyOn(WorkspaceAdministration, 'getFollowers').mockResolvedValue({
    users: [{ id: 6, email: 'zoe@test', first_name: 'Zoé', last_name: '<Petit>' }],
  } as never)
  vi.spyOn(WorkspaceAdministration, 'getWorkspaceAdminRulesByUser').mockResolvedValue([])
  vi.spyOn(WorkspaceAdministration, 'getWorkspaceRulesByUser').mockResolvedValue([])
})

it.each<[string, Feed, Feed, string[]]>([
  ['nobody once it is secret no more', closed, { ...closed, is_secret: false }, []],
  ['everybody if they can then subscribe', closed, offered, ['QV_CREATE_CAMPAIGN_TARGET_ALL']],
  ['colleagues', closed, staff, ['ROLE_INTERNAL']],
  ['nobody where everybody reads it and may now leave', everyone, { ...everyone, ...offered }, []],
  ['nobody where only colleagues are left', everyone, staff, []],
  ['people from outside where colleagues read it', staff, { ...staff, ...offered }, ['ROLE_EXTERNAL']],
  ['a group from outside alone', staff, { ...staff, ...offered, ...groups }, ['Partenaires']],
  ['those who read what was written to others', toSome, closed, ['tom@test']],
  ['colleagues, once posts are for all of them', { ...staff, subscription_less: true }, staff, ['ROLE_INTERNAL']],
  ['nobody where authors choose the readers from now on', closed, toSome, []],
])('other settings let in %s', async (_, before, after, readers) => {
  expect(await findLetIn(before, after)).toEqual(readers)
})

/**
 * `Lea@test` differs from the known address only in case, so tom is the one newcomer in `more`.
 * With `toSome` the followers are left out on both sides, and lea is new as a manager.
 */
const readers = { followers: ['lea@test'], admins: [] }
const more = { followers: ['Lea@test', 'tom@test'], admins: ['lea@test'] }
const give = (feed: Feed, before: Partial<WorkspaceRight>, after: Partial<WorkspaceRight>, held: string[] = []) => {
  // `total_posts` is absent, and only an exact 0 would drop the workspace as empty.
  vi.spyOn(Tree, 'loadFullTree').mockResolvedValue([{ workspace_data: { workspace: feed, folders: [] } }] as never)
  const account = { ...createAccount(), first_name: 'Ali', last_name: 'Roy', held }
  // The new form goes first. `held` is the same in both, so ROLE_ADMIN ends the check at once, and
  // ROLE_INTERNAL decides which kind the person belongs to.
  return confirmRights({ ...account, rights: [{ id: 1, ...after }] }, { ...account, rights: [{ id: 1, ...before }] })
}
it.each<[string, () => Promise<unknown>, string]>([
  ['a participant who comes, not those who are there', () => confirmParticipants(closed, more, readers), 'tom@test'],
  [
    'whoever was found by name by that',
    () => confirmParticipants(closed, more, readers, { 'tom@test': 'Tom Roy' }),
    'Tom Roy',
  ],
  ['only a new manager where authors choose the readers', () => confirmParticipants(toSome, more, readers), 'lea@test'],
  ['nobody where all read it', () => confirmParticipants(everyone, more, readers), ''],
  ['nobody where nothing stands in it', () => confirmParticipants({ ...closed, id: 3 }, more, readers), ''],
  ['a new owner', () => confirmSettings({ ...closed, owner }, closed), 'Ali Roy'],
  ['nobody for a new data feed', () => confirmSettings({ ...closed, owner }), ''],
  ['who reads the destination alone', () => confirmMove(closed, { ...closed, id: 2 }), 'Zoé &lt;Petit&gt;'],
  ['nobody for a move within it', () => confirmMove(closed, closed), ''],
  [
    'nobody where the server refuses to tell who reads it',
    () => {
      vi.spyOn(WorkspaceAdministration, 'getAdmins').mockRejectedValue({ status: 403, data: null })
      return confirmMove(closed, { ...closed, id: 2 })
    },
    '',
  ],
  [
    'whose rights are copied',
    () => {
      vi.spyOn(WorkspaceAdministration, 'getWorkspace').mockResolvedValue(closed as Workspace)
      return confirmCopy({ id: 2 }, closed)
    },
    'Zoé &lt;Petit&gt;',
  ],
  ['who gets a right', () => give(closed, {}, { is_readable: true }), 'Ali Roy'],
  ['no reader who becomes a manager', () => give(closed, { is_readable: true }, { is_admin: true }), ''],
  [
    'but there, where authors choose the readers',
    () => give(toSome, { is_readable: true }, { is_admin: true }),
    'Ali Roy',
  ],
  ['no colleague where all colleagues read', () => give(staff, {}, { is_readable: true }, ['ROLE_INTERNAL']), ''],
  ['a partner there', () => give(staff, {}, { is_readable: true }), 'Ali Roy'],
  ['no administrator, who reads all', () => give(closed, {}, { is_readable: true }, ['ROLE_ADMIN']), ''],
])('the question names %s', async (_, save, name) => {
  await readAnew(save)
  // When nothing is asked, `named` is still empty and the result falls back to an empty string.
  // The optional space allows for punctuation that sets one before the colon.
  expect(/UI_NEW_READERS\s?: (.*?)<\/li>/.exec(named)?.[1] ?? '').toBe(name)
})
