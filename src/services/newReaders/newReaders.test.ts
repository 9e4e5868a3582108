/*
 * Checks the rules that decide whether a change lets new people read something, and the text that
 * tells of it. The tables cover rights in a data feed, its settings and the groups around a thing,
 * each as a state before and after. The remaining tests check how the findings are put into words
 * and what happens when they can't be loaded.
 */
import { expect, it } from 'vitest'
import type { Workspace } from '@/services/workspaces/records'
import { findLetIn, showsMore, type Reading } from './feeds'
import { findNewGroups } from './groups'
import { describe as describeShown, describeFirst, everybody } from './question'

const closed: Partial<Workspace> = { is_secret: true }
const staff: Partial<Workspace> = { readable_by_default_for_internals: true }
const everyone: Partial<Workspace> = { readable_by_default: true }
/**
 * Without named groups, this counts as open to colleagues and people from outside alike; adding
 * groups narrows it to them.
 */
const offered: Partial<Workspace> = { subscription_management_read_by_user: true }
const groups = {
  subscription_management_read_by_user_ous: [
    { id: 4, name: 'Ouest' },
    { id: 5, name: 'Partenaires', for_externals: true },
  ],
}
const toSome: Partial<Workspace> = { ...staff, subscription_less: true }
/**
 * The input isn't hidden_for_admin, so managers see answers that readers don't. That makes a
 * reader's step up to manager count as more.
 */
const withHidden = { ...staff, workspace_form: { workspace_form_inputs: [{ hidden: true }] } } as Partial<Workspace>
const reads: Reading = { is_readable: true }
const manages: Reading = { is_admin: true }

// Most rows leave out isInternal, and undefined then selects the default of showsMore, a
// colleague. A manager who becomes a reader gains nothing, since is_admin already counts as
// reading.
it.each<[string, Partial<Workspace>, Reading, Reading, boolean, isInternal?: boolean]>([
  ['a reader of a closed data feed', closed, {}, reads, true],
  ['somebody who reads it already', closed, reads, { ...reads, ...manages }, false],
  ['its manager, who becomes a reader too', closed, manages, { ...reads, ...manages }, false],
  ['a colleague, where all colleagues read', staff, {}, reads, false],
  ['a partner, where only colleagues do', staff, {}, reads, true, false],
  ['whoever could subscribe by themselves', offered, {}, reads, false, false],
  [
    'a member of another group than those who can',
    { ...offered, subscription_management_read_by_user_ous: [{ id: 4, name: 'Ouest' }] },
    {},
    reads,
    true,
  ],
  ['a reader of posts to chosen people', toSome, {}, reads, false],
  ['their manager', toSome, reads, { ...reads, ...manages }, true],
  ['a manager, who reads hidden answers', withHidden, reads, { ...reads, ...manages }, true],
])('tells what a right opens to %s', (_, feed, before, after, isMore, isInternal) => {
  expect(showsMore(feed, before, after, isInternal)).toBe(isMore)
})

// When both kinds of people are new, a single everybody() replaces the two names. Where colleagues
// read already, the internal group Ouest adds nobody, so Partenaires is named alone. The roles are
// expected as translation keys.
it.each<[string, Partial<Workspace>, Partial<Workspace>, string[]]>([
  ['nobody once it is secret no more', closed, {}, []],
  ['everybody if they can then subscribe', { ...closed, ...offered }, offered, [everybody()]],
  ['colleagues', {}, staff, ['ROLE_INTERNAL']],
  ['nobody where everybody reads it and may now leave', everyone, { ...everyone, ...offered }, []],
  ['nobody where only colleagues are left', everyone, staff, []],
  ['people from outside where colleagues read it', staff, { ...staff, ...offered }, ['ROLE_EXTERNAL']],
  ['a group from outside alone', staff, { ...staff, ...offered, ...groups }, ['Partenaires']],
])('lets in %s', (_, before, after, readers) => {
  expect(findLetIn(before, after)).toEqual(readers)
})

// Six names are cut after the fifth and followed by their total. A heading whose list is empty is
// dropped, and the text is empty if either the readers or the things are missing.
it('names who comes to read what, and asks nothing where nothing opens', () => {
  const readers = ['Zoé <Roy>']
  const text = describeShown({ readers, things: { TREE_WORKSPACES: [...'ABCDEF'], UI_POSTS_TITLE: [] } })
  // Names must come out escaped, because the text is used as markup.
  expect(text).toContain('Zoé &lt;Roy&gt;')
  expect(text).toContain('A, B, C, D, E… (6)')
  expect(text).not.toContain('UI_POSTS_TITLE')
  expect([
    describeShown({ readers, things: { TREE_WORKSPACES: [] } }),
    describeShown({ readers: [], things: { TREE_WORKSPACES: ['A'] } }),
  ]).toEqual(['', ''])
})

// An empty text and null are different answers: a refusal with 403 still leads to a question, a
// failure with 500 doesn't.
it.each([
  ['asks without names where the server refuses them', 403, ''],
  ['asks nothing as long as nobody can find out', 500, null],
])('%s', async (_, status, text) => {
  // The rejection has to be caught inside describeFirst; if it got through, the await would throw.
  expect(await describeFirst({}, () => Promise.reject({ status, data: null }))).toBe(text)
})

const [west, shops] = [
  { id: 1, name: 'Ouest' },
  { id: 2, name: 'Magasins' },
]
// Each inner list is one audience, and a reader must belong to all of them; an empty one limits
// nobody. From [[west], [shops]] to [[shops]], members of shops no longer need west too, so
// Magasins is named. In the last row both sides come down to [[west]] once the empty lists are
// dropped, so nobody is new.
it.each([
  ['nobody new', [[west]], [[west]], []],
  ['nobody where more people are left out', [[west]], [[west], [shops]], []],
  ['nobody where everybody reads it', [[]], [[west]], []],
  ['everybody', [[west], []], [[], []], [everybody()]],
  ['the members of a group that comes', [[west]], [[west, shops]], ['Magasins']],
  ['all members of a group of which some read it', [[west], [shops]], [[shops]], ['Magasins']],
  ['nobody where the group only moves outwards', [[], [west]], [[west], []], []],
])('other groups let in %s', (_, before, after, readers) => {
  expect(findNewGroups(before, after)).toEqual(readers)
})
