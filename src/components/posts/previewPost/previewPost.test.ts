/*
 * Checks which post object the preview holds and when it reports a reading, with prepared answers
 * in place of a server.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { toRaw } from 'vue'
import { createPost } from '@/components/posts/post/testing'
import { clearCaches } from '@/core/cache'
import { setUpPlatform } from '@/core/config/setup'
import { announceFirstScreen } from '@/core/firstScreen'
import { RoleStore } from '@/core/roles'
import { answerRequests } from '@/core/testing'
import { Tags } from '@/services/posts/tags/tags'
import { PreviewPost } from './previewPost'

/**
 * Ends in 5 because createPost gives that id unless told otherwise.
 */
const reading = 'POST /posts/consultation/history/confirmed/5'
const [mine, shared] = [
  { id: 1, name: 'À relire' },
  { id: 2, name: 'Sécurité' },
]
const answers = {
  'GET /user/tags': [mine],
  'GET /admin/tags': [shared],
  [reading]: { confirmed: true, post: { id: 5 } },
}

// Both tests use post 5, so nothing cached by one may answer for the other.
beforeEach(() => {
  setUpPlatform()
  announceFirstScreen()
  clearCaches()
  RoleStore.replace(['SHOW_TAGS', 'HAS_ADMIN_TAGS'])
})

test('opening a post confirms once that it was read, and lets its card know the tags', async () => {
  const requests = answerRequests(answers)
  const post = createPost()
  PreviewPost.show({ post, overrideTitle: 'Demain' })
  expect(PreviewPost).toMatchObject({ post, overrideTitle: 'Demain' })
  // Nothing in show waits for the tags or the confirmation, so both are polled for.
  await vi.waitFor(() => expect(Tags.known).toEqual([mine, shared]), 3000)
  await vi.waitFor(() => expect(post.post_consultation_history).toMatchObject({ confirmed: true, post: null }))

  PreviewPost.show({ post })
  expect(PreviewPost.overrideTitle).toBeNull()
  PreviewPost.show({ post: createPost(), isPostPreview: true })
  // Lets pending callbacks run first, so that a second confirmation sent from one would be counted
  // too.
  await Promise.resolve()
  expect(requests.filter(({ name }) => name === reading)).toHaveLength(1)
  PreviewPost.show({})
  expect(PreviewPost.post).toBeNull()
})

test('the dialog shows the very post of the page; what is not saved yet stays apart from it', async () => {
  answerRequests({ ...answers, 'GET /posts/5': { post: toRaw(createPost()), tags_id: [2], alreadyLiked: 9 } })
  await PreviewPost.showById(5)
  const { post } = PreviewPost
  expect(post).toMatchObject({ id: 5, tags_id: [2], alreadyLiked: 9 })
  // A new object with the same id gives way to the one that showById loaded.
  PreviewPost.show({ post: createPost() })
  expect(PreviewPost.post).toBe(post)
  // The draft has id 5 as well, but a preview skips that lookup, so its content never reaches the
  // loaded post.
  PreviewPost.show({ post: createPost({ content: 'Brouillon' }), isPostPreview: true })
  expect([PreviewPost.post!.content, post!.content]).toEqual(['Brouillon', undefined])
})
