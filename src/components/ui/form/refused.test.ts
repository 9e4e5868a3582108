/*
 * Has a record refused by the server, then reads its faults before and after the record changes.
 */
import { expect, it } from 'vitest'
import { Translate } from '@/core/translations/translate'
import { getRefused, sendForm } from './refused'

it.each([
  ['names the field', 400, { errors: { name: ['TAKEN'] } }, 'name'],
  ['names it as it was sent', 400, { errors: { 'brand.texts.fr': ['TAKEN'] } }, 'texts.fr'],
  ['says that all of it is too large', 413, '<html><h1>413 Request Entity Too Large</h1></html>', 'texts.fr'],
  ['says only that the record is refused', 400, { error: 'TAKEN' }, null],
])('a refusal that %s', async (_, status, data, field) => {
  Translate.texts = { TAKEN: 'Déjà pris', REFUSED_TOO_LONG: 'Trop long' }
  // The French text, 26 characters with its tags, is the longest, so a 413 that names no field is
  // laid on texts.fr.
  const record = { name: 'Marque', texts: { fr: '<p>Une longue histoire</p>', en: '' } }
  await sendForm(record, () => Promise.reject({ status, data })).catch(() => {})
  expect(getRefused(record)).toEqual(field ? { [field]: status === 413 ? 'Trop long' : 'Déjà pris' } : {})
  // Each fault is kept with a checksum of the refused value, so it goes once that value differs.
  Object.assign(record, { name: 'Autre', texts: { fr: 'Court', en: '' } })
  expect(getRefused(record)).toEqual({})
})
