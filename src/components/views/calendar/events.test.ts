/*
 * Checks how a post and the settings of its workspace become a calendar event: its first and last
 * day, its title and its colour. One sample post has a different day in each of its date fields
 * and answers, so that a result tells which source was read.
 */
import { expect, test } from 'vitest'
import type { Post } from '@/services/posts/records'
import { Calendar, isOnDay, toEvent } from './events'

/**
 * `more` holds the value, under the field that belongs to the type of the input.
 */
const answer = (id: number, type: string, more: object) => ({
  id,
  order: id,
  workspace_form_input: { id, type },
  ...more,
})
/**
 * `settings` go into the workspace, `changes` over the post itself. A change replaces a whole
 * field: an empty list of answers takes all of them away.
 */
const post = (settings: object, changes: object = {}) =>
  ({
    id: 1,
    content: '<p>Un <b>mot</b></p>',
    user: { first_name: 'Léa', last_name: 'Roux' },
    created_at: '2026-03-01 10:00:00',
    updated_at: '2026-03-02 10:00:00',
    edited_at: '2026-03-03 10:00:00',
    workspace: { id: 9, icon_color: '#111', ...settings },
    workspace_form_input_values: [
      answer(5, 'date', { date: '2026-03-10 00:00:00' }),
      answer(6, 'date', { date: '2026-03-12 00:00:00' }),
      answer(7, 'collection', { text: 'Jardin' }),
      answer(7, 'collection', { text: 'Caisses' }),
      answer(8, 'recipients', { recipients: [] }),
      { ...answer(9, 'text', { text: '#abc' }), workspace_form_input: { id: 9, type: 'text', label: 'color' } },
    ],
    ...changes,
  }) as unknown as Post

// Inputs 77 and 78 have no answer: the start falls back to `edited_at`, and the end to the start.
test.each([
  [{}, '2026-03-03', '2026-03-03'],
  [{ calendar_sort_field: 'createdAt', calendar_end_field: 'updatedAt' }, '2026-03-01', '2026-03-02'],
  [{ calendar_sort_field: 'custom:5', calendar_end_field: 'custom:6' }, '2026-03-10', '2026-03-12'],
  [{ calendar_sort_field: 'custom:77', calendar_end_field: 'custom:78' }, '2026-03-03', '2026-03-03'],
  // Nobody sees an event that ends before it begins.
  [{ calendar_sort_field: 'custom:6', calendar_end_field: 'custom:5' }, '2026-03-12', '2026-03-12'],
])('with %j an event lasts from %s to %s', (settings, start, end) => {
  const event = toEvent(post(settings), true)
  expect(event).toMatchObject({ start, end })
  // Both the first and the last day belong to the event. 13 March is later than every end in the
  // table.
  expect([isOnDay(event, start), isOnDay(event, end), isOnDay(event, '2026-03-13')]).toEqual([true, true, false])
})

// The two answers to input 7 are entries of one collection and make one title. Input 8 has no
// recipients and input 99 no answer, so the text of the post steps in, without its tags.
test.each([
  [undefined, 'Un mot'],
  ['author', 'Léa Roux'],
  ['custom:7', 'Jardin, Caisses'],
  ['custom:8', 'Un mot'],
  ['custom:99', 'Un mot'],
])('with the title field %s an event is called %s', (calendar_title_field, title) => {
  expect(Calendar.getEventTitle(post({ calendar_title_field }))).toBe(title)
})

test('the colour is that of the status, an answer, or the workspace', () => {
  const settings = { has_calendar_background_color_as_status: true }
  const getColor = (changes: object) => Calendar.getEventColorAsHex(post(settings, changes))
  // The status comes first, then the answer labelled "color", then the workspace. The last case
  // has a status with a colour too, but without colours of their own all events take that of the
  // workspace.
  expect([
    getColor({ post_status: { color: '#f00' } }),
    getColor({}),
    getColor({ workspace_form_input_values: [] }),
    toEvent(post(settings, { post_status: { color: '#f00' } }), false).color,
  ]).toEqual(['#f00', '#abc', '#111', '#111'])
})
