/*
 * Builds the names under which the fields of a knowledge record are shown, translated on each call
 * rather than at import. Category and parent also get a function that turns a stored id into the
 * name of its record, looked up in the list that the caller passes.
 */
import { t } from '@/core/translations/translate'
import type { FieldLabels } from '@/components/ui/editing/joinChanges'
import { toReadable } from '@/components/ui/editing/values'

interface Named {
  id: number | string
  name: string
}

const keys = {
  title: 'ADMIN_MENU_HELPDESK_COMMON_NAME_LABEL',
  name: 'ADMIN_MENU_HELPDESK_COMMON_NAME_LABEL',
  label: 'SHARED_DOCUMENT_RESOURCE_LABEL',
  content: 'ADMIN_MENU_HELPDESK_COMMON_CONTENT_LABEL',
  description: 'ADMIN_MENU_HELPDESK_COMMON_PARENT_DESCRIPTION_LABEL',
  timeToRead: 'ADMIN_MENU_HELPDESK_COMMON_TIME_TO_READ_LABEL',
  link: 'SHARED_DOCUMENT_LINK',
  attachment: 'SHARED_DOCUMENT_FILE',
  action: 'UI_WRITE_POST',
  media: 'SHARED_DOCUMENT_CATEGORY_MEDIA',
  thumbnail: 'BLOG_ADMIN_SETTING_THUMBNAIL_LABEL',
  contact: 'SHARED_DOCUMENT_CONTACT',
  resource_order: 'SHARED_DOCUMENT_ARTICLE_RESOURCE_ORDER',
  position: 'SHARED_DOCUMENT_POSITION',
  security_level: 'POST_SECURITY_LEVEL',
  is_for_palvoren: 'SHARED_DOCUMENT_CATEGORY_ADD_PALVOREN',
  type: 'BLOG_ADMIN_SETTING_ARTICLE_TYPE_LABEL',
  is_postdated: 'BLOG_ADMIN_SETTING_POSTDATED_LABEL',
  programmed_at: 'BLOG_ADMIN_SETTING_PUBLISH_AT_LABEL',
  isFrontPage: 'BLOG_ADMIN_SETTING_FRONTPAGE_LABEL',
  isPublic: 'BLOG_ADMIN_SETTING_PUBLIC_LABEL',
  show_navigation: 'BLOG_ADMIN_SETTING_SHOW_NAVIGATION_LABEL',
  color: 'BLOG_ADMIN_SETTING_COLOR_LABEL',
}

/** What the fields of articles, binders and folders are called; places are stored by their id. */
export function getFieldLabels(records: Named[]): FieldLabels {
  // Ids are compared as strings, so 5 and '5' find the same place. An id that isn't in the list
  // gives whatever toReadable shows for null.
  const show = (id: unknown) => records.find((place) => String(place.id) === String(id))?.name ?? toReadable(null)
  const labels = Object.fromEntries(Object.entries(keys).map(([name, key]) => [name, t(key)]))
  // The last three come after the spread because they are more than a text: slug points to title,
  // and the two places carry show.
  return {
    ...labels,
    slug: { follows: 'title' },
    category: { text: t('ADMIN_MENU_HELPDESK_COMMON_CATEGORY_LABEL'), show },
    parent: { text: t('SHARED_DOCUMENT_PARENT_CATEGORY'), show },
  }
}
