import { expect, it } from 'vitest'
import { Translate } from '@/core/translations/translate'
import { findFaults } from './faults'
import { number } from './fields'

it.each([
  ['below the least', -5, 'Au moins 1'],
  ['above the most', 10, 'Au plus 9'],
  ['allowed', 1, undefined],
  ['left empty', null, undefined],
])('a number field checks a number that is %s', (_, days, fault) => {
  Translate.texts = { UI_NUMBER_FROM: 'Au moins {{ min }}', UI_NUMBER_TO: 'Au plus {{ max }}' }
  const fields = [number('days', '', { props: { min: 1, max: 9 } })]
  expect(findFaults(fields, { days }).days).toBe(fault)
})
