import type { Transition } from '@uirouter/core'
import { wait } from '@/core/later'
import { go, type Params } from '@/core/router/router'
import { Init } from '@/core/start/init'
import { Comments } from '@/services/posts/comments/comments'
import { decodePart } from '@/core/encoders'
import { Posts } from '@/services/posts/posts'
import { feedScopeSources } from '@/components/posts/scope/feedScope'
import { findScheduledPosts } from '@/components/posts/hasScheduledPosts'
import { openFeed, type FeedSource } from './feed'
import { findFeedBefore, findLeftFeed } from './feedHistory'
import { findSuggestedPost } from './news/suggestion'
import { loadScopeParts } from './scopeParts'

/** What the feeds of a scope show, in full or condensed. */
const getPlaceSources = (type?: 'stacked'): Record<string, FeedSource> => ({
  feed: { posts: async ({ page }) => (Init.lessXhrMode ? [] : Posts.getPosts({ page, type })) },
  category: {
    posts: ({ category, page }) => Posts.getPostsByCategory(category, { page, type }),
    ...feedScopeSources.category,
  },
  workspace: {
    posts: ({ workspace, page, status, query }) =>
      Posts.getPostsByWorkspace(workspace, { page, status, query: query.map(decodePart), type }),
    ...feedScopeSources.workspace,
  },
  folder: {
    posts: ({ folder, page }) => Posts.getPostsByFolder(folder, { page, type }),
    ...feedScopeSources.folder,
  },
  post: { posts: ({ post }) => Posts.getPostById(post), ...feedScopeSources.post },
  tag: { posts: ({ tag, page }) => Posts.getPostsByTag(tag, { page, type }), pageSize: 10 },
})

/** Leads people who don't moderate to the feed. For them it never settles, so the page shows no failure. */
const forModerators =
  <Value>(load: () => Promise<Value>) =>
  () =>
    load().catch((failure) => {
      if (failure.status !== 403) throw failure
      go('auth.posts.feed', {}, { replace: true })
      return new Promise<never>(() => {})
    })

const sources: Record<string, Record<string, FeedSource>> = {
  posts: {
    ...getPlaceSources(),
    review: {
      posts: forModerators(() => Posts.getPostsWaitingForReview()),
      pageSize: Infinity, // all of them at once
      scheduledPosts: forModerators(() => Posts.getPostsScheduledForReview()),
      comments: forModerators(() => Comments.getCommentsWaitingForReview()),
    },
    scheduled: { posts: ({ page }) => Posts.getScheduledPosts(page) },
  },
  stacked: getPlaceSources('stacked'),
  essentials: {
    feed: {
      posts: async ({ page, selectedTags }) =>
        Init.lessXhrMode ? [] : Posts.getPostsFromAdminTags({ page, selectedTags: selectedTags.map(Number) }),
    },
  },
}

/**
 * The feed of a state: on the way back the one that was left, else a new one. Posts that come at once show at once,
 * without placeholders before them.
 */
export async function findFeed(state: string, params: Params, transition: Transition) {
  const [, view, scope] = state.split('.')
  const feed =
    (await findLeftFeed(transition)) ??
    openFeed(state, { ...params, openEditor: false }, sources[view][scope], findFeedBefore(transition))
  const posts = Promise.race([feed.opening, wait(20)])
  // The header above the posts has to be there with them, unless it takes long.
  const header = Promise.all([feed.workspace, feed.folder, feed.category].map((request) => request?.opening))
  await Promise.all([
    posts,
    Promise.race([header, wait(300)]),
    feed.isHome ? findScheduledPosts() : loadScopeParts(),
    findSuggestedPost(feed),
  ])
  return feed
}
