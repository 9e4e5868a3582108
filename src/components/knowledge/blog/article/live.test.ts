/*
 * Plays out a race: a comment is written while the request for missed ones is under way, and the
 * late answer must not remove it.
 */
import { reactive } from 'vue'
import { expect, test } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { Broadcast } from '@/core/dispatcher'
import { answerRequests } from '@/core/testing'
import type { BlogArticle } from '@/services/knowledge/blog/records'
import type { Comment } from '@/services/posts/comments/records'
import { addComment } from '@/services/posts/comments/lists'
import { followArticle } from './live'

const toComment = (id: number) => ({ id, user: { id }, content: `${id}`, created_at: `2026-01-01 10:0${id}:00` })

test('what one writes while missed comments load stays beside them', async () => {
  setUpPlatform()
  const article = reactive({ id: 4, type: 'article', contents: [], comments: [] }) as unknown as BlogArticle
  const stored = [toComment(1)]
  let asked = 0
  answerRequests({
    'GET /blog/articles/4/-'() {
      // Copied before the second comment is stored, so the first answer knows only comment 1.
      // `followArticle` has to refuse it and ask again; the next answer holds both.
      const known = [...stored]
      if (!asked++) {
        stored.push(toComment(2))
        addComment(article, toComment(2) as Comment)
      }
      return { ...article, comments: known }
    },
  })
  const stop = followArticle(article)
  // Stands for a line that is back, after which missed news is asked for.
  Broadcast.dispatch('socket:opened')
  await expect.poll(() => article.comments!.map(({ id }) => id)).toEqual([1, 2])
  stop()
})
