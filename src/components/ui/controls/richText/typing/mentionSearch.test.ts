/*
 * Checks which name is read after an @ at the end of a text, and what the search offers while
 * answers come late, fail or are empty. The search tests share `setUp`, which puts a fake source
 * and fake timers under `useMentionSearch`; they type with `search`, then settle one request,
 * found by its text, with `answer`.
 */
import { expect, it, vi } from 'vitest'
import type { UserRef } from '@/core/user/records'
import { readMention, useMentionSearch } from './mentionSearch'

it.each([
  ['Merci @', ''],
  ['Merci @Élo', 'Élo'],
  ['Merci @Anne-Lise N’Di', 'Anne-Lise N’Di'],
  ['Merci @élodie Mar', 'élodie Mar'],
  ['@jo', 'jo'],
  ['(@jo', 'jo'],
  ['jo@example', null],
  ['@jo, merci', null],
  ['@ 10', null],
])('reads in %j the name %j', (text, name) => expect(readMention(text)).toBe(name))

const people = ['Élodie Marchand', 'Joël Petit', 'Jo Élie', 'Louise Ferrand'].map((name, index) => ({
  id: index + 1,
  name,
}))

function setUp(mentioned: number[] = []) {
  vi.useFakeTimers()
  // Keyed by the simplified text that was asked for, so É is answered as e; asking for the same
  // text again replaces the entry.
  const answers = new Map<string, (found: UserRef[] | null) => void>()
  const ask = vi.fn(
    (text: string) =>
      new Promise<UserRef[]>((resolve, reject) => {
        answers.set(text, (found) => (found ? resolve(found) : reject({ status: 500 })))
      }),
  )
  const { offered, search, isAwaited } = useMentionSearch(ask, (id) => mentioned.includes(id))
  /** Whoever types pauses meanwhile. */
  const answer = async (text: string, found: UserRef[] | null) => {
    // Requests held back during typing must go out first, or there is no entry to call; advancing
    // by zero then lets the promise callbacks run.
    await vi.advanceTimersByTimeAsync(300)
    answers.get(text)!(found)
    await vi.advanceTimersByTimeAsync(0)
  }
  const asked = () => ask.mock.calls.map(([text]) => text)
  return { asked, answer, search, isAwaited, names: () => offered.value.map(({ id }) => id) }
}

it('asks again as one types, and narrows meanwhile, without accents and without those mentioned', async () => {
  const { asked, answer, search, names } = setUp([2])
  search('')
  search('L')
  search('Lo')
  search('Lou')
  expect(asked()).toEqual(['l'])
  await answer('l', people.slice(0, 3)) // the first of many
  // None of the three people fits lou, and lo was never asked for.
  expect([names(), asked()]).toEqual([[], ['l', 'lou']])
  await answer('lou', [people[3]])
  expect(names()).toEqual([4])

  search('')
  expect(names()).toEqual([])
  search('É')
  await answer('e', people)
  expect(names()).toEqual([1, 3, 4])
  search('él')
  expect(names()).toEqual([1, 3])
})

it('puts first whom the letters fit best, as Tab takes them', async () => {
  const { answer, search, names } = setUp()
  search('jo')
  await answer('jo', people.slice(1, 3))
  // Both people fit, and the rating turns round the order of the answer, which was 2, then 3.
  expect(names()).toEqual([3, 2])
})

it('lets neither late answers nor failures take what is offered, and leaves a text alone that is no name', async () => {
  const { asked, answer, search, names } = setUp()
  search('e')
  search('')
  await answer('e', [people[0]])
  search('j')
  await answer('j', [people[1]])
  search('jo')
  await answer('jo', null)
  expect(names()).toEqual([2])
  search('joe')
  await answer('joe', [])
  // Three letters that found nobody end the asking, so this longer text sends nothing; jo doesn't
  // begin with joe and is asked for again.
  search('joe merci')
  expect([names(), asked()]).toEqual([[], ['e', 'j', 'jo', 'joe']])
  search('jo')
  await answer('jo', [people[1]])
  expect(names()).toEqual([2])
})

it('awaits an answer while one is to come for what is typed, and for nothing else', async () => {
  const { answer, search, isAwaited } = setUp()
  const awaited: boolean[] = []
  const note = () => awaited.push(isAwaited())
  search('')
  note()
  search('j')
  search('jo')
  note()
  // This answer is late, since jo is typed by now, so the waiting goes on until jo fails.
  await answer('j', [people[1]])
  note()
  await answer('jo', null)
  note()
  search('joe')
  await answer('joe', [])
  search('joe merci')
  note()
  search('a')
  search('') // the list was closed
  note()
  expect(awaited).toEqual([false, true, true, false, false, false])
})
