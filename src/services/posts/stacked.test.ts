/*
 * Checks what a stacked card tells a reader about a post: why it is back in the feed, which file
 * covers it and who commented last. The cases share one reader, with id 1 and a previous visit on
 * 10 March, and a fixed present of 20 March. Changes after that visit are news, unless the reader
 * has confirmed the post since. Posts hold only the members a case needs, hence the casts.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { Config } from '@/core/config/config'
import { setUpPlatform } from '@/core/config/setup'
import { Translate } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { getCover, getLastWord, getStackedUpdateReason } from './stacked'
import type { Post } from './records'

const day = (date: number) => `2026-03-${`${date}`.padStart(2, '0')} 12:00:00`
const comment = (date: number, userId = 2) => ({ created_at: day(date), updated_at: day(date), user: { id: userId } })
const read = (date: number) => ({ confirmed: true, confirmed_at: day(date) })
const visit = { id: 1, bottom_line_date: { date: day(10) } }
/**
 * Months count from 0 here, so this is 20 March at 13:00, local time.
 */
const now = new Date(2026, 2, 20, 13).getTime()

beforeEach(setUpPlatform)

// The last column is the expected key, null for no reason, or a number of unread comments. An edit
// on the 11th follows the visit, yet a confirmation on the 12th makes it old. The reader's own
// comment comes first in its row although it is the newest, so that case relies on sorting.
test.each([
  ['published since, with comments', { created_at: day(11), comments: [comment(12)] }, null],
  [
    'published since and read',
    { created_at: day(11), post_consultation_history: read(11), comments: [comment(12)] },
    1,
  ],
  ['commented on', { comments: [comment(9), comment(12), comment(13)] }, 2],
  ['last commented on by the reader', { comments: [comment(13, 1), comment(12)] }, null],
  ['read since its comment', { comments: [comment(12)], post_consultation_history: read(13) }, null],
  ['edited', { edited_at: day(11), comments: [comment(12)] }, 'POST_UPDATE_EDITED'],
  ['edited before it was read', { edited_at: day(11), post_consultation_history: read(12) }, null],
  ['edited after it was read', { edited_at: day(13), post_consultation_history: read(12) }, 'POST_UPDATE_EDITED'],
  ['put forward', { updated_at: day(11), last_update_reason: 'POST_UP' }, 'POST_UPDATE_UP'],
  [
    'read since it was put forward, then commented on',
    {
      updated_at: day(11),
      last_update_reason: 'POST_UP',
      post_consultation_history: read(12),
      comments: [comment(13)],
    },
    1,
  ],
  ['moved by a comment', { updated_at: day(11), last_update_reason: 'COMMENT' }, null],
])('a post %s says why it is back', (_case, changes, expected) => {
  // These dates precede the visit, so any reason found comes from the row's own changes.
  const post = {
    created_at: day(1),
    edited_at: day(1),
    updated_at: day(1),
    comments: [],
    ...changes,
  } as unknown as Post
  // Only the choice of singular or plural is compared, not the total.
  const texts = { 1: 'POST_UPDATE_NEW_COMMENT', 2: 'POST_UPDATE_NEW_COMMENTS' }
  const text = typeof expected === 'number' ? texts[expected as 1] : expected
  expect(getStackedUpdateReason(post, visit, now)).toBe(text)
})

test('without an earlier visit, the last days count', () => {
  Config.overrideCurrentPlatform({ max_bottom_line_days: 7 })
  const post = { created_at: day(1), updated_at: day(1), comments: [comment(12), comment(14)] } as unknown as Post
  // Seven days before now is 13 March at 13:00, so only the comment of the 14th counts.
  expect(getStackedUpdateReason(post, { id: 1 }, now)).toBe('POST_UPDATE_NEW_COMMENT')
})

const [picture, video, pdf] = ['image/png', 'video/mp4', 'application/pdf'].map((type) => ({ name: type, type }))
const answerOf = (type: string, files: object, hidden = false) => ({ workspace_form_input: { type, hidden }, ...files })

test.each([
  ['the chosen file', { stacked_attachment: pdf, attachments: [picture] }, false, pdf],
  ['nothing by itself', { attachments: [picture] }, false, null],
  ['a video before a picture', { attachments: [pdf, picture, video] }, true, video],
  [
    'the answer with a video',
    [answerOf('file', { attachment: picture }), answerOf('files', { attachments: [video] })],
    true,
    video,
  ],
  ['no hidden answer', [answerOf('file', { attachment: picture }, true)], true, null],
])('the cover is %s', (_case, content, isAutomatic, cover) => {
  // An array stands for the answers of a form. The picture attached beside them must not become
  // the cover, even if the only answer is hidden.
  const fields = Array.isArray(content) ? { workspace_form_input_values: content, attachments: [picture] } : content
  expect(getCover({ workspace_form_input_values: [], ...fields } as unknown as Post, isAutomatic)).toBe(cover)
})

test('the last word is told by name, to others by the first letter, and with the rest to read', async () => {
  await Translate.use('fr')
  await Translate.complete()
  const isInternal = vi.spyOn(User, 'isInternal').mockReturnValue(true)
  const say = (...comments: object[]) => getLastWord({ created_at: day(1), comments } as unknown as Post, visit, now)
  const claire = { id: 2, first_name: 'Claire', last_name: 'Émery' }
  const [first, second, last] = [11, 12, 13].map((date) => ({ ...comment(date), user: claire }))
  expect(say(comment(9))).toBeNull()
  expect(say(comment(9), last)).toBe('Claire Émery a commenté')
  // By date, Claire's comment of the 13th is last although it is passed first. The 2 others
  // include the reader's own.
  expect(say(last, comment(11, 1), second)).toBe('Claire Émery a commenté, 2 autre(s) commentaire(s) à lire')
  expect(say(first, second, comment(13, 1))).toBe('Vous avez commenté')
  isInternal.mockReturnValue(false)
  expect(say(last)).toBe('Claire É. a commenté')
})
