/*
 * Plays the reader and the server for the actions of a post, from its menu and statuses to reports
 * and a moderator's instructions. The tests call an action, take the alert that it opened with
 * takeAlert and press its buttons, so the steps follow the order in which the questions appear.
 * answerRequests maps a method and path to an answer and returns the requests as they were sent.
 * Before each test, user 1 is signed in again without roles.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import { setUpPlatform } from '@/core/config/setup'
import { Http, isClaimed } from '@/core/http'
import { registerActions } from '@/core/navbar/actions'
import { RoleStore } from '@/core/roles'
import { answerRequests, refuse } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { Translate } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { Dispatcher } from '@/services/notifications/topics'
import type { Comment } from '@/services/posts/comments/records'
import type { WorkspaceForm } from '@/services/workspaces/records'
import { showActions } from './actions/menu'
import { addReply } from './replies'
import { reportPost } from './actions/reports'
import { reviewDiscardPost, toForm } from '@/components/posts/review/review'
import { choosePostStatus, editPostStatus } from './status/statuses'
import { createCard, createPost, receivePost, takeAlert } from './testing'

vi.mock('@/core/router/router', async (load) => ({ ...(await load<object>()), reloadState: vi.fn() }))

/**
 * The roles go to RoleStore, while the record's own list stays empty unless changes fills it.
 * Calling it again replaces both, so nothing of the earlier sign-in remains.
 */
function signIn(roles: string[] = [], changes: Partial<UserRecord> = {}) {
  User.user = { id: 1, roles: [], ...changes } as unknown as UserRecord
  RoleStore.replace(roles)
}
/**
 * A timer fires after the promise callbacks that are already queued, so a chain of awaits that
 * needs no timer of its own has run to its end by then.
 */
const wait = () => new Promise((resolve) => setTimeout(resolve))

beforeEach(() => {
  setUpPlatform()
  signIn()
})

function readMenu(post: object) {
  showActions(createCard(createPost(post)))
  return takeAlert('actionsheet').buttons.map(({ label }) => label)
}

// registerActions hasn't been called yet at this point. User 1 is the post's author, yet POST_EDIT
// is missing, which the table below gives an author once openComposer is registered.
test('without a composer the menu offers nothing that would open it', () => {
  signIn(['ROLE_ADMIN'])
  expect(readMenu({ user: { id: 1 } })).toEqual([
    ...['LOCK_COMMENTS', 'POST_UP', 'COPY_LINK_ADDRESS_POST', 'POST_DELETE', 'POST_FOLLOW', 'EXPORT_POST_COMMENTS'],
  ])
})

// The viewer is user 1 in each row, so a post or a report with that user is their own. In the last
// row the post is locked and has an attachment, a PDF setting and a status, which bring
// UNLOCK_COMMENTS, DL_ALL_FILES, PDF_EXPORT and UPDATE_THE_STATUS.
test.each<[string, roles: string[], post: object, labels: string[]]>([
  ['a colleague', ['ROLE_INTERNAL'], {}, ['COPY_LINK_ADDRESS_POST', 'POST_FOLLOW']],
  [
    'a guest who has reported the post',
    [],
    { user_is_subscribed: true, reports: [{ id: 1, user: { id: 1 } }] },
    ['COPY_LINK_ADDRESS_POST', 'POST_UNREPORT_CONFIRM_TITLE', 'POST_REPORT_USER', 'POST_UNFOLLOW'],
  ],
  [
    'its author',
    ['ROLE_INTERNAL'],
    { user: { id: 1 } },
    ['COPY_LINK_ADDRESS_POST', 'POST_EDIT', 'POST_DELETE', 'POST_FOLLOW'],
  ],
  [
    'an administrator',
    ['ROLE_ADMIN', '4_ADMIN', 'ROLE_INTERNAL', 'HAS_ALLOW_ADMIN_TO_EDIT_POST'],
    { locked: true, attachments: [{ id: 1 }], workspace: { posts_pdf: true, post_status: [{ id: 1 }] } },
    [
      ...['UPDATE_THE_STATUS', 'UNLOCK_COMMENTS', 'POST_UP', 'POST_DUPLICATE', 'COPY_LINK_ADDRESS_POST', 'PDF_EXPORT'],
      ...['DL_ALL_FILES', 'POST_EDIT', 'POST_DELETE', 'POST_FOLLOW', 'EXPORT_POST_COMMENTS'],
    ],
  ],
])('the menu of %s', (_who, roles, post, labels) => {
  registerActions({ openComposer() {} })
  signIn(roles)
  expect(readMenu(post)).toEqual(labels)
})

/**
 * They stand in reverse: getStatuses sorts by order, so button 0 of the sheet is id 1, which asks
 * about its points, and button 1 is id 2, which is final. In the array it is the other way round:
 * statuses[0] is id 2.
 */
const statuses = [
  { id: 2, order: 2, action_label: 'Résoudre', final: true },
  { id: 1, order: 1, action_label: 'Adopter', has_points: true, points: 50 },
]

test('a status is set first and told then; a refused one is not told at all', async () => {
  const comment = { id: 30, user: { id: 1 } }
  const answers: Record<string, unknown> = {
    'PUT /posts/5/status': refuse(500),
    'POST /comments/posts/statuses': comment,
    'POST /posts/5/users/1/subscriptions': {},
  }
  const requests = answerRequests(answers)
  const card = createCard(createPost({ workspace: { post_status: statuses } }))
  const adopt = async () => {
    editPostStatus(card)
    takeAlert('actionsheet').buttons[0].callback!()
    takeAlert('confirm').confirm()
    await vi.waitFor(() => expect(requests.length).toBeGreaterThan(0))
    await wait()
  }
  await adopt()
  // splice counts the requests and empties the list at once, so that the second try starts from
  // zero. A single request means that no comment was sent for the refused status.
  expect([requests.splice(0).length, card.post.post_status, card.post.comments]).toEqual([1, undefined, []])
  answers['PUT /posts/5/status'] = statuses[1]
  await adopt()
  expect([requests[0].name, card.post.post_status]).toEqual(['PUT /posts/5/status', statuses[1]])
  await vi.waitFor(() => expect(card.post.comments).toEqual([comment]))
  expect(card.post.user_is_subscribed).toBe(true)
})

test('when somebody else sets a status at the same time, the one that the server kept shows', async () => {
  const [theirs, own] = statuses
  const answers = {
    'GET /posts/5': { post: { id: 5, workspace: { id: 4 }, post_status: theirs } },
    'PUT /posts/5/status': async () => {
      // The other person's change arrives while our request is still open, which is when
      // settleDispute listens. Our answer says id 1, but user 2 isn't the signed-in user, so the
      // post is loaded again and ends with id 2.
      Dispatcher.dispatch('post_status_changed_5', { user_id: 2, post_status_id: theirs.id })
      await wait()
      return { ...own, has_points: false }
    },
  }
  answerRequests(answers)
  const post = await receivePost({ workspace: { post_status: [{ ...own, has_points: false }] } })
  await choosePostStatus(post, own.id)
  expect(post.post_status).toEqual(theirs)
})

test('a status that a colleague has deleted is told by its name, and is offered no longer', async () => {
  const [there, gone] = statuses.map((status) => ({ ...status, label: 'Vu', has_points: false }))
  answerRequests({
    'PUT /posts/5/status': refuse(404),
    'GET /workspaces/4/infos': { id: 4, post_status: [there] },
    'GET /posts/5': { post: { id: 5, workspace: { id: 4 }, post_status: there } },
  })
  const told = vi.spyOn(Alert, 'showToast')
  Translate.texts = { UI_NO_LONGER_OFFERED_X: 'Supprimé : {{ names }}' }
  const post = await receivePost({ post_status: there, workspace: { id: 4, post_status: [there, gone] } })
  await choosePostStatus(post, gone.id)
  expect(told.mock.lastCall![0]).toMatchObject({ text: 'Supprimé : Vu' })
  expect([post.post_status, post.workspace.post_status]).toEqual([there, [there]])

  // Now the server still lists id 9, so the refusal has another cause than a deleted status and
  // stays unclaimed, to be told as a plain failure.
  const fail = vi.spyOn(Http, 'onFailure')
  Object.assign(post.workspace, { post_status: [there, { ...gone, id: 9 }] })
  answerRequests({
    'PUT /posts/5/status': refuse(409),
    'GET /workspaces/4/infos': { id: 4, post_status: post.workspace.post_status },
    'GET /posts/5': { post },
  })
  await choosePostStatus(post, 9)
  expect(fail.mock.calls.some(([failure]) => failure.status === 409 && !isClaimed(failure))).toBe(true)
})

test('why the server refuses a status that is still offered is told like any failure', async () => {
  const offered = statuses.map((status) => ({ ...status, has_points: false }))
  answerRequests({
    'PUT /posts/5/status': refuse(409),
    'GET /workspaces/4/infos': { id: 4, post_status: offered },
    'GET /posts/5': { post: { id: 5, workspace: { id: 4 } } },
  })
  const tell = vi.spyOn(Http, 'onFailure')
  const post = await receivePost({ workspace: { id: 4, post_status: offered } })
  await choosePostStatus(post, offered[1].id)
  expect(tell.mock.calls.filter(([failure]) => !isClaimed(failure))).toHaveLength(1)
})

test('a post that was reported in another window stays reported', async () => {
  const requests = answerRequests({
    'GET /posts/5': { post: { id: 5, workspace: { id: 4 }, reports: [{ id: 7, user: { id: 1 } }] } },
  })
  // The card knows of no report, while the server has number 7 from user 1. Loading the post shows
  // that, and the report itself isn't sent.
  const card = createCard(await receivePost({ reports: [] }))
  const done = reportPost(card)
  takeAlert('confirm').confirm()
  await done
  expect(requests.map(({ name }) => name)).toEqual(['GET /posts/5'])
  expect(card.may('isReported')).toBe(true)
})

test('a final status waits for the last word, when the reader wants it', () => {
  const requests = answerRequests({})
  const card = createCard(createPost({ workspace: { post_status: statuses } }))
  editPostStatus(card)
  takeAlert('actionsheet').buttons[1].callback!()
  // The first press chose the final status, id 2; this one takes the reply in the sheet that
  // follows. The id is only kept in nextStatusId until the comment is there, so nothing is sent.
  takeAlert('actionsheet').buttons[1].callback!()
  expect([card.post.nextStatusId, card.state.doComment, requests.length]).toEqual([2, true, 0])
})

test('the last word opens a condensed post, sets its first status, and is offered to those who may comment', async () => {
  const requests = answerRequests({ 'PUT /posts/5/status': statuses[0] })
  const card = createCard(createPost({ workspace: { post_status: statuses } }))
  card.props.template = 'stacked'
  const finish = () => {
    editPostStatus(card)
    takeAlert('actionsheet').buttons[1].callback!()
    return takeAlert('actionsheet').buttons
  }
  finish()[1].callback!()
  expect(card.state.forceDefaultView).toBe(true)
  await addReply(card, { id: 30, user: { id: 1 } } as Comment, card.post.nextStatusId)
  await vi.waitFor(() => expect(requests.map(({ name }) => name)).toContain('PUT /posts/5/status'))

  // Without clearing the status, id 2 would already be the current one and editPostStatus would
  // return before the second sheet. The lock takes away the right to comment, which leaves the one
  // button that sets the status.
  Object.assign(card.post, { post_status: null, locked: true })
  expect(finish()).toHaveLength(1)
})

test('an instruction that comes too late is given back to its moderator, and asked for no more', async () => {
  Translate.texts = { REFUSED_DECIDED: 'Trop tard' }
  const card = createCard()
  answerRequests({ 'GET /posts/5': { post: card.post }, 'POST /users/5/posts/reviews/edits': refuse(409) })
  const done = reviewDiscardPost(card)
  takeAlert('confirm').confirm()
  await wait()
  const form = takeAlert('textarea')
  form.textAreas[0].value = 'Plus court'
  form.confirm(form.textAreas)
  await wait()
  // The refusal ends in a notice that carries the typed text, so that the moderator's words aren't
  // lost. The action is over once the notice is closed, without another form.
  const notice = takeAlert('confirm')
  expect([notice.title, notice.text]).toEqual(['Trop tard', expect.stringContaining('Plus court')])
  notice.cancel()
  await done
})

test('an instruction follows a post whose return was stored, although the answer to that was lost', async () => {
  const card = createCard()
  const answers: Record<string, unknown> = {
    'GET /posts/5': { post: card.post },
    'POST /users/5/posts/reviews/edits': refuse(504),
    'POST /posts/comments': { id: 1 },
  }
  const requests = answerRequests(answers)
  const done = reviewDiscardPost(card)
  takeAlert('confirm').confirm()
  // The first send gets the 504, after which it is unknown whether the return was stored. The
  // answer is changed only after each send, so the second one gets the 409; after a lost answer
  // this counts as stored, and the instruction goes out as a comment.
  for (const next of [refuse(409), null]) {
    await wait()
    const form = takeAlert('textarea')
    form.textAreas[0].value = 'Plus court'
    form.confirm(form.textAreas)
    await wait()
    answers['POST /users/5/posts/reviews/edits'] = next
  }
  await done
  await vi.waitFor(() => expect(requests.map(({ name }) => name)).toContain('POST /posts/comments'))
})

test('an instruction reaches the author as it was typed, and is sent again until it does', async () => {
  const card = createCard()
  const answers: Record<string, unknown> = {
    'GET /posts/5': { post: card.post },
    'POST /users/5/posts/reviews/edits': {},
    'POST /posts/comments': refuse(429),
  }
  const requests = answerRequests(answers)
  const findSent = () => requests.filter(({ name }) => name === 'POST /posts/comments')
  signIn(['HAS_DISABLE_DATA_OBFUSCATION'])
  const done = reviewDiscardPost(card)
  takeAlert('confirm').confirm()
  await wait()
  const first = takeAlert('textarea')
  first.textAreas[0].value = 'Moins de <b>gras</b>\net plus court'
  first.confirm(first.textAreas)
  await done
  await vi.waitFor(() => expect(findSent()).toHaveLength(1))
  answers['POST /posts/comments'] = { id: 1 }
  // The 429 is followed by a second send without another press. It may take up to 5 seconds,
  // longer than waitFor's default of one.
  await vi.waitFor(() => expect(findSent()).toHaveLength(2), 5000)
  expect(new Set(findSent().map(({ url }) => url.searchParams.get('write'))).size).toBe(1)
  const { content } = JSON.parse(findSent()[1].body as string)
  // The typed angle brackets arrive escaped, so they show as text, and the line break becomes a
  // break element inside one paragraph.
  expect(content).toBe('<p>Moins de &lt;b&gt;gras&lt;/b&gt;<br>et plus court</p>')
})

test('a post of a form is published with all that its author gave it', () => {
  const [text, place, title] = ['text', 'position', 'title'].map((type, id) => ({ id, type, label: 'Où ?' }))
  const inputs = [text, place, title]
  const post = createPost({
    workspace: { workspace_form: { id: 1, workspace_form_inputs: inputs } },
    push_at_publish: true,
    security_level: 3,
    workspace_form_input_values: [
      { id: 1, order: 1, workspace_form_input: text, text: 'Toiture' },
      { id: 2, order: 2, workspace_form_input: place, address: 'Nantes', latitude: 47.2, longitude: -1.5 },
    ],
  })
  const { id, workspace_id, push, workspace_form } = toForm(post)
  expect([id, workspace_id, push]).toEqual([5, 4, true])
  expect(workspace_form).toMatchObject({ push: true, security_level: 3 })
  const values = (workspace_form as WorkspaceForm).workspace_form_inputs.map(({ value }) => value)
  // The text gives its string, the place an object with short names for latitude and longitude,
  // and the title, for which the post has no value, its own label.
  expect(values).toEqual(['Toiture', { address: 'Nantes', lat: 47.2, lng: -1.5 }, 'Où ?'])
  // toForm fills a copy: the form that the workspace keeps has no values afterwards.
  expect(post.workspace.workspace_form!.workspace_form_inputs[0].value).toBeUndefined()
})
