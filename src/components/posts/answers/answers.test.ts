/*
 * Draws Answer and Excerpt from small made-up records and compares the text a reader would see.
 * The answer helper builds a value with its field, draw mounts a component with it, and read
 * flattens the result to one line. The excerpt tests also exercise the file count, the choice
 * between form answers and older content, and the class for posts that start with files.
 */
import { beforeEach, expect, test } from 'vitest'
import { createApp, nextTick, type Component } from 'vue'
import { Translate } from '@/core/translations/translate'
import type { Post } from '@/services/posts/records'
import Answer from './Answer.vue'
import Excerpt from './Excerpt.vue'

beforeEach(() => {
  Translate.texts = {
    QV_POST_READ_MORE: 'Lire la suite',
    FOLDERS_VIEW_LESS: 'Voir moins',
    FOLDERS_DOCUMENT_TYPE_ATTACHMENT: 'Pièce jointe',
    FOLDERS_DOCUMENT_TYPE_ATTACHMENTS: 'Pièces jointes',
    POST_DATE_LIGHT_FORMAT: 'DD/MM/YY',
  }
})

function draw(component: Component, props: object) {
  const box = document.createElement('div')
  createApp(component, { ...props }).mount(box)
  return box
}
let lastId = 0
/**
 * The two labels differ on purpose of the checks: the drawn text begins with label_render,
 * "Région", while the class names are made from label, "Ma Région".
 */
const answer = (type: string, changes: object = {}, field: object = {}) => ({
  ...changes,
  workspace_form_input: { id: ++lastId, type, label: 'Ma Région', label_render: 'Région', ...field },
})
/**
 * Runs of white space become one blank, but neighbouring elements without any between them run
 * together, hence expectations such as "Nice (siège)Metz".
 */
const read = (box: Element) => box.textContent!.replace(/\s+/g, ' ').trim()

// An empty text or address leaves nothing at all, not even the label, whereas the number 0 is an
// answer and is shown. Markup in a radio answer appears as plain characters.
test.each([
  [answer('text', { text: 'Lyon' }), 'Région : Lyon'],
  [answer('text', { text: 'Lyon' }, { label_render: '' }), 'Lyon'],
  [answer('email', { text: '' }), ''],
  [answer('date', { date: '2024-03-05 10:00:00' }), 'Région : 05/03/24'],
  [answer('numeric', { number: 0 }), 'Région : 0'],
  [answer('radio', { text: '<b>Oui</b>' }), 'Région : <b>Oui</b>'],
  [
    answer('recipients', {
      recipients: [
        { id: 1, name: 'Léa' },
        { id: 2, name: 'Tom' },
      ],
    }),
    'Région : @Léa, @Tom',
  ],
  [
    answer('collection', {
      values: [
        { id: 1, text: 'Nice', qualification: 'siège' },
        { id: 2, text: 'Metz' },
      ],
    }),
    'Région : Nice (siège)Metz',
  ],
  [answer('position', { address: '', latitude: 0, longitude: 3 }), ''],
  [answer('page'), ''],
  [answer('stars', { number: 4 }), 'Région : 4'],
])('an answer reads as people expect it', (value, text) => {
  expect(read(draw(Answer, { answer: value }))).toBe(text)
})

test('stored answers can neither run anything nor lose the class that customers style them by', () => {
  const text = '<img src="x" onerror="steal()">Bonjour'
  const box = draw(Answer, { answer: answer('text', { text }) })
  // In a short text each character outside a-z and 0-9 becomes "_", so "ma région" turns into
  // "ma_r_gion". A long text replaces just the white space and keeps the accent: "ma_région".
  expect(box.querySelector('.ma_r_gion')?.textContent).toBe('Bonjour')
  expect(box.innerHTML).not.toContain('steal')
  expect(draw(Answer, { answer: answer('long_text', { text }) }).querySelector('.ma_région')).not.toBeNull()
})

test('a long text unfolds where its field allows it to be folded', async () => {
  const text = 'a'.repeat(400)
  expect(draw(Answer, { answer: answer('long_text', { text }) }).querySelector('button')).toBeNull()
  const box = draw(Answer, { answer: answer('long_text', { text }, { has_read_more: true }) })
  // Of 400 letters the first 280 stay, followed by the ellipsis and the button. Without
  // has_read_more the same text has no button.
  expect(read(box)).toBe(`Région :${'a'.repeat(280)}…Lire la suite`)
  box.querySelector('button')!.click()
  await nextTick()
  expect(read(box)).toBe(`Région :${text}Voir moins`)
})

test('an excerpt shows the first answers and counts the files', () => {
  const files = [1, 2].map((id) => ({ id, type: 'application/pdf' }))
  const post = {
    workspace: { workspace_form: {} },
    attachments: [{ id: 3 }, { id: 4, thumbnail: true }],
    workspace_form_input_values: [
      answer('files', { attachments: files }),
      answer('collection', { id: 1, text: 'Nice' }),
      answer('text', { text: 'Secret' }, { hidden: true }),
      answer('text', { text: 'Un' }),
      answer('text', { text: 'Deux' }),
    ],
  } as unknown as Post
  const box = draw(Excerpt, { post, showReadMore: true })
  // Two files of the answer plus attachment 3 make 3; the one marked as thumbnail isn't counted.
  // The collection and the hidden answer are passed over, so "Un" and "Deux" are the first to
  // show.
  expect(read(box)).toBe('Région : UnRégion : DeuxLire la suite, 3 Pièces jointes')
  expect(box.querySelector('.files-first')).not.toBeNull()
  expect(read(draw(Excerpt, { post: { ...post, outdated_at: '2020-01-01 00:00:00' }, showReadMore: true }))).toBe('')
  // Without answers isOfForm is false although the workspace has a form, so the content is drawn.
  // With no files the link carries no count.
  const older = { workspace: { workspace_form: {} }, attachments: [], content: '<p>Bonjour</p>' }
  expect(read(draw(Excerpt, { post: older, showReadMore: true }))).toBe('BonjourLire la suite')
})
