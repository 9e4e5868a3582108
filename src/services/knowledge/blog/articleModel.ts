import { toMoment } from '@/core/moments'
import { copyRecord } from '@/services/copyRecord'
import type { FileAttachment } from '@/services/files/attachment/records'
import type { OrganizationalUnit } from '@/services/people/organisation/records'
import { Blog } from './blog'
import type { BlogArticle, BlogArticleContent, BlogCategory } from './records'

type Choice = 'true' | 'false'
type Changed = 'id' | 'category' | 'contents' | 'isFrontPage' | 'isPublic' | 'programmed_at'

/** An article in one language while it is written. */
export interface ArticleVersion extends Omit<BlogArticleContent, 'title' | 'slug' | 'content' | 'timeToRead'> {
  title: string | null
  slug: string | null
  content: string | null
  /** As typed. */
  timeToRead: string | null
  attachments: FileAttachment[]
  pdfs: FileAttachment[]
}

/** An article as the editor's form uses it. */
export interface ArticleModel extends Omit<BlogArticle, Changed> {
  /** New articles have none. */
  id?: number
  /** The id of the category. */
  category: string | null
  /** By language code, in the order of the tabs. */
  contents: Record<string, ArticleVersion>
  isFrontPage: Choice
  isPublic: Choice
  /** It is published automatically at `programmed_at`. */
  is_postdated?: boolean
  programmed_at?: Date | string | null
  organizationalUnits: OrganizationalUnit[]
  gallery_attachments: FileAttachment[]
  attachmentsToDelete: number[]
}

const getArticleContentModel = (locale: string): ArticleVersion => ({
  locale,
  title: null,
  slug: null,
  excerpt: null,
  content: null,
  thumbnail: null,
  backgroundFrontPage: null,
  timeToRead: null,
  attachments: [],
  pdfs: [],
})

export const getArticleModel = (locales: string[]): ArticleModel => ({
  category: null,
  type: 'article',
  attachment: null,
  gallery_attachments: [],
  contents: Object.fromEntries(locales.map((locale) => [locale, getArticleContentModel(locale)])),
  isFrontPage: 'false',
  isPublic: 'false',
  show_navigation: true,
  organizationalUnits: [],
  attachmentsToDelete: [],
})

const toVersion = (content: BlogArticleContent): ArticleVersion => ({
  ...getArticleContentModel(content.locale),
  ...content,
  timeToRead: content.timeToRead ? String(content.timeToRead) : null,
})
const toChoice = (value: unknown): Choice => (value ? 'true' : 'false')

/**
 * Converts a stored article for the form. Languages without a version come last, and versions in languages that are
 * switched off are kept.
 */
export function toArticleModel(article: BlogArticle, locales: string[]): ArticleModel {
  const { category, contents = [], isFrontPage, isPublic, programmed_at, ...others } = copyRecord(article)
  const versions = contents.map((content) => [content.locale, toVersion(content)] as const)
  const missing = locales.filter((locale) => !contents.some((content) => content.locale === locale))
  const { is_postdated = article.status === 'postdated' } = others as Partial<ArticleModel>
  return {
    ...getArticleModel([]),
    ...others,
    category: category ? String(category.id) : null,
    contents: Object.fromEntries([
      ...versions,
      ...missing.map((locale) => [locale, getArticleContentModel(locale)] as const),
    ]),
    isFrontPage: toChoice(isFrontPage),
    isPublic: toChoice(isPublic),
    is_postdated,
    programmed_at: programmed_at ? toMoment(programmed_at).toDate() : null,
    attachmentsToDelete: [],
  }
}

/**
 * Lists each field of each language separately, so that two people can edit different ones without undoing each other's
 * changes.
 */
export function toFields({ contents, ...others }: ArticleModel): Record<string, unknown> {
  const fields = Object.entries(contents).flatMap(([locale, version]) =>
    Object.entries(version).map(([name, value]) => [`${locale}/${name}`, value]),
  )
  return { ...others, ...Object.fromEntries(fields) }
}

export function fromFields(fields: Record<string, unknown>): ArticleModel {
  const article: Record<string, unknown> = {}
  const contents: Record<string, Record<string, unknown>> = {}
  for (const [key, value] of Object.entries(fields)) {
    const [name, locale] = key.split('/').reverse()
    const part = locale ? (contents[locale] ??= {}) : article
    part[name] = value
  }
  return { ...article, contents } as unknown as ArticleModel
}

const withTitle = ({ contents }: ArticleModel) => Object.values(contents).filter(({ title }) => title)

/** What an article lacks, by field. Versions without a title are ignored, whatever else they contain. */
export function findMissingOfArticle(model: ArticleModel) {
  const { contents, category, status, is_postdated, programmed_at } = model
  const isUntitled = !withTitle(model).length
  const missing: Record<string, string | false> = {
    category: !category && 'ADMIN_MENU_HELPDESK_COMMON_ARTICLE_NO_CATEGORY_ERROR',
    programmed_at: status !== 'publish' && Boolean(is_postdated) && !programmed_at && 'UI_FILL_IN',
  }
  for (const [locale, { title, content }] of Object.entries(contents)) {
    missing[`contents.${locale}.title`] = isUntitled && 'UI_FILL_IN'
    missing[`contents.${locale}.content`] = Boolean(title) && !content && 'UI_FILL_IN'
  }
  return missing
}

/** Adds the groups of a category to the chosen ones. */
export function addUnits(chosen: OrganizationalUnit[], category?: BlogCategory | null) {
  const isNew = ({ id }: OrganizationalUnit) => !chosen.some((unit) => Number(unit.id) === Number(id))
  return [...chosen, ...(category?.organizationalUnits ?? []).filter(isNew)]
}

/** Finds the pictures that a text contains: by the id in their address, or in older texts by the file name. */
function findShown({ content }: HTMLTemplateElement, pictures: FileAttachment[]) {
  const images = [...content.querySelectorAll('img')]
  const isOf = (image: HTMLImageElement, { id, hard_name }: FileAttachment) =>
    (hard_name && image.alt === hard_name) || new RegExp(`/attachments/${id}(?!\\d)`).test(image.src)
  return pictures.filter((picture) => images.some((image) => isOf(image, picture)))
}

const idsOf = (versions: (ArticleVersion | BlogArticleContent)[]) =>
  versions
    .flatMap(({ attachments = [], pdfs = [], thumbnail }) => [...attachments, ...pdfs, thumbnail])
    .flatMap((file) => (file?.id ? Number(file.id) : []))

/**
 * The article as it is sent. The form's own record isn't changed, so that nothing is lost if the server refuses. A
 * picture is deleted only if no language shows it any more, since it may have been cut from one text and pasted into
 * another. `read` parses a text.
 */
export function toArticleBody(
  model: ArticleModel,
  stored: BlogArticle | null,
  read: (html: string) => HTMLTemplateElement,
) {
  const { contents, isFrontPage, isPublic, is_postdated, programmed_at, ...others } = copyRecord(model)
  const pictures = Object.values(contents).flatMap(({ attachments }) => attachments)
  const versions = withTitle(model).map((version) => {
    const content = Blog.deleteUserTokenFromImages(version.content ?? '')
    return { ...copyRecord(version), content, attachments: findShown(read(content), pictures) }
  })
  const kept = idsOf(versions)
  const known = new Set([...idsOf(stored?.contents ?? []), ...idsOf(Object.values(contents))])
  return {
    ...others,
    contents: versions,
    isFrontPage: isFrontPage === 'true',
    isPublic: isPublic === 'true',
    is_postdated,
    programmed_at: is_postdated && programmed_at ? toMoment(programmed_at).format('YYYY-MM-DD HH:mm:ss') : null,
    attachmentsToDelete: [...known].filter((id) => !kept.includes(id)),
  }
}
