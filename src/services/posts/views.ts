/*
 * Requests posts in two forms: pages of posts with attachments, for a workspace or one of its
 * folders, and the rows and filters of a table. The first two methods send page and order as
 * parameters and read the answer with documentPageShape. The other two put filter text into the
 * address and let the caller name the type of the entries.
 */
import { id, list, shape, type Shape } from '@/core/answerShapes'
import { getCache } from '@/core/cache'
import { apiPath, Http } from '@/core/http'
import { documentPageShape } from './records'

interface DocumentOrder {
  page?: number
  orderBy?: string
  orderDirection?: string
}

const cache = getCache('posts')

/** The posts of a workspace as files and as rows of a table. */
class PostViewsService {
  getPostsWithAttachmentsByWorkspace(workspaceId: number, { page, orderBy, orderDirection }: DocumentOrder) {
    // Picked by name, so that other properties of the caller's object stay out of the query.
    const params = { page, orderBy, orderDirection }
    return Http.get(apiPath`/workspaces/${workspaceId}/posts/attachments`, { params, reads: documentPageShape })
  }

  getPostsWithAttachmentsByWorkspaceAndFolder(
    workspaceId: number,
    folderId: number,
    { page, orderBy, orderDirection }: DocumentOrder,
  ) {
    const address = apiPath`/workspaces/${workspaceId}/folders/${folderId}/posts/attachments`
    const params = { page, orderBy, orderDirection }
    return Http.get(address, { params, cache, reads: documentPageShape })
  }

  /** `filters` must already be encoded. */
  getTableRows<Row extends { id: number }>(workspaceId: number, filters: string) {
    // The shape names only the id, so the cast takes the caller's word for the other fields of
    // Row.
    const reads = shape({ posts: list(shape({ id })) }) as unknown as Shape<{ posts: Row[] }>
    return Http.get(apiPath`/posts/table/${workspaceId}?filters=${filters}`, { reads })
  }

  getTableFilters<Entry extends object>(filters: string) {
    return Http.get(apiPath`/posts/table/build/filters?filters=${filters}`, { reads: list(shape<Entry>({})) })
  }
}

export const PostViews = new PostViewsService()
