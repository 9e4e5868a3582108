/*
 * Runs `tellApart` on short lists of people who share a name unless a row overrides it, and
 * compares the details in list order. Whether the user is internal is mocked, because outsiders
 * get no details at all.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { UserRef } from '@/core/user/records'
import { User } from '@/core/user/user'
import { tellApart } from './namesakes'

let isInternal = true
// The mock reads the variable at each call, so a test can switch it after this hook has run.
beforeEach(() => void vi.spyOn(User, 'isInternal').mockImplementation(() => isInternal))

const tell = (people: Partial<UserRef>[]) => {
  // The person is spread last, so a row can replace the name or the id: two entries with id 7
  // count as one person.
  const entries = people.map((person, id) => ({ id, name: 'Marc Ollivier', ...person }))
  const details = tellApart(entries, { nameOf: ({ name }) => name, keyOf: ({ id }) => String(id) })
  return entries.map(({ id }) => details.get(String(id)))
}
const at = (name: string, job = 'Vendeur') => ({ job, employee: { levels: [{ index: 2, name }] } })

// In the third row, jobs alone give two different texts for three people, so the level's name is
// added to all of them.
test.each([
  ['by their job, whatever else differs', [at('Lyon'), at('Nantes', 'Acheteur')], ['Vendeur', 'Acheteur']],
  ['by their store, where they do the same', [at('Lyon'), at('Nantes')], ['Lyon', 'Nantes']],
  [
    'by both, where one alone leaves two alike',
    [at('Lyon'), at('Nantes'), at('Lyon', 'Acheteur')],
    ['Vendeur, Lyon', 'Vendeur, Nantes', 'Acheteur, Lyon'],
  ],
  [
    'also where each is written in another way',
    [
      { ...at('Lyon'), name: 'Hélène N’Diaye' },
      { ...at('Nantes'), name: "Helene N'DIAYE" },
    ],
    ['Lyon', 'Nantes'],
  ],
  ['by what one of them has', [{ company: 'Ollivier Paysages' }, {}], ['Ollivier Paysages', undefined]],
  ['only among themselves', [at('Lyon'), { ...at('Nantes'), name: 'Marc Olivier' }], [undefined, undefined]],
  ['once, however often they are listed', [{ id: 7 }, { id: 7, job: 'Vendeur' }], [undefined, undefined]],
  ['not at all, where nothing is known', [{}, {}], [undefined, undefined]],
])('people of one name are told apart %s', (_, people, told) => expect(tell(people)).toEqual(told))

test('people from outside are not shown who does what', () => {
  isInternal = false
  expect(tell([at('Lyon'), at('Nantes', 'Acheteur')])).toEqual([undefined, undefined])
})
