import { getCache } from '@/core/cache'
import { followChanges, noteChanges } from '@/core/changes'
import { Config } from '@/core/config/config'
import { Broadcast } from '@/core/dispatcher'
import { apiPath, Http, type RequestOptions } from '@/core/http'
import { later } from '@/core/later'
import { forgePictureUrl } from '@/core/namedPictures'
import { count, flag, list, mapSent, number, savedRecord, shape } from '@/core/answerShapes'
import type { UserRef } from '@/core/user/records'
import { User } from '@/core/user/user'
import { withdraw } from '@/services/actions'
import { getMoment, isJustChanged, isOlderVersion, isReadSince, Registry } from '@/services/registry'
import { withdrawnShape } from './comments/records'
import { statusShape, type WorkspacePostStatus } from './postStatus/records'
import { linkShape } from '@/services/files/links/records'
import { postSuggestionShape } from './suggestPost/records'
import type { Tag } from './tags/records'
import { consultationShape, feedShape, type FeedItem, type Post, type PostForm, type PostReport } from './records'

type View = 'default' | 'stacked'
type WithId = { id: number }
type Answer = FeedItem | FeedItem[]

interface FeedPage {
  page?: number
  type?: View
}

export const SubscriptionTypes = { comments: 1, commentsAndLikes: 2 } as const
export type SubscriptionType = (typeof SubscriptionTypes)[keyof typeof SubscriptionTypes]

// The tree uses the same cache: emptying it drops both.
const cache = getCache('posts')
const suggestedShape = shape<{ reward?: number }>({ reward: number })

/** Options of a request that changes a post, and of one after which lists may hold others or in another order. */
const write = { changes: ['posts', 'tiles'] } satisfies RequestOptions
const follow = { changes: [...write.changes, 'notifications'] } satisfies RequestOptions
const arrange = { changes: ['posts', 'tiles', 'feeds'] } satisfies RequestOptions
const cacheFirstPage = (page?: number) => page === 1 && cache

/** Each post is one shared object, whichever screens show it. */
const known: Registry<Post> = new Registry<Post>({
  load: ({ id }) => Posts.readPost(id),
  drop: (post) => Posts.drop(post),
  isOther: ({ is_campaign }) => Boolean(is_campaign),
  own: ['nextStatusId', 'isMarkedAsRead', 'isDeleted', 'download', 'post_consultations', 'tags_id'],
  lists: ['comments'],
  // Whoever publishes a scheduled post at once brings its date forward.
  isOlder: (fresh, { edited_at, postdated_at = null }) =>
    (fresh.postdated_at ?? null) === postdated_at && isOlderVersion(fresh.edited_at, edited_at),
})

/** Each save with these goes out to all readers. */
const notifies = ({ push, email_push }: PostForm) => Boolean(push || email_push) && 'UI_MAY_BE_NOTIFIED'

/** For cards outside the feeds, whose posts may come with less. */
export function fillLists(post: Post) {
  for (const kind of Object.values(post.post_reactions ?? {})) kind.data ??= []
  for (const name of ['likes', 'comments', 'attachments', 'workspace_form_input_values'] as const) post[name] ??= []
  return post
}

/** The post, with the additional members of its list entry. */
function toPost({ post, alreadyLiked, ...listing }: FeedItem): Post {
  const { download = 0, post_consultations = 0, tags_id = [] } = listing
  const isListed = Object.keys(listing).length > 0
  return Object.assign(
    post,
    { alreadyLiked: alreadyLiked ?? post.likes.find(({ user }) => User.isMe(user.id))?.id ?? null },
    isListed && { download, post_consultations, tags_id },
  )
}

const marks = [
  ...['alreadyLiked', 'download', 'post_consultations', 'tags_id'],
  ...['nextStatusId', 'isMarkedAsRead', 'isDeleted'],
]
/** The post without what its list says of it, and what this client notes on it: no form of the server's holds that. */
const toBody = (form: PostForm) =>
  Object.fromEntries(Object.entries(form).filter(([name]) => !marks.includes(name))) as PostForm

const changedHere: unknown[] = []
/** Notes which posts this window changes, until the live channel has told it as well. */
function change<Answer>(answer: Promise<Answer>, ...ids: unknown[]) {
  changedHere.push(...ids)
  const forget = () => later(() => ids.forEach((id) => changedHere.splice(changedHere.indexOf(id), 1)), 10_000)
  answer.then(forget, forget)
  return answer
}

/** Requests about posts. */
class PostsService {
  /** How often posts were added to lists, removed or moved, as far as this client knows. */
  listChanges = 0
  /** When others may last have changed any of them. */
  private outdatedAt = 0

  getPosts({ page, limit, mode, type }: FeedPage & { limit?: number; mode?: 'springboard' }) {
    const options = { params: { page, limit, mode, type }, cache: type !== 'stacked' && cacheFirstPage(page) }
    return this.list('/posts/all', options)
  }

  getPostsFromAdminTags({
    page,
    limit,
    selectedTags,
    excludedTags,
  }: {
    page?: number
    limit?: number
    selectedTags?: number[]
    excludedTags?: number[]
  }) {
    const params = { page, limit, 'selectedTagsId[]': selectedTags, 'excludedTagsId[]': excludedTags }
    return this.list('/posts/all/admintags', { params, cache: cacheFirstPage(page) })
  }

  getPostsByCategory(categoryId: number, { page, type }: FeedPage) {
    return this.list(apiPath`/categories/${categoryId}/posts`, { params: { page, type }, cache })
  }

  /** Status 0 means all; each entry of `query` is one chosen option of the workspace's form. */
  getPostsByWorkspace(
    workspaceId: number,
    { page, status, query, type, daysLimit }: FeedPage & { status?: number; query?: string[]; daysLimit?: number },
  ) {
    const params = { page, status, query, type, daysLimit }
    return this.list(apiPath`/workspaces/${workspaceId}/posts`, { params, paramSerializer: 'brackets', cache })
  }

  getPostsCountByWorkspace(workspaceId: number, status?: number) {
    return Http.get(apiPath`/workspaces/${workspaceId}/posts/count`, { params: { status }, cache, reads: count })
  }

  getPostsByFolder(folderId: number, { page, type }: FeedPage) {
    return this.list(apiPath`/folders/${folderId}/posts`, { params: { page, type }, cache })
  }

  getPostsByTag(tagId: number, { page, type, limit = 10 }: FeedPage & { limit?: number }) {
    return this.list(apiPath`/tags/${tagId}/posts`, { params: { limit, page, type }, cache })
  }

  /** Returns a list with one post, so that it can be shown like any other list. */
  getPostById(postId: number) {
    return this.list(apiPath`/posts/${postId}`)
  }

  /** How it is by now, for a decision about it or changes that are joined with it. */
  readPost(postId: number) {
    const answer = Http.get(apiPath`/posts/${postId}`, { reads: feedShape })
    const read = ([entry]: FeedItem[]) => (entry ? toPost(entry) : Promise.reject({ status: 404, data: null }))
    return known.read(answer.then(read))
  }

  /** Without an id, the reader's own posts. */
  getPostsByUser(page = 1, userId?: number | null) {
    const address = userId ? apiPath`/users/posts/${userId}` : '/users/posts'
    return this.list(address, { params: { page }, cache: cacheFirstPage(page) })
  }

  hasScheduledPosts() {
    return Http.get('/users/has/posts/scheduled', { cache, reads: { ...flag, blank: () => false } })
  }

  getScheduledPosts(page = 1) {
    return this.list('/users/posts/scheduled', { params: { page }, cache: cacheFirstPage(page) })
  }

  getPostsWaitingForReview(forSlot = false, searchUser?: number | null) {
    return this.list('/users/posts/review', { params: { forSlot, searchUser } })
  }

  getPostsScheduledForReview() {
    return this.list('/users/posts/scheduled/review')
  }

  getOrphanPostsWaitingForReview() {
    return this.list('/admin/posts/review')
  }

  getSuggestedPost(isFresh = false) {
    return this.list('/users/posts/suggested', { cache: !isFresh && cache })
  }

  getSuggestsPosts() {
    return Http.get('/user/posts/user/suggests', { reads: list(postSuggestionShape) })
  }

  getPostsNeedFeedBack() {
    return this.list('/posts/feedback/needed')
  }

  /** `timestamp` is the first day that the calendar shows, in Unix seconds. */
  getPostsByWorkspaceAndDate(workspaceId: number, timestamp?: number | null) {
    return this.list(apiPath`/workspaces/${workspaceId}/posts/calendar`, { params: { timestamp } })
  }

  add(form: PostForm) {
    return this.keepOne(Http.post('/posts', toBody(form), { ...arrange, doubles: true }))
  }

  /** Also changes an existing post, if the form has a `post_id`. */
  addCustomForm(form: PostForm) {
    const options = { ...arrange, doubles: !form.post_id || notifies(form) }
    return this.keepOne(change(Http.post('/posts/custom', toBody(form), options), form.post_id))
  }

  edit(form: PostForm) {
    const options = { ...arrange, doubles: notifies(form) }
    return this.keepOne(change(Http.put(apiPath`/posts/${form.id}`, toBody(form), options), form.id))
  }

  /** The post as it would be published. It isn't stored, and an existing post with the same id isn't changed. */
  async getPostPreview(form: PostForm) {
    return toPost((await Http.post('/posts/preview', toBody(form), { reads: feedShape, mayRepeat: true }))[0])
  }

  publish(form: PostForm, seen?: string) {
    return change(Http.put(apiPath`/posts/${form.id}/publish`, toBody(form), { ...arrange, seen }), form.id)
  }

  async delete(postId: number, seen?: string) {
    await change(withdraw(Http.delete(apiPath`/posts/${postId}`, { seen })), postId)
    this.drop(this.find(postId))
  }

  /** It is deleted, or closed to the reader. */
  drop(post?: Post) {
    if (post) post.isDeleted = true
    noteChanges(arrange.changes)
  }

  postPostConsultationConfirmed(postId: number) {
    const address = apiPath`/posts/consultation/history/confirmed/${postId}`
    return savedRecord(Http.post(address, undefined, { reads: consultationShape, mayRepeat: true }), {
      confirmed: true,
    })
  }

  getLinkInfo(url: string) {
    return Http.post('/links', { url }, { reads: linkShape, mayRepeat: true })
  }

  /** Moves the post to the top of the feeds. */
  putPostUpdatedDate(postId: number) {
    return change(Http.put(apiPath`/posts/${postId}/updated`, undefined, arrange), postId)
  }

  putPostLocked(postId: number, locked: boolean) {
    return change(Http.put(apiPath`/posts/${postId}/locked`, { locked }, write), postId)
  }

  addPostUserSubscription(post: WithId, user: Pick<UserRef, 'id'>, type: SubscriptionType) {
    return Http.post(apiPath`/posts/${post.id}/users/${user.id}/subscriptions`, { type }, { ...follow, doubles: false })
  }

  removePostUserSubscription(post: WithId, user: Pick<UserRef, 'id'>) {
    return Http.delete(apiPath`/posts/${post.id}/users/${user.id}/subscription`, follow)
  }

  /** Reports a post. If the reader has already reported it, this withdraws the report and returns its id. */
  report(postId: number) {
    return Http.post<PostReport | { removed: number }>(
      '/posts/reports',
      { post_id: postId },
      { ...write, doubles: false, reads: withdrawnShape },
    )
  }

  applyTag(postId: number, tagId: number) {
    return Http.put<Tag>(apiPath`/posts/${postId}/tag`, { tag_id: tagId }, arrange)
  }

  removeTag(postId: number, tagId: number) {
    return Http.delete(apiPath`/posts/${postId}/${tagId}`, arrange)
  }

  applyPostStatus(postId: number, status: Pick<WorkspacePostStatus, 'id'>) {
    const answer = Http.put<WorkspacePostStatus>(apiPath`/posts/${postId}/status`, { status_id: status.id }, arrange)
    return savedRecord(change(answer, postId), status, statusShape)
  }

  movePostToNewFolder(postId: number, workspaceId: number, folderId: number | null) {
    const body = { workspace_id: workspaceId, folder_id: folderId }
    return change(Http.put(apiPath`/posts/${postId}/folder`, body, arrange), postId)
  }

  /** Returns the ids of the posts that were moved. */
  movePostsToAnotherWs(
    inputMapping: Record<string, number | string>,
    selectedIds: number[],
    excludedIds: number[],
    fromWorkspaceId: number,
    toWorkspaceId: number,
  ) {
    const body = { inputMapping, selectedIds, excludedIds }
    const address = apiPath`/posts/move/from/${fromWorkspaceId}/to/${toWorkspaceId}`
    return change(Http.put<number[]>(address, body, arrange), ...selectedIds)
  }

  closeSuggest(postId: number) {
    return Http.post(apiPath`/posts/suggests/status/${postId}`, undefined, { ...write, doubles: false })
  }

  postSuggestedPost(accepted: boolean, postId: number, seen?: string) {
    const options = { ...arrange, doubles: false, seen, reads: suggestedShape }
    return Http.post('/posts/suggested', { post_id: postId, accepted }, options)
  }

  /**
   * Sends a post under review back to its author. The address contains the id of the post, although it looks like that
   * of a person.
   */
  postUserPostReviewEdit(post: WithId, seen?: string) {
    return Http.post(apiPath`/users/${post.id}/posts/reviews/edits`, undefined, { ...arrange, doubles: false, seen })
  }

  downloadConsultationsUsers(postId: number) {
    return `${Config.apiUrl}/consultations/${postId}/users`
  }

  forgeImageResumeUrl(imageName: string) {
    return forgePictureUrl('user/avatar', imageName)
  }

  resetCache() {
    cache.removeAll()
  }

  /** The greatest id of a post that was loaded. */
  get latestId() {
    return known.latestId
  }

  /** A post that has already been loaded. */
  find(postId: number | string) {
    return known.find(postId)
  }

  /** Others have changed something, and nobody has told what. */
  noteOutdated(moment = getMoment()) {
    this.outdatedAt = moment
  }

  /** Whether it hasn't been read since. What has just been done there isn't asked about yet. */
  isOutdated(post: Post) {
    return !isReadSince(post, this.outdatedAt) && ![post, ...post.comments].some(isJustChanged)
  }

  /** Whether this window has just changed that post itself. Not every server says which one an event is about. */
  isChangedHere(postId?: number) {
    return postId ? changedHere.some((id) => Number(id) === Number(postId)) : changedHere.length > 0
  }

  /** All loaded posts that pass the test. It gets plain records, which are fast to read. */
  filter(test: (post: Post) => boolean) {
    return known.filter(test)
  }

  /** Turns posts from other requests, read as `feedShape`, into the shared objects that all lists and dialogs show. */
  keep(answer: Promise<FeedItem[]>) {
    return known.keep(answer.then((entries) => mapSent(entries, toPost)))
  }

  private list(address: string, options?: RequestOptions) {
    return this.keep(Http.get(address, { ...options, reads: feedShape }))
  }

  /** After writing a post, the server sends it alone or in a list. Some say only "ok": then the lists bring it. */
  private async keepOne(answer: Promise<Answer>) {
    const [post] = await this.keep(answer.then((entries) => feedShape.read(entries) ?? []))
    later(() => post, 60_000) // still known when the next lists bring it as it was
    return post
  }
}

export const Posts = new PostsService()
followChanges(['feeds'], () => void Posts.listChanges++)
Broadcast.addListener('posts:update-tree', () => void Posts.listChanges++)
