/*
 * Runs `restWhileHidden` and `lookBackWithoutChannel` on the real `Sockets`, with a fake channel
 * beneath and a fake clock. `hide` hides and then shows the window, and reads `line.connected`
 * after each. The four rounds share one `line`, so each starts from the state that the last one
 * left, and the closing checks cover all four.
 */
import { expect, test, vi } from 'vitest'
import { Config } from '@/core/config/config'
import { Broadcast } from '@/core/dispatcher'
import { Sockets } from '@/core/sockets'
import { answerRequests } from '@/core/testing'
import { lookBackWithoutChannel, restWhileHidden } from './lookBack'

/**
 * `vi.mock` is lifted above the imports, so what its factories hand out has to be made in
 * `vi.hoisted`.
 */
const line = vi.hoisted(() => {
  const handlers: Record<string, ((reason?: string) => void)[]> = {}
  const tell = (event: string, reason?: string) => handlers[event]?.forEach((run) => run(reason))
  return {
    io: { engine: { transport: { name: '' } } },
    connected: false,
    protocol: 'http/1.1',
    on: (event: string, run: () => void) => void (handlers[event] ??= []).push(run),
    once: (_event: string, run: () => void) => run(),
    onAny: () => {},
    connect() {
      setTimeout(() => {
        this.connected = true
        tell('connect')
      }, 100)
    },
    disconnect() {
      this.connected = false
      tell('disconnect', 'io client disconnect')
    },
  }
})
vi.mock('@/core/firstScreen', () => ({ firstScreen: Promise.resolve() }))
vi.mock('socket.io-client', () => ({ io: () => line }))

test('a window that stays hidden lets go of the live channel only where that takes a connection from others', async () => {
  Config.socket = { server: '', path: '' }
  answerRequests({})
  await Sockets.init()
  vi.useFakeTimers()
  Object.assign(performance, { getEntriesByType: () => [{ nextHopProtocol: line.protocol }] })
  line.connect()
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(false)
  lookBackWithoutChannel()
  restWhileHidden()
  const catchUp = vi.fn()
  Broadcast.addListener('socket:reconnected', catchUp)
  /** Whether the channel is open after the window was hidden for so many seconds, and once it shows again. */
  function hide(seconds: number, transport: string) {
    line.io.engine.transport.name = transport
    return [true, false].map((isHidden) => {
      hidden.mockReturnValue(isHidden)
      // It has to bubble: `restWhileHidden` listens on the document, but `lookBackWithoutChannel`
      // on the window.
      document.dispatchEvent(new Event('visibilitychange', { bubbles: true }))
      vi.advanceTimersByTime(1000 * seconds)
      return line.connected
    })
  }
  expect(hide(30, 'polling')).toEqual([true, true])
  expect(hide(90, 'websocket')).toEqual([true, true])
  line.protocol = 'h2'
  expect(hide(90, 'polling')).toEqual([true, true])
  line.protocol = 'http/1.1'
  // Hidden for 90 s, past the 60 s of `longestHidden`, the channel closes. Shown again, it opens
  // 100 ms after `connect`, well within the next 90 s.
  expect(hide(90, 'polling')).toEqual([false, true])
  await vi.advanceTimersByTimeAsync(3100)
  expect(Sockets.silentSince.value).toBe(0)
  // Once for four rounds: only the last one closed the channel.
  expect(catchUp).toHaveBeenCalledOnce()
})
