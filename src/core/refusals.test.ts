/*
 * Feeds failures of different status and data to the functions that pick the words for the person.
 * A table checks the reason together with the final text, and a second test the reasons of single
 * fields.
 */
import { beforeEach, expect, test } from 'vitest'
import { getFailureText, getFieldReasons, getReason } from './refusals'
import { Translate } from './translations/translate'

beforeEach(() => {
  Translate.texts = { TAKEN: 'Déjà pris', REFUSED_GONE: 'Disparu', ERROR_UNEXPECTED_CAUGHT: 'Réessayez' }
})

const forbidden = 'Le contenu contient un mot interdit.'

// Order decides some rows: a field's reason comes before the general message, and 413 and 429 have
// words that come before the server's sentence. 'Not found' has 9 characters, one too few for a
// sentence; the repeated text has 333, above the limit of 201.
test.each([
  ['a key', 400, { error: 'TAKEN', message: forbidden }, 'TAKEN'],
  ['a key beside a mark', 400, { error: true, translate: 'TAKEN' }, 'TAKEN'],
  ['a sentence', 400, { message: forbidden }, forbidden],
  ['a plain text', 422, forbidden, forbidden],
  [
    'the reason of a field',
    400,
    { message: 'The given data was invalid.', errors: { content: [forbidden] } },
    forbidden,
  ],
  ['a code that nobody knows', 404, { error: 'NOT_FOUND', message: 'Not found' }, 'REFUSED_GONE'],
  ['markup', 400, { message: `<b>${forbidden}</b>` }, undefined],
  ['a page', 400, `<html><p>${forbidden}</p></html>`, undefined],
  ['a list of calls', 400, { message: 'Error: no value\n    at save (post.js:1:2)' }, undefined],
  ['a long text', 400, { message: `${forbidden} `.repeat(9) }, undefined],
  ['lines of a table', 400, { errors: [{ row: 1, message: forbidden }] }, undefined],
  ['nothing', 400, null, undefined],
  ['nothing, for somebody who never had access', 403, null, 'REFUSED_TO_VISITOR'],
  ['a text that is too long', 413, { message: 'Payload Too Large' }, 'REFUSED_TOO_LONG'],
  ['no time', 429, 'Too Many Requests', 'REFUSED_BUSY'],
  ['a sentence of a server that has broken down', 500, { message: 'Call to a member function on null.' }, undefined],
])('a refusal with %s', (_, status, data, reason) => {
  expect(getReason({ status, data } as never)).toBe(reason)
  // Without a reason the general text is expected; a sentence, or a key missing from the
  // catalogue, comes back unchanged.
  expect(getFailureText({ status, data } as never)).toBe(Translate.texts[reason ?? 'ERROR_UNEXPECTED_CAUGHT'] ?? reason)
})

test('each field has its own reason', () => {
  // 'x' is too short, so the second entry counts; an empty list and null yield no words, and their
  // fields are left out.
  const errors = { title: 'TAKEN', content: ['x', forbidden], date: [], files: null }
  expect(getFieldReasons({ status: 400, data: { errors } })).toEqual({ title: 'TAKEN', content: forbidden })
})
