import { getCache } from '@/core/cache'
import { Config } from '@/core/config/config'
import { Http, type RequestOptions } from '@/core/http'
import { addLists, withLists } from '@/core/records'
import type { UserRef } from '@/core/user/records'
import { User } from '@/core/user/user'
import { Registry } from '@/services/registry'
import type { WorkspacePostStatus } from './postStatus/records'
import type { Link } from '@/services/files/links/records'
import type { Tag } from './tags/records'
import { uploadImage } from '@/core/uploadImage'
import type { DocumentPage, FeedItem, Paging, Post, PostConsultationHistory, PostForm, PostReport } from './records'

type View = 'default' | 'stacked'
type WithId = { id: number }
type Answer = FeedItem | FeedItem[]

interface FeedPage {
  page?: number
  type?: View
}

interface DocumentOrder {
  page?: number
  orderBy?: string
  orderDirection?: string
}

export const SubscriptionTypes = { comments: 1, commentsAndLikes: 2 } as const
export type SubscriptionType = (typeof SubscriptionTypes)[keyof typeof SubscriptionTypes]

// Shared with the tree: whoever empties it drops both.
const cache = getCache('posts')
const cacheFirstPage = (page?: number) => page === 1 && cache

/** One object for each post, wherever it shows. */
const known = new Registry<Post>({
  isOther: ({ is_campaign }) => Boolean(is_campaign),
  own: ['nextStatusId', 'isMarkedAsRead', 'isDeleted', 'download', 'post_consultations', 'tags_id'],
  lists: ['comments'],
})

/** Servers leave out what is empty. */
export const fillLists = (post: Post) =>
  addLists(post, 'likes', 'comments', 'attachments', 'workspace_form_input_values')

/** The post itself, with what its list tells beside it. */
function toPost({ post, alreadyLiked, ...listing }: FeedItem): Post {
  fillLists(post)
  const { download, post_consultations = 0, tags_id = [] } = listing
  const isListed = Object.keys(listing).length > 0
  return Object.assign(
    post,
    { alreadyLiked: alreadyLiked ?? post.likes.find(({ user }) => User.isMe(user.id))?.id ?? null },
    isListed && { download: parseInt(`${download}`, 10) || 0, post_consultations, tags_id: tags_id.map(Number) },
  )
}

/** Posts: their lists, one post, and what people do with it. A write leaves it to its caller to `resetCache`. */
class PostsService {
  /** How often posts have come to lists, left them or moved in them, as far as this client knows. */
  listChanges = 0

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
    return this.list(`/categories/${categoryId}/posts`, { params: { page, type }, cache })
  }

  /** Status 0 means all; each entry of `query` is one chosen option of the workspace's form. */
  getPostsByWorkspace(
    workspaceId: number,
    { page, status, query, type, daysLimit }: FeedPage & { status?: number; query?: string[]; daysLimit?: number },
  ) {
    const params = { page, status, query, type, daysLimit }
    return this.list(`/workspaces/${workspaceId}/posts`, { params, paramSerializer: 'brackets', cache })
  }

  getPostsCountByWorkspace(workspaceId: number, status?: number) {
    return Http.get<number>(`/workspaces/${workspaceId}/posts/count`, { params: { status }, cache })
  }

  getPostsByFolder(folderId: number, { page, type }: FeedPage) {
    return this.list(`/folders/${folderId}/posts`, { params: { page, type }, cache })
  }

  getPostsByTag(tagId: number, { page, type, limit = 10 }: FeedPage & { limit?: number }) {
    return this.list(`/tags/${tagId}/posts`, { params: { limit, page, type }, cache })
  }

  /** A list of one, so that a single post is shown like every other list. */
  getPostById(postId: number) {
    return this.list(`/posts/${postId}`)
  }

  /** Without a person, the reader's own. */
  getPostsByUser(page = 1, userId?: number | null) {
    const address = userId ? `/users/posts/${userId}` : '/users/posts'
    return this.list(address, { params: { page }, cache: cacheFirstPage(page) })
  }

  hasScheduledPosts() {
    return Http.get<boolean>('/users/has/posts/scheduled')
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

  getSuggestedPost() {
    return this.list('/users/posts/suggested', { cache })
  }

  /** Only what tells how each suggestion does. */
  getSuggestsPosts() {
    return Http.get<{ post: Post }[]>('/user/posts/user/suggests')
  }

  getPostsNeedFeedBack() {
    return this.list('/posts/feedback/needed')
  }

  getPaging(categoryId?: number, workspaceId?: number, folderId?: number, tagId?: number) {
    const params = { category_id: categoryId, workspace_id: workspaceId, folder_id: folderId, tag_id: tagId }
    return Http.get<Paging>('/posts/paging', { params })
  }

  getProfilePaging(userId: number) {
    return Http.get<Paging>('/posts/paging', { params: { only_mine: 1, user_id: userId }, cache })
  }

  getPostsWithAttachmentsByWorkspace(workspaceId: number, { page, orderBy, orderDirection }: DocumentOrder) {
    const params = { page, orderBy, orderDirection }
    return withLists(Http.get<DocumentPage>(`/workspaces/${workspaceId}/posts/attachments`, { params }), 'documents')
  }

  getPostsWithAttachmentsByWorkspaceAndFolder(
    workspaceId: number,
    folderId: number,
    { page, orderBy, orderDirection }: DocumentOrder,
  ) {
    const address = `/workspaces/${workspaceId}/folders/${folderId}/posts/attachments`
    const params = { page, orderBy, orderDirection }
    return withLists(Http.get<DocumentPage>(address, { params, cache }), 'documents')
  }

  /** The time is the first day that the calendar shows, in Unix seconds. */
  getPostsByWorkspaceAndDate(workspaceId: number, timestamp?: number | null) {
    return this.list(`/workspaces/${workspaceId}/posts/calendar`, { params: { timestamp } })
  }

  /** The filters are encoded already. */
  getTableRows<Rows>(workspaceId: number, filters: string) {
    return Http.get<Rows>(`/posts/table/${workspaceId}?filters=${filters}`)
  }

  getTableFilters<Filters>(filters: string) {
    return Http.get<Filters>(`/posts/table/build/filters?filters=${filters}`)
  }

  getTags(postId: number) {
    return Http.get<Tag[]>(`/posts/${postId}/tags`)
  }

  add(form: PostForm) {
    return this.keepOne(Http.post('/posts', form))
  }

  /** Also changes a post of a form, which `post_id` then names. */
  addCustomForm(form: PostForm) {
    return this.keepOne(Http.post('/posts/custom', form))
  }

  edit(form: PostForm) {
    return this.keepOne(Http.put(`/posts/${form.id}`, form))
  }

  /** The post as it would be published. Nothing is stored, and a post that has this id already stays as it is. */
  async getPostPreview(form: PostForm) {
    return toPost([await Http.post<Answer>('/posts/preview', form)].flat()[0])
  }

  postPostDraft(post: WithId) {
    return this.keepOne(Http.post(`/posts/${post.id}/draft`))
  }

  publish(form: PostForm) {
    return this.outdateLists(Http.put(`/posts/${form.id}/publish`, form))
  }

  async delete(postId: number) {
    const answer = await this.outdateLists(Http.delete(`/posts/${postId}`))
    const post = this.find(postId)
    if (post) post.isDeleted = true
    return answer
  }

  postPostConsultationConfirmed(postId: number) {
    const address = `/posts/consultation/history/confirmed/${postId}`
    return Http.post<PostConsultationHistory>(address)
  }

  getLinkInfo(url: string) {
    return Http.post<Link>('/links', { url })
  }

  /** Puts the post forward in the feeds. */
  putPostUpdatedDate(postId: number) {
    return this.outdateLists(Http.put(`/posts/${postId}/updated`))
  }

  putPostLocked(postId: number, locked: boolean) {
    return Http.put(`/posts/${postId}/locked`, { locked })
  }

  addPostUserSubscription(post: WithId, user: Pick<UserRef, 'id'>, type: SubscriptionType) {
    return Http.post(`/posts/${post.id}/users/${user.id}/subscriptions`, { type })
  }

  removePostUserSubscription(post: WithId, user: Pick<UserRef, 'id'>) {
    return Http.delete(`/posts/${post.id}/users/${user.id}/subscription`)
  }

  /** Returns the new report, or the id of the reader's earlier one, which this call withdraws. */
  report(postId: number) {
    return Http.post<PostReport | { removed: number }>('/posts/reports', { post_id: postId })
  }

  applyTag(postId: number, tagId: number) {
    return this.outdateLists(Http.put<Tag>(`/posts/${postId}/tag`, { tag_id: tagId }))
  }

  removeTag(postId: number, tagId: number) {
    return this.outdateLists(Http.delete(`/posts/${postId}/${tagId}`))
  }

  applyPostStatus(postId: number, statusId: number) {
    return this.outdateLists(Http.put<WorkspacePostStatus>(`/posts/${postId}/status`, { status_id: statusId }))
  }

  movePostToNewFolder(postId: number, workspaceId: number, folderId: number | null) {
    const body = { workspace_id: workspaceId, folder_id: folderId }
    return this.outdateLists(Http.put(`/posts/${postId}/folder`, body))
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
    return this.outdateLists(Http.put<number[]>(`/posts/move/from/${fromWorkspaceId}/to/${toWorkspaceId}`, body))
  }

  closeSuggest(postId: number) {
    return Http.post(`/posts/suggests/status/${postId}`)
  }

  postSuggestedPost(accepted: boolean, postId: number) {
    return this.outdateLists(Http.post<{ reward?: number } | null>('/posts/suggested', { post_id: postId, accepted }))
  }

  /** Sends a post under review back to its author. The address wants the post's id where a person's would stand. */
  postUserPostReviewEdit(post: WithId) {
    return this.outdateLists(Http.post(`/users/${post.id}/posts/reviews/edits`))
  }

  saveResume(post: Pick<Post, 'id' | 'resume'>) {
    return Http.post(`/posts/${post.id}/resume`, { resume: post.resume })
  }

  async uploadImageResume(file: File, post: WithId) {
    const answer = await uploadImage(`/posts/${post.id}/image/resume`, file)
    this.resetCache()
    return answer
  }

  /** The period in Unix seconds; the query holds the feed's filters, joined by "///". */
  forgeDownloadCSVUrl(workspaceId: number, start: number, end: number, query = '') {
    return this.forgeExportUrl(`/workspaces/${workspaceId}/download`, start, end, query)
  }

  /** The reader's own posts only. */
  forgeDownloadWriterCSVUrl(workspaceId: number, start: number, end: number, query = '') {
    return this.forgeExportUrl(`/workspaces/${workspaceId}/user/download`, start, end, query)
  }

  downloadConsultationsUsers(postId: number) {
    return `${Config.apiUrl}/consultations/${postId}/users`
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

  forgeImageResumeUrl(imageName: string) {
    return `${Config.staticUrl}download/user/avatar/${imageName}`
  }

  resetCache() {
    cache.removeAll()
  }

  /** Lists that were read before are asked for again on the way back, once the answer is there. */
  async outdateLists<Value>(answer?: Promise<Value>) {
    const value = await answer
    this.listChanges++
    return value as Value
  }

  /** The record of a post that the page knows already. */
  find(postId: number | string) {
    return known.find(postId)
  }

  /** Those that the page knows; the test sees the plain record. */
  filter(test: (post: Post) => boolean) {
    return known.filter(test)
  }

  /** For whoever gets whole posts from elsewhere: makes them the records that every list and dialog shows. */
  keep(answer: Promise<Answer>) {
    return known.keep(answer.then((entries) => [entries].flat().map(toPost)))
  }

  private list(address: string, options?: RequestOptions) {
    return this.keep(Http.get<FeedItem[]>(address, options))
  }

  /** A written post comes as an entry of a list, or as a list of one. */
  private async keepOne(answer: Promise<Answer>) {
    return (await this.outdateLists(this.keep(answer)))[0]
  }

  private forgeExportUrl(path: string, start: number, end: number, query: string) {
    const address = `${Config.apiUrl}${path}?t=${Date.now()}&start=${start}&end=${end}`
    return query ? `${address}&query=${query}` : address
  }
}

export const Posts = new PostsService()
