/*
 * Sends searches for posts, documents and users to the server and passes on one page of results.
 * Filters for posts and documents travel as a single JSON parameter, while those for users are
 * separate parameters. Documents arrive as posts and are flattened into rows, so a page can hold
 * more rows than posts.
 */
import { Http } from '@/core/http'
import { listIfSent, shape } from '@/core/answerShapes'
import { userListPageShape } from '@/services/people/directory/records'
import { pagingShape, postShape, type Paging, type Post } from '@/services/posts/records'
import { keepPosts } from './keepPosts'
import type { DocumentRow, SearchCriteria } from './records'

interface AccountFilters {
  fromAdmin?: boolean
  onlyDisabled?: boolean
  onlyExternal?: boolean
  onlyAdmins?: boolean
  role?: string | null
}

type Filters = Omit<SearchCriteria, 'q' | 'page' | 'documentType'> & { type?: string | null }

/** Searches by words and criteria. */
class SearchService {
  getPosts(q: string, page: number, filters: Filters) {
    return keepPosts(Http.get('/search/posts', { params: { q, page, filters: write(filters) } }))
  }

  /**
   * The paging comes from the server unchanged and isn't recounted for the rows. Without posts in
   * the answer, the rows are an empty list.
   */
  async getDocuments(q: string, page: number, filters: Filters) {
    const params = { q, page, filters: write(filters) }
    const { posts, paging } = await Http.get<{ posts?: { post: Post }[]; paging: Paging }>('/search/documents', {
      params,
      reads: shape({ posts: listIfSent(shape({ post: postShape })), paging: pagingShape }),
    })
    return { paging, rows: (posts ?? []).flatMap(({ post }) => toRows(post)) }
  }

  getUsers(q: string, page = 1, filters: AccountFilters = {}) {
    const { fromAdmin = false, onlyDisabled = false, onlyExternal = false, onlyAdmins = false, role } = filters
    const params = { q, page, fromAdmin, onlyDisabled, onlyExternal, onlyAdmins, role }
    return Http.get('/search/users', { params, reads: userListPageShape })
  }
}

/** The filters as JSON, without those that aren't set. */
const write = (filters: Filters) => JSON.stringify(filters, (_, value) => value ?? undefined)

/** One row for each file, or for the post itself if it has none. */
function toRows(post: Post): DocumentRow[] {
  // A post with two files gives two rows that share the same post object; one with an empty or
  // absent list still gives one row.
  if (!post.attachments?.length) return [{ type: 'post', post }]
  return post.attachments.map((attachment) => ({ type: 'attachment', attachment, post }))
}

export const Search = new SearchService()
