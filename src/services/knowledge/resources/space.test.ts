/*
 * Checks the folder helpers and the rule for who may change a folder, on small trees built by
 * hand. `folder` and `resource` fill in only what the types need, and each case adds the parents,
 * children or flags that it is about. The rule for administrators is tried with `User.isAdmin`
 * replaced, so that no signed-in user is needed.
 */
import { expect, it, vi } from 'vitest'
import { User } from '@/core/user/user'
import type { ResourceCategory, SharedResource } from './records'
import { SharedDocuments } from './sharedDocuments'
import { getLatestResources, getWay, hasPalvoren } from './space'

const folder = (id: number, more: Partial<ResourceCategory> = {}): ResourceCategory => ({ id, name: `${id}`, ...more })
/**
 * Takes a day of one digit, as the zero before it is fixed. Dates are compared as text, which
 * gives the right order only while they all have the same width.
 */
const resource = (id: number, day: number): SharedResource => ({ id, label: `${id}`, created_at: `2026-05-0${day}` })

it('finds the way from the top, also when a folder lies in itself', () => {
  const inner = folder(3, { parent: folder(2, { parent: folder(1, { is_for_palvoren: true }) }) })
  expect(getWay(inner).map(({ id }) => id)).toEqual([1, 2, 3])
  expect([hasPalvoren(inner), hasPalvoren(inner.parent!.parent!), hasPalvoren(folder(4))]).toEqual([true, true, false])
  // Folder 5 lies in 6, which lies in 5 again. The walk takes 5, puts 6 before it and stops on
  // meeting 5 a second time, hence 6, 5.
  const circular = folder(5)
  circular.parent = folder(6, { parent: circular })
  expect(getWay(circular).map(({ id }) => id)).toEqual([6, 5])
})

it('shows all of the latest resources of a folder, or the five newest of those within', () => {
  const own = [1, 2, 3, 4, 5, 6, 7, 8].map((day) => resource(day, day))
  const children = [
    folder(1, { latest_resources: own.slice(0, 4) }),
    folder(2, { latest_resources: own.slice(4) }),
    folder(3),
  ]
  expect(getLatestResources(folder(9, { latest_resources: own, children }))).toHaveLength(8)
  // An empty list counts as having none, so the subfolders are asked. Joined, their resources run
  // from day 1 to 8; sorting turns them round and the cut leaves 8 to 4.
  expect(getLatestResources(folder(9, { latest_resources: [], children })).map(({ id }) => id)).toEqual([8, 7, 6, 5, 4])
  expect(getLatestResources(null)).toEqual([])
})

// The two booleans are the answers expected for a reader and for an administrator of the platform,
// in the order in which the test below tries them. Rights reach down one level only: a flag on the
// parent counts, one on the parent's parent doesn't.
it.each<[string, ResourceCategory | null | undefined, boolean, boolean]>([
  ['its administrators', folder(1, { current_user_is_category_admin: true }), true, true],
  [
    'those of the folder around it',
    folder(1, { parent: folder(2, { current_user_is_category_admin: true }) }),
    true,
    true,
  ],
  [
    'nobody from further up',
    folder(1, { parent: folder(2, { parent: folder(3, { current_user_is_category_admin: true }) }) }),
    false,
    true,
  ],
  ['administrators of the platform at the top', null, false, true],
  ['nobody before it has come', undefined, false, false],
])('lets a folder be changed by %s', (_who, category, forReaders, forAdministrators) => {
  const isAdmin = vi.spyOn(User, 'isAdmin')
  const answers = [false, true].map((value) => {
    isAdmin.mockReturnValue(value)
    return SharedDocuments.canSeeAdminActionsForCategory(category)
  })
  expect(answers).toEqual([forReaders, forAdministrators])
})
