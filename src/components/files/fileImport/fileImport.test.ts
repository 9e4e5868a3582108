import { expect, test } from 'vitest'
import { readFaults } from './faults'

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
