/*
 * Runs the registered action with and without a store, and checks which method of `Missions` it
 * reaches. The module is loaded on demand, so both checks wait for the call.
 */
import { expect, test, vi } from 'vitest'
import { runAction } from '@/core/navbar/actions'
import './dialogs'
import { Missions } from './missions'

test('with a store, the work on a mission is the one to review', async () => {
  const review = vi.spyOn(Missions, 'openRealizationForDr').mockReturnValue()
  const open = vi.spyOn(Missions, 'openRealizationForRm').mockResolvedValue()
  runAction('openRealization', 3, 7)
  await vi.waitFor(() => expect(review).toHaveBeenCalledWith(3, 7))
  expect(open).not.toHaveBeenCalled()
  runAction('openRealization', 3)
  await vi.waitFor(() => expect(open).toHaveBeenCalledWith(3))
})
