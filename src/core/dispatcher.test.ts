/*
 * Runs one dispatcher through delivery, removal and listening to everything, with fake timers, so
 * that the test decides when deferred listeners run.
 */
import { expect, test, vi } from 'vitest'
import { DispatcherService } from './dispatcher'

test('listeners hear their events in order, after the current processing, until they stop', async () => {
  vi.useFakeTimers()
  const dispatcher = new DispatcherService<{ post: number; chat: number; 'nobody listens': void }>()
  const heard: string[] = []
  const stop = dispatcher.addListener(['post', 'chat'], (data) => heard.push(`first ${data}`))
  dispatcher.addListener('post', (data) => heard.push(`second ${data}`))

  dispatcher.dispatch('post', 1)
  dispatcher.dispatch('nobody listens')
  expect(heard).toEqual([])
  vi.runAllTimers()
  expect(heard).toEqual(['first 1', 'second 1'])

  dispatcher.dispatch('chat', 2)
  stop() // also cancels what has been dispatched but not yet delivered
  dispatcher.hearAll((data, name) => heard.push(`${name} ${data}`))
  dispatcher.dispatch('post', 3)
  dispatcher.relay('unknown', 4)
  vi.runAllTimers()
  // The slice drops the first two entries. `first 2` is missing because `stop` ran before
  // delivery, and 4 reaches only `hearAll`, since nobody registered for `unknown`.
  expect(heard.slice(2)).toEqual(['second 3', 'post 3', 'unknown 4'])
  vi.useRealTimers()
})
