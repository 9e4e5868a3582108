/*
 * Turns the posts that a person can see in a workspace or folder into rows of documents.
 * documentsOf makes the rows of one post, and list gathers, sorts and pages them. Paging counts
 * rows, not posts, so the rows of one post can fall on different pages.
 */
import { compareTexts } from '../../src/core/compareTexts'
import { withoutTags } from '../../src/core/html'
import type { Person } from '../records/people'
import type { Post } from '../records/posts'
import { defineRoutes, needs, pageOf, paging } from '../requests'

interface ListQuery {
  page?: string
  orderBy?: string
  orderDirection?: string
}

const perPage = 20

/** The documents view of a workspace or folder: its files, links and texts. */
export default defineRoutes(({ api, posts, files, links }) => {
  function documentsOf(post: Post, person: Person) {
    const isCustom = Boolean(posts.workspaceOf(post).formId)
    const answers = posts.answersFor(post, person)
    // Answers without files count as an empty list.
    const answered = answers.flatMap(({ attachmentIds = [] }) => attachmentIds)
    const link = links.record(post.linkId)
    // A post with two files and a link gives three rows. Left out is an own attachment that has a
    // thumbnail and is the stackedAttachmentId.
    const rows = [
      ...files
        .records(post.attachmentIds)
        .filter(({ id, thumbnail }) => !(thumbnail && id === post.stackedAttachmentId))
        .map((attachment) => ({ type: 'attachment', attachment, name: attachment.name })),
      ...files.records(answered).map((attachment) => {
        return { type: 'custom_post_attachment', attachment, name: attachment.name }
      }),
      ...(link ? [{ type: 'link', link, name: link.title }] : []),
    ]
    // The name is the content without tags, or else the first answer with text, or else empty.
    const words = withoutTags(post.content, ' ').trim() || answers.find(({ text }) => text)?.text || ''
    const whole = { type: isCustom ? 'custom_post' : 'post', name: words }
    // A post without files or link still appears, as one row for itself. Each row carries its
    // post, which list needs for sorting by date.
    return (rows.length ? rows : [whole]).map((row) => ({ ...row, post }))
  }

  function list(person: Person, query: ListQuery, isMeant: (post: Post) => boolean) {
    const documents = posts.feed(person, isMeant).flatMap((post) => documentsOf(post, person))
    const isByDate = query.orderBy === 'created_at'
    // Sorted before paging, so that the order holds across pages. Anything but created_at sorts by
    // name.
    documents.sort((one, other) =>
      isByDate ? one.post.created_at.localeCompare(other.post.created_at) : compareTexts(one.name, other.name),
    )
    if (query.orderDirection === 'desc') documents.reverse()
    // Posts become records only for the rows of the page, not for the whole list.
    return {
      documents: pageOf(documents, query.page, perPage).map(({ name, post, ...row }) => ({
        ...row,
        post: posts.record(post, person),
      })),
      paging: paging(documents.length, perPage),
    }
  }

  type InWorkspace = { Params: { folderId?: number }; Querystring: ListQuery }
  const reading = needs({ id: 'open workspace', 'folderId?': 'read folder' })
  for (const path of [
    '/workspaces/:id(\\d+)/posts/attachments',
    '/workspaces/:id(\\d+)/folders/:folderId(\\d+)/posts/attachments',
  ]) {
    api.get<InWorkspace>(path, reading, ({ user, named, params, query }) => {
      // Without a folder in the path, posts of the whole workspace count.
      const isHere = ({ folderId }: Post) => !params.folderId || folderId === params.folderId
      return list(user, query, (post) => post.workspaceId === named.workspace.id && isHere(post))
    })
  }
})
