/*
 * Checks comments from two sides: CommentList is mounted to see what it shows, while drafts and
 * sendComment are driven directly against made-up answers to requests. A draft lives under a key:
 * startDraft creates it, getDraft hands it out to be changed, and sendComment drops it once the
 * comment is stored or keeps it when that fails. Much of this state is shared by the whole module,
 * namely drafts, user, roles, socket and connection. The setup before a test renews the user, the
 * roles and the listeners, but drops no drafts, so tests that leave one drop it themselves.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp, nextTick, reactive } from 'vue'
import { Alert } from '@/core/alert/alert'
import { setUpPlatform } from '@/core/config/setup'
import { Broadcast } from '@/core/dispatcher'
import { wait } from '@/core/later'
import { readingTime } from '@/core/page/glance'
import { RoleStore } from '@/core/roles'
import { Connection } from '@/core/sending/connection'
import { Sockets } from '@/core/sockets'
import { answerRequests, refuse, withoutWrites } from '@/core/testing'
import { upload } from '@/core/sending/upload'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import type { Comment, Commented } from '@/services/posts/comments/records'
import { Dispatcher } from '@/services/notifications/topics'
import { Posts } from '@/services/posts/posts'
import type { Post } from '@/services/posts/records'
import { ignoreOlderAnswers } from '@/services/registry'
import { addFiles, followTypedLinks } from './additions'
import CommentList from './CommentList.vue'
import { dropDraft, getDraft, startDraft, startRewriting } from './drafts'
import { toggleCommentLike } from './menu'
import { findNewReaders, toReaders } from './readersOf'
import { findMissing, isKnown, sendComment } from './sending'
import { findObstacle } from './target'

// Vitest moves this above the imports, so the modules under test get the mock as well. It returns
// nothing until a test gives it results, as the one about files does.
vi.mock('@/core/sending/upload')

const [me, lea] = [{ id: 1 }, { id: 2, first_name: 'Léa' }]

/** The socket's listeners by event. */
const heard = new Map<string, Set<(event: unknown) => void>>()
/**
 * Plays the server's part on the live channel: whoever listens under this name gets the event. A
 * name without listeners is passed over.
 */
const tell = (name: string, event: unknown) => heard.get(name)?.forEach((receive) => receive(event))

beforeEach(() => {
  setUpPlatform()
  RoleStore.replace(['ROLE_INTERNAL', 'HAS_COMMENT_LIKES', 'HAS_DISABLE_DATA_OBFUSCATION'])
  // Person 1 is the one at the screen. Comment 2 counts as unread, which the first test sees as a
  // highlight.
  User.user = { ...me, unread_comments: [2] } as unknown as UserRecord
  Alert.alerts = []
  heard.clear()
  vi.spyOn(Sockets, 'on').mockImplementation((name, receive) => {
    heard.set(name, (heard.get(name) ?? new Set()).add(receive as never))
    // Gives back the way to stop listening, as the real method must. The test on likes uses it to
    // prove that closed lists leave no listener behind.
    return () => heard.get(name)!.delete(receive as never)
  })
})

/**
 * The id becomes the last digit of the seconds, so a higher id is a later comment. This holds for
 * ids up to 9; larger ones need a created_at of their own.
 */
const createComment = (id: number, changes: Partial<Comment> = {}) =>
  ({ id, content: `n°${id}`, user: lea, created_at: `2024-01-01 10:00:0${id}`, likes: [], ...changes }) as Comment

/**
 * Mounts a list outside the page. Call close where listeners matter, since unmounting is what
 * makes the list stop listening.
 */
function show(object: Commented, showAll = false) {
  const box = document.createElement('div')
  const app = createApp(CommentList, { object, showAll })
  app.mount(box)
  const getTexts = () => [...box.querySelectorAll('.stored-html')].map(({ textContent }) => textContent)
  return { box, getTexts, close: () => app.unmount() }
}
/**
 * Reactive, so that a change to the comments after mounting redraws the list.
 */
const createPost = (comments: Comment[]) =>
  reactive({ id: 5, workspace: { id: 4 }, comments }) as unknown as Commented & { comments: Comment[] }

test('shows the pinned comments and the latest others, which others still join and leave', async () => {
  const requests = answerRequests({ 'PUT /workspaces/4/user': {} })
  const post = createPost([2, 1, 3, 5, 4].map((id) => createComment(id, id === 4 ? {} : { sticky: id === 1 })))
  const { box, getTexts } = show(post)
  // n°1 shows because it is pinned, and n°3 to n°5 because they are the latest three others. n°2
  // waits behind the button. n°4 has no sticky value at all and counts as not pinned.
  expect(getTexts()).toEqual(['n°1', 'n°3', 'n°4', 'n°5'])
  box.querySelector<HTMLElement>('.link-button')!.click()
  await nextTick()
  expect(getTexts()).toEqual(['n°1', 'n°2', 'n°3', 'n°4', 'n°5'])
  expect(box.querySelector('.is-highlighted')!.textContent).toContain('n°2')

  // Once unpinned, n°1 stays among the comments already unfolded, at the place its time gives it.
  post.comments.find(({ id }) => id === 1)!.sticky = false
  // The server sends the post anew, the latest first.
  post.comments = [createComment(6, { likes: undefined }), ...post.comments.filter(({ id }) => id !== 3).reverse()]
  await nextTick()
  // n°3 has left and n°6 has joined, even without a list of likes. The order follows the times,
  // not the reversed array.
  expect(getTexts()).toEqual(['n°1', 'n°2', 'n°4', 'n°5', 'n°6'])
  // One request for the whole test, although the list was unfolded and redrawn in between.
  expect(requests.map(({ name }) => name)).toEqual(['PUT /workspaces/4/user'])
})

test('where all comments show, older ones than the last thirty come as one asks', async () => {
  answerRequests({ 'PUT /workspaces/4/user': {} })
  // All 95 share one time, as createComment can't make a valid one from an id above 9. n°95 must
  // still come last.
  const created_at = '2024-01-01 10:00:00'
  const { box, getTexts, close } = show(
    createPost(Array.from({ length: 95 }, (_, index) => createComment(index + 1, { created_at }))),
    true,
  )
  const counts = []
  for (let press = 0; press < 4; press++) {
    // Counted before the press, so the first number is what shows unasked. The third press finds
    // just 5 more, which takes 90 to 95.
    counts.push(getTexts().length)
    box.querySelector<HTMLElement>('.link-button')!.click()
    await nextTick()
  }
  expect(counts).toEqual([30, 60, 90, 95])
  expect(getTexts().at(-1)).toBe('n°95')
  close()
})

test('each place that shows a comment follows its likes for itself', async () => {
  const post = createPost([createComment(3)])
  // Both lists show the same comment object and both listen. A like must therefore be added once,
  // not once for each list.
  const [feed, viewer] = [show(post), show(post)]
  const like = (user: object) => tell('add_comment_like_3', { comment: { id: 3 }, like: { id: 20, user } })
  const expectLikes = (people: object[]) =>
    vi.waitFor(() => expect(post.comments[0].likes?.map(({ user }) => user)).toEqual(people))
  // The own like is told first and must not be added by the live channel; the expectation below
  // holds Léa's alone.
  like(me)
  like(lea)
  await expectLikes([expect.objectContaining({ id: lea.id })])
  // With one list gone, the other must still hear that the like was withdrawn.
  feed.close()
  tell('delete_comment_like_3', { comment: { id: 3 }, dislike_user_id: lea.id })
  await expectLikes([])
  viewer.close()
  expect([...heard.values()].flatMap((listeners) => [...listeners])).toEqual([])
})

test('a like that another window has given is taken back', async () => {
  const comment = reactive(createComment(3))
  const requests = answerRequests({
    'POST /comments/post/likes': refuse(409),
    'GET /comments/3': createComment(3, { alreadyLiked: 30 }),
    'DELETE /likes/30': null,
  })
  const press = () => toggleCommentLike(comment, () => {})
  // The server refuses the like with 409, so the comment is read anew and brings the like's id,
  // 30. The press still counts as a success.
  expect([await press(), Boolean(comment.alreadyLiked)]).toEqual([true, true])
  // The second press uses that id to delete the like, and leaves neither a mark nor an entry in
  // the list.
  expect([await press(), comment.alreadyLiked, comment.likes]).toEqual([true, null, []])
  expect(requests.at(-1)!.name).toBe('DELETE /likes/30')
})

const mention = (id: number) => `<span class="mention" data-id="${id}" data-value="x">@x</span>`
/**
 * The post waits for review, which is why a comment on it is sent with isReviewInstruction set.
 */
const target = { postItem: { id: 5, waiting_for_review: true } as Post }

/**
 * Resolves to how often done was called. 1 means the comment is out; 0 may mean that the draft was
 * kept, that another press was already sending it, or that the comment is stored but waits for
 * review.
 */
function send(comment?: Comment) {
  const done = vi.fn()
  const sent = sendComment({ key: 'a', target, comment, done })
  return sent.then(() => done.mock.calls.length)
}

test('what could not be sent stays, and is sent once however often one presses', async () => {
  startDraft('a')
  const draft = getDraft('a')!
  // Paragraphs that hold nothing but a line break count as no content.
  draft.content = '<p></p><p><br></p>'
  expect(findMissing(draft).content).toBeTruthy()
  draft.content = '<p>Merci</p><p><br></p>'
  draft.files = [{ name: 'a.pdf', type: 'application/pdf', hard_name: 'x', native: new Blob() }]

  answerRequests({ 'POST /posts/comments': refuse(500) })
  expect(await send()).toBe(0)
  expect(getDraft('a')).toMatchObject({ content: '<p>Merci</p><p><br></p>', files: [{ name: 'a.pdf' }] })
  // After this attempt nobody can tell whether the comment arrived, so the next one may first read
  // the post. That is why GET /posts/5 has an answer below.
  answerRequests({}) // no connection
  await send()

  const requests = answerRequests({ 'POST /posts/comments': createComment(9), 'GET /posts/5': refuse(404) })
  // Both presses start before either ends. The second finds the first under way and calls neither
  // done nor the server.
  expect(await Promise.all([send(), send()])).toEqual([1, 0])
  // Reads have no body and drop out here. What remains is one POST, with the empty last paragraph
  // cut off and without the file's native content.
  const sent = requests.filter(({ body }) => body)
  expect(sent.map(({ body }) => JSON.parse(String(body)))).toEqual([
    {
      content: '<p>Merci</p>',
      attachments: [{ name: 'a.pdf', custom_name: 'a.pdf', type: 'application/pdf', hard_name: 'x' }],
      link: null,
      post_id: 5,
      isReviewInstruction: true,
      mentionUserIds: [],
      has_forbidden_word: false,
    },
  ])
  expect(getDraft('a')).toBeUndefined()
})

test('what is kept of a comment that somebody rewrites names nobody else', async () => {
  const comment = createComment(4, {
    content: '<p>Avant</p>',
    likes: [{ id: 1, user: { id: 8, last_name: 'Ferrand' } }],
  })
  // The draft keeps hold of the comment being changed, and that comment carries other people's
  // names. The stored copy must hold the new words but not those names.
  startRewriting(comment, { id: 5, comments: [comment] })
  getDraft('comment 4')!.content = '<p>Après</p>'
  // The copy in localStorage is looked at a tick later, once the change has been noticed.
  await nextTick()
  const kept = localStorage.getItem('quorvel.comments.drafts')
  expect([kept?.includes('Après'), kept?.includes('Ferrand')]).toEqual([true, false])
  dropDraft('comment 4')
})

test('a changed comment tells only those who are newly mentioned; one with barred words waits', async () => {
  const comment = createComment(3, { content: mention(7) })
  startDraft('a', comment)
  getDraft('a')!.content += mention(8)
  const requests = answerRequests({ 'PUT /comments/3': comment, 'POST /posts/comments': createComment(9) })
  expect(await send(comment)).toBe(1)
  // Person 7 was mentioned before the change and isn't told again; 8 is new.
  expect(JSON.parse(String(requests[0].body))).toMatchObject({ id: 3, mentionUserIds: [8] })

  // Leaves out ROLE_INTERNAL, so the person now counts as an external, to whom the list of barred
  // words applies.
  RoleStore.replace(['HAS_WORD_FILTER_FOR_EXTERNALS', 'HAS_DISABLE_DATA_OBFUSCATION'])
  vi.spyOn(Alert, 'showConfirm').mockResolvedValue()
  const { Config } = await import('@/core/config/config')
  Config.overrideCurrentPlatform({ forbidden_words_for_externals: 'zut' })
  startDraft('a')
  getDraft('a')!.content = '<p>Zut !</p>'
  answerRequests({ 'POST /posts/comments': createComment(9) })
  // The server has taken the comment, so the draft is gone, yet done isn't called because the
  // comment can't be shown yet. "Zut" matches "zut" whatever the case.
  expect(await send()).toBe(0)
  expect(getDraft('a')).toBeUndefined()
  expect(Alert.showConfirm).toHaveBeenCalledOnce()

  // For a changed comment it is the answer's waiting_for_review that brings the same notice, the
  // second in this test.
  answerRequests({ 'PUT /comments/3': { ...comment, waiting_for_review: true } })
  startDraft('a', comment)
  getDraft('a')!.content = '<p>Zut !</p>'
  await send(comment)
  expect(Alert.showConfirm).toHaveBeenCalledTimes(2)
})

test('whoever changes a comment that is gone learns why, and keeps their words', async () => {
  const comment = createComment(3)
  startDraft('a', comment)
  getDraft('a')!.content = '<p>Mieux dit</p>'
  answerRequests({ 'PUT /comments/3': refuse(404) })
  expect(await send(comment)).toBe(0)
  expect(getDraft('a')!.content).toBe('<p>Mieux dit</p>')
  // The refused PUT has left its mark: from now on the comment itself is known to be deleted,
  // without another request.
  expect(findObstacle(target, comment)).toBe('UI_COMMENT_DELETED')
  dropDraft('a')
})

test('a typed address brings its preview once, as soon as something follows it', async () => {
  startDraft('a')
  const draft = getDraft('a')!
  const requests = answerRequests({ 'POST /links': { url: 'https://example.org/a' } })
  const type = (text: string) => {
    draft.content = `<p>${text}</p>`
    followTypedLinks(draft)
  }
  // Only the text up to the last white space is searched, here "Voir ", so the unfinished address
  // isn't seen.
  type('Voir example.org/a')
  expect(requests).toEqual([])
  // Now the searched part is "Voir example.org/a ", which holds the address.
  type('Voir example.org/a ,')
  await vi.waitFor(() => expect(draft.link).toMatchObject({ url: 'https://example.org/a' }))
  draft.link = null
  // The address is still remembered as the last one looked up, so the preview that was taken away
  // doesn't come back.
  type('Voir example.org/a , merci')
  expect(requests).toHaveLength(1)
  dropDraft('a')
})

test('what is written to a few leaves only once what may have been missed is known', async () => {
  const waiting = { id: 6, workspace: { id: 4 }, likes: [], waiting_for_review: true }
  const answers: Record<string, unknown> = {
    'GET /posts/6': [{ post: waiting }],
    'POST /posts/comments': createComment(9),
  }
  // Asked once, while the answers object changes later on. The test relies on each request looking
  // up the answer that stands there at that moment.
  const requests = answerRequests(answers)
  const [post] = await Posts.getPostById(6)
  startDraft('a')
  Object.assign(getDraft('a')!, { content: '<p>Entre nous</p>', readers: toReaders(post) })
  const sendTo = () => sendComment({ key: 'a', target: { postItem: post } })

  Broadcast.dispatch('socket:reconnected', Date.now()) // since then, the page hasn't read the post
  await new Promise((resolve) => setTimeout(resolve))
  // The post can't be read, so it stays unknown who would see the comment, and nothing may leave.
  answers['GET /posts/6'] = refuse(500)
  await sendTo()
  Sockets.heardSince = Date.now()
  // Now the post is open to more people than the draft was written for. The reaction under way
  // must not cause this news to be passed over as an older answer.
  answers['GET /posts/6'] = [{ post: { ...waiting, waiting_for_review: false } }]
  ignoreOlderAnswers(post, true) // a reaction is on its way
  await sendTo()
  expect(requests.filter(({ name }) => name.startsWith('POST'))).toEqual([])
  expect(getDraft('a')!.content).toBe('<p>Entre nous</p>')
  dropDraft('a')
})

// Reading post 6 at the start makes the first request. An event of post 7 adds none, one of post 6
// adds the second, and one that names no post might concern it and adds the third. Post 16 waits
// in memory too, but nobody writes on it, so it isn't read.
test('a post on which one writes is read anew when something may have happened to it, not with each other post', async () => {
  const toPost = (id: number, more = {}) => [{ post: { id, workspace: { id: 4 }, likes: [], ...more } }]
  answerRequests({ 'GET /posts/16': toPost(16, { waiting_for_review: true }) })
  const waiting = await Posts.getPostById(16)
  const requests = answerRequests({ 'GET /posts/6': toPost(6) })
  const [post] = await Posts.getPostById(6)
  startDraft('post 6')
  getDraft('post 6')!.content = '<p>Je pense que</p>'
  for (const [post_id, count] of [
    [7, 1],
    [post.id, 2],
    [undefined, 3],
  ]) {
    Dispatcher.dispatch('new_post', { post_id })
    await new Promise((resolve) => setTimeout(resolve, 50))
    expect(requests, `an event of ${post_id}`).toHaveLength(count!)
  }
  expect(waiting).toHaveLength(1) // it was in memory all the time
  dropDraft('post 6')
})

// Such a draft holds just the workspace and the ids of its readers. Person 2 was already among
// them in the first case; in the second, where 3 was noted, 2 is new.
test('a comment begun in an earlier release tells of new readers, and only of them', () => {
  const targetUsers = [{ id: 2, first_name: 'Ana', last_name: 'Roy' }]
  const post = { workspace: { id: 4, subscription_less: true }, targetUsers } as unknown as Post
  expect(findNewReaders({ workspaceId: 4, targetIds: [2] }, post)).toBeNull()
  expect(findNewReaders({ workspaceId: 4, targetIds: [3] }, post)).toBe('UI_COMMENT_OTHER_READERS')
})

test.each([
  ['leaves again for the same readers', true, 2, undefined],
  ['stays here once others would read it', false, 1, '<p>Entre nous</p>'],
])('what is written to a few, and gets lost on its way, %s', async (_, isWaiting, presses, left) => {
  RoleStore.replace(['HAS_WRITE_IDS'])
  const waiting = { id: 7, workspace: { id: 4 }, likes: [], waiting_for_review: true }
  const answers: Record<string, unknown> = { 'GET /posts/7': [{ post: waiting }] }
  // Loses the first POST the way fetch does when the line breaks. The answers are exchanged before
  // it throws, so the retry within the same sendComment already meets the new state of the post.
  answers['POST /posts/comments'] = () => {
    Sockets.heardSince = Date.now()
    answers['GET /posts/7'] = [{ post: { ...waiting, waiting_for_review: isWaiting } }]
    answers['POST /posts/comments'] = createComment(9)
    throw new TypeError('Failed to fetch')
  }
  const requests = answerRequests(withoutWrites(answers))
  const [post] = await Posts.getPostById(7)
  startDraft('a')
  Object.assign(getDraft('a')!, { content: '<p>Entre nous</p>', readers: toReaders(post) })
  await sendComment({ key: 'a', target: { postItem: post } })
  const writes = requests.filter(({ name }) => name.startsWith('POST')).map(({ url }) => url.searchParams.get('write'))
  expect(writes).toHaveLength(presses)
  // Both attempts carry the same write id, so that the server can tell a repetition from a second
  // comment.
  expect(new Set(writes).size).toBe(1) // the first may still arrive
  expect(getDraft('a')?.content).toBe(left)
  dropDraft('a')
})

test.each([
  ['a new one', undefined],
  ['changes to an old one', createComment(9)],
])('a comment that has waited for the line stays here once others read the data feed: %s', async (_, comment) => {
  RoleStore.replace(['HAS_WRITE_IDS'])
  const feed = { id: 4, reader: 1 }
  const followers = [{ id: 2 }]
  const stored = { id: 8, workspace: feed, likes: [] }
  const write = comment ? 'PUT /comments/9' : 'POST /posts/comments'
  const answers: Record<string, unknown> = {
    'GET /posts/8': [{ post: stored }],
    'GET /workspaces/4/infos': feed,
    'GET /workspaces/4/followers': () => ({ users: followers }),
    // The write gets lost, and meanwhile person 3 starts to follow the feed. The followers' answer
    // wraps this very array, so the next reading of it includes them.
    [write]: () => {
      Sockets.heardSince = Date.now()
      followers.push({ id: 3 })
      answers[write] = createComment(9)
      throw new TypeError('Failed to fetch')
    },
  }
  const requests = answerRequests(withoutWrites(answers))
  const [post] = await Posts.getPostById(8)
  startDraft('a')
  // The draft knew one reader, person 2, with the id kept as a string. Anyone beyond that is new.
  const readers = { ...toReaders(post), feed: { openTo: [], people: ['2'], count: 1 } }
  Object.assign(getDraft('a')!, { content: '<p>À deux</p>', readers })
  const sendTo = () => sendComment({ key: 'a', target: { postItem: post }, comment })
  const countWrites = () => requests.filter(({ name }) => name === write).length
  await sendTo()
  // A press right after the first comes too soon for the news to have been read, so it doesn't
  // count as consent.
  await sendTo() // pressed twice
  expect([countWrites(), getDraft('a')?.content]).toEqual([1, '<p>À deux</p>'])
  // Waits in real time. After readingTime the writer can have seen who else reads along, and the
  // next press sends the comment.
  await wait(readingTime)
  await sendTo()
  expect([countWrites(), getDraft('a')]).toEqual([2, undefined])
})

// Where the feed is open to all colleagues, newcomers change nothing, so the comment goes out
// unasked. With few readers, or after a press on a cut line, the post and the feed are read first;
// the feed is refused here, so no POST follows.
test.each([
  ['at once where everybody reads the data feed', ['internals', 'externals'], false, ['POST /posts/comments']],
  ['at once where all colleagues do', ['internals'], false, ['POST /posts/comments']],
  ['not then if it was pressed without a line', ['internals'], true, ['GET /posts/8', 'GET /workspaces/4/infos']],
  ['only once it is known who has come where few do', [], false, ['GET /posts/8', 'GET /workspaces/4/infos']],
])('a comment leaves %s', async (_, openTo, isCut, asked) => {
  const answers: Record<string, unknown> = { 'GET /posts/8': [{ post: { id: 8, workspace: { id: 4 }, likes: [] } }] }
  answerRequests(answers)
  const [post] = await Posts.getPostById(8)
  startDraft('a')
  const readers = { ...toReaders(post), feed: { openTo, people: ['2'], count: 1 } }
  Object.assign(getDraft('a')!, { content: '<p>Merci</p>', readers })
  // Starts a new record of requests, so the reading of the post above isn't among those compared.
  const requests = answerRequests({
    ...answers,
    'GET /workspaces/4/infos': refuse(500),
    'POST /posts/comments': createComment(9),
  })
  Connection.isCut = isCut
  const end = sendComment({ key: 'a', target: { postItem: post } })
  // Runs while sendComment is under way and not yet awaited, so the line comes back after the
  // press and not before it.
  Connection.noteAnswer(Connection.losses)
  await end
  expect(requests.map(({ name }) => name)).toEqual(asked)
  dropDraft('a')
})

test('a comment whose answer was lost is stored once, and known again when others tell of it', async () => {
  // The server returns a non-breaking space where the draft has a plain one. The two must still be
  // recognised as the same words.
  const stored = createComment(9, { user: me as Comment['user'], content: '<p>Merci&nbsp;!</p>' })
  const post = createPost([createComment(3)]) as unknown as Post
  const start = () => {
    startDraft('a')
    getDraft('a')!.content = '<p>Merci !</p>'
  }
  const sendTo = () => sendComment({ key: 'a', target: { postItem: post } })

  start()
  const item = { post: { ...post, comments: [stored] } }
  // There is no answer for the POST, so it fails like a lost one. Reading the post then shows the
  // own comment with the same words, and the draft can go.
  answerRequests({ 'GET /posts/5': item })
  await sendTo()
  expect(getDraft('a')).toBeUndefined()

  // The live channel tells of it while an older copy is read.
  start()
  // The comment joins the post in memory before the older answer, which lacks it, is returned. It
  // must be found all the same.
  const tellMeanwhile = () => (post.comments.push(stored), { post: { ...post, comments: [] } })
  answerRequests({ 'GET /posts/5': tellMeanwhile })
  await sendTo()
  expect(getDraft('a')).toBeUndefined()
  post.comments.pop()

  start()
  answerRequests({})
  await sendTo()
  // Nothing could be read and the post doesn't hold the comment, so its fate is open. As soon as
  // the live channel adds it, the same question gets a yes, and the next press drops the draft
  // without any request.
  expect(await isKnown('a', { postItem: post })).toBe(false)
  post.comments.push(stored)
  expect(await isKnown('a', { postItem: post })).toBe(true)
  const requests = answerRequests({})
  await sendTo()
  expect([getDraft('a'), requests]).toEqual([undefined, []])

  // Changed words, while the live channel is cut too: the first ones have arrived.
  start()
  answerRequests({})
  await sendTo()
  getDraft('a')!.content = '<p>Merci beaucoup !</p>'
  const ask = vi.spyOn(Alert, 'showConfirm').mockResolvedValueOnce(undefined)
  // The first words turn up as comment 10. Once the writer has confirmed, the new words change
  // that comment by a PUT instead of becoming a second one.
  const later = { post: { ...post, comments: [{ ...stored, id: 10 }] } }
  const changes = answerRequests({ 'GET /posts/5': later, 'PUT /comments/10': { ...stored, id: 10 } })
  await sendTo()
  expect(ask).toHaveBeenCalledOnce()
  expect([getDraft('a'), changes.map(({ name }) => name)]).toEqual([undefined, ['GET /posts/5', 'PUT /comments/10']])
})

test('a comment waits for its files, and for none that is refused; its draft comes back for its writer alone', async () => {
  const [text, program] = ['plan.txt', 'setup.exe'].map((name) => new File(['a'], name))
  const broken = { status: 500, statusText: '' }
  // The first two uploads fail and later ones succeed, so a file can still get through when it is
  // tried again.
  vi.mocked(upload).mockRejectedValueOnce(broken).mockRejectedValueOnce(broken).mockResolvedValue({ hard_name: 'a1' })
  startDraft('post 5')
  const draft = getDraft('post 5')!
  addFiles(draft, [text, program])
  expect(draft.files.map(({ name }) => name)).toEqual(['plan.txt', 'setup.exe'])
  draft.content = '<p>Voici</p>'
  const requests = answerRequests({})
  const press = () => sendComment({ key: 'post 5', target })
  await press()
  await press()
  const told = Alert.alerts.flatMap((entry) => (entry.type === 'toast' ? entry.title : []))
  // No request was made: neither press sends the comment while its files aren't settled. The
  // toasts name the files that failed.
  expect([told, requests]).toEqual([['setup.exe', 'plan.txt', 'setup.exe'], []])

  // Drafts belong to a person. Somebody else gets none under the same key, and the writer finds
  // theirs again, matched by id since the user object is a new one.
  User.user = { id: 2 } as UserRecord
  expect(getDraft('post 5')).toBeUndefined()
  User.user = { id: 1 } as UserRecord
  const files = [{ name: 'plan.txt', hard_name: 'a1' }]
  // Arrays are compared with their length here, so setup.exe must be gone, while plan.txt has the
  // name its upload was given.
  expect(getDraft('post 5')).toMatchObject({ content: '<p>Voici</p>', files })
  dropDraft('post 5')
  expect(localStorage.getItem('quorvel.comments.drafts')).toBe('{}')
})

test.each([
  ['nothing', {}, null],
  ['a final status that somebody else set', { post_status: { final: true, user: lea } }, 'UI_COMMENTS_CLOSED'],
  ['a final status of the own', { post_status: { final: true, user: me } }, null],
  ['a lock', { locked: true }, 'UI_COMMENTS_LOCKED'],
  ['a lock on the own post', { locked: true, user: me }, null],
  ['a rule', { workspace: { id: 4, only_writer_can_comment: true } }, 'UI_COMMENTS_FOR_WRITERS'],
])('%s stands in the way of a comment', (_, changes, expected) => {
  // By default Léa wrote the post, and the changes are spread last so that a case can make it the
  // own. A lock or a final status that is one's own stops nobody but others.
  const postItem = { id: 5, user: lea, workspace: { id: 4 }, ...changes } as unknown as Post
  expect(findObstacle({ postItem })).toBe(expected)
})
