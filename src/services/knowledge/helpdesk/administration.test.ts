/*
 * Checks how records become forms in the helpdesk administration, what makes contents complete or
 * too big, and how saving marks its request. The form tests compare plain objects; the last one
 * replaces `Http.post`, so nothing is sent.
 */
import { expect, it, vi } from 'vitest'
import { Http } from '@/core/http'
import { mustBeFresh } from '@/core/sending/writes'
import {
  hasCompleteContent,
  HelpdeskAdministration,
  isImageToBig,
  toArticleForm,
  toCategoryForm,
  type AdminArticle,
} from './administration'

const content = (name: string | null, text: string | null) => ({ name, content: text, attachments: [] })

it('opens an article with a place for each language, and keeps those that are off', () => {
  const category = { id: 4, name: {}, position: 0 }
  const form = toArticleForm({ id: 1, category, target: 3, contents: { cs: content('x', 'y') } }, ['fr', 'en'])
  // Ids that arrive as numbers are held as text in these two fields.
  expect(form).toMatchObject({ category: '4', target: '3' })
  expect(Object.keys(form.contents)).toEqual(['fr', 'en', 'cs'])
})

it('holds what the server takes, whatever form it came in', () => {
  const form = toArticleForm({ id: 1, target: 3, workspaces_target: [4, '9'], contents: { en: null! } }, ['en'])
  expect(form).toMatchObject({ workspaces_target: [{ id: 4 }, { id: 9 }], levels_target: [] })
  expect(form.contents.en.attachments).toEqual([])
  // Some servers send an empty list for an empty map; names written into a list would be lost.
  const { name } = toCategoryForm({ id: 2, name: [] as never, position: 0 })
  name.fr = 'Congés'
  // `JSON.stringify` leaves out named properties of an array, so a name kept in the original list
  // would give "[]".
  expect(JSON.stringify(name)).toBe('{"fr":"Congés"}')
})

it('asks for one complete language, and for pictures that readers can load', () => {
  const contents: AdminArticle['contents'][] = [
    { fr: content('Titre', '') },
    { fr: content('', 'x'), en: content('Title', 'x') },
  ]
  // A title without text isn't complete, but one complete language makes up for an incomplete one.
  expect(contents.map(hasCompleteContent)).toEqual([false, true])
  const picture = '<img src="data:">'
  // With a picture, 5,000,000 characters still pass and one more doesn't. Text without a picture
  // passes at that length.
  const cases = [picture.padEnd(5_000_000, 'x'), picture.padEnd(5_000_001, 'x'), 'x'.repeat(5_000_001)]
  expect(cases.map((text) => isImageToBig({ fr: content(null, text) }))).toEqual([false, true, false])
})

it('sends a changed article only while what it was joined with is fresh', async () => {
  // The replaced `post` returns what `mustBeFresh` says during the call, so `save` shows it: true
  // with an id, false for a new article.
  const post = vi.spyOn(Http, 'post').mockImplementation(async () => mustBeFresh() as never)
  const contents = { fr: content('Titre', 'x') }
  const save = (id?: number) => HelpdeskAdministration.saveArticle({ id, contents } as AdminArticle)
  expect([await save(1), await save()]).toEqual([true, false])
  post.mockRestore()
})
