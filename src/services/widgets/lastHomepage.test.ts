/*
 * Checks that an oversized homepage isn't stored, while another position keeps its own.
 */
import { expect, it } from 'vitest'
import { getLastSeen, saveLastSeen } from './lastHomepage'

it('leaves the room to what people write when pictures fill a column', () => {
  const make = (image: string) => ({
    settings: null,
    widgets: [{ type: 'image', fields: [{ key: 'image', value: image }] }],
  })
  saveLastSeen(1, make('small'))
  saveLastSeen(2, make('small'))
  // Beyond the limit of 500,000, so the small one stored just before goes too.
  saveLastSeen(2, make('x'.repeat(600_000)))
  expect([1, 2].map(getLastSeen)).toEqual([make('small'), undefined])
})
