import { reactive } from 'vue'
import { getCache } from '@/core/cache'
import { Http } from '@/core/http'
import { Panel } from '@/core/modal/panel'
import { go } from '@/core/router/router'
import { act } from '@/services/actions'
import { Posts } from '@/services/posts/posts'
import type { AdminTag, Tag } from './records'

const cache = getCache('tags')

/** Tags, and the dialog in which a post gets them. */
class TagsService extends Panel<Tag[]> {
  /** The post in the dialog, with the tags that it has by now. */
  post: { id?: number } = {}
  postTags: Tag[] = []
  /** The shared tag that an administrator edits. */
  tag: Partial<AdminTag> | null = null

  constructor() {
    super('tag_post')
  }

  /** Those that the person may see and give: own, shared and essential ones. */
  getTags() {
    return Http.get<Tag[]>('/user/tags', { cache })
  }

  getAdminTags() {
    return Http.get<Tag[]>('/admin/tags', { cache })
  }

  getEssentialTags() {
    return Http.get<Tag[]>('/essential/tags', { cache })
  }

  getAllAdminTags() {
    return Http.get<AdminTag[]>('/admin/all/shared-tags', { cache })
  }

  getTag(id: number) {
    return Http.get<Tag>(`/tags/${id}`)
  }

  /** Creates it, or changes the one with its id. */
  async add(tag: Partial<AdminTag>) {
    const data = await Http.post<Tag>('/tags', tag)
    this.resetCache()
    return data
  }

  async delete({ id }: Pick<Tag, 'id'>) {
    await Http.delete(`/tags/${id}`)
    this.resetCache()
  }

  resetCache() {
    cache.removeAll()
  }

  goToTag({ id, isPostsStacked }: Pick<Tag, 'id' | 'isPostsStacked'>) {
    return go(isPostsStacked ? 'auth.stacked.tag' : 'auth.posts.tag', { tag: id })
  }

  /** Resolves with the post's tags once the dialog sends them, however it is closed. */
  createPanel({ post = {}, postTags = [] }: { post?: { id?: number }; postTags?: Tag[] } = {}) {
    this.post = post
    this.postTags = [...postTags]
    return this.ask()
  }

  hasPostTag({ id }: Pick<Tag, 'id'>) {
    return this.postTags.some((tag) => tag.id === id)
  }

  /** Gives the post a tag or takes it away. */
  togglePostTag(tag: Tag) {
    const postId = this.post.id!
    const others = () => this.postTags.filter(({ id }) => id !== tag.id)
    const isGiven = this.hasPostTag(tag)
    return act(tag, 'tag', {
      send: async () => (isGiven ? Posts.removeTag(postId, tag.id).then(() => null) : Posts.applyTag(postId, tag.id)),
      settle: (applied) => {
        Posts.resetCache()
        if (this.post.id === postId) this.postTags = applied ? [...others(), applied] : others()
      },
    })
  }
}

export const Tags = reactive(new TagsService()) as TagsService
