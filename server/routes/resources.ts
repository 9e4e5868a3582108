import type { Person } from '../records/people'
import type { StoredArticle, StoredCategory } from '../records/resources'
import { allowed, defineRoutes, found, isTrue, refuse } from '../requests'

type ById = { Params: { id: number } }
type Listed = { Querystring: { categoryId?: string; palvoren?: string } }
type Announcement = ById & { Body: { title?: string; content?: string } }

/** The resources space for readers. */
export default defineRoutes(({ api, sharedDocuments: space, people, notices, now }) => {
  const readableCategory = (id: unknown, person: Person) =>
    allowed(space.categories.get(Number(id)), (category) => space.mayReadCategory(category, person))
  const readableArticle = (id: number, person: Person) =>
    allowed(space.articles.get(id), (article) => space.mayReadArticle(article, person))
  const managedCategory = (id: number, person: Person) =>
    allowed(space.categories.get(id), (category) => space.mayManage(category, person))
  const editableArticle = (id: number, person: Person) =>
    allowed(space.articles.get(id), (article) => space.mayEditArticle(article, person))

  api.get<Listed>('/shared/documents/categories', ({ user, query: { categoryId, palvoren } }) => {
    if (categoryId) return [space.category(readableCategory(categoryId, user), user)]
    const top = space.childrenFor(null, user)
    return isTrue(palvoren) ? top.filter((category) => category.is_for_palvoren) : top
  })
  api.get('/shared/documents/categories/simple', ({ user }) =>
    space.categories
      .filter((category) => space.mayReadCategory(category, user))
      .map(({ id, name }) => ({ id, name }))
      .sort((one, other) => one.name.localeCompare(other.name, 'fr')),
  )
  api.get<ById>('/shared/documents/category/:id(\\d+)', ({ user, params }) =>
    space.category(readableCategory(params.id, user), user),
  )
  api.get<ById>('/shared/documents/category/parent/:id(\\d+)', ({ user, params }) => {
    const category = readableCategory(params.id, user)
    return { id: category.id, name: category.name, parent: space.parents(category, user) }
  })
  for (const path of ['article', 'resources/article'])
    api.get<ById>(`/shared/documents/${path}/:id(\\d+)`, ({ user, params }) =>
      space.article(readableArticle(params.id, user), user),
    )
  api.get<{ Params: { text: string } }>('/shared/documents/search/:text', ({ user, params }) =>
    space.searchAll(params.text, user),
  )

  api.post<ById>('/shared/documents/article/resource/history/:id(\\d+)', ({ user, params }) => {
    const resource = allowed(space.resources.get(params.id), (known) => space.mayReadResource(known, user))
    space.consultations.insert({ resourceId: resource.id, personId: user.id, at: now() })
  })

  api.delete<ById>('/shared/documents/categories/:id(\\d+)', ({ user, params }) =>
    space.removeCategory(managedCategory(params.id, user)),
  )
  api.delete<ById>('/shared/documents/articles/:id(\\d+)', ({ user, params }) =>
    space.removeArticle(editableArticle(params.id, user)),
  )
  api.delete<ById>('/shared/documents/resource/:id(\\d+)', ({ user, params }) => {
    const resource = found(space.resources.get(params.id))
    editableArticle(resource.articleId, user)
    space.removeResource(resource)
  })
  api.delete<ById>('/shared/documents/resources/:id(\\d+)', ({ user, params }) =>
    space.removeResources(editableArticle(params.id, user)),
  )

  /** Notifies everybody who can read it, except the sender. */
  function announce({ title, content }: Announcement['Body'], sender: Person, subject: object, mayRead: MayRead) {
    if (!title?.trim() || !content?.trim()) refuse(400)
    const readers = people.all.filter((person) => person.enabled && person.id !== sender.id && mayRead(person))
    notices.give(
      readers.map(({ id }) => id),
      'new_post_notification',
      { type: 'shared_document_push', title: title.trim(), subtitle: content.trim(), ...subject },
    )
  }
  type MayRead = (person: Person) => boolean
  const subjectOf = (category: Pick<StoredCategory, 'id'>, article?: StoredArticle) => ({
    sharedDocumentCategoryId: category.id,
    ...(article && { sharedDocumentArticleId: article.id }),
  })
  api.post<Announcement>('/shared/documents/push/category/:id(\\d+)', ({ user, params, body }) => {
    const category = managedCategory(params.id, user)
    announce(body, user, subjectOf(category), (person) => space.mayReadCategory(category, person))
  })
  api.post<Announcement>('/shared/documents/push/article/:id(\\d+)', ({ user, params, body }) => {
    const article = editableArticle(params.id, user)
    announce(body, user, subjectOf({ id: article.categoryId }, article), (person) =>
      space.mayReadArticle(article, person),
    )
  })
  api.get<ById>('/shared/documents/notifications/:id(\\d+)', ({ user, params }) =>
    notices
      .of(user.id)
      .filter(({ sharedDocumentCategoryId }) => sharedDocumentCategoryId === params.id)
      .map(({ read, created }) => ({ read_at: read ? created : null })),
  )
})
