/*
 * Checks what a card works out for its post: the tags it shows, the lists it fills in, whether it
 * begins folded, its forbidden words and its plain text. `show` makes each card through
 * `provideCard` in the setup of a throwaway app. Reader, roles, route and tags are shared by the
 * whole module and set anew before each test. A test that needs another route sets it before
 * `show`, because `createCard` asks for the route just once.
 */
import { beforeEach, expect, test } from 'vitest'
import { createApp } from 'vue'
import { Config } from '@/core/config/config'
import { setUpPlatform } from '@/core/config/setup'
import { RoleStore } from '@/core/roles'
import { Route } from '@/core/router/router'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import type { Post } from '@/services/posts/records'
import type { Tag } from '@/services/posts/tags/records'
import { Tags } from '@/services/posts/tags/tags'
import { findForbiddenWords } from '@/components/posts/review/words'
import { provideCard, type Card, type CardProps } from './card'
import { getPlainText } from './body/plainText'
import { createPost } from './testing'

const tag = (id: number, admin = false) => ({ id, name: `t${id}`, admin }) as Tag

/**
 * Mounting runs `setup` at once, so `card` is set when the function returns. A `post` in `props`
 * takes the place of the default one.
 */
function show(props: Partial<CardProps> = {}) {
  let card: Card
  const Frame = () => null
  createApp({ setup: () => ((card = provideCard({ post: createPost(), ...props })), Frame) }).mount(
    document.createElement('div'),
  )
  return card!
}

beforeEach(() => {
  setUpPlatform()
  RoleStore.replace(['4_ADMIN', 'HAS_WORD_FILTER_FOR_INTERNALS'])
  User.user = { id: 1, roles: ['ROLE_INTERNAL'] } as unknown as UserRecord
  Route.name = 'auth.posts.feed'
  Object.assign(Tags, { tags: [], sharedTags: [tag(3, true)] })
})

test("a card shows the post's tags among the reader's, each once", () => {
  // Tag 2 is in both lists and shows once, 3 comes from the shared ones, and 9 is in neither and
  // drops out.
  Object.assign(Tags, { tags: [tag(1), tag(2)], sharedTags: [tag(2), tag(3, true)] })
  const card = show({ post: createPost({ tags_id: [2, 3, 9] }) })
  const shown = () => card.shownTags.value.map(({ id }) => id)
  expect(shown()).toEqual([2, 3])
  // Changing the post in place is enough, as `shownTags` is computed from it.
  card.post.tags_id = [1]
  expect(shown()).toEqual([1])
  expect(show().shownTags.value).toEqual([])
})

test('a post of which the server sends only some lists shows without an error', () => {
  const { id, user, workspace } = createPost()
  const card = show({
    post: { id, user, workspace, likes: null, post_reactions: { 3: { count: 0 } } } as unknown as Post,
  })
  expect([card.post.likes, card.post.comments, getPlainText(card)]).toEqual([[], [], 'Léa\nJardin'])
  expect(card.post.post_reactions).toEqual({ 3: { count: 0, data: [] } })
})

const summary = { resume: '<p>En bref</p>' }
test.each<[string, object, string, boolean]>([
  ['a post', {}, 'auth.posts.feed', false],
  ['an outdated post', { outdated_at: '2020-01-01 00:00:00' }, 'auth.posts.feed', true],
  ['a post that will be outdated', { outdated_at: '2999-01-01 00:00:00' }, 'auth.posts.feed', false],
  ['a summary in the ordinary feed', summary, 'auth.posts.feed', false],
  ['a summary in the feed of a shared tag', summary, 'auth.posts.tag', true],
  ['a summary among the essentials', summary, 'auth.essentials.feed', true],
])('%s %j in %s begins folded: %s', (_name, changes, place, isFolded) => {
  Route.name = place
  // Tag 3 is the admin tag of `beforeEach`. It makes a tag feed fold summaries, while the
  // essentials do so whatever the tags.
  const card = show({ post: createPost({ ...changes, tags_id: [3] }) })
  expect(card.state.hideAll).toBe(isFolded)
  // Once set, the reader's choice wins over the rule, even as `false`, since only an unset one
  // falls back to it.
  card.state.hideAll = !isFolded
  expect(card.state.hideAll).toBe(!isFolded)
})

test('forbidden words are told to whoever reviews the post, and to nobody else', () => {
  Config.forbidden_words_for_externals = 'secret'
  const post = createPost({ content: 'Un Sécret bien gardé', waiting_for_review: true })
  expect(findForbiddenWords(show({ post }))).toEqual([])
  // The same post now gives its word, without the accent but with its capital.
  Route.name = 'auth.posts.review'
  expect(findForbiddenWords(show({ post }))).toEqual(['Secret'])
  expect(findForbiddenWords(show({ post, hideForSearch: true }))).toEqual([])
})

test.each<[string, object, boolean]>([
  ['its text', {}, true],
  ['nothing of a post that the reader has reported', { reports: [{ id: 1, user: { id: 1 } }] }, false],
  ['nothing of an outdated post', { outdated_at: '2020-01-01 00:00:00' }, false],
])('a card far from the view holds %s', (_name, changes, isHeld) => {
  const field = { hidden: true, hidden_for_admin: true }
  const answers = [
    { text: 'Pour personne', workspace_form_input: field },
    { text: '/dessin.png', workspace_form_input: { type: 'image' } },
  ]
  // The report in the second case is by user 1, who is the reader. The hidden answer and the
  // image's path are missing from the text in all three cases.
  const post = createPost({ content: 'Bonjour', workspace_form_input_values: answers, ...changes })
  const text = getPlainText(show({ post }))
  expect([text.includes('Bonjour'), /Pour personne|dessin/.test(text)]).toEqual([isHeld, false])
})
