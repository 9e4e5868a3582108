import type { FastifyRequest } from 'fastify'
import { toArticleState } from '../../src/services/knowledge/blog/state'
import { csv, pdf, sendFile } from '../exports'
import { filesOf, type Article, type ArticleCategory, type ArticleContent } from '../records/blog'
import type { SentFile } from '../records/files'
import { checkSeen, defineRoutes, download, idsOf, isTrue, needs, refuse } from '../requests'

interface SentContent {
  locale: string
  title?: string
  slug?: string | null
  excerpt?: string | null
  content?: string | null
  timeToRead?: number | string | null
  thumbnail?: SentFile | null
  backgroundFrontPage?: SentFile | null
  attachments?: SentFile[]
  pdfs?: SentFile[]
}

interface SentArticle {
  type?: Article['type']
  category?: string | number | null
  contents?: SentContent[] | Record<string, SentContent>
  attachment?: SentFile | null
  gallery_attachments?: SentFile[]
  organizationalUnits?: { id: number | string }[]
  is_postdated?: boolean
  programmed_at?: string | null
  isFrontPage?: boolean
  isPublic?: boolean
  show_navigation?: boolean
  attachmentsToDelete?: (number | string)[]
}

interface SentCategory {
  name?: Record<string, string>
  parent?: string | number | null
  color?: string
  position?: number | null
  organizationalUnits?: { id: number | string }[]
}

const editing = needs({ id: 'edit article' })
const editors = { config: { roles: ['ROLE_ADMIN_BLOG'] } }
const downloads = { config: { ...editors.config, download: true } }
const toLines = (html: string) =>
  html
    .replace(/<(br|\/p|\/li|\/h\d|\/blockquote)[^>]*>/g, '\n')
    .replace(/<[^>]*>|\[\/?cols?[^\]]*\]/g, '')
    .replace(/&nbsp;/g, ' ')
    .replace(/&lt;/g, '<')
    .replace(/&gt;/g, '>')
    .replace(/&amp;/g, '&')
    .split('\n')

/** Requests of the blog's editors. */
export default defineRoutes((server) => {
  const { api, blog, discussions, files, people, now } = server

  /** Pictures in the text are already stored. They must keep their ids, because the text contains their addresses. */
  function toContent(sent: SentContent, { user }: FastifyRequest, known: number[]): ArticleContent {
    const own = idsOf(sent.attachments?.map(({ id }) => ({ id: id ?? 0 }))).filter(
      (id) => files.attachments.get(id)?.personId === user.id,
    )
    const take = (list: (SentFile | null | undefined)[] = []) =>
      files.take(
        list.flatMap((file) => file ?? []),
        user,
        { kept: [...known, ...own] },
      )
    return {
      locale: sent.locale,
      title: sent.title || refuse(400),
      slug: sent.slug ?? '',
      excerpt: sent.excerpt ?? null,
      content: sent.content ?? '',
      timeToRead: Number(sent.timeToRead) === 0 ? null : Number(sent.timeToRead) || (sent.timeToRead ?? null),
      thumbnailId: take([sent.thumbnail])[0] ?? null,
      backgroundId: take([sent.backgroundFrontPage])[0] ?? null,
      attachmentIds: take(sent.attachments),
      pdfIds: take(sent.pdfs),
    }
  }

  function toArticle(request: FastifyRequest, stored?: Article): Omit<Article, 'id' | 'userId'> {
    const sent = request.body as SentArticle
    const { user } = request
    const category = blog.categories.get(Number(sent.category)) ?? refuse(400)
    const contents = Object.values(sent.contents ?? {})
    if (!contents.length) refuse(400)
    const kept = stored ? filesOf(stored) : []
    return {
      type: sent.type ?? 'article',
      categoryId: category.id,
      contents: contents.map((content) => toContent(content, request, kept)),
      attachmentId: files.take(sent.attachment ? [sent.attachment] : [], user, { kept })[0] ?? null,
      galleryIds: files.take(sent.gallery_attachments, user, { kept }),
      unitIds: idsOf(sent.organizationalUnits),
      isFrontPage: isTrue(sent.isFrontPage),
      isPublic: isTrue(sent.isPublic),
      show_navigation: sent.show_navigation !== false,
      ...toPublication(sent, stored),
    }
  }

  /** A published article stays published: only a change of its status can withdraw it. */
  function toPublication({ is_postdated, programmed_at }: SentArticle, stored?: Article) {
    if (stored && blog.statusOf(stored) === 'publish')
      return { status: 'publish' as const, published_at: blog.dateOf(stored), programmed_at: null }
    return isTrue(is_postdated)
      ? { status: 'postdated' as const, published_at: null, programmed_at: programmed_at || refuse(400) }
      : { status: 'draft' as const, published_at: null, programmed_at: null }
  }

  /** Deletes files that were removed from the article, if they belonged to it or to this editor. */
  function removeDropped(request: FastifyRequest, saved: Article, before: number[]) {
    const kept = filesOf(saved)
    for (const id of (request.body as SentArticle).attachmentsToDelete?.map(Number) ?? []) {
      const attachment = files.attachments.get(id)
      if (!attachment || kept.includes(id)) continue
      if (before.includes(id) || files.mayChange(attachment, request.user)) files.remove(attachment)
    }
  }

  api.get<{ Querystring: { categoryId?: string } }>('/blog/admin/articles', editors, ({ query, user }) =>
    blog.everything(Number(query.categoryId) || undefined).map((article) => blog.record(article, user)),
  )
  api.post('/blog/articles', editors, (request) => {
    const saved = blog.articles.insert({ ...toArticle(request), userId: request.user.id })
    removeDropped(request, saved, [])
    return blog.record(saved, request.user)
  })
  api.put('/blog/articles/:id(\\d+)', editing, (request) => {
    const stored = request.named.article
    const before = filesOf(stored)
    const saved = blog.articles.update(stored.id, toArticle(request, stored))!
    removeDropped(request, saved, before)
    return blog.record(saved, request.user)
  })
  api.put<{ Body: { status?: string } }>('/blog/articles/:id(\\d+)/status', editing, ({ named, body }) => {
    const { id } = named.article
    if (body.status === 'publish')
      blog.articles.update(id, { status: 'publish', published_at: now(), programmed_at: null })
    else if (body.status === 'draft')
      blog.articles.update(id, { status: 'draft', published_at: null, programmed_at: null })
    else refuse(400)
  })
  api.put<{ Body: { published_at?: string } }>('/blog/articles/:id(\\d+)/publish-date', editing, ({ named, body }) => {
    const { id } = named.article
    const date = body.published_at || refuse(400)
    if (date > now()) blog.articles.update(id, { status: 'postdated', published_at: null, programmed_at: date })
    else blog.articles.update(id, { status: 'publish', published_at: date, programmed_at: null })
  })
  api.delete('/blog/articles/:id(\\d+)', editing, ({ user, named: { article }, query }) => {
    checkSeen(query, toArticleState(blog.record(article, user)))
    discussions.removeFrom('blog_article', article.id)
    blog.articles.remove(article.id)
    files.removeAll(filesOf(article))
  })

  function toCategory(sent: SentCategory, id?: number): Omit<ArticleCategory, 'id'> {
    const parent = blog.categories.get(Number(sent.parent) || undefined)
    if (sent.parent && (!parent || parent.parentId || parent.id === id)) refuse(400)
    if (parent && id && blog.categories.find(({ parentId }) => parentId === id)) refuse(400)
    const name = Object.fromEntries(Object.entries(sent.name ?? {}).filter(([, text]) => text?.trim()))
    if (!Object.keys(name).length) refuse(400)
    return {
      name,
      parentId: parent?.id ?? null,
      color: sent.color ?? '',
      position: Number(sent.position) || 0,
      unitIds: idsOf(sent.organizationalUnits),
    }
  }
  api.post<{ Body: SentCategory }>('/blog/categories', editors, ({ body }) =>
    blog.categoryRecord(blog.categories.insert(toCategory(body))),
  )
  const editingCategory = needs({ id: 'edit articleCategory' })
  api.put<{ Body: SentCategory }>('/blog/categories/:id(\\d+)', editingCategory, ({ named, body }) => {
    const { id } = named.articleCategory
    return blog.categoryRecord(blog.categories.update(id, toCategory(body, id))!)
  })
  api.delete('/blog/categories/:id(\\d+)', editingCategory, ({ named }) => {
    const { id } = named.articleCategory
    blog.categories.remove(id)
    for (const child of blog.categories.filter(({ parentId }) => parentId === id))
      blog.categories.update(child.id, { parentId: null })
  })

  api.get('/blog/admin/articles/export', downloads, ({ user }, reply) => {
    const head = ['Id', 'Titre', 'Catégorie', 'Type', 'Statut', 'Date', 'Vues', 'Lecteurs', 'Likes', 'Commentaires']
    const rows = blog.everything().map((article) => {
      const { id, type, status, contents, category, readCount, connectedReadCount, likes, comments } = blog.record(
        article,
        user,
      )
      const { title } = contents.find(({ locale }) => locale === user.lang) ?? contents[0]
      const name = category?.name[user.lang] || Object.values(category?.name ?? {}).find(Boolean)
      const counts = [readCount, connectedReadCount, likes?.length, comments?.length]
      return [id, title, name, type, status, blog.dateOf(article), ...counts]
    })
    return sendFile(reply, 'articles.csv', csv([head, ...rows]))
  })
  api.get('/blog/article/:id(\\d+)/pdf', needs({ id: 'edit article' }, download), async ({ named, user }, reply) => {
    const { contents } = named.article
    const { title, content } = contents.find(({ locale }) => locale === user.lang) ?? contents[0]
    return sendFile(reply, `${title}.pdf`, await pdf([title, '', ...toLines(content)]))
  })
  /** People who have read the article while signed in, with the date of their latest visit. */
  const readers = needs({ id: 'administer article' }, download)
  api.get('/blog/articles/download/:id(\\d+)/consultations', readers, ({ named }, reply) => {
    const { id } = named.article
    const latest = new Map(blog.readingsOf(id).map(({ personId, at }) => [personId, at]))
    const rows = [...latest].flatMap(([personId, at]) => (personId ? [[people.ref(personId).full_name, at]] : []))
    return sendFile(reply, `Consultations ${id}.csv`, csv([['Nom', 'Date'], ...rows]))
  })
})
