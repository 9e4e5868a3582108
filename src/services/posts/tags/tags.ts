import { list, savedRecord } from '@/core/answerShapes'
import { getCache } from '@/core/cache'
import { firstScreen } from '@/core/firstScreen'
import { apiPath, Http, quietly, type RequestOptions } from '@/core/http'
import { Panel } from '@/core/modal/panel'
import { go } from '@/core/router/router'
import { Init } from '@/core/start/init'
import { onPersonChange, watchPerson } from '@/core/user/person'
import { User } from '@/core/user/user'
import { withdraw } from '@/services/actions'
import { choose } from '@/services/choices'
import { Posts } from '@/services/posts/posts'
import type { Post } from '@/services/posts/records'
import { adminTagShape, tagShape, type AdminTag, type Tag } from './records'

const cache = getCache('tags')
const write = { changes: ['tags'] } satisfies RequestOptions

/** Tags, and the dialog in which a post gets them. */
class TagsService extends Panel<Tag[]> {
  /** The tags that the reader can see on posts. */
  tags: Tag[] = []
  sharedTags: Tag[] = []
  isLoaded = false
  /** The post whose tags are shown in the dialog. */
  post: Post | null = null
  /** The shared tag that an administrator edits. */
  tag: Partial<AdminTag> | null = null

  /** Loads the tags for the cards. Every screen with posts calls this. During a live campaign nothing is loaded. */
  async load() {
    await firstScreen
    const { lessXhrMode } = Init
    const requests = [
      !lessXhrMode && User.hasRole('SHOW_TAGS') && this.getTags(),
      !lessXhrMode && User.hasRole('HAS_ADMIN_TAGS') && this.getAdminTags(),
    ]
    await Promise.allSettled(requests.map((request) => request && quietly(request))) // else posts show no tags
    this.isLoaded = true
  }

  get known() {
    const own = new Set(this.tags.map(({ id }) => id))
    return [...this.tags, ...this.sharedTags.filter(({ id }) => !own.has(id))]
  }

  getTagsOf({ tags_id = [] }: Pick<Post, 'tags_id'>) {
    return tags_id.length ? this.known.filter(({ id }) => tags_id.includes(id)) : []
  }

  /** The tags that the person can see and use: their own, shared and essential ones. */
  getTags() {
    return this.learn('tags', '/user/tags')
  }

  getAdminTags() {
    return this.learn('sharedTags', '/admin/tags')
  }

  getEssentialTags() {
    return Http.get('/essential/tags', { cache, reads: list(tagShape) })
  }

  getAllAdminTags() {
    return Http.get('/admin/all/shared-tags', { reads: list(adminTagShape) })
  }

  getTag(id: number) {
    return Http.get(apiPath`/tags/${id}`, { reads: tagShape })
  }

  /** Creates it, or changes the one with its id. */
  async add(tag: Partial<AdminTag>) {
    const answer = Http.post<Tag>('/tags', tag, { ...write, doubles: !tag.id })
    const saved = await savedRecord(answer, tag, tagShape)
    this.renew()
    return saved
  }

  async delete({ id }: Pick<Tag, 'id'>, seen?: string) {
    await withdraw(Http.delete(apiPath`/tags/${id}`, { ...write, seen }))
    this.renew()
  }

  goToTag({ id, isPostsStacked }: Pick<Tag, 'id' | 'isPostsStacked'>) {
    return go(isPostsStacked ? 'auth.stacked.tag' : 'auth.posts.tag', { tag: id })
  }

  /** Opens the dialog. Resolves with the post's tags when it is closed. */
  createPanel({ post }: { post: Post }) {
    this.post = post
    return this.ask()
  }

  /** Each press has counted already. */
  override cancel() {
    this.send(this.postTags)
  }

  get postTags() {
    return this.post ? this.getTagsOf(this.post) : []
  }

  hasPostTag({ id }: Pick<Tag, 'id'>) {
    return this.post?.tags_id?.includes(id) ?? false
  }

  /** Adds or removes a tag. It counts even if the dialog is closed by then. */
  togglePostTag(tag: Tag) {
    const post = this.post!
    return choose(post, `tag ${tag.id}`, {
      from: this.hasPostTag(tag),
      to: !this.hasPostTag(tag),
      show(isGiven) {
        const others = (post.tags_id ?? []).filter((id) => id !== tag.id)
        post.tags_id = isGiven ? [...others, tag.id] : others
      },
      send: async (isGiven): Promise<unknown> =>
        isGiven ? Posts.applyTag(post.id, tag.id) : withdraw(Posts.removeTag(post.id, tag.id)),
      within: post,
    })
  }

  private renew() {
    if (this.isLoaded) this.load()
  }

  private async learn(kind: 'tags' | 'sharedTags', address: string) {
    const isSame = watchPerson()
    const tags = await Http.get(address, { cache, reads: list(tagShape) })
    if (isSame()) this[kind] = tags
    return tags
  }
}

export const Tags = new TagsService('tag_post')
onPersonChange(() => Object.assign(Tags, { tags: [], sharedTags: [], isLoaded: false, post: null }))
