/*
 * Offers articles and categories to signed-in readers and, under `/blog/public`, to visitors. Both
 * groups of routes share `list`, `read` and `cards`; the public ones pass null as the person, so
 * the session of the reader plays no part. Articles are also made known to `discussions`, which
 * asks here who may read or moderate, and to `posts`, which gets a card for an attached article.
 */
import type { FastifyRequest } from 'fastify'
import { BlogNews } from '../records/blogNews'
import type { Article, Wanted } from '../records/blog'
import type { Person } from '../records/people'
import { defineRoutes, download, isTrue, needs, open, refuse } from '../requests'
import type * as Wire from '../wire'

interface Query extends Record<string, string | undefined> {
  page?: string
  query?: string
}
type Listing = { Querystring: Query }

/** The blog for readers inside and outside the company. */
export default defineRoutes((server) => {
  const { api, blog, discussions, posts, files } = server
  const news = new BlogNews(server)

  discussions.support('blog_article', {
    // An id without an article gives false before `blog.mayRead` is asked.
    mayRead: (id, person) => Boolean(blog.articles.get(id) && blog.mayRead(blog.articles.get(id)!, person)),
    mayModerate: (_id, person) => blog.isEditor(person),
    ...news.subject,
  })
  posts.describe((post, person) => {
    // A post without an article leads to `Number(undefined)`, which is NaN and becomes undefined.
    // Readers who may not see the article get the post without the card.
    const article = blog.articles.get(Number(post.attached.blog_article) || undefined)
    return article && blog.mayRead(article, person) ? { blog_article: blog.card(article, person) } : {}
  })

  const readerOf = ({ user }: Pick<FastifyRequest, 'user'>): Person => (blog.isOpenTo(user) ? user : refuse(403))
  const toWanted = ({ type, category }: Query): Wanted => ({
    type: type || undefined,
    category: Number(category) || undefined,
  })

  /** On the home page, the newest featured article comes first. */
  function list(query: Query, person: Person | null) {
    const wanted = toWanted(query)
    const found = blog.published(person, wanted)
    // A filter by type or category switches this off. Otherwise, of [a, b, c] with b featured, the
    // order becomes [b, a, c]. It happens before paging, so the article isn't repeated on a later
    // page.
    const featured = wanted.type || wanted.category ? undefined : found.find(({ isFrontPage }) => isFrontPage)
    const ordered = featured ? [featured, ...found.filter((one) => one !== featured)] : found
    return blog.page(ordered, query.page, person)
  }

  function read(article: Article, { isPreview }: Query, person: Person | null) {
    // A preview isn't counted as a reading.
    if (!isTrue(isPreview)) blog.noteReading(article, person)
    return blog.record(article, person) satisfies Wire.BlogArticle
  }
  const cards = (articles: Article[], person: Person | null) => articles.map((article) => blog.card(article, person))

  api.get('/blog/categories', (request) => blog.categoriesFor(readerOf(request)).map((one) => blog.categoryRecord(one)))
  api.get<Listing>('/blog/articles', (request) => list(request.query, readerOf(request)))
  api.get<Listing>('/blog/articles/search', (request) => {
    const { query = '', onlyTitle, exactPhrase, isForAdmin, page } = request.query
    const person = readerOf(request)
    const { category } = toWanted(request.query)
    // Asking for the editors' search isn't enough: without the right to edit, the same request
    // searches published articles only.
    const isEditing = isTrue(isForAdmin) && blog.isEditor(person)
    const offered = isEditing ? blog.everything(category) : blog.published(person, { category })
    const found = blog.search(offered, query, { onlyTitle: isTrue(onlyTitle), exactPhrase: isTrue(exactPhrase) })
    const answer = blog.page(found, page, person)
    // Editors need whole records instead of cards, so the articles of this page are looked up
    // again by their ids.
    return isEditing
      ? { ...answer, articles: answer.articles.map(({ id }) => blog.record(blog.articles.get(id)!, person)) }
      : answer
  })
  api.get<Listing>('/blog/all/articles/publish', (request) => {
    const person = readerOf(request)
    const found = blog.published(person, toWanted(request.query))
    // A limit that is missing, 0 or not a number becomes undefined, and `slice` then keeps the
    // whole list.
    return cards(found.slice(0, Number(request.query.limit) || undefined), person)
  })
  const reading = needs({ id: 'read article' })
  api.get<Listing>('/blog/articles/:id(\\d+)/:slug', reading, ({ named, query, user }) =>
    read(named.article, query, user),
  )
  api.get('/blog/suggested/articles/:id(\\d+)', reading, ({ named, user }) =>
    cards(blog.suggested(named.article, user), user),
  )

  // For visitors: only public articles, even if the request comes from somebody who is signed in.
  api.get('/blog/public/categories', open, () => blog.categoriesFor(null).map((one) => blog.categoryRecord(one)))
  api.get<Listing>('/blog/public/articles', open, ({ query }) => list(query, null))
  // Has a wish of its own, 'visit article', and joins it with `open`, so the article is still
  // checked although nobody has to sign in.
  const visiting = needs({ id: 'visit article' }, open)
  api.get<Listing>('/blog/public/articles/:id(\\d+)/:slug', visiting, ({ named, query }) =>
    read(named.article, query, null),
  )
  api.get('/blog/public/suggested/articles/:id(\\d+)', visiting, ({ named }) =>
    cards(blog.suggested(named.article, null), null),
  )

  const visitors = { config: { ...open.config, ...download.config } }
  api.get('/download/blog-article/attachments/:id(\\d+)', needs({ id: 'read file' }, visitors), (request, reply) =>
    files.sendAttachment(request, reply, request.named.file),
  )
})
