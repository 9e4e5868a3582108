import { expect, it } from 'vitest'
import { sendRequest } from './request'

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
