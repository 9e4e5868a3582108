import { beforeEach, expect, test, vi } from 'vitest'
import { createPost } from '@/components/posts/post/testing'
import { setUpPlatform } from '@/core/config/setup'
import { RoleStore } from '@/core/roles'
import { answerRequests } from '@/core/testing'
import { Tags } from '@/services/posts/tags/tags'
import { PreviewPost } from './previewPost'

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

beforeEach(() => {
  setUpPlatform()
  Tags.resetCache()
  RoleStore.replace(['SHOW_TAGS', 'HAS_ADMIN_TAGS'])
})

test('opening a post confirms once that it was read, and asks for the tags that it was not given', async () => {
  const requests = answerRequests(answers)
  const post = createPost()
  PreviewPost.show({ post, sharedTags: [], overrideTitle: 'Demain' })
  expect(PreviewPost).toMatchObject({ tags: null, sharedTags: [], overrideTitle: 'Demain' })
  await vi.waitFor(() => expect(PreviewPost.tags).toEqual([mine]))
  await vi.waitFor(() => expect(post.post_consultation_history).toMatchObject({ confirmed: true, post: null }))

  RoleStore.replace([])
  PreviewPost.show({ post })
  expect(PreviewPost).toMatchObject({ tags: [], sharedTags: [], overrideTitle: null })
  PreviewPost.show({ post: createPost(), isPostPreview: true })
  await Promise.resolve()
  expect(requests.map(({ name }) => name).sort()).toEqual(['GET /user/tags', reading])
})

test('a post known by its id brings what its list would know, such as its tags', async () => {
  answerRequests({ ...answers, 'GET /posts/5': { post: createPost(), tags_id: [2], alreadyLiked: 9 } })
  await PreviewPost.showById(5)
  expect(PreviewPost.post).toMatchObject({ id: 5, tags_id: [2], alreadyLiked: 9 })

  PreviewPost.show({})
  expect(PreviewPost.post).toBeNull()
})
