/*
 * Follows an article from its stored form to the editor's model and on to the body that is sent,
 * without a server or a page. One stored article in Spanish serves the conversion tests, so they
 * must not change it: `toArticleModel` works on a copy. The other tests cover what an article
 * lacks, the groups it takes from a category, and its address.
 */
import { describe, expect, it } from 'vitest'
import { read } from '@/presentation/html/read'
import { addUnits, findMissingOfArticle, getArticleModel, toArticleBody, toArticleModel } from './articleModel'
import type { BlogArticle } from './records'
import { toSlug } from './slug'

const picture = (id: number) => ({ id, name: `${id}.png`, hard_name: `h${id}.png`, type: 'image/png' })
const image = (id: number, rest = '') =>
  `<p><img src="/api/download/blog-article/attachments/${id}?isFull=true${rest}" alt="h${id}.png"></p>`
/**
 * The ids 1 and 12 are there on purpose: a search for picture 1 must not find it in the address of
 * picture 12.
 */
const stored = {
  id: 5,
  type: 'article',
  status: 'postdated',
  programmed_at: '2026-05-04 09:00:00',
  isPublic: true,
  category: { id: 3, name: {} },
  contents: [
    {
      locale: 'es',
      title: 'Hola',
      slug: 'hola',
      content: image(1) + image(2) + image(12),
      attachments: [1, 2, 12].map(picture),
      thumbnail: picture(20),
      pdfs: [picture(21), picture(22)],
    },
  ],
} as unknown as BlogArticle

describe('an article to write on', () => {
  it('has a version in each language, those that are switched off included', () => {
    const model = toArticleModel(stored, ['fr', 'es'])
    // Stored versions come first and missing languages after them, whatever the order of the
    // locales.
    expect(Object.keys(model.contents)).toEqual(['es', 'fr'])
    expect([model.category, model.isPublic, model.isFrontPage, model.is_postdated]).toEqual([
      '3',
      'true',
      'false',
      true,
    ])
    model.contents.es.title = 'Adiós'
    expect(stored.contents[0].title).toBe('Hola')
  })

  // A text without a title is ignored (third case), and a title without a text is not (second).
  // Titles are asked for in all languages only when none has one.
  it.each([
    [{ title: 'Un', content: '<p>a</p>' }, {}, []],
    [{ title: 'Un', content: '<p>a</p>' }, { title: 'One' }, ['contents.en.content']],
    [{ title: 'Un', content: '<p>a</p>' }, { content: '<p>a</p>' }, []],
    [{ title: '', content: '<p>a</p>' }, {}, ['contents.fr.title', 'contents.en.title']],
  ])('with %j and %j lacks %j', (fr, en, lacking) => {
    const model = { ...getArticleModel(['fr', 'en']), category: '1' }
    Object.assign(model.contents.fr, fr)
    Object.assign(model.contents.en, en)
    const missing = Object.entries(findMissingOfArticle(model)).filter(([, words]) => words)
    expect(missing.map(([name]) => name)).toEqual(lacking)
  })

  it('takes each group of its categories once', () => {
    const unit = (id: number | string) => ({ id: id as number, name: '' })
    const category = { id: 1, name: {}, organizationalUnits: [unit(2), unit(3)] }
    // Ids are compared as numbers, so the text '2' already covers group 2 and only 3 is added.
    expect(addUnits([unit('2'), unit(4)], category).map(({ id }) => id)).toEqual(['2', 4, 3])
  })
})

describe('what is sent', () => {
  it('names the files that no text shows any more, and leaves what was typed alone', () => {
    const model = toArticleModel(stored, ['fr', 'es'])
    const { es, fr } = model.contents
    // The first picture was cut and pasted into another language; the second is gone.
    es.content = image(12)
    // Known files are 1, 2, 12, 20, 21 and 22. The texts still show 12 and 1, and the PDF 22
    // stays, which leaves 2, 20 and 21 to delete.
    es.thumbnail = null
    es.pdfs.shift()
    Object.assign(fr, { title: 'Bonjour', content: image(1, '&amp;token=secret') })
    // A snapshot, as the form must keep its content if the server refuses the body.
    const before = JSON.stringify(model)
    const body = toArticleBody(model, stored, read)
    expect(body.attachmentsToDelete.sort()).toEqual([2, 20, 21])
    expect(body.contents.map(({ locale, attachments }) => [locale, attachments.map(({ id }) => id)])).toEqual([
      ['es', [12]],
      ['fr', [1]],
    ])
    expect(JSON.stringify(body)).not.toContain('secret')
    expect(body).toMatchObject({ isPublic: true, isFrontPage: false, programmed_at: '2026-05-04 09:00:00' })
    expect(JSON.stringify(model)).toBe(before)
  })

  it('drops languages without a title, and the date of what is not scheduled', () => {
    const model = toArticleModel(stored, ['fr'])
    Object.assign(model.contents.fr, { content: '<p>Sans titre</p>' })
    model.is_postdated = false
    // Only the Spanish version has a title, hence one language; the French text is left out of the
    // body but stays in the model.
    const { contents, programmed_at } = toArticleBody(model, stored, read)
    expect([contents.length, programmed_at]).toEqual([1, null])
    expect(model.contents.fr.content).toBe('<p>Sans titre</p>')
  })
})

// The language matters: German writes ü as "ue", French as "u". Cyrillic is turned into Latin
// letters, while Chinese characters stay.
it.each([
  ['  Été - à   la Réunion ! ', 'fr', 'ete-a-la-reunion'],
  ['Œufs & cœur', 'fr', 'oeufs-coeur'],
  ['Für Größe', 'de', 'fuer-groesse'],
  ['Für Größe', 'fr', 'fur-grosse'],
  ['Градина', 'bu', 'gradina'],
  ['花园 2', 'cs', '花园-2'],
])('writes %j (%s) as %j in an address', (title, locale, slug) => expect(toSlug(title, locale)).toBe(slug))
