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
  getTableRows<Rows>(workspaceId: number, filters: string) {
    return Http.get<Rows>(apiPath`/posts/table/${workspaceId}?filters=${filters}`)
  }

  getTableFilters<Filters>(filters: string) {
    return Http.get<Filters>(apiPath`/posts/table/build/filters?filters=${filters}`)
  }
}

export const PostViews = new PostViewsService()
