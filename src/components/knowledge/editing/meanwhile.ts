/*
 * Merges what somebody has changed in a record into its present state, and asks them when others
 * have touched the same fields. joinChanges applies the changes once with the person's own values
 * and collects the clashes that have a label; describe turns these into lines for an action sheet.
 * The answer decides whether that first merge stands, a second one with the others' values
 * replaces it, or nothing comes back.
 */
import { Alert } from '@/core/alert/alert'
import { escapeHtml } from '@/core/translations/expressions'
import { punctuate } from '@/core/translations/punctuation'
import { t } from '@/core/translations/translate'
import { clipText } from '@/filters/html/clip'
import { applyChanges, type Changes } from '@/services/knowledge/changes'

/** What people fill in and choose, by its label. The rest follows from it. */
const labels: Record<string, string> = {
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
  category: 'ADMIN_MENU_HELPDESK_COMMON_CATEGORY_LABEL',
  parent: 'SHARED_DOCUMENT_PARENT_CATEGORY',
  contact: 'SHARED_DOCUMENT_CONTACT',
  resource_order: 'SHARED_DOCUMENT_ARTICLE_RESOURCE_ORDER',
  position: 'SHARED_DOCUMENT_POSITION',
  type: 'BLOG_ADMIN_SETTING_ARTICLE_TYPE_LABEL',
  programmed_at: 'BLOG_ADMIN_SETTING_PUBLISH_AT_LABEL',
  color: 'BLOG_ADMIN_SETTING_COLOR_LABEL',
}
const texts = ['title', 'name', 'label', 'content', 'description', 'timeToRead', 'link']

/**
 * The space put before each tag keeps the words of neighbouring blocks apart: two adjacent
 * paragraphs 'Un' and 'deux' read 'Un deux' and not 'Undeux'.
 */
const withoutMarkup = (html: string) =>
  new DOMParser().parseFromString(html.replace(/</g, ' <'), 'text/html').body.textContent.replace(/\s+/g, ' ').trim()

/** "Contenu : Les vitrines d’hiver…", for a text of an article with its language. */
function describe([key, value]: [string, unknown]) {
  // Reversing puts the field first: 'fr/title' gives the name 'title' and the locale 'fr', while a
  // plain 'title' leaves the locale undefined.
  const [name, locale] = key.split('/').reverse()
  const label = t(labels[name]) + (locale ? ` (${locale.toUpperCase()})` : '')
  // Choices and values that aren't strings are named by their label alone.
  if (!texts.includes(name) || typeof value !== 'string') return `<b>${escapeHtml(label)}</b>`
  const text = clipText(name === 'content' ? withoutMarkup(value) : value)
  return `<b>${escapeHtml(punctuate(label, ':'))}</b> ${escapeHtml(text)}`
}

const askWhichToKeep = (theirs: [string, unknown][]) =>
  new Promise<'own' | 'theirs' | undefined>((resolve) =>
    Alert.showActionSheet({
      title: t('UI_CHANGED_MEANWHILE'),
      text: theirs.map(describe).join('<br>'),
      buttons: [
        { label: t('UI_KEEP_OWN_CHANGE'), callback: () => resolve('own') },
        { label: t('UI_KEEP_OTHER_CHANGE'), callback: () => resolve('theirs') },
      ],
      // Closing the sheet has to settle the promise too, or joinChanges would wait forever.
      cancel: () => resolve(undefined),
    }),
  )

/**
 * The record with what somebody has changed in it. Where others have changed the same meanwhile, they choose; nothing
 * comes back when they rather go on writing.
 */
export async function joinChanges<Model extends object>(now: Model, changes: Changes | null): Promise<Model | null> {
  if (!changes) return now
  const theirs: [string, unknown][] = []
  const joined = applyChanges(now, changes, (key, value, own) => {
    // A clash on a field without a label isn't shown; the own value wins there, unless the others'
    // values are chosen for the rest.
    if (labels[key.split('/').at(-1)!]) theirs.push([key, value])
    return own
  })
  const kept = theirs.length ? await askWhichToKeep(theirs) : 'own'
  if (kept === 'theirs') return applyChanges(now, changes, (_key, value) => value)
  return kept ? joined : null
}
