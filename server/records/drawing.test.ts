/*
 * Runs the drawing process on its own and cuts its channel after handing it work.
 */
import { fork } from 'node:child_process'
import { once } from 'node:events'
import { join } from 'node:path'
import { expect, test } from 'vitest'

test('what draws files ends quietly when its server has ended meanwhile', async () => {
  const file = join(import.meta.dirname, 'drawingProcess.ts')
  const child = fork(file, { execArgv: ['--import', 'tsx'], silent: true })
  const work = { name: 'drawPages', args: [] }
  child.send(work)
  // Any answer proves that the child is up before it is cut off.
  await once(child, 'message')
  child.send(work)
  child.disconnect()
  expect(await once(child, 'exit')).toEqual([0, null])
})
