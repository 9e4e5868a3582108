/*
 * Checks where a name after an @ is read, and how seldom the search asks for people. The source
 * that setUp passes in answers only when the test says so, which lets letters be typed while a
 * question is still open.
 */
import { expect, it, vi } from 'vitest'
import type { UserRef } from '@/core/user/records'
import { readMention, useMentionSearch } from './mentionSearch'

// A capital É isn't among the accepted letters, while é is. A letter right before the @ makes it
// an address.
it.each([
  ['Merci @', ''],
  ['Merci @Élo', null],
  ['Merci @élodie Mar', 'élodie Mar'],
  ['@jo', 'jo'],
  ['(@jo', 'jo'],
  ['jo@example', null],
  ['@jo, merci', null],
  ['@ 10', null],
])('reads in %j the name %j', (text, name) => expect(readMention(text)).toBe(name))

const people = ['Élodie Marchand', 'Joël Petit', 'Jo Élie'].map((name, index) => ({ id: index + 1, name }))

function setUp(mentioned: number[] = []) {
  const answers: ((found: UserRef[] | null) => void)[] = []
  const ask = vi.fn(
    (_text: string) =>
      new Promise<UserRef[]>((resolve, reject) => {
        answers.push((found) => (found ? resolve(found) : reject({ status: 0 })))
      }),
  )
  const { offered, search } = useMentionSearch(ask, (id) => mentioned.includes(id))
  // Answers the oldest open question. The timeout lets the callbacks of the promise run before
  // names are compared.
  const answer = async (found: UserRef[] | null) => {
    answers.shift()!(found)
    await new Promise((resolve) => setTimeout(resolve))
  }
  return { ask, answer, search, names: () => offered.value.map(({ id }) => id) }
}

it('asks once for each "@", then narrows, without accents and without those mentioned', async () => {
  const { ask, answer, search, names } = setUp([2])
  search('')
  search('É')
  search('él')
  // The question for e is still open, so typing él adds none and only narrows the answer.
  expect(ask.mock.calls).toEqual([['e']])
  await answer(people)
  expect(names()).toEqual([1, 3])
  search('élo')
  expect(names()).toEqual([1])
  search('jo')
  expect(names()).toEqual([3])
  expect(ask).toHaveBeenCalledOnce()
  search('')
  expect(names()).toEqual([])
  search('j')
  expect(ask).toHaveBeenCalledTimes(2)
})

it('drops an answer that comes after its "@" is gone, and asks again after a failure or an empty one', async () => {
  const { ask, answer, search, names } = setUp()
  search('e')
  search('')
  search('j')
  await answer([people[0]])
  expect(names()).toEqual([])
  await answer(null)
  search('jo')
  await answer([])
  search('joe')
  expect(ask.mock.calls).toEqual([['e'], ['j'], ['jo'], ['joe']])
  await answer([people[1]])
  expect(names()).toEqual([2])
})
