/*
 * Answers readers who browse, open and search folders and binders, and also handles deletions and
 * announcements. Rights to the ids in paths are declared with `needs`, which provides the record
 * in `named`; lists are filtered by what the person may read. Deletions first compare the state
 * the client saw with the present one through `checkSeen`. Announcements share `announce`, which
 * chooses the recipients by a test that the route passes in.
 */
import { compareTexts } from '../../src/core/compareTexts'
import {
  toBinderState,
  toFolderState,
  toResourcesState,
  toResourceState,
} from '../../src/services/knowledge/resources/comparedState'
import { LongText, type Sent, Text } from '../bodies'
import type { Person } from '../records/people'
import type { StoredArticle, StoredCategory } from '../records/resources'
import { checkSeen, defineRoutes, isTrue, needs, refuse, takes } from '../requests'

type ById = { Params: { id: number } }
type Listed = { Querystring: { categoryId?: string; palvoren?: string } }
const announcement = { title: Text, content: LongText }

/** The resources space for readers. */
export default defineRoutes(({ api, sharedDocuments: space, people, notices, now }) => {
  api.get<Listed>('/shared/documents/categories', ({ user, query: { categoryId, palvoren }, need }) => {
    // This id comes from the query, not the path, so its right is checked here with `need`. The
    // result is a list of one, to match the other answers of this route.
    if (categoryId) return [space.category(need('read sharedFolder', categoryId), user)]
    return isTrue(palvoren) ? space.forSponsorship(user) : space.childrenFor(null, user)
  })
  api.get('/shared/documents/categories/simple', ({ user }) =>
    space.categories
      .filter((category) => space.mayReadCategory(category, user))
      .map(({ id, name }) => ({ id, name }))
      .sort((one, other) => compareTexts(one.name, other.name)),
  )
  api.get<ById>('/shared/documents/category/:id(\\d+)', needs({ id: 'read sharedFolder' }), ({ user, named }) =>
    space.category(named.sharedFolder, user),
  )
  api.get<ById>(
    '/shared/documents/category/parent/:id(\\d+)',
    needs({ id: 'read sharedFolder' }),
    ({ user, named }) => {
      const category = named.sharedFolder
      return { id: category.id, name: category.name, parent: space.parents(category, user) }
    },
  )
  // Both paths give the same answer.
  for (const path of ['article', 'resources/article'])
    api.get<ById>(`/shared/documents/${path}/:id(\\d+)`, needs({ id: 'read binder' }), ({ user, named }) =>
      space.article(named.binder, user),
    )
  api.get<{ Params: { text: string } }>('/shared/documents/search/:text', ({ user, params }) =>
    space.searchAll(params.text, user),
  )

  api.post<ById>(
    '/shared/documents/article/resource/history/:id(\\d+)',
    needs({ id: 'read resource' }),
    ({ user, named }) => {
      // Adds a record for each request, so opening a resource twice gives two entries.
      space.consultations.insert({ resourceId: named.resource.id, personId: user.id, at: now() })
    },
  )

  api.delete<ById>(
    '/shared/documents/categories/:id(\\d+)',
    needs({ id: 'change sharedFolder' }),
    ({ user, named, query }) => {
      // The state covers what this person can see, not the whole contents, since it is compared
      // with what their client knows. The selection matches the lists of folders and binders for
      // editors, so a change to one filter has to be made in the other as well.
      const folders = space.categories.filter((category) => space.mayReadCategory(category, user))
      const binders = space.articles.filter((article) => space.mayRemoveArticle(article, user))
      const held = binders.map(({ id, categoryId }) => ({ id, category: { id: categoryId } }))
      const inner = folders.map(({ id, name, parentId }) => ({ id, name, parent: parentId ? { id: parentId } : null }))
      checkSeen(query, toFolderState(named.sharedFolder, inner, held))
      // Comes after the comparison, so a refusal there leaves the folder and its contents
      // untouched.
      space.removeCategory(named.sharedFolder)
    },
  )
  api.delete<ById>('/shared/documents/articles/:id(\\d+)', needs({ id: 'edit binder' }), ({ user, named, query }) => {
    checkSeen(query, toBinderState(space.article(named.binder, user)))
    space.removeArticle(named.binder)
  })
  api.delete<ById>('/shared/documents/resource/:id(\\d+)', needs({ id: 'edit resource' }), ({ user, named, query }) => {
    checkSeen(query, toResourceState(space.resource(named.resource, user)))
    space.removeResource(named.resource)
  })
  api.delete<ById>('/shared/documents/resources/:id(\\d+)', needs({ id: 'edit binder' }), ({ user, named, query }) => {
    // Compares the binder as this person sees it, then empties it without removing the binder
    // itself.
    checkSeen(query, toResourcesState(space.article(named.binder, user)))
    space.removeResources(named.binder)
  })

  /** Notifies everybody who can read it, except the sender. */
  function announce({ title, content }: Sent<typeof announcement>, sender: Person, subject: object, mayRead: MayRead) {
    // Text made up of spaces counts as empty. After this line both are known to be present, so
    // they can be trimmed below.
    if (!title?.trim() || !content?.trim()) refuse(400)
    // Disabled accounts get nothing, and `mayRead` runs last, for those who pass the simple tests.
    const readers = people.all.filter((person) => person.enabled && person.id !== sender.id && mayRead(person))
    notices.give(
      readers.map(({ id }) => id),
      'new_post_notification',
      { type: 'shared_document_push', title: title.trim(), subtitle: content.trim(), ...subject },
    )
  }
  type MayRead = (person: Person) => boolean
  // The binder's id is added just for a binder, so a notice about a folder lacks that member
  // altogether.
  const subjectOf = (category: Pick<StoredCategory, 'id'>, article?: StoredArticle) => ({
    sharedDocumentCategoryId: category.id,
    ...(article && { sharedDocumentArticleId: article.id }),
  })
  api.post(
    '/shared/documents/push/category/:id(\\d+)',
    takes(announcement, needs({ id: 'manage sharedFolder' })),
    ({ user, named, body }) => {
      const category = named.sharedFolder
      announce(body, user, subjectOf(category), (person) => space.mayReadCategory(category, person))
    },
  )
  api.post(
    '/shared/documents/push/article/:id(\\d+)',
    takes(announcement, needs({ id: 'edit binder' })),
    ({ user, named, body }) => {
      const article = named.binder
      // Readers are those of the binder, not of its folder, though the notice carries the folder's
      // id too.
      announce(body, user, subjectOf({ id: article.categoryId }, article), (person) =>
        space.mayReadArticle(article, person),
      )
    },
  )
  // Notices about binders in the folder are included, since `subjectOf` gives them the folder's id
  // as well. `read_at` is the time the notice was created once it has been read, and null before
  // that.
  api.get<ById>('/shared/documents/notifications/:id(\\d+)', needs({ id: 'read sharedFolder' }), ({ user, params }) =>
    notices
      .of(user.id)
      .filter(({ sharedDocumentCategoryId }) => sharedDocumentCategoryId === params.id)
      .map(({ read, created }) => ({ read_at: read ? created : null })),
  )
})
