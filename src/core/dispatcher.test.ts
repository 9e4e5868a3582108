import { expect, test, vi } from 'vitest'
import { DispatcherService } from './dispatcher'

test('listeners hear their topics in order, after the current processing, until they stop', async () => {
  vi.useFakeTimers()
  const dispatcher = new DispatcherService()
  const heard: string[] = []
  const hear = (data: string) => heard.push(`first ${data}`)
  const stop = dispatcher.addListener(['post', 'chat'], hear)
  dispatcher.addListener<string>('post', (data) => heard.push(`second ${data}`))

  dispatcher.dispatch('post', 1)
  dispatcher.dispatch('nobody listens')
  expect(heard).toEqual([])
  vi.runAllTimers()
  expect(heard).toEqual(['first 1', 'second 1'])

  dispatcher.dispatch('chat', 2)
  stop() // also cancels what has been dispatched but not yet delivered
  dispatcher.dispatch('post', 3)
  vi.runAllTimers()
  expect(heard.slice(2)).toEqual(['second 3'])

  dispatcher.addListener(['post', 'chat'], hear)
  dispatcher.removeListener('chat', hear)
  dispatcher.dispatch('chat', 4)
  dispatcher.dispatch('post', 5)
  vi.runAllTimers()
  expect(heard.slice(3)).toEqual(['second 5', 'first 5'])
  vi.useRealTimers()
})
