/*
 * Checks how server refusals become import faults, and that an import repeats its dry run until
 * the counts match those confirmed.
 */
import { expect, test, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import { readFaults } from './faults'
import { runImport } from './fileImport'

// 'Bad Request' is neither a key in capitals nor tied to a row, so it yields no fault.
test.each([
  ['a key alone', 'NO_POST_ID_COLUMN', 1],
  ['a key with its values', { message: 'POSTS_NOT_IN_WORKSPACE', postIds: [4, 8] }, 1],
  [
    'a list by line',
    {
      errors: [
        { row: 2, message: 'Sans adresse' },
        { row: 5, message: 'VALUE_NOT_IN_CHOICES' },
      ],
    },
    2,
  ],
  ['words for programs', { message: 'Bad Request' }, 0],
  ['nothing', null, 0],
])('reads what a server has against a file: %s', (_, data, count) => {
  expect(readFaults({ status: 403, data } as never)).toHaveLength(count)
})

test('nothing is imported on counts that no longer hold', async () => {
  // The first question shows 0, but the next dry run counts 24, so it is asked again. The third
  // count matches and the real import follows, its answer being `undefined`.
  const left = [0, 24, 24]
  const sent: boolean[] = []
  const ask = vi.spyOn(Alert, 'showConfirm').mockResolvedValue(undefined)
  const outcome = await runImport({
    send: async (dryRun) => {
      sent.push(dryRun)
      return left.shift()
    },
    title: 'Importer',
    describe: (count) => [`${count} partent`],
    done: 'Terminé',
  })
  // The second question puts a notice before the counts, hence the last part.
  expect(ask.mock.calls.map(([{ text }]) => text!.split('<br>').at(-1))).toEqual(['0 partent', '24 partent'])
  expect([outcome, sent]).toEqual(['done', [true, true, true, false]])
})
