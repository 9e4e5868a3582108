/*
 * Checks that names filled into a programme's text are read neither as tags nor as markup, and
 * which addresses the refusal link accepts.
 */
import { expect, it } from 'vitest'
import { fillText } from './tags'

const client = {
  id: 'x',
  sponsored_gender: 2 as const,
  sponsored_firstname: '[nom parrain]',
  sponsored_lastname: '<img src=x onerror=alert(1)>',
  sponsor_lastname: 'Roy & "Fils"',
  delete_link: 'https://orival.test/refuse?id="1"',
}

// The client has no sponsor_gender or owner_agency, so those tags become empty. Objects inherit
// `constructor`, which must not count as a known tag.
it.each([
  ['every tag, however often', '[genre filleul] [genre filleul]', 'Madame Madame'],
  ['a name that looks like a tag', '[prenom filleul]', '[nom parrain]'],
  ['markup in a name', '[nom filleul]', '&lt;img src=x onerror=alert(1)&gt;'],
  ['nothing for what is missing', 'a[genre parrain][agence conseiller]b', 'ab'],
  ['other brackets', '[promo] [constructor]', '[promo] [constructor]'],
  ['typed line breaks, not those of the markup', '<p>\nun\ndeux', '<p>\nun<br>\ndeux'],
])('fills %s', (_, text, filled) => expect(fillText(text, client)).toBe(filled))

it('links to web addresses only', () => {
  const text = '[lien refus]Non[/lien refus]'
  // URL writes the quotes as %22, so they can't end the attribute.
  expect(fillText(text, client)).toContain('href="https://orival.test/refuse?id=%221%22"')
  expect(fillText(text, { ...client, delete_link: 'javascript:alert(1)' })).toBe('<a>Non</a>')
})
