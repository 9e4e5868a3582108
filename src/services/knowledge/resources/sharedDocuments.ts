import { list, listIfSent, shape } from '@/core/answerShapes'
import { apiPath, Http } from '@/core/http'
import { User } from '@/core/user/user'
import { Attachment } from '@/services/files/attachment/attachment'
import type { FileAttachment } from '@/services/files/attachment/records'
import { SecurityLevels } from '@/services/files/attachment/records'
import {
  resourceArticleShape,
  resourceCategoryShape,
  sharedResourceShape,
  type ResourceArticle,
  type ResourceCategory,
  type SharedResource,
} from './records'

interface Announcement {
  title: string
  content: string
}

export interface FoundInSpace {
  categories?: ResourceCategory[]
  articles?: ResourceArticle[]
  resources?: SharedResource[]
}

const foundInSpaceShape = shape<FoundInSpace>({
  categories: listIfSent(resourceCategoryShape),
  articles: listIfSent(resourceArticleShape),
  resources: listIfSent(sharedResourceShape),
})

/** The resources space: folders, the binders in them, and their resources. */
class SharedDocumentsService {
  getTopCategories() {
    return Http.get('/shared/documents/categories', { reads: list(resourceCategoryShape) })
  }

  /** Returns a list that contains the category with everything that its page shows. */
  getCategories(categoryId: number, palvoren = false) {
    return Http.get(apiPath`/shared/documents/categories?categoryId=${categoryId}&palvoren=${palvoren}`, {
      reads: list(resourceCategoryShape),
    })
  }

  /** The resources for people whose clients recommend somebody. */
  getSponsorshipCategories() {
    return Http.get('/shared/documents/categories', { params: { palvoren: true }, reads: list(resourceCategoryShape) })
  }

  getCategory(id: number) {
    return Http.get(apiPath`/shared/documents/category/${id}`, { reads: resourceCategoryShape })
  }

  /** The person's notifications about a category. Those without `read_at` are unread. */
  getCategoryNotifications(id: number) {
    return Http.get(apiPath`/shared/documents/notifications/${id}`, {
      reads: list(shape<{ read_at?: string | null }>({})),
    })
  }

  deleteCategory(id: number, seen?: string) {
    return Http.delete(apiPath`/shared/documents/categories/${id}`, { seen })
  }

  getArticle(id: number) {
    return Http.get(apiPath`/shared/documents/article/${id}`, { reads: resourceArticleShape })
  }

  /** Used when searching for a file. */
  getArticleResources(id: number) {
    return Http.get(apiPath`/shared/documents/resources/article/${id}`, { reads: resourceArticleShape })
  }

  /** Includes all parent folders. */
  getCategoryHierarchy(id: number) {
    return Http.get(apiPath`/shared/documents/category/parent/${id}`, { reads: resourceCategoryShape })
  }

  getAllCategoriesSimple() {
    return Http.get('/shared/documents/categories/simple', { reads: list(resourceCategoryShape) })
  }

  search(text: string) {
    return Http.get(apiPath`/shared/documents/search/${text}`, { reads: foundInSpaceShape })
  }

  deleteArticle(id: number, seen?: string) {
    return Http.delete(apiPath`/shared/documents/articles/${id}`, { seen })
  }

  /** Changes the resource if it has an id, otherwise creates one. */
  postResource(resource: { id?: number }) {
    return Http.post<SharedResource>('/shared/documents/resource', { resource }, { doubles: !resource.id })
  }

  deleteResource(id: number, seen?: string) {
    return Http.delete(apiPath`/shared/documents/resource/${id}`, { seen })
  }

  deleteResourcesForArticle(id: number, seen?: string) {
    return Http.delete(apiPath`/shared/documents/resources/${id}`, { seen })
  }

  /** Counts that the reader has opened a resource. */
  saveHistory({ id }: Pick<SharedResource, 'id'>) {
    return Http.post(apiPath`/shared/documents/article/resource/history/${id}`, undefined, { mayRepeat: true })
  }

  /** Notifies the readers of a folder or binder of something new. */
  announce(kind: 'category' | 'article', id: number, announcement: Announcement) {
    return Http.post(apiPath`/shared/documents/push/${kind}/${id}`, announcement, { doubles: 'UI_MAY_BE_NOTIFIED' })
  }

  getAttachmentUrl(attachment?: FileAttachment | null) {
    return Attachment.forgeAttachmentUrl(attachment)
  }

  isSecurityLevelReadonly({ security_level }: SharedResource) {
    return Number(security_level ?? 0) === SecurityLevels.viewing
  }

  isFile({ type }: SharedResource) {
    return type === 'attachment'
  }

  /** Also true for pictures that the image viewer can't show. */
  isImage(resource: SharedResource) {
    return this.isFile(resource) && Boolean(resource.attachment?.type?.includes('image'))
  }

  getIconResource({ type, attachment }: SharedResource) {
    if (type === 'link') return 'icon-link'
    if (type === 'action') return 'icon-pencil-1'
    return Attachment.isVideoAttachment(attachment) ? 'icon-view' : 'icon-download'
  }

  /** Read from the picture on the page, if its full version has loaded there. */
  getImageSize({ attachment }: SharedResource) {
    const address = Attachment.forgeAttachmentUrl(attachment, { isFull: true })
    const image = [...document.images].find(({ src }) => address && src === new URL(address, location.href).href)
    return image?.naturalWidth ? `${image.naturalWidth} x ${image.naturalHeight}px` : 'N/A'
  }

  /**
   * Whether to offer changes on the category's page. Null means the top of the space, undefined a category that isn't
   * loaded.
   */
  canSeeAdminActionsForCategory(category?: ResourceCategory | null) {
    if (category === undefined) return false
    return Boolean(
      category?.current_user_is_category_admin || category?.parent?.current_user_is_category_admin || User.isAdmin(),
    )
  }

  canSeeAdminActionsForArticle(article?: ResourceArticle | null) {
    return Boolean(article && (article.is_owner || this.canSeeAdminActionsForCategory(article.category)))
  }
}

export const SharedDocuments = new SharedDocumentsService()
