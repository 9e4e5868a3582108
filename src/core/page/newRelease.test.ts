/*
 * Takes one window through a series of returns, with `fetch` and the clock replaced. `comeBack`
 * moves the time, queues an answer, fires `focus` and reads `isReplaced`. The order counts:
 * `askedAt` and `isReplaced` live in the module, so each return builds on those before it.
 */
import { expect, test, vi } from 'vitest'
import { Config } from '@/core/config/config'
import { isReplaced, watchReleases } from './newRelease'

const json = (content: unknown) => new Response(JSON.stringify(content))

test('only the file of another release says that there is a new one', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('__BUILD_ID__', 'own')
  const ask = vi.spyOn(globalThis, 'fetch')
  /** Somebody comes back after some minutes. */
  async function comeBack(answer: Response | Error, minutes = 11) {
    vi.setSystemTime(Date.now() + minutes * 60_000)
    ask.mockImplementationOnce(async () => {
      if (answer instanceof Error) throw answer
      return answer
    })
    dispatchEvent(new Event('focus'))
    await vi.advanceTimersByTimeAsync(0)
    return isReplaced.value
  }

  Config.isPhoneShell = true
  watchReleases()
  await comeBack(json({ build_id: 'next' }))
  expect(ask).not.toHaveBeenCalled()
  Config.isPhoneShell = false
  // In the phone shell no listener was added, so the queued answer is still unused. Left there, it
  // would go to the first case below.
  ask.mockReset()

  watchReleases()
  const silent: [string, Response | Error][] = [
    ['the same release', json({ build_id: 'own' })],
    ['a page in its place', new Response('<!doctype html><title>Connexion</title>')],
    ['an error', new Response(JSON.stringify({ build_id: 'next' }), { status: 503 })],
    ["a gateway's own answer", json({ message: 'Sign in' })],
    ['nothing', json(null)],
    ['a cut line', new TypeError('Failed to fetch')],
  ]
  for (const [name, answer] of silent) expect(await comeBack(answer), name).toBe(false)
  expect(ask).toHaveBeenCalledTimes(silent.length)
  expect(ask.mock.lastCall![1]).toMatchObject({ cache: 'no-store' })

  expect(await comeBack(json({ build_id: 'next' }), 1), 'asked a minute ago').toBe(false)
  // One minute is less than the ten of `rests.focus`, so nothing was asked and that answer is
  // still queued, too.
  ask.mockReset()
  expect(await comeBack(json({ build_id: 'next' }))).toBe(true)
  // A failure yields no string, and `look` then leaves the value as it was.
  expect(await comeBack(new TypeError('Failed to fetch')), 'it is still there').toBe(true)
  expect(await comeBack(json({ build_id: 'own' })), 'taken back').toBe(false)
})
