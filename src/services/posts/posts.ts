import { getCache } from '@/core/cache'
import { Config } from '@/core/config/config'
import { Http } from '@/core/http'
import type { UserRef } from '@/core/user/records'
import type { WorkspacePostStatus } from './postStatus/records'
import type { Link } from '@/services/files/links/records'
import type { Tag } from './tags/records'
import { uploadImage } from '@/core/uploadImage'
import type { DocumentPage, FeedItem, Paging, Post, PostConsultationHistory, PostForm, PostReport } from './records'

type View = 'default' | 'stacked'
type WithId = { id: number }
type WrittenPost = FeedItem | FeedItem[]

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

/** Posts: their lists, one post, and what people do with it. A write leaves it to its caller to `resetCache`. */
class PostsService {
  getPosts({ page, limit, mode, type }: FeedPage & { limit?: number; mode?: 'springboard' }) {
    const options = { params: { page, limit, mode, type }, cache: type !== 'stacked' && cacheFirstPage(page) }
    return Http.get<FeedItem[]>('/posts/all', options)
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
    return Http.get<FeedItem[]>('/posts/all/admintags', { params, cache: cacheFirstPage(page) })
  }

  getPostsByCategory(categoryId: number, { page, type }: FeedPage) {
    return Http.get<FeedItem[]>(`/categories/${categoryId}/posts`, { params: { page, type }, cache })
  }

  /** Status 0 means all; each entry of `query` is one chosen option of the workspace's form. */
  getPostsByWorkspace(
    workspaceId: number,
    { page, status, query, type, daysLimit }: FeedPage & { status?: number; query?: string[]; daysLimit?: number },
  ) {
    const params = { page, status, query, type, daysLimit }
    return Http.get<FeedItem[]>(`/workspaces/${workspaceId}/posts`, { params, paramSerializer: 'brackets', cache })
  }

  getPostsCountByWorkspace(workspaceId: number, status?: number) {
    return Http.get<number>(`/workspaces/${workspaceId}/posts/count`, { params: { status }, cache })
  }

  getPostsByFolder(folderId: number, { page, type }: FeedPage) {
    return Http.get<FeedItem[]>(`/folders/${folderId}/posts`, { params: { page, type }, cache })
  }

  getPostsByTag(tagId: number, { page, type, limit = 10 }: FeedPage & { limit?: number }) {
    return Http.get<FeedItem[]>(`/tags/${tagId}/posts`, { params: { limit, page, type }, cache })
  }

  /** A list of one, so that a single post is shown like every other list. */
  async getPostById(postId: number) {
    return [await Http.get<FeedItem>(`/posts/${postId}`)]
  }

  /** Without a person, the reader's own. */
  getPostsByUser(page = 1, userId?: number | null) {
    const address = userId ? `/users/posts/${userId}` : '/users/posts'
    return Http.get<FeedItem[]>(address, { params: { page }, cache: cacheFirstPage(page) })
  }

  hasScheduledPosts() {
    return Http.get<boolean>('/users/has/posts/scheduled')
  }

  getScheduledPosts(page = 1) {
    return Http.get<FeedItem[]>('/users/posts/scheduled', { params: { page }, cache: cacheFirstPage(page) })
  }

  getPostsWaitingForReview(forSlot = false, searchUser?: number | null) {
    return Http.get<FeedItem[]>('/users/posts/review', { params: { forSlot, searchUser } })
  }

  getPostsScheduledForReview() {
    return Http.get<FeedItem[]>('/users/posts/scheduled/review')
  }

  getOrphanPostsWaitingForReview() {
    return Http.get<FeedItem[]>('/admin/posts/review')
  }

  getSuggestedPost() {
    return Http.get<FeedItem[]>('/users/posts/suggested', { cache })
  }

  getSuggestsPosts() {
    return Http.get<{ post: Post }[]>('/user/posts/user/suggests')
  }

  getPostsNeedFeedBack() {
    return Http.get<{ post: Post }[]>('/posts/feedback/needed')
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
    return Http.get<DocumentPage>(`/workspaces/${workspaceId}/posts/attachments`, { params })
  }

  getPostsWithAttachmentsByWorkspaceAndFolder(
    workspaceId: number,
    folderId: number,
    { page, orderBy, orderDirection }: DocumentOrder,
  ) {
    const params = { page, orderBy, orderDirection }
    return Http.get<DocumentPage>(`/workspaces/${workspaceId}/folders/${folderId}/posts/attachments`, { params, cache })
  }

  /** The time is the first day that the calendar shows, in Unix seconds. */
  getPostsByWorkspaceAndDate(workspaceId: number, timestamp?: number | null) {
    return Http.get<FeedItem[]>(`/workspaces/${workspaceId}/posts/calendar`, { params: { timestamp } })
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

  async add(form: PostForm) {
    return this.formatResponse(await Http.post('/posts', form))
  }

  /** Also changes a post of a form, which `post_id` then names. */
  async addCustomForm(form: PostForm) {
    return this.formatResponse(await Http.post('/posts/custom', form))
  }

  async edit(form: PostForm) {
    return this.formatResponse(await Http.put(`/posts/${form.id}`, form))
  }

  /** The post as it would be published; nothing is stored. */
  async getPostPreview(form: PostForm) {
    return this.formatResponse(await Http.post('/posts/preview', form))
  }

  async postPostDraft(post: WithId) {
    return this.formatResponse(await Http.post(`/posts/${post.id}/draft`))
  }

  publish(form: PostForm) {
    return Http.put(`/posts/${form.id}/publish`, form)
  }

  delete(postId: number) {
    return Http.delete(`/posts/${postId}`)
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
    return Http.put(`/posts/${postId}/updated`)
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

  /** Answers the new report, or the id of the reader's earlier one, which this call withdraws. */
  report(postId: number) {
    return Http.post<PostReport | { removed: number }>('/posts/reports', { post_id: postId })
  }

  applyTag(postId: number, tagId: number) {
    return Http.put<Tag>(`/posts/${postId}/tag`, { tag_id: tagId })
  }

  removeTag(postId: number, tagId: number) {
    return Http.delete(`/posts/${postId}/${tagId}`)
  }

  applyPostStatus(postId: number, statusId: number) {
    return Http.put<WorkspacePostStatus>(`/posts/${postId}/status`, { status_id: statusId })
  }

  movePostToNewFolder(postId: number, workspaceId: number, folderId: number | null) {
    const body = { workspace_id: workspaceId, folder_id: folderId }
    return Http.put(`/posts/${postId}/folder`, body)
  }

  /** Answers the ids of the posts that were moved. */
  movePostsToAnotherWs(
    inputMapping: Record<string, number | string>,
    selectedIds: number[],
    excludedIds: number[],
    fromWorkspaceId: number,
    toWorkspaceId: number,
  ) {
    const body = { inputMapping, selectedIds, excludedIds }
    return Http.put<number[]>(`/posts/move/from/${fromWorkspaceId}/to/${toWorkspaceId}`, body)
  }

  closeSuggest(postId: number) {
    return Http.post(`/posts/suggests/status/${postId}`)
  }

  postSuggestedPost(accepted: boolean, postId: number) {
    return Http.post<{ reward?: number } | null>('/posts/suggested', { post_id: postId, accepted })
  }

  /** Sends a post under review back to its author. The address wants the post's id where a person's would stand. */
  postUserPostReviewEdit(post: WithId) {
    return Http.post(`/users/${post.id}/posts/reviews/edits`)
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

  /** A written post comes as an entry of a list, or as a list of one. */
  formatResponse(data: WrittenPost): Post {
    const { post, download, alreadyLiked } = [data].flat()[0]
    return Object.assign(post, { download: parseInt(`${download}`, 10) || 0, alreadyLiked })
  }

  private forgeExportUrl(path: string, start: number, end: number, query: string) {
    const address = `${Config.apiUrl}${path}?t=${Date.now()}&start=${start}&end=${end}`
    return query ? `${address}&query=${query}` : address
  }
}

export const Posts = new PostsService()
