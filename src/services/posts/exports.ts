import { Config } from '@/core/config/config'
import { apiPath } from '@/core/http'

/** The addresses of files that the server makes of posts. */
class PostExportsService {
  /** The period is in Unix seconds, and `query` holds the feed's filters, joined by "///". */
  forgeDownloadCSVUrl(workspaceId: number, start: number, end: number, query = '') {
    return this.forgeExportUrl(apiPath`/workspaces/${workspaceId}/download`, start, end, query)
  }

  /** The reader's own posts only. */
  forgeDownloadWriterCSVUrl(workspaceId: number, start: number, end: number, query = '') {
    return this.forgeExportUrl(apiPath`/workspaces/${workspaceId}/user/download`, start, end, query)
  }

  downloadPostEvent(postId: number) {
    return `${Config.apiUrl}/posts/${postId}/event`
  }

  downloadPostAsPdf(postId: number) {
    return `${Config.apiUrl}/posts/${postId}/pdf`
  }

  downloadPostComments(postId: number) {
    return `${Config.apiUrl}/posts/${postId}/export/comments`
  }

  private forgeExportUrl(path: string, start: number, end: number, query: string) {
    const address = `${Config.apiUrl}${path}?t=${Date.now()}&start=${start}&end=${end}`
    return query ? `${address}&query=${query}` : address
  }
}

export const PostExports = new PostExportsService()
