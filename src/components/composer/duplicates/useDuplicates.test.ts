/*
 * Checks on fake timers when the warning of duplicate posts may open: after the search has
 * answered, after a second without input, and only if the answer searched for still stands. The
 * editor, the search and the dialog are replaced, so that timing and the value of the field alone
 * decide.
 */
import { expect, it, vi } from 'vitest'
import { begin } from '@/services/actions'
import { Posts } from '@/services/posts/posts'
import type { Post } from '@/services/posts/records'
import type { WorkspaceFormInput } from '@/services/workspaces/records'
import { DuplicatesPosts } from './duplicatesPosts'
import { useDuplicates } from './useDuplicates'

const editor = { workspace: { id: 7 }, form: {} }
vi.mock('@/components/composer/editor/editor', () => ({
  // The mock is hoisted above `editor`; reading it inside the function puts that off until the
  // constant exists.
  usePostEditor: () => ({ editor, isOpen: () => true }),
}))

it('warns of posts with the same answer once nobody types, unless it has changed before', async () => {
  vi.useFakeTimers()
  const show = vi.spyOn(DuplicatesPosts, 'show').mockImplementation(() => {})
  vi.spyOn(Posts, 'getPostsByWorkspace').mockImplementation(async () => {
    await new Promise((resolve) => setTimeout(resolve, 1000))
    return [{ id: 3 } as Post]
  })
  const toChosen = (value: string) => [{ value, qualification: null }]
  const changes = [
    { type: 'select', before: 'Plomberie', after: 'Toiture', tell: 'selectChange' },
    { type: 'collection', before: toChosen('Caisses'), after: toChosen('Jardin'), tell: 'collectionChange' },
    { type: 'numeric', before: 12, after: 125, tell: 'numericChange' },
  ] as const
  for (const { type, before, after, tell } of changes)
    for (const isChanged of [false, true]) {
      const input = { id: 1, type, duplicate: true, value: before } as unknown as WorkspaceFormInput
      useDuplicates(() => input)[tell]('Caisses')
      // Numbers are searched for after a pause of 2000 ms, so each type is now 500 ms into its
      // search of 1000 ms.
      await vi.advanceTimersByTimeAsync(type === 'numeric' ? 2500 : 500)
      if (isChanged) input.value = after
      await vi.advanceTimersByTimeAsync(400)
      // Counted from the start of the search, this input comes at 900 ms and the answer at 1000
      // ms. The warning therefore waits until 1900 ms: not yet at 1800, but there after the last
      // 100.
      dispatchEvent(new Event('input')) // in the next field
      await vi.advanceTimersByTimeAsync(900)
      expect(show).not.toHaveBeenCalled()
      await vi.advanceTimersByTimeAsync(100)
      expect([type, isChanged, show.mock.calls.length]).toEqual([type, isChanged, isChanged ? 0 : 1])
      show.mockClear()
    }

  const input = { id: 1, type: 'select', duplicate: true, value: 'Toiture' } as unknown as WorkspaceFormInput
  useDuplicates(() => input).selectChange()
  // Comes last because the shared editor is never released from sending.
  begin(editor, 'send')
  await vi.advanceTimersByTimeAsync(3000)
  expect(show).not.toHaveBeenCalled()
  vi.useRealTimers()
})
