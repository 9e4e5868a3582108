/*
 * Builds posts in progress in memory and checks what becomes of them: which options are offered,
 * what is lacking before they can be sent, the body that goes to the server and the files that
 * readers then see. A post in progress is a `Writing`, the form together with its workspace and a
 * few switches, and small helpers fill in whatever a case leaves out. The tests hand it to the
 * functions directly, without a request or a mounted component. `settleCover`, `openCover` and
 * `renewForm` change what they are given, so those tests read the same object again after the
 * call, and the order of their lines counts.
 */
import { beforeEach, expect, test } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { RoleStore } from '@/core/roles'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import type { Workspace } from '@/services/workspaces/records'
import type { Collection, TreeNode } from '@/services/workspaces/tree/records'
import type { FileAttachment } from '@/services/files/attachment/records'
import { getOwnFiles } from '@/services/posts/answers'
import type { Post } from '@/services/posts/records'
import { getVideosAndImages, openCover, settleCover, toSentFiles } from './covers'
import * as options from './options'
import type { EditedPost, Writing } from './records'
import { findMissing, findMissingOfEvent, findNotice, isSubmittable, toBody } from './submission'
import { renewForm } from './renewedForm'
import { findWritable } from './writableWorkspaces'

const me = 1
// Roles and the user are shared by the whole module, and the test on moderation sets a role of its
// own. Without this reset the tests after it would run with that role.
beforeEach(() => {
  setUpPlatform()
  RoleStore.replace([])
  User.user = { id: me, roles: [] } as unknown as UserRecord
})

/**
 * Without an `id` in `form` the post is a new one, and its text is there so that it isn't refused
 * as empty. `changes` comes last and replaces whole members: a `form` given there would drop the
 * default text. The form itself is a new object, but lists and records inside it are still those
 * of the caller.
 */
const writingOf = (form: object = {}, workspace: object = {}, changes: Partial<Writing> = {}): Writing => ({
  form: { content: '<p>Salut</p>', ...form } as EditedPost,
  answered: [],
  workspace: { id: 7, workspace_form: null, ...workspace } as Workspace,
  folder: null,
  suggest: false,
  isReview: false,
  hasEvent: false,
  allowUseEmail: false,
  ...changes,
})
/**
 * The id serves as the order too. `changes` is spread last, so it can add a label or a condition
 * and could also override the members before it.
 */
const field = (id: number, type: string, value: unknown, changes: object = {}) => ({
  id,
  order: id,
  type,
  value,
  ...changes,
})
/**
 * Gives a part of a workspace, to be spread into the second argument of `writingOf`. The fields
 * are passed on as they are, not copied.
 */
const formOf = (...workspace_form_inputs: object[]) => ({
  workspace_form: { id: 1, push: true, workspace_form_inputs },
})
const send = (writing: Writing) => toBody(writing, { mentionUserIds: [] })

/**
 * With all of these switched on, an option that is absent from a result is absent because of the
 * post and not because of its workspace.
 */
const every = {
  post_can_be_backdated: true,
  post_can_be_postdated: true,
  post_can_be_outdated: true,
  post_can_be_planned_deleted: true,
  allow_important_post: true,
  allow_force_push: true,
  post_can_have_event: true,
}
/**
 * The order of these names is the order in the expected strings below, as `Object.entries` keeps
 * it.
 */
const tests = {
  past: options.workspacePostCanBeBackdated,
  future: options.workspacePostCanBePostdated,
  expiry: options.workspacePostCanBeOutdated,
  deletion: options.workspacePostCanBePlannedDeleted,
  important: options.workspaceAllowImportant,
  push: options.workspaceHasForcePush,
  event: options.workspaceAllowEvent,
}
// Each row gives the form, the changes to the writing and the names still offered. Choosing one
// kind of date takes away the other: with `postdated_option` the word "past" goes, with
// `backdated_option` the word "future". An `id` alone means published and leaves push and event,
// while a `postdated_at` beside it keeps the date open.
test.each<[string, object, Partial<Writing>, string]>([
  ['a new post', {}, {}, 'past future expiry deletion important push event'],
  ['one to come', { postdated_option: true }, {}, 'future expiry deletion important push event'],
  ['one from before', { backdated_option: true }, {}, 'past expiry deletion important push event'],
  ['a published one', { id: 3 }, {}, 'push event'],
  ['a scheduled one', { id: 3, postdated_at: '2030-01-01' }, {}, 'future important push event'],
  ['one under review', { id: 3 }, { isReview: true }, 'past future expiry deletion important push'],
  ['one for a slot', { slot: { id: 1 } }, {}, 'future expiry deletion important push event'],
  ['a suggestion', {}, { suggest: true }, ''],
])('%s has its own options', (_, form, changes, expected) => {
  const writing = writingOf(form, every, changes)
  const offered = Object.entries(tests).flatMap(([name, isOffered]) => (isOffered(writing) ? name : []))
  expect(offered.join(' ')).toBe(expected)
})

const scheduled = { id: 3, postdated_at: '2030-01-01' }
// The workspace of a row is spread over `every`, so `post_can_be_postdated: false` wins there.
// That last row needs a review as well, and the reason about scheduling is the one that is told.
test.each<[string, object, object, string | undefined]>([
  ['a new post', {}, {}, undefined],
  ['a scheduled one', scheduled, {}, 'UI_ONLY_DATE_CAN_CHANGE'],
  ['one that others review', scheduled, { post_must_be_reviewed: true }, 'UI_MANAGERS_CHANGE_DATE'],
  [
    'one whose feed schedules nothing',
    { id: 3 },
    { post_must_be_reviewed: true, post_can_be_postdated: false },
    'UI_FEED_WITHOUT_SCHEDULE',
  ],
])('the date of %s says why it is locked', (_, form, workspace, lock) =>
  expect(options.getDateLock(writingOf(form, { ...every, ...workspace }))).toBe(lock),
)

// The user has id 1 and is neither Léa nor Hugo, so this is a correction by somebody else. Hugo,
// the author, has to be among the readers afterwards.
test('a post for chosen people stays open to its author when somebody else corrects it', () => {
  const [lea, hugo] = [
    { id: 8, name: 'Léa' },
    { id: 9, name: 'Hugo' },
  ]
  const getTargets = (form: object, workspace: object = {}) =>
    send(writingOf({ id: 5, user: hugo, targetUsers: [lea], ...form }, { subscription_less: true, ...workspace }))
      .targetUsers
  // Hugo is added at the end. If he is in the list already he isn't doubled, but moves to the end:
  // [hugo, lea] becomes [lea, hugo].
  expect(getTargets({})).toEqual([lea, hugo])
  expect(getTargets({ targetUsers: [hugo, lea] })).toEqual([lea, hugo])
  // `id: undefined` overrides the 5 and makes the post a new one, so nobody is added. With
  // `no_author_change_on_post_edit` the list stays as chosen even for a stored post.
  expect(getTargets({ id: undefined })).toEqual([lea])
  expect(getTargets({}, { no_author_change_on_post_edit: true })).toEqual([lea])
})

// Rows that expect false have one lack each, with the rest filled in: where the second question is
// empty, the first holds "x", so that only `require` can refuse the post. The moderator's row
// lacks both readers and the consent that `recruiting_mode` asks for, and passes through
// `isReview` alone. A date that is switched on but missing holds up a moderator too.
test.each<[string, boolean, Writing]>([
  ['a text', true, writingOf()],
  ['an empty line', false, writingOf({ content: '<p><br></p>' })],
  ['a pasted picture', true, writingOf({ content: '', attachments: [{ thumbnail: true }] })],
  [
    'a date that is missing beside one that is there',
    false,
    writingOf({ postdated_option: true, outdated_option: true, outdated_at: 1 }),
  ],
  ['no folder where it needs one', false, writingOf({}, { post_must_be_in_folder: true })],
  [
    'nobody to read it',
    false,
    writingOf({ targetUsers: [] }, { subscription_less: true, is_subscription_less_required: true }),
  ],
  [
    'recipients named in its form',
    true,
    writingOf(
      {},
      { subscription_less: true, is_subscription_less_required: true, ...formOf(field(1, 'recipients', [{ id: 2 }])) },
    ),
  ],
  [
    'an empty answer to a question that applies',
    false,
    writingOf({}, formOf(field(1, 'text', 'x'), field(2, 'text', '', { require: true }))),
  ],
  [
    'questions that its moderator neither sees nor can answer',
    true,
    writingOf(
      { id: 5 },
      {
        subscription_less: true,
        is_subscription_less_required: true,
        ...formOf(field(1, 'email', 'a@b.c', { recruiting_mode: true })),
      },
      { isReview: true },
    ),
  ],
  ['no date for its moderator either', false, writingOf({ id: 5, postdated_option: true }, {}, { isReview: true })],
])('a post with %s: %s', (_, expected, writing) => expect(isSubmittable(writing)).toBe(expected))

test('dates count with their switch only, and the form stays as it was', () => {
  // Months count from 0, so 11 is December, and the text expected below is 2030-12-25 with the
  // same hour on the clock.
  const date = new Date(2030, 11, 25, 9, 30)
  const form = {
    postdated_option: true,
    postdated_at: date,
    outdated_at: date,
    attachments: [{ name: 'a', native: {} }],
  }
  const writing = writingOf(form)
  // `outdated_at` holds a date, but `outdated_option` isn't set, so null is sent. `postdated_at`
  // has its switch and goes out as text.
  expect(send(writing)).toMatchObject({ postdated_at: '2030-12-25 09:30:00', outdated_at: null, workspace_id: 7 })
  expect(send(writing).attachments).toEqual([{ name: 'a', custom_name: 'a' }])
  // `writingOf` has spread `form` into an object of its own. If `toBody` wrote its text over the
  // date in the writing, the two would differ here.
  expect(writing.form).toMatchObject(form)
})

test('a new text leaves without the empty lines at its end, and a stored one as it is', () => {
  const content = '<p>Salut</p><p><br></p>'
  const answer = (writing: Writing) =>
    (send(writing).workspace_form as { workspace_form_inputs: { value: unknown }[] }).workspace_form_inputs[0].value
  // A function, so that each writing gets fields of its own and trimming one can't show in the
  // other.
  const place = () => formOf(field(1, 'long_text', content))
  expect([send(writingOf({ content })).content, answer(writingOf({}, place()))]).toEqual([
    '<p>Salut</p>',
    '<p>Salut</p>',
  ])
  expect([send(writingOf({ id: 5, content })).content, answer(writingOf({ id: 5 }, place()))]).toEqual([
    content,
    content,
  ])
})

// `answered` names the members that the server has sent with this post, and `writingOf` leaves it
// empty. `urgent` is therefore held back for the first two, while `important` goes out without
// being named.
test('a member that a server may not know stays here, unless it has told it of this post', () => {
  const form = { important: true, urgent: true }
  expect(send(writingOf(form))).toMatchObject({ important: true })
  expect(send(writingOf(form))).not.toHaveProperty('urgent')
  expect(send(writingOf({ id: 3, ...form }, {}, { answered: ['urgent'] }))).toHaveProperty('urgent', true)
})

// The title has no value of its own and is sent with its label. The 0 has to arrive as 0: a check
// for truthiness would lose it. `push` comes from the form that `formOf` builds, the one place in
// this writing that sets it.
test('a form is sent with its answers, and a change names the post', () => {
  const inputs = [
    field(1, 'title', null, { label: 'Où ?' }),
    field(2, 'date', '2030-01-02T08:00:00'),
    field(3, 'numeric', 0),
  ]
  const body = send(writingOf({ id: 5 }, formOf(...inputs)))
  expect(body).toMatchObject({ post_id: 5, push: true })
  const { workspace_form_inputs } = body.workspace_form as { workspace_form_inputs: { value: unknown }[] }
  expect(workspace_form_inputs.map(({ value }) => value)).toEqual(['Où ?', '2030-01-02 08:00:00', 0])
})

test('what was said to a question that has vanished is not sent, and stays in the form', () => {
  // The condition wants "Non" from field 1, which says "Oui". Fields 2 and 3 therefore don't
  // apply, though both hold an answer.
  const why = { input_condition: { id: 1 }, value_condition: 'Non' }
  const inputs = [field(1, 'radio', 'Oui'), field(2, 'text', 'Le chef', why), field(3, 'recipients', [{ id: 2 }], why)]
  const writing = writingOf({}, { subscription_less: true, ...formOf(...inputs) })
  const read = (record: object) =>
    (record as ReturnType<typeof formOf>).workspace_form.workspace_form_inputs.map(
      (input) => 'value' in input && input.value,
    )
  // The body has null where the writing keeps its answers, so they are there again if somebody
  // goes back to "Non". This holds only as long as the body is made from copies of the fields.
  expect([read(send(writing)), read(writing.workspace!)]).toEqual([
    ['Oui', null, null],
    ['Oui', 'Le chef', [{ id: 2 }]],
  ])
  // The recipient stands in a question that doesn't show, so that person must not become a reader
  // of the post either.
  expect(send(writing).targetUsers).toEqual([])
  // A post says something that others can read.
  writing.workspace!.workspace_form!.workspace_form_inputs[0].value = null
  // The one question that shows is now empty. Neither the hidden answers nor the default text in
  // `content` make up for it.
  expect(isSubmittable(writing)).toBe(false)
})

test('a post ends after it begins, and goes after it has come out', () => {
  // The number after "custom:" is the id of a field: 2 holds the start and 3 the end. The message
  // belongs to the end, hence the key `inputs.3`.
  const period = { calendar_sort_field: 'custom:2', calendar_end_field: 'custom:3' }
  const isWrong = (start: string, end: string, calendar: object = period) =>
    findMissing(writingOf({}, { ...formOf(field(2, 'date', start), field(3, 'date', end)), ...calendar }))[
      'inputs.3'
    ] === 'UI_END_AFTER_START'
  // 29 December 2029 lies before 8 January 2030, though its day and month are the higher ones, so
  // the year has to count. An end one hour early on the same day is let through. With `createdAt`
  // as the start, the form gives nothing to compare.
  expect([
    isWrong('2030-01-08 10:00', '2029-12-29 10:00'),
    isWrong('2030-01-08 10:00', '2030-01-08 09:00'),
    isWrong('2030-01-08 10:00', '2029-12-29 10:00', { calendar_sort_field: 'createdAt' }),
  ]).toEqual([true, false, false])
  const dates = { postdated_option: true, postdated_at: '2030-01-08 10:00', outdated_at: '2030-01-07 10:00' }
  expect(findMissing(writingOf({ ...dates, outdated_option: true })).outdated_at).toBe('UI_AFTER_PUBLICATION')
  // The expiry is still a day before the publication, but without `outdated_option` it doesn't
  // count.
  expect(isSubmittable(writingOf(dates))).toBe(true)
})

test('whoever switches on a campaign chooses one', () => {
  expect(findMissing(writingOf({ attach_campaign: true })).campaign).toBe('UI_CHOOSE_OR_SWITCH_OFF')
  expect(isSubmittable(writingOf({ content: 'a', attach_campaign: true, campaign: { id: 1 } }))).toBe(true)
})

test('an event needs a title and both dates, goes with its switch, and outlives a review', () => {
  const event = { title: 'Noël', dateStart: '2030-12-24 18:00:00' }
  // A member that is in order stays in the result as false, so callers have to look at the values
  // and not at whether there are keys.
  expect(findMissingOfEvent(writingOf({ event }, {}, { hasEvent: true }))).toEqual({
    title: false,
    dateStart: false,
    dateEnd: 'POST_EVENT_HAS_NO_END_DATE',
  })
  const preview = toBody(writingOf({ event }, {}, { hasEvent: true }), { mentionUserIds: [], isPreview: true })
  expect(preview.event).toBeUndefined() // the server would refuse it
  // Without `hasEvent` a new post leaves the event out. A review keeps it although the switch is
  // off here too.
  expect(send(writingOf({ event })).event).toBeUndefined()
  expect(send(writingOf({ event }, {}, { isReview: true })).event).toMatchObject(event)
  // The workspace has stopped offering events: one that is there stays.
  expect(send(writingOf({ id: 5, event })).event).toMatchObject(event)
  // Here the workspace offers events, so the switch that is off is a choice, and null takes the
  // stored event away. The difference from undefined matters: JSON drops a member that is
  // undefined and writes one that is null.
  expect(send(writingOf({ id: 5, event }, { post_can_have_event: true })).event).toBeNull()
})

test('a corrected text leaves moderation, and what waits is told of', () => {
  RoleStore.replace(['HAS_WORD_FILTER_FOR_EXTERNALS'])
  // The notice depends on the body as well as on the writing, so both come from the same object.
  const notice = (form: object, workspace?: object) => {
    const writing = writingOf(form, workspace)
    return findNotice(writing, send(writing))
  }
  const waiting = { id: 5, user: { id: me }, waiting_for_review: true, has_forbidden_word: true }
  expect(send(writingOf(waiting))).toMatchObject({ has_forbidden_word: false, waiting_for_review: false })
  expect(notice(waiting)).toBeNull()
  const reviewed = { post_must_be_reviewed: true, post_can_be_postdated: true }
  expect(notice(waiting, reviewed)).toBe('REVIEW')
  // The post is scheduled and needs a review: the review is told first. The owner of the workspace
  // has none to wait for and hears of the date instead.
  expect(notice({ postdated_option: true }, reviewed)).toBe('REVIEW')
  expect(notice({ postdated_option: true }, { ...reviewed, owner: { id: me } })).toBe('POSTDATED')
  // This is 1 February 2020, long past, so nothing is left to wait for and no notice comes.
  const begun = { postdated_option: true, postdated_at: new Date(2020, 1, 1) }
  expect(notice(begun, { post_can_be_postdated: true })).toBeNull()
  expect(notice({ is_draft: true }, reviewed)).toBe('DRAFT')
})

test('a picture stands for the post until it is taken away', () => {
  // The index becomes the `hard_name`: "0" is the PDF, "1" the picture, "2" the video.
  const [pdf, one, other] = ['application/pdf', 'image/png', 'video/mp4'].map((type, id) => ({
    type,
    hard_name: `${id}`,
    name: '',
  }))
  const writing = writingOf({ attachments: [other, pdf, one] }, { allow_display_attachment_in_stacked_view: true })
  settleCover(writing)
  // The video stands first in the list, yet the picture becomes the cover. Once only the PDF is
  // left, the cover is emptied and its switch goes off with it.
  expect([getVideosAndImages(writing), writing.form.stacked_attachment]).toEqual([[other, one], one])
  writing.form.attachments = [pdf]
  settleCover(writing)
  expect(writing.form).toMatchObject({ stacked_attachment: null, display_attachment_in_stacked_view: false })
})

const added = { hard_name: 'added', thumbnail: true, isOnlyCover: true }
const pasted = { hard_name: 'pasted', thumbnail: true }
const joined = { hard_name: 'joined', thumbnail: false }
const answered = { workspace_form_input: { type: 'file' }, attachment: { hard_name: 'answered' } }
const covers = { allow_display_attachment_in_stacked_view: true }
// The last column names the files that readers see. A file with `isOnlyCover` is left out where
// the workspace shows covers and the post has something else to show; it stays if it is all there
// is, or if no cover is asked for. A pasted one is seen even while it is the cover.
test.each<[string, object[], object | null, object[], object, string]>([
  ['one that was added as that', [added, pasted, joined], added, [], covers, 'pasted joined'],
  ['a pasted one', [pasted, joined], pasted, [], covers, 'pasted joined'],
  ['one of several that were added', [added, { ...added, hard_name: 'first' }, joined], added, [], covers, 'joined'],
  ['the whole post', [added], added, [], covers, 'added'],
  ['one that no cover is asked of', [added, joined], added, [], {}, 'added joined'],
  [
    'a pasted one beside answers',
    [pasted, { ...pasted, hard_name: 'other' }],
    pasted,
    [answered],
    covers,
    'pasted other',
  ],
  ['one that was added beside answers', [added, pasted], added, [answered], covers, 'pasted'],
  ['an answer', [pasted], answered.attachment, [answered], covers, 'pasted'],
])('readers of the open post see its files when the cover is %s', (_, attachments, cover, answers, workspace, seen) => {
  // The files are copies, so the cover is never the same object as its entry in the list, and
  // comparing by identity would find nothing.
  const files = attachments.map((file) => ({ ...file, type: 'image/png' }))
  const form = { content: '', attachments: files, stacked_attachment: cover, workspace_form_input_values: answers }
  const read = (writing: Writing) => {
    const post = { ...writing.form, ...toSentFiles(writing) }
    expect(
      getOwnFiles(post as Post)
        .map((file) => file.hard_name)
        .join(' '),
    ).toBe(seen)
    return post
  }
  // The post goes round twice: sent, opened again by `openCover`, which changes it in place, and
  // sent once more. The same files have to show both times, or editing a post without a change
  // would lose or reveal some.
  const stored = read(writingOf(form, workspace))
  openCover(stored)
  read(writingOf(stored, workspace))
})

test('a picture that was pasted into an older post shows, and stays when another one becomes the cover', () => {
  const picture = { ...pasted, type: 'image/png' }
  const old = { created_at: '2026-05-04 09:00:00', content: 'Ci-dessous', stacked_attachment: picture }
  const post = { ...old, attachments: [{ ...picture }] } as unknown as EditedPost
  expect(getOwnFiles(post as Post)).toHaveLength(1)
  openCover(post)
  const cover = { ...added, type: 'image/png' } as unknown as FileAttachment
  // The new cover joins the list in front and takes the place of the pasted picture as cover. Two
  // files must remain, as the text may still refer to the older one.
  Object.assign(post, { attachments: [cover, ...post.attachments!], stacked_attachment: cover })
  expect(toSentFiles(writingOf(post, covers)).attachments).toHaveLength(2)
})

test('people are offered where they may write: the busiest first, and no category without a way on', () => {
  const workspace = (id: number, is_writable: boolean, total_posts_since_30_days = 0) =>
    ({ workspace_data: { workspace: { id, position: id } }, is_writable, total_posts_since_30_days }) as TreeNode
  const category = (id: number, workspaces: object) => ({ category: { id, position: id }, workspaces }) as TreeNode
  // Category 4 lies within 1, and 5 within 2. Workspace 4 has 9 recent posts and workspace 1 has
  // none, hence the order 4, 1. Category 5 has only a workspace that is closed to writing, so it
  // drops out, and so does 2 above it.
  const tree = {
    cat_1: category(1, { w1: workspace(1, true), cat_4: category(4, { w4: workspace(4, true, 9) }) }),
    cat_2: category(2, { w2: workspace(2, false), cat_5: category(5, { w5: workspace(5, false) }) }),
  } as Collection<TreeNode>
  const { writableWorkspaces, writableWorkspacesByCategories } = findWritable(tree)
  expect(writableWorkspaces.map(({ workspace_data }) => workspace_data.workspace.id)).toEqual([4, 1])
  expect(writableWorkspacesByCategories.map(({ id }) => id)).toEqual([1, 4])
})

// The columns are the fields before, the fields now, the answers expected in the new form and
// those handed back. Null means no form at all, whereas an empty list still makes a form, one
// without questions. "Panne" equals its default, so nobody wrote it and it isn't handed back. The
// 0 is an answer and is.
test.each([
  [
    'stays with its question',
    [field(1, 'text', 'Fuite')],
    [field(1, 'long_text', null, { label: 'Sujet' })],
    ['Fuite'],
    [],
  ],
  [
    'is given back when its question has gone',
    [field(1, 'text', 'Fuite')],
    [field(2, 'text', null)],
    [null],
    ['Fuite'],
  ],
  ['fits no question of another kind', [field(1, 'text', 'Fuite')], [field(1, 'numeric', null)], [null], ['Fuite']],
  [
    'is a choice that is no longer offered',
    [field(1, 'select', 'Nord', { values: ['Nord', 'Sud'] }), field(2, 'select', 'Ailleurs', { values: ['Ici'] })],
    [field(1, 'select', null, { values: ['Sud'] }), field(2, 'select', null, { values: ['Ici'] })],
    [null, 'Ailleurs'],
    ['Nord'],
  ],
  ['was the form’s own', [field(1, 'text', 'Panne', { default: 'Panne' }), field(3, 'date', new Date())], [], [], []],
  ['moves into a new form', null, [field(1, 'text', null)], ['Salut'], []],
  ['stands alone without a form', [field(1, 'long_text', '<p>Fuite</p>'), field(2, 'numeric', 0)], null, [], [0]],
])('an answer %s', (_, before, now, answers, lost) => {
  const writing = writingOf({ content: before ? '' : '<p>Salut</p>' }, before ? formOf(...before) : {})
  const workspace = { id: 7, post_must_be_in_folder: true, workspace_form: null, ...(now && formOf(...now)) }
  // `renewForm` puts the new workspace into the writing and returns the fields whose answers found
  // no place. The lines below read what it has changed.
  expect(renewForm(writing, workspace as unknown as Workspace).map(({ value }) => value)).toEqual(lost)
  const inputs = writing.workspace!.workspace_form?.workspace_form_inputs ?? []
  expect(inputs.map(({ value }) => value)).toEqual(answers)
  // Once there is a form, the text lives in its answers and `content` is empty. Without one, the
  // long text becomes the content again.
  expect(writing.form.content || null).toBe(now ? null : '<p>Fuite</p>')
  // Only the new workspace asks for a folder, so this message shows that the checks go by the new
  // one.
  expect(findMissing(writing).folder).toBeTruthy()
})

// Two fields for one file each take "a" and "b", and "c" is left over; a field for several takes
// all three. The cover and the file that has only a name and its progress never become answers.
test.each([
  ['become answers', [field(1, 'file', null), field(2, 'file', null)], [['a'], ['b']], ['c', 'cover', 'late']],
  ['are one answer', [field(1, 'files', null)], [['a', 'b', 'c']], ['cover', 'late']],
])('where a form comes, files %s, or stand beside these', (_, inputs, answers, beside) => {
  const attachments = [
    ...['a', 'b', 'c'].map((hard_name) => ({ hard_name })),
    { hard_name: 'cover', thumbnail: true },
    { name: 'late', progress: 5 },
  ]
  const writing = writingOf({ content: '', attachments })
  renewForm(writing, { id: 7, ...formOf(...inputs) } as unknown as Workspace)
  const namesOf = (files: object[] = []) =>
    files.map((file) => (file as { hard_name?: string; name?: string }).hard_name ?? (file as { name: string }).name)
  const values = writing.workspace!.workspace_form!.workspace_form_inputs.map(({ value }) => value)
  expect(values.map((value) => namesOf((value as { attachments: object[] }).attachments))).toEqual(answers)
  expect(namesOf(writing.form.attachments).sort()).toEqual(beside)
  // What stands beside the answers is marked as a thumbnail, "c" and "late" included, though
  // neither came with that mark.
  expect(writing.form.attachments!.every(({ thumbnail }) => thumbnail)).toBe(true)
})
