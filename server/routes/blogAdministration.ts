/*
 * Lets editors write, schedule, publish, delete and export articles and arrange their categories.
 * A sent form goes through `toArticle`, which calls `toContent` for each version of the text and
 * `toPublication` for the status, and returns a whole article to store. Files are taken over while
 * the article is built, and `removeDropped` deletes unwanted ones only after saving. The two
 * routes that delete call `checkSeen` before they change anything.
 */
import { toListedState } from '../../src/services/comparedState'
import { toArticleState } from '../../src/services/knowledge/blog/comparedState'
import { ByName, Colour, Each, Fields, Figure, Flag, Html, Id, List, OneOf, Scalar, type Sent, Text } from '../bodies'
import { pdf, sendFile, sendTable } from '../exports'
import { File } from '../forms'
import { toPlainText } from '../html'
import { filesOf, type Article, type ArticleCategory, type ArticleContent } from '../records/blog'
import type { SentFile } from '../records/files'
import type { Person } from '../records/people'
import { checkSeen, defineRoutes, download, needs, only, refuse, takes } from '../requests'

const version = {
  ...Each(Text, 'locale', 'title', 'slug'),
  ...Each(Html, 'excerpt', 'content'),
  timeToRead: Scalar,
  ...Each(File, 'thumbnail', 'backgroundFrontPage'),
  ...Each(List(File), 'attachments', 'pdfs'),
}
const form = {
  type: OneOf('article', 'video', 'podcast', 'gallery', 'image'),
  category: Id('edit articleCategory'),
  contents: ByName(Fields(version)),
  attachment: File,
  gallery_attachments: List(File),
  organizationalUnits: List(Id('know unit')),
  ...Each(Flag, 'is_postdated', 'isFrontPage', 'isPublic', 'show_navigation'),
  programmed_at: Text,
  attachmentsToDelete: List(Figure),
}
const categoryForm = {
  name: ByName(Text),
  parent: Id('edit articleCategory'),
  color: Colour,
  position: Figure,
  organizationalUnits: List(Id('know unit')),
}

/** What a status is called in files. */
const statusNames = { draft: 'Brouillon', publish: 'Publié', postdated: 'Programmé' }

const editing = needs({ id: 'edit article' })
const editors = only('ROLE_ADMIN_BLOG')
/**
 * Both configs are needed: `editors` limits who may ask, and `download` marks the answer as a
 * file. Spreading the options directly would keep only one `config`.
 */
const downloads = { config: { ...editors.config, ...download.config } }

/** Requests of the blog's editors. */
export default defineRoutes((server) => {
  const { api, blog, discussions, files, people, now } = server

  /** Pictures in the text are already stored. They must keep their ids, because the text contains their addresses. */
  function toContent(sent: Sent<typeof version>, user: Person, known: number[]): ArticleContent {
    // Loose means uploaded by this editor and not attached to a post. An entry without an id finds
    // no file and gives false.
    const isLoose = (id?: number | null) => {
      const file = files.attachments.get(id)
      return file?.personId === user.id && !file.postId
    }
    // Ids that may stay as they are: those of the files the article already has, and loose ones of
    // this editor.
    const kept = [...known, ...(sent.attachments ?? []).flatMap(({ id }) => (id && isLoose(id) ? id : []))]
    const take = (list: SentFile[] = []) => files.take(list, user, { kept })
    // Wraps a single file in a list for `take`. Missing or null gives an empty list, and so null
    // as the id.
    const takeOne = (file?: SentFile | null) => take(file ? [file] : [])[0] ?? null
    // `timeToRead` can come as a number or as text: '5' becomes 5, while 0, '' and null become
    // null. Text that is no number, such as '5 min', is stored as it was sent.
    return {
      locale: sent.locale || refuse(400),
      title: sent.title || refuse(400),
      slug: sent.slug ?? '',
      excerpt: sent.excerpt ?? null,
      content: sent.content ?? '',
      timeToRead: Number(sent.timeToRead) === 0 ? null : Number(sent.timeToRead) || (sent.timeToRead ?? null),
      thumbnailId: takeOne(sent.thumbnail),
      backgroundId: takeOne(sent.backgroundFrontPage),
      attachmentIds: take(sent.attachments),
      pdfIds: take(sent.pdfs),
    }
  }

  function toArticle(sent: Sent<typeof form>, user: Person, stored?: Article): Omit<Article, 'id' | 'userId'> {
    // The two cases differ for the client: 400 if no category was sent, 409 if the category
    // doesn't exist any more.
    const category = blog.categories.get(sent.category || refuse(400)) ?? refuse(409, { error: 'UI_CATEGORY_GONE' })
    // The keys of `contents` are ignored, since each version carries its own `locale`. At least
    // one is required, and other code here relies on that when it falls back to `contents[0]`.
    const contents = Object.values(sent.contents ?? {})
    if (!contents.length) refuse(400)
    const kept = stored ? filesOf(stored) : []
    // Builds the whole article, not a set of changes. Members that weren't sent get defaults:
    // `isPublic` becomes false and `show_navigation` true. The client therefore has to send
    // everything it wants to keep.
    return {
      type: sent.type ?? 'article',
      categoryId: category.id,
      contents: contents.map((content) => toContent(content ?? {}, user, kept)),
      attachmentId: files.take(sent.attachment && [sent.attachment], user, { kept })[0] ?? null,
      galleryIds: files.take(sent.gallery_attachments, user, { kept }),
      unitIds: sent.organizationalUnits ?? [],
      isFrontPage: Boolean(sent.isFrontPage),
      isPublic: Boolean(sent.isPublic),
      show_navigation: sent.show_navigation !== false,
      ...toPublication(sent, stored),
    }
  }

  /** A published article stays published: only a change of its status can withdraw it. */
  function toPublication({ is_postdated, programmed_at }: Sent<typeof form>, stored?: Article) {
    // Ignores the publication members of the form and keeps the date, so that editing a text
    // doesn't move the article in the lists.
    if (stored && blog.statusOf(stored) === 'publish')
      return { status: 'publish' as const, published_at: blog.dateOf(stored), programmed_at: null }
    // Other articles become postdated, which requires a date, or drafts. Publishing at once is
    // left to the routes for status and date.
    return is_postdated
      ? { status: 'postdated' as const, published_at: null, programmed_at: programmed_at || refuse(400) }
      : { status: 'draft' as const, published_at: null, programmed_at: null }
  }

  /** Deletes files that were removed from the article, if they belonged to it or to this editor. */
  function removeDropped({ attachmentsToDelete }: Sent<typeof form>, user: Person, saved: Article, before: number[]) {
    // Taken from the saved article, so a file that is still used somewhere in it stays even if it
    // is on the list to delete.
    const kept = filesOf(saved)
    for (const id of attachmentsToDelete ?? []) {
      const attachment = files.attachments.get(id)
      if (!attachment || kept.includes(attachment.id)) continue
      // `before` holds the files of the article as it was. It allows an editor to remove a file
      // that a colleague had added to it.
      if (before.includes(attachment.id) || files.mayChange(attachment, user)) files.remove(attachment)
    }
  }

  api.get<{ Querystring: { categoryId?: string } }>('/blog/admin/articles', editors, ({ query, user }) =>
    blog.everything(Number(query.categoryId) || undefined).map((article) => blog.record(article, user)),
  )
  api.post('/blog/articles', takes(form, editors), ({ body, user }) => {
    const saved = blog.articles.insert({ ...toArticle(body, user), userId: user.id })
    // A new article had no files before, so here the right to change the file decides alone.
    removeDropped(body, user, saved, [])
    return blog.record(saved, user)
  })
  api.put('/blog/articles/:id(\\d+)', takes(form, editing), ({ named: { article }, body, user }) => {
    // Must be read before the update, after which the removed files could no longer be recognized
    // as belonging to the article.
    const before = filesOf(article)
    const saved = blog.articles.update(article.id, toArticle(body, user, article))!
    removeDropped(body, user, saved, before)
    return blog.record(saved, user)
  })
  const deciding = takes({ status: OneOf('publish', 'draft') }, editing)
  api.put('/blog/articles/:id(\\d+)/status', deciding, ({ named, body }) => {
    const status = body.status ?? refuse(400)
    // Publishing always sets the present time, also for an article that had a date. Both choices
    // clear `programmed_at`, so no earlier schedule remains.
    const published_at = status === 'publish' ? now() : null
    blog.articles.update(named.article.id, { status, published_at, programmed_at: null })
  })
  api.put('/blog/articles/:id(\\d+)/publish-date', takes({ published_at: Text }, editing), ({ named, body }) => {
    const { id } = named.article
    const date = body.published_at || refuse(400)
    // The dates are compared as text, so the sent one must have the form of `now()`. A later date
    // schedules the article; the present or a past one publishes it under that date.
    if (date > now()) blog.articles.update(id, { status: 'postdated', published_at: null, programmed_at: date })
    else blog.articles.update(id, { status: 'publish', published_at: date, programmed_at: null })
  })
  api.delete('/blog/articles/:id(\\d+)', editing, ({ user, named: { article }, query }) => {
    // Compares with the record as this editor would get it now, before the discussion, the article
    // or its files are touched.
    checkSeen(query, toArticleState(blog.record(article, user)))
    discussions.removeFrom('blog_article', article.id)
    blog.articles.remove(article.id)
    // `article` is still at hand after its removal, so its files can be listed. They go last, when
    // the article no longer refers to them.
    files.removeAll(filesOf(article))
  })

  function toCategory(sent: Sent<typeof categoryForm>, id?: number): Omit<ArticleCategory, 'id'> {
    const parent = blog.categories.get(sent.parent)
    if (sent.parent && !parent) refuse(409, { error: 'UI_CATEGORY_GONE' })
    // Categories have two levels at most. If 2 lies under 1, then 3 can't go under 2, because 2
    // has a parent, and by the next check 1 can't go under 4, because it has a child. A new
    // category has no id yet and can't have children.
    if (parent && (parent.parentId || parent.id === id)) refuse(400)
    if (parent && id && blog.categories.find(({ parentId }) => parentId === id)) refuse(400)
    // Languages with a blank name are left out, and at least one name has to remain.
    const name = Object.fromEntries(Object.entries(sent.name ?? {}).filter(([, text]) => text?.trim()))
    if (!Object.keys(name).length) refuse(400)
    return {
      name: name as ArticleCategory['name'],
      parentId: parent?.id ?? null,
      color: sent.color ?? '',
      position: sent.position ?? 0,
      unitIds: sent.organizationalUnits ?? [],
    }
  }
  api.post('/blog/categories', takes(categoryForm, editors), ({ body }) =>
    blog.categoryRecord(blog.categories.insert(toCategory(body))),
  )
  const editingCategory = needs({ id: 'edit articleCategory' })
  api.put('/blog/categories/:id(\\d+)', takes(categoryForm, editingCategory), ({ named, body }) => {
    const { id } = named.articleCategory
    return blog.categoryRecord(blog.categories.update(id, toCategory(body, id))!)
  })
  api.delete('/blog/categories/:id(\\d+)', editingCategory, ({ named, query }) => {
    checkSeen(query, toListedState(named.articleCategory))
    const { id } = named.articleCategory
    blog.categories.remove(id)
    // The children aren't deleted with their parent but move up to the first level.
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
      // Prefers the language of the person who exports, otherwise the first version. The name of
      // the category follows the same idea and takes the first one that isn't empty.
      const { title } = contents.find(({ locale }) => locale === user.lang) ?? contents[0]
      const name = category?.name[user.lang] || Object.values(category?.name ?? {}).find(Boolean)
      const counts = [readCount, connectedReadCount, likes?.length, comments?.length]
      // Six values and four counts, in the order of the ten columns in `head`. A new column has to
      // be added in both places.
      return [id, title, name, type, statusNames[status!], blog.dateOf(article), ...counts]
    })
    return sendTable(reply, 'articles', [head, ...rows])
  })
  api.get('/blog/article/:id(\\d+)/pdf', needs({ id: 'edit article' }, download), async ({ named, user }, reply) => {
    const { contents } = named.article
    const { title, content } = contents.find(({ locale }) => locale === user.lang) ?? contents[0]
    // Removes the marks for columns before the HTML is turned into text: '[col 6]Bonjour[/col]'
    // becomes 'Bonjour'. They aren't HTML and would otherwise be printed.
    const lines = toPlainText(content.replace(/\[\/?col[^[\]]*\]/g, '')).split('\n')
    return sendFile(reply, `${title}.pdf`, await pdf([title, '', ...lines]))
  })
  /** People who have read the article while signed in, with the date of their latest visit. */
  const readers = needs({ id: 'administer article' }, download)
  api.get('/blog/articles/download/:id(\\d+)/consultations', readers, ({ named }, reply) => {
    const { id } = named.article
    // A Map keeps the last value of a repeated key, so the date is the latest only as long as
    // `readingsOf` lists older readings first.
    const latest = new Map(blog.readingsOf(id).map(({ personId, at }) => [personId, at]))
    // Readings without a person share one entry in the Map and are dropped here.
    const rows = [...latest].flatMap(([personId, at]) => (personId ? [[people.ref(personId).full_name, at]] : []))
    return sendTable(reply, `Consultations ${id}`, [['Nom', 'Date'], ...rows])
  })
})
