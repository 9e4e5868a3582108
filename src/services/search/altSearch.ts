/*
 * Runs the search whose results stand side by side: it settles where to search, opens the results
 * page, and fetches each column with a request of its own. The three requests send the same picked
 * parameters. Found and important posts are exchanged for shared objects, while posts with files
 * stay as the answer brought them.
 */
import { Http } from '@/core/http'
import { listIfSent, number, readAs, shape } from '@/core/answerShapes'
import { go } from '@/core/router/router'
import { Posts } from '@/services/posts/posts'
import { feedItemShape, feedShape, postShape, type FeedItem, type Post } from '@/services/posts/records'
import { keepPosts } from './keepPosts'
import { askForScope, askForPost, isPostId } from './scope'
import type { AltSearchParams, PostFiles } from './records'

/**
 * Names the members one by one, so that anything else in the caller's object stays out of the
 * request.
 */
const pick = ({ query, page, category, workspace, tag, postId }: AltSearchParams) => ({
  query,
  page,
  category,
  workspace,
  tag,
  postId,
})

/** The search that shows the best posts, the newest posts and files side by side. */
class AltSearchService {
  /** Asks where to search, then opens the results. */
  async search(query: string) {
    // A query that looks like a post's id leads to a question about that post instead of the
    // scope. If it is declined, `postId` is null and the text is searched without a scope.
    const scope = isPostId(query) ? { postId: (await askForPost(query)) ? query : null } : await askForScope()
    return go('auth.alt-search', { query, ...scope })
  }

  getSearchResults(params: AltSearchParams) {
    return keepPosts(Http.get('/alt/search', { params: pick(params) }))
  }

  async getSearchImportantPostsResults(params: AltSearchParams) {
    const answer = Http.get<{ importantPosts?: { post: FeedItem }[]; importantPostsCount?: number }>(
      '/alt/search/important-posts',
      {
        params: pick(params),
        reads: shape({ importantPosts: listIfSent(shape({ post: feedItemShape })), importantPostsCount: number }),
      },
    )
    // Gets the pending promise, not the finished answer, because a registry dates an answer by the
    // moment `keep` is called.
    const importantPosts = await Posts.keep(
      answer.then((found) =>
        readAs(
          feedShape,
          found.importantPosts?.map(({ post }) => post),
        ),
      ),
    )
    // Waiting for the same promise again sends no second request.
    return { importantPosts, importantPostsCount: Number((await answer).importantPostsCount ?? 0) }
  }

  /** Returns only the posts with files, and the server's count. */
  async getSearchDocumentsResults(params: AltSearchParams) {
    const { documentPosts = [], documentPostsCount = 0 } = await Http.get<{
      documentPosts?: { post: Post }[]
      documentPostsCount?: number
    }>('/alt/search/documents', {
      params: pick(params),
      reads: shape({ documentPosts: listIfSent(shape({ post: postShape })), documentPostsCount: number }),
    })
    // Of three posts, one of them with an empty list of attachments, two remain, while the count
    // is still the server's.
    const found = documentPosts.flatMap(({ post }): PostFiles[] =>
      post.attachments?.length ? [{ attachments: post.attachments, post }] : [],
    )
    return { documentPosts: found, documentPostsCount: Number(documentPostsCount) }
  }
}

export const AltSearch = new AltSearchService()
