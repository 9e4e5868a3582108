/*
 * Tests what a shared link turns into: the form that `getLinkForm` picks, and the summary that
 * `describePost` and `loadLinkedPost` give for a post of the platform itself. The setup registers
 * the post's route and fills the shared `Config`, `Translate` and `User`, which the code under
 * test reads. Small builders make links, posts and answers, so that each case names only what
 * matters to it.
 */
import { beforeAll, beforeEach, expect, test } from 'vitest'
import { Config } from '@/core/config/config'
import { registerStates } from '@/core/router/states'
import { answerRequests, refuse } from '@/core/testing'
import { Translate } from '@/core/translations/translate'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { loadOrder } from '@/presentation/html/untangle'
import type { Link } from '@/services/files/links/records'
import type { Post } from '@/services/posts/records'
import { getLinkForm } from './form'
import { describePost, loadLinkedPost } from './internalPost'

beforeAll(loadOrder)

const link = (changes: Partial<Link>): Link => ({ id: 1, url: 'https://site.test/page', type: 'link', ...changes })
/**
 * The click handler and the script surround the frame on purpose: the expected forms hold only the
 * frame's address and height, so nothing else of the provider's code may come through.
 */
const frame = (src: string) =>
  `<div onclick="steal()"><iframe src="${src}" height="152"></iframe><script>steal()</script></div>`

// Nested, the three states make up /posts/workspaces/:workspace/posts/:post, the kind of address
// that the last test loads.
beforeAll(() => {
  const component = async () => ({ default: {} })
  registerStates([
    { name: 'auth', url: '', abstract: true, component },
    { name: 'auth.posts', url: '/posts', abstract: true, component },
    { name: 'auth.posts.post', url: '/workspaces/:workspace/posts/:post', component },
  ])
})
// Set anew before each test. The person may read workspace 4 alone, home.test is the platform's
// own host, and twitter is restricted, which is why its row below expects a card instead of a
// tweet.
beforeEach(() => {
  Object.assign(Config, {
    hostnames: ['home.test'],
    apiUrl: '/api',
    staticUrl: '/api/',
    restrictedExternalDependencies: ['twitter'],
  })
  Translate.texts = { POST_PUBLISHED_IN: 'Publié dans {{ workspaceName }}', NO_READ_ACCESS_TO_POST: 'Pas accès' }
  User.user = { id: 1, workspaces_rules: [{ workspace_id: 4, is_readable: true }] } as unknown as UserRecord
})

// The YouTube row gains https and autoplay and has no height, since videos keep their proportions;
// the spotify row keeps its address and the height 152 from the code.
test.each<[string, Partial<Link>, object]>([
  [
    'a trusted video',
    { provider: 'YouTube', code: frame('//www.youtube.com/embed/a') },
    { kind: 'frame', frame: { src: 'https://www.youtube.com/embed/a?autoplay=1' } },
  ],
  [
    'a trusted sound',
    { provider: 'spotify', code: frame('https://open.spotify.com/embed/a') },
    { kind: 'frame', frame: { src: 'https://open.spotify.com/embed/a', height: 152 } },
  ],
  [
    'a frame that its provider has nothing to do with',
    { provider: 'youtube', code: frame('https://evil.test/') },
    { kind: 'card' },
  ],
  ['a trusted provider without a frame', { provider: 'deezer', code: '<script>steal()</script>' }, { kind: 'card' }],
  [
    'a provider that nobody knows',
    { type: 'video', provider: 'evil', code: frame('https://www.youtube.com/embed/a') },
    { kind: 'card' },
  ],
  [
    'a provider that the platform forbids',
    { provider: 'twitter', code: '<blockquote>…</blockquote>' },
    { kind: 'card' },
  ],
  ['a photo', { type: 'photo', picture_url: '/a' }, { kind: 'photo', src: '/a' }],
  [
    'a video file',
    { type: 'video', url: 'https://site.test/a.webm?b' },
    { kind: 'video', src: 'https://site.test/a.webm?b' },
  ],
  ['what does something, as a card', { url: 'https://home.test/api/user/information?token=a.png' }, { kind: 'card' }],
  ['a picture file', { url: 'https://site.test/a.PNG?b' }, { kind: 'photo', src: 'https://site.test/a.PNG?b' }],
])('shows %s as what it is', (_name, changes, form) => {
  expect(getLinkForm(link(changes))).toEqual(form)
})

const workspace = { id: 4, name: 'Idées' }
const post = (changes: object) =>
  ({ id: 9, workspace, attachments: [], workspace_form_input_values: [], ...changes }) as unknown as Post
/**
 * The `changes` go on the answer itself, the `field` on its form input, where `hidden` belongs.
 * The label equals the type, so a description reads like "text: Lyon".
 */
const answer = (type: string, changes: object, field: object = {}) => ({
  ...changes,
  workspace_form_input: { type, label_render: type, ...field },
})

test('a link to a post tells the beginning of its text and shows its first picture', () => {
  const pdf = { id: 1, type: 'application/pdf' }
  const attachments = [pdf, { id: 2, type: 'image/png' }]
  // The PDF comes first but is no image, so attachment 2 gives the picture. The blank before "!"
  // goes and a single one follows it, while "3.5" stays whole because a digit follows its dot.
  expect(describePost(post({ attachments, content: '<p>Bravo !</p><p>Déjà 3.5 &amp; plus.</p>' }))).toEqual({
    title: 'Publié dans Idées',
    picture_url: '/api/download/attachments/2/internal.json?isFull=false&source=null',
    description: 'Bravo! Déjà 3.5 & plus.',
  })
  // 200 characters without a blank are cut at 140, and the ellipsis comes on top of these.
  expect(describePost(post({ content: 'a'.repeat(200) }))?.description).toBe(`${'a'.repeat(140)}…`)
  expect(describePost(post({ content: '' }))?.description).toBeUndefined()
})

test('a link to the post of a form tells two answers that everybody may read', () => {
  const ofForm = (...answers: object[]) =>
    describePost(post({ workspace: { ...workspace, workspace_form: {} }, workspace_form_input_values: answers }))
  expect(ofForm()).toBeNull()
  // A hidden answer still counts as an answer, so the post is described, but its text is left out
  // and the description ends up undefined.
  expect(ofForm(answer('text', { text: 'Non' }, { hidden: true }))).toMatchObject({ description: undefined })
  const image = { id: 5, type: 'image/png' }
  // The hidden image 5 is passed over, and the CSV file 6 is skipped within its answer, which
  // leaves image 7. Of the three texts only the first two are told, so "Trop" is dropped; tags are
  // stripped from "Vert".
  const summary = ofForm(
    answer('files', { attachments: [image] }, { hidden: true }),
    answer('text', { text: 'Lyon' }),
    answer('files', {
      attachments: [
        { id: 6, type: 'text/csv' },
        { ...image, id: 7 },
      ],
    }),
    answer('long_text', { text: '<b>Vert</b>' }),
    answer('text', { text: 'Trop' }),
  )
  expect(summary!.description).toBe('text: Lyon\nlong_text: Vert')
  expect(summary!.picture_url).toContain('/7/')
})

test('asks the server only for posts of this platform that the person may read', async () => {
  // Post 9 answers and post 8 fails with 500; `requests` records what was really asked.
  const requests = answerRequests({ 'GET /posts/9': { post: post({}) }, 'GET /posts/8': () => refuse(500) })
  const load = (path: string, host = 'home.test') => loadLinkedPost(`https://${host}/posts/workspaces/${path}`)
  // A host that merely begins with home.test is not the platform's.
  expect(await load('4/posts/9', 'home.test.evil.test')).toBeNull()
  expect(await loadLinkedPost('https://%')).toBeNull()
  // Workspace 5 is not among the readable ones, so the title says so instead of describing the
  // post.
  expect(await load('5/posts/9')).toEqual({ title: 'Pas accès' })
  // The three calls above had to be settled without asking the server.
  expect(requests).toHaveLength(0)
  expect(await load('4/posts/9')).toMatchObject({ title: 'Publié dans Idées' })
  // A failed request gives null instead of rejecting.
  expect(await load('4/posts/8')).toBeNull()
})
