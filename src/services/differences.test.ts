/*
 * Joins the work of two people on one record: `before` is what both started from, `own` is one
 * person's version and `now` is what others have stored since. `findChanges` supplies what
 * `applyChanges` carries over, or `resumeChanges` when a draft is taken up again, and the result
 * is compared whole. The `settle` mocks show which fields count as disputed.
 */
import { expect, it, vi } from 'vitest'
import { applyChanges, findChanges, resumeChanges } from './differences'

it('carries what one person has changed into what others have made of the record since', () => {
  const binder = (title: string, content: string, resources: object[]) => ({ title, content, resources })
  const link = (id: number, label: string, position = id) => ({ id, label, position })
  const before = binder('Vitrines', 'Avant', [link(1, 'A'), link(2, 'B'), link(3, 'C')])
  const own = binder('Nos vitrines', 'Avant', [{ ...link(1, 'A'), edit: true }, link(2, 'B bis'), { label: 'Neuf' }])
  const now = binder('Vitrines', 'Après', [link(1, 'A bis'), link(2, 'B', 9), link(3, 'C'), link(4, 'D')])
  const changes = findChanges(before, own)!
  // The round trip through JSON stands for a stored draft. Entry 3 goes, as `before` had it and
  // `own` lacks it; entry 4 stays, as `before` didn't have it. Entry 2 takes only the new label,
  // so position 9 survives.
  expect(applyChanges(now, JSON.parse(JSON.stringify(changes)))).toEqual(
    binder('Nos vitrines', 'Après', [link(1, 'A bis'), link(2, 'B bis', 9), link(4, 'D'), { label: 'Neuf' }]),
  )
  // `edit` is left out of the comparison, so opening entries is no change.
  expect(findChanges(before, { ...before, resources: before.resources.map((each) => ({ ...each, edit: true })) })).toBe(
    null,
  )
})

it('tells who has changed the same, also when it is taken up again later', () => {
  const before = { title: 'Vitrines', content: 'Avant', groups: ['1', '2'], file: { id: 3, name: 'a', size: 1 } }
  const own = { ...before, title: 'Nos vitrines', content: 'À moi', groups: ['1', '3'], file: { id: 4 } }
  // The file still has id 3, so its new name and size are no dispute, and file 4 replaces it.
  const now = { ...before, content: 'À elle', groups: ['1', '2', '5'], file: { size: 2, name: 'b', id: 3 } }
  const stored = JSON.parse(JSON.stringify(findChanges(before, own)))
  const { original, model } = resumeChanges(now, stored)!
  const joined = { title: 'Nos vitrines', groups: ['1', '5', '3'], file: { id: 4 } }
  expect(model).toEqual({ ...joined, content: 'À moi' })

  expect(resumeChanges({ ...now, ...own }, stored)).toBe(null) // it has arrived meanwhile

  const settle = vi.fn((_key, theirs) => theirs)
  // `original` already holds group 5 but still "Avant", so only the content is disputed.
  expect(applyChanges(now, findChanges(original, model)!, settle)).toEqual({ ...joined, content: 'À elle' })
  expect(settle.mock.calls).toEqual([['content', 'À elle', 'À moi']])
})

it('puts what was added where it belongs, and keeps the order of whoever has moved entries', () => {
  const list = (...ids: (string | object)[]) => ({ list: ids.map((id) => (typeof id === 'string' ? { id } : id)) })
  const join = (was: object, own: object, now: object) => applyChanges(now, findChanges(was, own)!)
  const was = list('a', 'b', 'c')
  expect(join(was, list('a', 'x', 'b', 'c'), list('b', 'c', 'd'))).toEqual(list('x', 'b', 'c', 'd'))
  // The entries of `own` stood at 2, 0, 1 in `was`, which counts as reordered: the moves are
  // repeated on the current list.
  expect(join(was, list('c', 'a', 'b'), list('a', 'd', 'b', 'c'))).toEqual(list('c', 'a', 'd', 'b'))
  expect(join(was, list('a', 'b', 'c', 'x'), list('c', 'b', 'a'))).toEqual(list('c', 'b', 'a', 'x'))
  // The answer to an earlier save was lost: the entry is there already, and was changed since.
  expect(join(was, list('a', 'b', 'c', { id: 'x', title: 'B' }), list('a', 'b', 'c', { id: 'x', title: 'A' }))).toEqual(
    list('a', 'b', 'c', { id: 'x', title: 'B' }),
  )
})

it('keeps the order that somebody has given, and lets them choose where entries have no ids', () => {
  const files = [{ id: 1 }, { id: 2 }]
  const questions = [{ title: 'Un ?' }, { title: 'Deux ?' }]
  const before = { files, questions }
  const own = { files: [...files].reverse(), questions: [{ title: 'Premier ?' }, questions[1]] }
  const changes = findChanges(before, own)!
  expect(applyChanges(before, changes)).toEqual(own)

  const join = (now: object[], was: object[], list: object[]) =>
    applyChanges({ list: now }, { before: { list: was }, after: { list } }).list
  const [one, two, three, fourth, fresh] = [{ id: 1 }, { id: 2 }, { id: 3 }, { id: 4 }, { label: 'Neuf' }]
  const was = [one, two, three]
  expect(join([one, fourth, two, three], was, [fresh, three, one, two])).toEqual([fresh, three, one, fourth, two])
  expect(join([two, one, three, fourth], [...was, fourth], [fourth, one, two, three])).toEqual([
    fourth,
    two,
    one,
    three,
  ])
  // Entry 1 is gone, so the new one goes before the next known entry, 2, wherever that stands now.
  expect(join([three, two, fourth], was, [one, fresh, two, three])).toEqual([three, fresh, two, fourth])

  const theirs = { files, questions: [...questions, { title: 'Trois ?' }] }
  const settle = vi.fn((_key, now) => now)
  // Questions have no ids and both sides changed them, so the list is settled as a whole. Nobody
  // else touched the files, so they never reach `settle`.
  expect(applyChanges(theirs, changes, settle).questions).toEqual(theirs.questions)
  expect(settle).toHaveBeenCalledExactlyOnceWith('questions', theirs.questions, own.questions)
})

it('joins lists of thousands without comparing each entry with all others', () => {
  // Comparing all pairs would take ten billion steps; looking entries up by id takes a few for
  // each.
  const was = Array.from({ length: 100_000 }, (_, index) => `personne${index}@demo.test`)
  const joined = applyChanges(
    { list: was.slice(1) },
    { before: { list: was }, after: { list: ['lea', ...was].slice(0, -1) } },
  )
  expect(joined.list).toEqual(['lea', ...was.slice(1, -1)])
})

it('counts a field that was emptied as empty, however it is stored', () => {
  const settle = vi.fn()
  // The stored "" and the new null mean the same, so null is taken without asking.
  expect(applyChanges({ born: '' }, findChanges({ born: '1980-02-01' }, { born: null })!, settle)).toEqual({
    born: null,
  })
  expect(settle).not.toHaveBeenCalled()
})
