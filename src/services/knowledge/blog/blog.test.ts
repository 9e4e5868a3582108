/*
 * Checks the `Blog` service and the category tree against small hand-made records. Requests go to
 * answers registered with `answerRequests`, so a test can count them or change what a second load
 * returns. The signed-in user and the roles are shared state, which is set again before each test
 * because some tests change them. Live events are passed straight to `Blog`, and their effect is
 * read from the article they change.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { RoleStore } from '@/core/roles'
import { answerRequests } from '@/core/testing'
import { Translate } from '@/core/translations/translate'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { Blog } from './blog'
import { buildTree, findCategory } from './categories'
import type { BlogArticle, BlogCategory } from './records'

/**
 * French stands second, so a lookup that simply took the first version would fail. `more` replaces
 * whole fields: passing `contents` drops both languages.
 */
const createArticle = (more: Partial<BlogArticle> = {}): BlogArticle => ({
  id: 3,
  type: 'article',
  contents: [
    { locale: 'en', title: 'Hello', slug: 'hello', timeToRead: 0 },
    { locale: 'fr', title: 'Bonjour', slug: 'bonjour', timeToRead: 4 },
  ],
  ...more,
})
beforeEach(() => {
  setUpPlatform()
  // The record is made anew each time, so the switch to Spanish in one test doesn't reach the
  // next.
  User.user = { id: 7, lang: 'fr', roles: [] } as unknown as UserRecord
  RoleStore.replace([])
})

it('shows an article in one language only, a category in any', () => {
  const article = createArticle()
  expect(Blog.getLocalizedArticleProperty(article, 'title')).toBe('Bonjour')
  // `image` is a key of the icon table with the value undefined, so it doesn't fall back to the
  // article icon as an unlisted type would.
  expect([article, { ...article, type: 'image' as const }].map((one) => Blog.getArticleTypeIcon(one))).toEqual([
    'icon-design-file-text-image',
    undefined,
  ])
  // The article has no Spanish version: reading or setting a property gives undefined, while the
  // title falls back to another language.
  User.user!.lang = 'es'
  expect(Blog.getLocalizedArticleProperty(article, 'title')).toBeUndefined()
  expect(Blog.getTitle(article)).toBeTruthy()
  expect(Blog.setLocalizedArticleProperty(article, 'title', 'Hola')).toBeUndefined()
  // Without a version in the reader's language, the address uses another one.
  expect(Blog.getAddress(article)).toEqual({ article: 3, slug: 'hello' })
  expect(Blog.getLocalizedCategoryTitle({ name: { fr: 'Jardin' } })).toBe('Jardin')
  // An empty name counts as missing, so the Spanish reader gets the French one.
  expect(Blog.getLocalizedCategoryTitle({ name: { fr: 'Jardin', es: '' } })).toBe('Jardin')
})

it('says the unit of a reading time once, also where an editor has typed it', async () => {
  await Translate.use('fr')
  await Translate.complete()
  const read = (timeToRead: number | string) =>
    Blog.getArticleTimeToRead(createArticle({ contents: [{ locale: 'fr', title: 'Bonjour', slug: 'a', timeToRead }] }))
  // The typed unit is cut off before the translation adds its own: "5 minutes" becomes "5", then
  // "5 min. de lecture". "5 à 6" isn't a number but is kept as text, and 0 means no reading time.
  expect([4, '5 à 6', '5 minutes', '5 min.', 0].map(read)).toEqual([
    '4 min. de lecture',
    '5 à 6 min. de lecture',
    '5 min. de lecture',
    '5 min. de lecture',
    undefined,
  ])
})

it('asks the server only when there is something to look for, and opens the list of readers for administrators', async () => {
  const sent = answerRequests({ 'GET /blog/articles/search': { articles: [], totalPage: 1, totalItems: 0 } })
  await Blog.searchArticles('')
  await Blog.searchArticles('terre')
  // The empty query is answered without a request, so only "terre" is counted.
  expect(sent).toHaveLength(1)
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  RoleStore.replace(['ROLE_ADMIN_BLOG'])
  expect(Blog.canSeeAdminActions()).toBe(true)
  // The blog role is enough to see the admin actions, but the list of readers asks for
  // `ROLE_ADMIN`, so nothing opens here.
  expect(Blog.showConsultationUsers(3)).toBeUndefined()
  expect(open).not.toHaveBeenCalled()
})

// A token at the end goes together with the separator before it. One at the start leaves its "?"
// for the parameter that follows, and a fragment stays.
it.each([
  ['/a.png?isFull=true&amp;token=secret', '/a.png?isFull=true'],
  ['/a.png?token=secret', '/a.png'],
  ['/a.png?token=secret&amp;isFull=true#x', '/a.png?isFull=true#x'],
])('takes the download token out of %s', (address, clean) => {
  // Only image tags may change: the "?token=a" in the text has to stay, and the ">" inside the
  // quoted `alt` must not end the tag early.
  const write = (src: string) => `<P class=a>a <b et c> ?token=a<br/><IMG alt="a > b" src='${src}'></P>`
  expect(Blog.deleteUserTokenFromImages(write(address))).toBe(write(clean))
})

describe('live events', () => {
  const about = { blogArticleId: 3 }
  it('change likes and comments of their own article, each once', async () => {
    const comment = { id: 9, created_at: '2026-01-01 10:00:00', updated_at: '', user: { id: 2 }, likes: [] }
    const texts = ['first', 'changed']
    // The first load gets "first", and later ones get "changed", as the last text is never taken
    // out.
    answerRequests({ 'GET /comments/9': () => ({ ...comment, text: texts.length > 1 ? texts.shift() : texts[0] }) })
    const article = createArticle({ likes: [], comments: [] })
    const tell = (event: object) => Blog.addCommentOrLikeFromNotification(event, [article])
    const like = { notification: { type: 'blog_article_like', ...about }, params: { like: { id: 5, user: { id: 7 } } } }
    tell(like)
    tell({ ...like, params: { like: { id: 5, user: { id: '7' } } } }) // some servers write ids as text
    // Article 4 isn't in the list, so this event changes nothing.
    tell({ ...like, notification: { type: 'blog_article_like', blogArticleId: 4 } })
    expect(article.likes).toHaveLength(1)
    expect(Blog.hasLiked(article)).toBe(true)
    // User 8 has no like here, so the one of user 7 stays. This event also has the flat form,
    // without a `notification` inside.
    tell({ type: 'blog_article_delete_like', ...about, dislike_user_id: 8 })
    expect(article.likes).toHaveLength(1)
    tell({ type: 'blog_article_delete_like', ...about, dislike_user_id: 7 })
    expect(Blog.hasLiked(article)).toBe(false)

    const written = { notification: { type: 'blog_article_comment', ...about }, params: { id: 9 } }
    // The comment is changed while it is being loaded.
    await Promise.all([tell(written), tell(written)])
    expect(article.comments).toMatchObject([{ id: 9, text: 'changed' }])
    // The comment is deleted while it is being loaded.
    const coming = tell(written)
    // Loading takes id 9 out of the deleted ones as it starts, so the deletion has to come after
    // that call. The id is then found again when the answer arrives, and the comment isn't added.
    tell({ type: 'blog_article_delete_comment', ...about, id: 9 })
    await coming
    expect(article.comments).toHaveLength(0)
  })
})

describe('categories', () => {
  const category = (id: number, position: number, parent?: BlogCategory) =>
    ({ id, position, name: { fr: `${id}` }, parent }) as BlogCategory
  it('stand in a tree, whichever comes first', () => {
    const garden = category(5, 1)
    // Categories 8 and 7 come before their parent, so its node is first made from their reference
    // to it.
    const tree = buildTree([category(8, 2, garden), category(7, 1, garden), garden, category(2, 1), category(9, 0)])
    // 9 has position 0; 2 and 5 share position 1, so the lower id comes first.
    expect(tree.map(({ id, children }) => [id, children.map((child) => child.id)])).toEqual([
      [9, []],
      [2, []],
      [5, [7, 8]],
    ])
    expect(findCategory(tree, 8)?.id).toBe(8)
    expect([findCategory(tree, 44), findCategory(tree, null)]).toEqual([undefined, undefined])
  })
})
