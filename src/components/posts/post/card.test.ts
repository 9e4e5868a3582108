import { beforeEach, expect, test } from 'vitest'
import { createApp, reactive } from 'vue'
import { Config } from '@/core/config/config'
import { setUpPlatform } from '@/core/config/setup'
import { RoleStore } from '@/core/roles'
import { Route } from '@/core/router/router'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import type { Tag } from '@/services/posts/tags/records'
import { provideCard, type Card, type CardProps } from './card'
import { getPlainText } from './plainText'
import { createPost } from './testing'

const tag = (id: number, admin = false) => ({ id, name: `t${id}`, admin }) as Tag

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
})

test("a card shows the post's tags among the reader's, each once, and the host learns of new ones", () => {
  const tagIds = reactive([2, 3, 9])
  const card = show({ tags: [tag(1), tag(2)], sharedTags: [tag(2), tag(3, true)], tagIds })
  const shown = () => card.shownTags.value.map(({ id }) => id)
  expect(shown()).toEqual([2, 3])
  card.setTags([tag(1), tag(7)])
  expect([shown(), tagIds]).toEqual([
    [1, 7],
    [1, 7],
  ])
  expect(show({ tags: [tag(1)] }).shownTags.value).toEqual([])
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
  const card = show({ post: createPost(changes), tagIds: [3], sharedTags: [tag(3, true)] })
  expect(card.state.hideAll).toBe(isFolded)
  card.state.hideAll = !isFolded
  expect(card.state.hideAll).toBe(!isFolded)
})

test('forbidden words are told to whoever reviews the post, and to nobody else', () => {
  Config.forbidden_words_for_externals = 'secret'
  const post = createPost({ content: 'Un Sécret bien gardé', waiting_for_review: true })
  expect(show({ post }).forbiddenWords.value).toEqual([])
  Route.name = 'auth.posts.review'
  expect(show({ post }).forbiddenWords.value).toEqual(['Secret'])
  expect(show({ post, hideForSearch: true }).forbiddenWords.value).toEqual([])
})

test.each<[string, object, boolean]>([
  ['its text', {}, true],
  ['nothing of a post that the reader has reported', { reports: [{ id: 1, user: { id: 1 } }] }, false],
  ['nothing of an outdated post', { outdated_at: '2020-01-01 00:00:00' }, false],
])('a card far from the view holds %s', (_name, changes, isHeld) => {
  const field = { hidden: true, hidden_for_admin: true }
  const answers = [{ text: 'Pour personne', workspace_form_input: field }]
  const post = createPost({ content: 'Bonjour', workspace_form_input_values: answers, ...changes })
  const text = getPlainText(show({ post }))
  expect([text.includes('Bonjour'), text.includes('Pour personne')]).toEqual([isHeld, false])
})
