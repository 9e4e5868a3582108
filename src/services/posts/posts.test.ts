/*
 * Runs Posts and its neighbouring services against prepared answers and checks both the requests
 * they send and the records they return. answerRequests takes the answers by method and path and
 * gives back the list of requests made. Posts and User are shared by all tests, so a test that
 * needs a certain reader sets User.user itself. Many checks rely on a loaded post being one shared
 * object, which later answers change in place.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { toMoment } from '@/core/moments'
import { answerRequests } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { Categories } from '@/services/workspaces/categories/categories'
import { Comments } from './comments/comments'
import { toRemovalFailure } from './decisions'
import { Links } from '@/services/files/links/links'
import { Workspaces } from '@/services/workspaces/workspaces'
import { readFormFilter, toFormFilter } from './filters'
import { ignoreOlderAnswers, noteJustChanged } from '@/services/registry'
import { PostExports } from '@/services/posts/exports'
import { Posts } from './posts'
import type { Post } from './records'
import { Summaries } from './summaries'

beforeEach(() => {
  setUpPlatform()
  // The first test and the one about campaigns both ask for page 1 of the feed; a kept answer
  // could give the second the empty list of the first.
  Posts.resetCache()
})

test('the first page of the feed is kept, later ones and the stacked view are not', async () => {
  const requests = answerRequests({ 'GET /posts/all': [] })
  const pages = [
    { page: 1 },
    { page: 1 },
    { page: 2 },
    { page: 2 },
    { page: 1, type: 'stacked' },
    { page: 1, type: 'stacked' },
  ] as const
  // One at a time, so that the first answer is already kept when the same page is asked for again.
  for (const page of pages) await Posts.getPosts(page)
  // Six calls make five requests: only the repeated first page of the default view is answered
  // without one.
  expect(requests.map(({ url }) => url.search)).toEqual([
    '?page=1',
    '?page=2',
    '?page=2',
    ...Array(2).fill('?page=1&type=stacked'),
  ])
})

test('no older version takes the place of a post or comment that was just corrected', async () => {
  // Hours count from now: -0.2 is twelve minutes ago and -0.1 six, both recent enough to be a
  // fresh correction.
  const at = (hours: number) => toMoment().add(hours, 'hours').format('YYYY-MM-DD HH:mm:ss')
  const [before, now] = [at(-0.2), at(-0.1)]
  const answers: Record<string, unknown> = {}
  answerRequests(answers)
  async function read(id: number, post: object, comment: object = {}) {
    // Replaces the answer before each read. getPostById uses no cache, so each call really gets
    // the new one.
    answers[`GET /posts/${id}`] = [{ post: { id, workspace: { id: 4 }, ...post, comments: [{ id: 4, ...comment }] } }]
    const [{ content, comments }] = await Posts.getPostById(id)
    return [content, comments[0].content]
  }
  const newest = { content: 'now', edited_at: now }
  expect(await read(31, newest, { content: 'now', updated_at: now })).toEqual(['now', 'now'])
  // The post is six minutes older than the known one and is ignored; the comment comes without any
  // content and keeps its own.
  expect(await read(31, { content: 'before', edited_at: before })).toEqual(['now', 'now'])
  // Here the post is as new as the known one and only the comment is older, so the two are guarded
  // separately.
  expect(await read(31, newest, { content: 'before', updated_at: before })).toEqual(['now', 'now'])

  // Without a date, of the same second, published at once instead of tomorrow, and restored.
  const honest = [
    [{ edited_at: now }, {}],
    [{ edited_at: now }, { edited_at: now }],
    [{ edited_at: at(24), postdated_at: at(24) }, { edited_at: now }],
    [{ edited_at: at(-4) }, { edited_at: at(-30) }],
  ]
  // Each pair has an id of its own, from 40 to 43, so no case meets the post of another. In the
  // third the new date is a day earlier, yet the answer counts, because postdated_at has changed
  // as well.
  for (const [index, [known, fresh]] of honest.entries()) {
    await read(40 + index, known)
    expect((await read(40 + index, { content: 'honest', ...fresh }))[0]).toBe('honest')
  }
})

test('a post is up to date since it was last read, but for what one has just done there', async () => {
  // Only this clock is faked, so the test can move it on by hand while promises and other timers
  // run as usual.
  vi.useFakeTimers({ toFake: ['performance'] })
  answerRequests({ 'GET /posts/30': [{ post: { id: 30, workspace: { id: 4 }, comments: [{ id: 4 }] } }] })
  const [post] = await Posts.getPostById(30)
  const states = [Posts.isOutdated(post)]
  Posts.noteOutdated() // by a correction
  // Doesn't count as the reader's own change: the post is still outdated afterwards, unlike after
  // noteJustChanged below.
  ignoreOlderAnswers(post) // a colleague's like
  states.push(Posts.isOutdated(post))
  // A change to one comment is enough to hold back the question for the whole post.
  noteJustChanged(post.comments[0])
  states.push(Posts.isOutdated(post))
  // After six seconds the comment no longer counts as just changed, and the post is outdated
  // again.
  vi.advanceTimersByTime(6000)
  states.push(Posts.isOutdated(post))
  // The result isn't needed: reading the post again renews the shared object that `post` already
  // refers to.
  await Posts.getPostById(30)
  expect([...states, Posts.isOutdated(post)]).toEqual([false, true, false, true, false])
  vi.useRealTimers()
})

test('lists travel with brackets, and what is missing does not travel', async () => {
  const requests = answerRequests({
    'GET /workspaces/4/posts': [],
    'GET /posts/all/admintags': [],
    'GET /categories': [],
    'GET /users/autocomplete': [],
  })
  // Status 0 must travel although it is falsy, because it asks for all posts.
  await Posts.getPostsByWorkspace(4, { page: 1, status: 0, query: [toFormFilter(5, 'Été'), 'b'] })
  await Posts.getPostsFromAdminTags({ page: 1, selectedTags: [3, 4] })
  // The 0 is sent, while the empty list leaves no trace in the address.
  await Categories.getAllCategories(0, [])
  // The accents are dropped from the name before it is sent.
  await Workspaces.findUsersByCriteria('Zoë Åström', [1])
  // searchParams decodes the address, so the expected values stand in plain text.
  expect(requests.map(({ url }) => [...url.searchParams].map((entry) => entry.join('=')))).toEqual([
    ['page=1', 'status=0', `query[]=${toFormFilter(5, 'Été')}`, 'query[]=b'],
    ['page=1', 'selectedTagsId[]=3', 'selectedTagsId[]=4'],
    ['withoutAnyFilter=0'],
    ['criteria=Zoe Astrom', 'excludedUserIds[]=1'],
  ])
  expect(readFormFilter(toFormFilter(5, 'Été'))).toEqual({ inputId: 5, option: 'Été' })
})

test('a written post comes alone or as a list of one, and a single post as a list', async () => {
  const workspace = { id: 4 }
  // `download` is a text on purpose: the post must come back with the number 12.
  const item = {
    post: { id: 8, workspace, user: { id: 2 }, content: 'a' },
    download: '12',
    alreadyLiked: 3,
    tags_id: [1],
  }
  answerRequests({
    'POST /posts': () => [item],
    'PUT /posts/8': { post: { id: 8, workspace, content: 'b', likes: [{ id: 4, user: { id: 1 } }] } },
    'POST /posts/preview': { post: { id: 8, workspace, content: 'c' }, tags_id: [] },
    'GET /posts/8': item,
  })
  // The like in the answer to PUT belongs to this person, which is how alreadyLiked becomes 4
  // further down.
  User.user = { id: 1 } as UserRecord
  const post = await Posts.add({})
  const lists = { likes: [], comments: [], attachments: [], workspace_form_input_values: [] }
  // The missing lists are filled with empty ones, and post_consultations, which the entry lacks,
  // becomes 0.
  expect(post).toEqual({ ...item.post, ...lists, download: 12, alreadyLiked: 3, post_consultations: 0, tags_id: [1] })
  // toBe asks for the same object, not an equal one: an edit must reach each screen that holds the
  // post.
  expect(await Posts.edit({ id: 8 })).toBe(post)
  expect((await Posts.getPostPreview({ id: 8 })).content).toBe('c')
  // Still 'b', so the preview with the same id has left the post alone. The answer to PUT says
  // nothing of tags_id, and the earlier ones stay.
  expect(post).toMatchObject({ content: 'b', alreadyLiked: 4, tags_id: [1] })
  expect(await Posts.getPostById(8)).toEqual([post])
  // Reading the post again has put the server's content back into the same object.
  expect(post.content).toBe('a')
})

test('an entry that stands for a campaign is not the post with its number', async () => {
  answerRequests({
    'GET /posts/all': [{ post: { id: 8, workspace: { id: 4 } } }, { post: { id: 8, is_campaign: true } }],
  })
  // Both entries have the number 8. Taken for one post, they would share is_campaign.
  const [post, campaign] = await Posts.getPosts({ page: 1 })
  expect([post.is_campaign, campaign.is_campaign]).toEqual([undefined, true])
})

test('only pictures are sent where pictures are expected', async () => {
  const requests = answerRequests({ 'POST /posts/8/image/resume': { hard_name: 'a' } })
  const pdf = new File([''], 'a.pdf', { type: 'application/pdf' })
  await expect(Summaries.uploadImage(pdf, { id: 8 })).rejects.toThrow('Wrong file type')
  // The refusal comes before anything is sent.
  expect(requests).toEqual([])
  const data = await Summaries.uploadImage(new File([''], 'a.png', { type: 'image/png' }), { id: 8 })
  expect(data.hard_name).toBe('a')
})

test('a comment goes to what it is written on', async () => {
  const requests = answerRequests({
    'POST /posts/comments': {},
    'POST /blog-article/comments': {},
    'POST /campaigns/comments': {},
  })
  // The first target names both a post and an article, and the post wins.
  for (const target of [{ post_id: 1, blog_article_id: 2 }, { blog_article_id: 2 }, { activity_id: 3 }])
    await Comments.add({ content: 'a', ...target })
  expect(requests.map(({ name }) => name)).toEqual([
    'POST /posts/comments',
    'POST /blog-article/comments',
    'POST /campaigns/comments',
  ])
})

test('addresses tell what they are, also those that are none', () => {
  expect(PostExports.forgeDownloadCSVUrl(4, 1, 2)).toMatch(/\/api\/workspaces\/4\/download\?t=\d+&start=1&end=2$/)
  expect(['YouTube', 'Twitter', 'elsewhere', null].map((provider) => Links.isTrusted(provider))).toEqual([
    true,
    false,
    false,
    false,
  ])
  // The file type is found despite capitals and despite a query that itself contains a dot.
  expect([Links.isPhotoFile('https://a.test/B.PNG?v=1'), Links.getVideoType('https://a.test/b.webm?v=1.2')]).toEqual([
    true,
    'video/webm',
  ])
  // A host that merely begins with "localhost" must not yield a post.
  expect([Links.findPost('rien'), Links.findPost('https://localhost.elsewhere.test/posts')]).toEqual([null, null])
  expect(Links.forgeLinkUrl({ id: 6, url: 'not an address' })).toMatch(/\/api\/download\/links\/6\/user\//)
})

// The reader is person 1, so 9 stands for somebody else's post. The same 403 gets different words
// for one's own post, and a 502 isn't told as a refusal.
test.each([
  [403, 9, 'POST_DELETE_FAIL'],
  [403, 1, 'REFUSED_FORBIDDEN'],
  [502, 9, 'ERROR_UNEXPECTED_CAUGHT'],
])('a deletion that ends with %i, of a post by %i', (status, id, words) => {
  User.user = { id: 1 } as UserRecord
  User.setIsLoggedIn(true)
  // Takes the post first and returns a function for the failure.
  expect(toRemovalFailure({ user: { id } } as Post)({ status })).toBe(words)
})
