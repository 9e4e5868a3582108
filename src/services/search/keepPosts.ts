import { readAs } from '@/core/answerShapes'
import { Posts } from '@/services/posts/posts'
import { feedShape, type FeedItem } from '@/services/posts/records'
import type { FoundPosts } from './records'

/** Replaces the found posts with the shared objects that all other screens show. */
export async function keepPosts(answer: Promise<Omit<FoundPosts, 'posts'> & { posts?: FeedItem[] }>) {
  const posts = await Posts.keep(answer.then((found) => readAs(feedShape, found.posts)))
  return { ...(await answer), posts } as FoundPosts
}
