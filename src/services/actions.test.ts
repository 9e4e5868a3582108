/*
 * Follows presses from the first click to what the screen shows in the end: likes, reactions,
 * locks and switches, with the server's answers played by a table of requests. Most tests start a
 * press without awaiting it, look at the record while the request is out, then await it and look
 * again. Others change the table between two steps, so that the server says something new when it
 * is read again. Toasts and failure handlers are spied on to check what people get to read, and
 * that they read nothing when the press has succeeded after all.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { Alert } from '@/core/alert/alert'
import { setUpPlatform } from '@/core/config/setup'
import { Connection } from '@/core/sending/connection'
import { Http, isClaimed, type ErrorBody } from '@/core/http'
import { later } from '@/core/later'
import { announceFirstScreen } from '@/core/firstScreen'
import { answerRequests, refuse } from '@/core/testing'
import { Translate } from '@/core/translations/translate'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { act, isActing, setSwitch } from './actions'
import { see } from './decisions'
import { addLike, removeLike, toggleLike, untold } from './reactions/likes'
import { toggleLock } from './posts/actions'
import { getReactionCount, getReactionsCount } from './reactions/counts'
import { addReaction, react, removeReaction } from './reactions/react'
import type { UserPostReaction } from './reactions/records'
import { Posts } from './posts/posts'
import type { Post } from './posts/records'

const [me, lea] = [{ id: 1 }, { id: 2 }]
const [bravo, merci] = [7, 8].map((id) => ({ id, name: `${id}`, icon: '', color: '' }))
/**
 * The changes come last and replace the defaults. Tests in which the record is loaded again get
 * their post from Posts.getPostById instead.
 */
const createPost = (changes: Partial<Post> = {}) =>
  reactive({ id: 5, likes: [], workspace: { reactions: [bravo, merci] }, ...changes } as unknown as Post)

// Own likes and reactions are told from those of others by this person, whose id is 1.
beforeEach(() => {
  setUpPlatform()
  User.user = me as UserRecord
})

test('what fails is put back', async () => {
  const requests = answerRequests({ 'PUT /posts/5/locked': refuse(500) })
  const post = createPost({ locked: false })
  // Not awaited, so that the next line sees the time between the press and the answer.
  const pressed = toggleLock(post)
  // The lock shows before the server has agreed. What is under way is noted by record and name, so
  // a like on the same post stays free.
  expect([post.locked, isActing(post, 'lock'), isActing(post, 'like')]).toEqual([true, true, false])
  expect(await pressed).toBe(false)
  expect([post.locked, isActing(post, 'lock'), requests.length]).toEqual([false, false, 1])
})

test('what is asked first is done after a yes, and not asked again while it is carried out', async () => {
  const post = createPost()
  // The first question is answered with a no, all later ones with a yes.
  const ask = vi.spyOn(Alert, 'showConfirm').mockRejectedValueOnce(new Error('cancel')).mockResolvedValue()
  // Replaced once send runs; calling it then lets the request end at a moment the test chooses.
  let answer = (_?: unknown) => {}
  const send = vi.fn(() => new Promise((resolve) => (answer = resolve)))
  const remove = () => act(post, 'removal', { question: { text: 'Sure?' }, send })
  expect([await remove(), send.mock.calls.length]).toEqual([false, 0])
  const removal = remove()
  // The question and the wait for a connection come before send, so it has not run yet when remove
  // returns.
  await vi.waitFor(() => expect(send).toHaveBeenCalled())
  // This press is turned away before its question, which is why three presses lead to two
  // questions and one request.
  expect(await remove()).toBe(false)
  answer()
  expect([await removal, ask.mock.calls.length, send.mock.calls.length]).toEqual([true, 2, 1])
})

test('a like counts once, whoever tells it first, and only the own one can be taken back', async () => {
  const requests = answerRequests({ 'POST /posts/likes': { id: 30, user: me }, 'DELETE /likes/30': null })
  const post = createPost()
  const pressed = toggleLike(post)
  // The live event tells of the like that the press is still sending. Both carry id 30, and it
  // must not be listed twice.
  addLike(post, { id: 30, user: me })
  addLike(post, { id: 31, user: lea })
  await pressed
  expect([post.likes.map(({ id }) => id).sort(), post.alreadyLiked]).toEqual([[30, 31], 30])
  // Takes the person's id, not the like's: 31 goes, while the own like and its id stay.
  removeLike(post, lea.id)
  expect([post.likes.length, post.alreadyLiked]).toEqual([1, 30])
  await toggleLike(post)
  expect([post.likes, post.alreadyLiked]).toEqual([[], null])
  expect(requests.map(({ name }) => name)).toEqual(['POST /posts/likes', 'DELETE /likes/30'])
})

test('a reaction shows at once, moves, is taken back, and returns when the server refuses', async () => {
  // Changed further down: a request is answered by what stands here when it is sent.
  const answers: Record<string, unknown> = { 'POST /posts/reactions': { id: 40, reaction: bravo, user: me } }
  answerRequests(answers)
  const post = createPost({ post_reactions: [] })
  const counts = () => [bravo, merci].map(({ id }) => getReactionCount(post, id))
  const pressed = react(post, bravo)
  expect(counts()).toEqual([1, 0])
  await pressed
  expect([counts(), post.post_reaction_current_user?.id]).toEqual([[1, 0], 40])

  answers['POST /posts/reactions'] = refuse(500)
  // The press moves the count from one reaction to the other at once; the refusal must bring back
  // both counts and the old record with id 40.
  const refused = react(post, merci)
  expect(counts()).toEqual([0, 1])
  await refused
  expect([counts(), post.post_reaction_current_user?.id]).toEqual([[1, 0], 40])

  answers['DELETE /posts/40/reaction'] = null
  // Pressing the reaction one already has takes it back. The address holds the reaction's id, 40,
  // not the post's, 5.
  await react(post, bravo)
  expect([counts(), post.post_reaction_current_user]).toEqual([[0, 0], null])
})

test('what was taken back in another window is taken back, without a word; other failures are told', async () => {
  const told: ErrorBody[] = []
  // Whether somebody has claimed a failure is asked a little later, since the code that awaits the
  // request may do so only after this handler has run.
  Http.handleFailures((failure) => later(() => isClaimed(failure) || told.push(failure)))
  const answers = { 'DELETE /likes/30': refuse(404), 'DELETE /posts/40/reaction': refuse(404) }
  answerRequests(answers)
  const reaction = { id: 40, reaction: bravo, user: me } as UserPostReaction
  // Presses change the post and its reaction, so each round needs fresh ones.
  const create = () =>
    createPost({ alreadyLiked: 30, likes: [{ id: 30, user: me }], post_reaction_current_user: { ...reaction } })
  const post = create()
  // A 404 for a deletion means that the goal is reached: both presses succeed and nothing is told.
  expect([await toggleLike(post), await react(post, bravo), told]).toEqual([true, true, []])
  expect([post.alreadyLiked, post.likes, post.post_reaction_current_user]).toEqual([null, [], null])

  answers['DELETE /likes/30'] = refuse(500)
  const other = create()
  // A 500 says nothing of the kind, so the like returns with its id and the failure is told.
  expect([await toggleLike(other), other.alreadyLiked]).toEqual([false, 30])
  await vi.waitFor(() => expect(told).toHaveLength(1))
})

test('live reactions count each person once, also with counts that come as text', () => {
  // The count may exceed the list: three people have reacted, but only one of them is named.
  const post = createPost({ post_reactions: { 7: { count: '3', data: [{ id: 1, reaction: bravo, user: lea }] } } })
  addReaction(post, { id: 1, reaction: bravo, user: lea })
  expect(getReactionsCount(post)).toBe(3)
  // A person has one reaction, so this moves her: from 3 and 0 to 2 and 1, and the sum stays 3.
  addReaction(post, { id: 2, reaction: merci, user: lea })
  removeReaction(post, bravo.id, lea.id) // the event arrives after the person has switched to another reaction
  expect([bravo, merci].map(({ id }) => getReactionCount(post, id))).toEqual([2, 1])
  removeReaction(post, bravo.id, 9) // somebody who is part of the count, but not of the list
  removeReaction(post, 99, 9)
  removeReaction(post, merci.id, 9) // not in the list: the one that counts is somebody else's
  // Of the two left on the first reaction nobody is named, so one can go. The single one on the
  // second is named, so it stays.
  expect([bravo, merci].map(({ id }) => getReactionCount(post, id))).toEqual([1, 1])
})

test('a switch that somebody else has turned already stays as it is', async () => {
  const turnOver = vi.fn(async () => {})
  // Each row holds what is wanted, what the server has and whether a call must go out. A missing
  // member counts as off, but a missing record proves nothing, so the call is sent.
  for (const [wanted, holder, isSent] of [
    [true, { pinned: true }, false],
    [true, {}, true],
    [false, {}, false],
    [false, undefined, true], // the record doesn't say
  ] as const) {
    // One spy serves all rows, so its calls are forgotten before each.
    turnOver.mockClear()
    await setSwitch<{ pinned?: boolean }, void>(wanted, async () => holder, 'pinned', turnOver)
    expect(turnOver).toHaveBeenCalledTimes(Number(isSent))
  }
})

test('what a decision or a switch rests on is asked again when it got no answer', async () => {
  // Resolves at once, so that asking again needs no wait for the line.
  vi.spyOn(Connection, 'untilBack').mockResolvedValue()
  const folder = { id: 3, pinned: false }
  const answers: unknown[] = []
  // Each read takes the next answer from the queue, so a failure followed by the folder shows
  // whether it was asked twice.
  answerRequests({ 'GET /folders/3': () => answers.shift(), 'PUT /folders/3': {} })
  const load = () => Http.get<typeof folder>('/folders/3')
  const put = () => Http.put('/folders/3')
  answers.push(refuse(502), folder)
  expect(await act(folder, 'name', { seen: see(folder, ({ pinned }) => pinned, { load }), send: put })).toBe(true)
  answers.push(refuse(502), folder)
  // Has no expectation of its own: if the 502 were final, this would reject and fail the test.
  await setSwitch(true, load, 'pinned', put)
})

test('a refusal that stays tells what has become of the record, and loads it again', async () => {
  announceFirstScreen()
  const showToast = vi.spyOn(Alert, 'showToast')
  // Only this key has a text. The other messages therefore appear as their bare keys in the table
  // below.
  vi.spyOn(Translate, 'texts', 'get').mockReturnValue({ ALREADY_SENT: 'Déjà envoyé' })
  const answers: Record<string, unknown> = { 'GET /posts/5': [{ post: { id: 5, workspace: { id: 4 }, locked: true } }] }
  answerRequests(answers)
  const [post] = await Posts.getPostById(5)
  // A 500 may pass, so the words given as "failed" are used. The others have a reason of their
  // own, which goes before those words.
  for (const [refusal, words] of [
    [refuse(500), 'TRY_AGAIN'],
    [refuse(429), 'REFUSED_BUSY'],
    [refuse(400, { error: 'ALREADY_SENT' }), 'Déjà envoyé'],
    [refuse(409, { message: 'Exists already' }), 'REFUSED_CONFLICT'],
    [refuse(404), 'REFUSED_GONE'],
  ] as const) {
    answers['PUT /posts/5/locked'] = refusal
    // The reload after the refusal has to find the post gone too, as that marks it as deleted.
    if (refusal.status === 404) answers['GET /posts/5'] = refuse(404)
    await act(post, 'lock', { send: () => Posts.putPostLocked(5, true), failed: 'TRY_AGAIN' })
    expect(showToast.mock.lastCall?.[0].text).toBe(words)
  }
  // The reload is not awaited by act, so its effect may come after the last press has returned.
  await vi.waitFor(() => expect(post.isDeleted).toBe(true))
})

// Neither a refusal because the like exists nor a plain "ok" contains an id, so it has to come
// from reading the post again.
test.each([refuse(409), 'ok'])('a like whose id is not told can be taken back', async (answer) => {
  announceFirstScreen()
  const toPost = (alreadyLiked: number | null) => [{ post: { id: 6, workspace: { id: 4 }, likes: [] }, alreadyLiked }]
  const answers: Record<string, unknown> = { 'GET /posts/6': toPost(null), 'POST /posts/likes': answer }
  answerRequests(answers)
  const [post] = await Posts.getPostById(6)
  answers['GET /posts/6'] = toPost(30)
  await toggleLike(post)
  await vi.waitFor(() => expect(post.alreadyLiked).toBe(30))
})

/**
 * Has status 200, as a Response has by default, yet must be treated as a failure with status 502.
 */
const page = () => new Response('<!doctype html><title>Maintenance</title>')
/**
 * What fetch does when the connection breaks: there is no status, and the failure is told with 0.
 */
const cut = () => Promise.reject(new TypeError('Failed to fetch'))
test.each([
  ['a proxy’s page', 'has been stored', page, 502, 30, true],
  ['a proxy’s page', 'has not', page, 502, null, false],
  ['nothing', 'has been stored', cut, 0, 30, true],
  ['nothing', 'has not', cut, 0, null, false],
])('%s in place of the answer to a press that %s', async (_, _case, answer, status, alreadyLiked, isStored) => {
  const told: number[] = []
  Http.handleFailures((failure) => later(() => isClaimed(failure) || told.push(failure.status)))
  // One value stands for all the server has stored: with 30 the post is liked and locked, with
  // null neither.
  const toPost = (alreadyLiked: number | null) => [
    { post: { id: 9, workspace: { id: 4 }, likes: [], locked: Boolean(alreadyLiked) }, alreadyLiked },
  ]
  const answers = {
    'GET /posts/9': toPost(null),
    'POST /posts/likes': answer,
    'PUT /posts/9/locked': answer,
    'PUT /pin': answer,
  }
  answerRequests(answers)
  const [post] = await Posts.getPostById(9)
  // From here on the server shows what became of the press, which decides whether it counts as
  // done.
  answers['GET /posts/9'] = toPost(alreadyLiked)
  expect(await toggleLike(post)).toBe(isStored)
  await vi.waitFor(() => expect(post.alreadyLiked).toBe(alreadyLiked))
  // Reading the post again may have locked it already; the next press has to start from an open
  // one.
  post.locked = false
  expect([await toggleLock(post), post.locked]).toEqual([isStored, isStored])
  // The first read must say "off", or the switch would not be sent at all. The second is the check
  // after the lost answer.
  const read = vi.fn(async () => ({ pinned: isStored })).mockResolvedValueOnce({ pinned: false })
  const pinned = setSwitch(true, read, 'pinned', () => Http.put('/pin'))
  // Unlike the two toggles, a switch rejects when it fails, so both ends are turned into a
  // boolean.
  expect(
    await pinned.then(
      () => true,
      () => false,
    ),
  ).toBe(isStored)
  // Gives the handler's postponed checks time to run; before that, an empty list would prove
  // nothing.
  await new Promise((resolve) => later(() => resolve(true), 10))
  // Like, lock and switch each fail once, and each failure must be told exactly once.
  expect(told).toEqual(isStored ? [] : [status, status, status])
})

test('a like without a known id that another window has taken back is gone, once the server has said so', async () => {
  const requests = answerRequests({
    'GET /posts/8': [{ post: { id: 8, workspace: { id: 4 }, likes: [] }, alreadyLiked: null }],
  })
  const [post] = await Posts.getPostById(8)
  // Marks a like that exists but whose id is not known, so no deletion can be addressed yet.
  post.alreadyLiked = untold
  expect([await toggleLike(post), post.alreadyLiked]).toEqual([true, null])
  // The second read shows that there is no like any more, so no deletion is sent.
  expect(requests.map(({ name }) => name)).toEqual(['GET /posts/8', 'GET /posts/8'])

  answerRequests({ 'GET /posts/8': refuse(500) })
  post.alreadyLiked = untold
  // When that read fails nothing is known, so the mark stays and the press can be repeated.
  expect([await toggleLike(post), post.alreadyLiked]).toEqual([false, untold])
})

test('what is there already was done by a colleague if it was decided, and is fine if it was added', async () => {
  const showToast = vi.spyOn(Alert, 'showToast')
  vi.spyOn(Translate, 'texts', 'get').mockReturnValue({ REFUSED_DECIDED: 'Trop tard', REFUSED_CONFLICT: 'Occupé' })
  const post = { id: 7, likes: [] } as unknown as Post
  const refused = refuse(409)
  answerRequests({ 'PUT /posts/7/locked': refused, 'POST /posts/likes': refused, 'DELETE /posts/7': refused })
  // The check finds that the decision has not been made yet, so the request does leave and meets
  // the 409.
  const seen = { seen: '', check: async () => false }
  await act(post, 'lock', { seen, send: () => Posts.putPostLocked(7, true), failed: 'TRY_AGAIN' })
  expect(showToast.mock.lastCall?.[0].text).toBe('Trop tard')
  // Has the same "seen" as the lock, but a refused deletion is no sign that a colleague has
  // decided, so the general words for a conflict appear.
  await act(post, 'removal', { seen, send: () => Posts.delete(7), failed: 'TRY_AGAIN' })
  expect(showToast.mock.lastCall?.[0].text).toBe('Occupé')
  showToast.mockClear()
  // One can like only once, so "there already" is what the person wanted: the like stays and no
  // toast appears.
  expect(await toggleLike(post)).toBe(true)
  expect([post.likes.length, showToast.mock.calls]).toEqual([1, []])
})
