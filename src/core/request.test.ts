/*
 * Settles promises by hand, in a chosen order, to check which answers count: first for repeated
 * sends of one request, then for separate requests that share one `latest`.
 */
import { expect, it } from 'vitest'
import { onlyLatest, sendRequest } from './request'

it('asks once more when something has changed while the answer was on its way', async () => {
  const answers: ((value: string) => void)[] = []
  const request = sendRequest(() => new Promise<string>((resolve) => answers.push(resolve)))
  // Both calls only note that another load is needed: with the send inside `sendRequest`, three
  // sends make two loads.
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

it('of several requests only the latest answers, and whoever waits for one goes on', async () => {
  const latest = onlyLatest()
  const heard: unknown[] = []
  const ask = () => {
    const answer = createAnswer()
    const shown = latest(
      answer.promise,
      (value) => heard.push(value),
      () => heard.push('failed'),
    )
    return { ...answer, shown }
  }
  const [first, second, third] = [ask(), ask(), ask()]
  third.resolve('c')
  first.resolve('a')
  second.reject({ status: 500 })
  // 1 is what `push` returns for the third; the older two settle with undefined, even the one that
  // failed.
  expect(await Promise.all([first.shown, second.shown, third.shown])).toEqual([undefined, undefined, 1])
  expect(heard).toEqual(['c'])

  const [failing, dropped] = [ask(), ask()]
  latest.drop()
  dropped.resolve('dropped')
  failing.reject({ status: 500 })
  await Promise.all([failing.shown, dropped.shown])
  const last = ask()
  last.reject({ status: 500 })
  // Resolves although the request failed, because `fail` is given and the failure isn't an Error.
  await last.shown
  expect(heard).toEqual(['c', 'failed'])
})

function createAnswer() {
  let [resolve, reject] = [(_: unknown) => {}, (_: unknown) => {}]
  // The executor runs at once, so both functions are set before they are returned.
  const promise = new Promise((...functions) => ([resolve, reject] = functions))
  return { promise, resolve, reject }
}
