/*
 * Prepares help articles, home screens and their categories for editing in the back office, checks
 * their contents and exchanges them with the server. toArticleForm and toCategoryForm turn a
 * loaded record into form values, with references as id text, while createArticle and
 * createHomescreen build the same form without an id. That missing id later decides how a save is
 * sent. A home screen is an article with is_homescreen set, so both share the form, the content
 * checks and saveArticle.
 */
import { list, mapById, number, shape } from '@/core/answerShapes'
import { Config } from '@/core/config/config'
import { apiPath, Http } from '@/core/http'
import { toMoment } from '@/core/moments'
import { User } from '@/core/user/user'
import { sendFresh } from '@/core/sending/writes'
import { isEmptyHtml } from '@/core/html'
import { fileShape, type FileAttachment } from '@/services/files/attachment/records'
import {
  audienceTargetingShape,
  createAudience,
  toAudience,
  completeAudience,
  type AudienceTargeting,
} from '@/services/workspaces/audience'
import { helpdeskCategoryShape, type HelpdeskCategory } from './records'

/** An article's content in one language. */
interface LanguageContent {
  name: string | null
  content: string | null
  attachments: FileAttachment[]
}

type Contents = Record<string, LanguageContent>

/** An article in the back office. In its form, the category is an id as text. */
export interface AdminArticle extends AudienceTargeting {
  id?: number
  category?: HelpdeskCategory | string | null
  contents: Contents
  position?: number | null

  is_homescreen?: boolean
  homescreen_position?: number | null
  visibility?: 'both' | 'web' | 'mobile'
  isFirstConnectionHomescreen?: boolean
  startsAt?: string | Date | null
  endsAt?: string | Date | null
  helpdeskArticleRead?: unknown[]
}

export const adminArticleShape = shape<AdminArticle>(
  { contents: mapById(shape({ attachments: list(fileShape) })), position: number, homescreen_position: number },
  audienceTargetingShape,
)

export interface AdminCategory {
  id?: number
  name: Record<string, string>
  position: number | null
  parent?: HelpdeskCategory | string | null
}

/**
 * A record gives its id as text, text passes through and undefined becomes null. Converting twice
 * is therefore harmless: { id: 7 } gives '7', and '7' stays '7'.
 */
const toIdText = (ref?: { id: number } | string | null) =>
  typeof ref === 'object' && ref ? String(ref.id) : (ref ?? null)
/**
 * A function rather than a constant, so that each language gets its own attachments array. With a
 * shared one, a file pushed in one language would appear in the others.
 */
const emptyContent = (): LanguageContent => ({ name: null, content: null, attachments: [] })

/** Adds empty contents for the platform's languages. Contents in other languages are kept. */
const fillContents = (contents: Contents | null | undefined, codes: string[]): Contents => ({
  ...Object.fromEntries(codes.map((code) => [code, emptyContent()])),
  ...Object.fromEntries(Object.entries(contents ?? {}).filter(([, content]) => content)),
})

export const createArticle = (codes: string[]): AdminArticle => ({
  category: null,
  contents: fillContents({}, codes),
  position: 0,
  ...createAudience(),
})
export const createHomescreen = (codes: string[]): AdminArticle => ({
  ...createArticle(codes),
  is_homescreen: true,
  homescreen_position: 0,
  visibility: 'both',
})
/**
 * Later spreads win, so the audience and the two converted fields replace those of the article.
 * With codes fr and de, contents of { fr: null, en: text } become empty fr, empty de and the given
 * en, because null entries are dropped before they can overwrite the empty ones.
 */
export const toArticleForm = (article: AdminArticle, codes: string[]): AdminArticle => ({
  ...article,
  ...toAudience(article),
  category: toIdText(article.category),
  contents: fillContents(article.contents, codes),
})
export const toCategoryForm = (category: AdminCategory): AdminCategory => ({
  ...category,
  name: { ...category.name }, // some servers send an empty map as a list, which would lose the names
  parent: toIdText(category.parent),
})

/** One language with a name and a text is enough to save. */
export const hasCompleteContent = (contents: Contents) =>
  Object.values(contents).some(({ name, content }) => name?.trim() && !isEmptyHtml(content))

/**
 * Counted in characters of the whole HTML of one language, not per picture. Two languages of
 * 3,000,000 each pass, and a longer text without a picture passes too.
 */
const longestPicture = 5_000_000
/** Pictures are part of the text, so every reader would have to load large ones. */
export const isImageToBig = (contents: Contents) =>
  Object.values(contents).some(({ content }) => /<img[^<>]+src/.test(content ?? '') && content!.length > longestPicture)

/**
 * Cuts to the start of the hour, so 14:45:30 becomes 14:00:00. An empty date is returned as it is,
 * which keeps null distinct from undefined.
 */
const toHour = (date: AdminArticle['startsAt']) =>
  date ? toMoment(date).startOf('hour').format('YYYY-MM-DD HH:mm:ss') : date

const inReadersLanguage = () => User.getUserObject()?.lang || Config.language || 'fr'

export const HelpdeskAdministration = {
  getCategories: () => Http.get('/all/helpdesk/categories', { reads: list(helpdeskCategoryShape) }),
  getArticles: () => Http.get('/all/helpdesk/articles', { reads: list(adminArticleShape) }),
  getHomescreens: () => Http.get('/all/helpdesk/homescreen/articles', { reads: list(adminArticleShape) }),

  saveCategory: (category: AdminCategory) =>
    Http.post<AdminCategory>('/helpdesks/categories', { category }, { doubles: !category.id }),
  saveArticle: async (article: AdminArticle) => {
    // These are spread last into the body, so the cut hours replace the dates that
    // completeAudience returns. For other articles the empty object overrides nothing.
    const dates = article.is_homescreen ? { startsAt: toHour(article.startsAt), endsAt: toHour(article.endsAt) } : {}
    const body = { article: { ...(await completeAudience(article)), ...dates } }
    const send = () => Http.post<AdminArticle>('/helpdesks/articles', body, { doubles: !article.id })
    return article.id ? sendFresh(send) : send()
  },
  deleteArticle: ({ id }: AdminArticle, seen?: string) => Http.delete(apiPath`/helpdesk/article/${id}`, { seen }),
  downloadStats: ({ id }: AdminArticle) => Config.openUrl(`${Config.apiUrl}/helpdesk/homescreen/articles/stats/${id}`),

  /** In the administrator's language, or else in any other. */
  nameOf: (record?: { name?: Record<string, string> } | null) =>
    record?.name?.[inReadersLanguage()] || Object.values(record?.name ?? {}).find(Boolean) || '',
  titleOf: ({ contents }: AdminArticle) =>
    contents?.[inReadersLanguage()]?.name || Object.values(contents ?? {}).find(({ name }) => name)?.name || '',
}
