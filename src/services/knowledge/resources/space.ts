import { t } from '@/core/translations/translate'
import { byPosition } from '@/services/byPosition'
import { Attachment } from '@/services/files/attachment/attachment'
import type { ResourceArticle, ResourceCategory, SharedResource } from './records'

const shownLatest = 5

export const inOrder = <Entry extends { position?: number }>(entries?: Entry[] | null) =>
  [...(entries ?? [])].sort(byPosition)

/** The folders from the top of the space down to this one. */
export function getWay(category?: ResourceCategory | null) {
  const way: ResourceCategory[] = []
  // Faulty data may have a folder among its own parents.
  for (let each = category; each && !way.some(({ id }) => id === each!.id); each = each.parent) way.unshift(each)
  return way
}

export const hasPalvoren = (category: ResourceCategory) => getWay(category).some((each) => each.is_for_palvoren)

/** The folder's latest resources, or if it has none, those of its subfolders. */
export function getLatestResources(category?: ResourceCategory | null): SharedResource[] {
  if (category?.latest_resources?.length) return category.latest_resources
  return (category?.children ?? [])
    .flatMap(({ latest_resources = [] }) => latest_resources ?? [])
    .sort((one, other) => (other.created_at ?? '').localeCompare(one.created_at ?? ''))
    .slice(0, shownLatest)
}

/** A text such as "2 folders, 5 documents". */
export function countContents({ children, articles }: ResourceCategory) {
  const counts = [
    [children?.length, 'SHARED_DOCUMENT_CATEGORIES'],
    [articles?.length, 'SHARED_DOCUMENT_ARTICLES'],
  ] as const
  return counts.flatMap(([count, key]) => (count ? `${count} ${t(key)}` : [])).join(', ')
}

export function getArticleLinkLabel({ resources_count }: ResourceArticle) {
  const count = Number(resources_count ?? 0)
  if (count > 1) return t('SEE_X_SHARED_DOCUMENT_RESOURCES', { count_documents: count })
  return t(count ? 'SEE_RESOURCE' : 'SHARED_DOCUMENT_RESOURCE_PREVIEW_LABEL')
}

export function getLabelButton({ type, attachment }: SharedResource) {
  if (type === 'link') return t('SHARED_DOCUMENT_RESOURCE_LINK_LABEL')
  if (type === 'action') return t('SHARED_DOCUMENT_RESOURCE_POST_LABEL')
  const isShown = Attachment.isImageAttachment(attachment)
  return t(`SHARED_DOCUMENT_RESOURCE_${isShown ? 'PREVIEW' : 'DOWNLOAD'}_LABEL`)
}

/** A text of this length, tags included, fills the whole width. */
const longText = 500
export const isShortArticle = ({ content }: ResourceArticle) => (content?.length ?? 0) < longText
