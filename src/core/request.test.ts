import { expect, it } from 'vitest'
import { onlyLatest, sendRequest } from './request'

it('asks once more when something has changed while the answer was on its way', async () => {
  const answers: ((value: string) => void)[] = []
  const request = sendRequest(() => new Promise<string>((resolve) => answers.push(resolve)))
  request.send()
  request.send()
  answers[0]('before')
  await expect.poll(() => answers.length).toBe(2)
  answers[1]('after')
  await request.opening
  expect([request.value, request.isPending, answers.length]).toEqual(['after', false, 2])

  // Meanwhile the screen keeps what it shows: an older answer would bring back what is gone.
  request.send()
  request.send()
  answers[2]('outdated')
  await expect.poll(() => answers.length).toBe(4)
  expect(request.value).toBe('after')
})

it('of several requests only the latest answers', async () => {
  const ask = onlyLatest()
  const answers = [createAnswer(), createAnswer(), createAnswer()]
  const heard: unknown[] = []
  const asked = answers.map(({ promise }) => ask(promise).then((value) => heard.push(value)))
  answers[2].resolve('c')
  answers[0].resolve('a')
  answers[1].reject({ status: 500 })
  await asked[2]
  expect(heard).toEqual(['c'])
})

function createAnswer() {
  let [resolve, reject] = [(_: unknown) => {}, (_: unknown) => {}]
  const promise = new Promise((...functions) => ([resolve, reject] = functions))
  return { promise, resolve, reject }
}
