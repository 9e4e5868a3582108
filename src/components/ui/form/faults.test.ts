/*
 * Runs findFaults on field definitions and plain records, without drawing a form. Each test sets
 * its own catalogue, so the expected faults are translated texts.
 */
import { expect, it } from 'vitest'
import { Translate } from '@/core/translations/translate'
import { findFaults } from './faults'
import { number, text, texts } from './fields'

it.each([
  ['below the least', -5, 'Au moins 1'],
  ['above the most', 10, 'Au plus 9'],
  ['allowed', 1, undefined],
  ['left empty', null, undefined],
])('a number field checks a number that is %s', (_, days, fault) => {
  Translate.texts = { UI_NUMBER_FROM: 'Au moins {{ min }}', UI_NUMBER_TO: 'Au plus {{ max }}' }
  const fields = [number('days', '', { props: { min: 1, max: 9 } })]
  // Null counts as empty and the field isn't required, so its range is never looked at; 1 passes
  // because the bounds themselves are allowed.
  expect(findFaults(fields, { days }).days).toBe(fault)
})

it('asks for what is missing in the words of its field, and checks only what is there', () => {
  Translate.texts = { UI_FILL_IN: 'À remplir' }
  const fields = [
    text('title', '', { required: 'Donnez un titre', check: (title) => (title as string).length > 5 && 'Trop long' }),
    text('alias', '', { check: () => 'Déjà pris' }),
    texts('values', '', { required: ({ isList }: { isList: boolean }) => isList }),
  ]
  // A lone blank is empty once trimmed, so the words of required win and check isn't run. The
  // missing alias isn't required, so its check, which always objects, isn't asked.
  expect(findFaults(fields, { title: ' ', isList: true, values: ['', null] })).toEqual({
    title: 'Donnez un titre',
    values: 'À remplir',
  })
  expect(findFaults(fields, { title: 'Les roses', alias: 'a', isList: false, values: [] })).toEqual({
    title: 'Trop long',
    alias: 'Déjà pris',
  })
})
