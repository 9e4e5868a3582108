import { compareTexts } from '@/core/compareTexts'
import { list, records } from '@/core/answerShapes'
import { loadIconSet } from '@/assets/icons'
import { apiPath, Http } from '@/core/http'
import { sendFresh } from '@/core/sending/writes'
import { byPosition } from '@/services/byPosition'
import type { FileAttachment } from '@/services/files/attachment/records'
import type { UploadedFile } from '@/services/files/uploads/records'
import {
  resourceCategoryShape,
  type ResourceAction,
  type ResourceArticle,
  type ResourceCategory,
  type SharedResource,
} from './records'

/** In the form, groups and the parent are ids as text, because the choice fields need that. */
type Edited<Model> = Omit<Model, 'id' | 'organizational_units'> & { id?: number; organizational_units: string[] }

export interface CategoryModel extends Omit<Edited<ResourceCategory>, 'name' | 'parent' | 'icon'> {
  name: string | null
  parent: string | null
  icon?: unknown
}
export interface ResourceEntry extends Omit<Edited<SharedResource>, 'label' | 'type' | 'position'> {
  label?: string | null
  type: SharedResource['type'] | null
  position?: number | null
  /** Whether its fields can be edited. */
  edit?: boolean
}
export interface ArticleModel extends Omit<Edited<ResourceArticle>, 'title' | 'category'> {
  title: string | null
  category: string | null
  /** The resources as loaded. The server compares them with the entries to find removed ones. */
  resources?: SharedResource[]
  shared_document_article_resources: ResourceEntry[]
}
export interface ResourceModel extends ResourceEntry {
  media: FileAttachment | null
  articleId?: number | null
  article?: ResourceArticle
}

type Unit = { id: number | string } | number | string
export const toUnitIds = (units?: Unit[] | null) =>
  (units ?? []).map((unit) => String(typeof unit === 'object' ? unit.id : unit))

/** Adds the groups of the surrounding folder or binder. */
export const addUnits = (own: string[], around?: Unit[] | null) => [...new Set([...own, ...toUnitIds(around)])]

export const isSet = (value?: object | null) => Boolean(value && Object.keys(value).length)

/** A new folder gets the managers and groups of its parent. */
export function toCategoryModel(category?: ResourceCategory | null, parent?: ResourceCategory | null): CategoryModel {
  const { organizational_units: units, parent: ownParent, ...rest } = category ?? {}
  const own = toUnitIds(units)
  return {
    icon: null,
    position: 0,
    description: null,
    contact: null,
    owner: null,
    shared_document_category_admins_users: parent?.shared_document_category_admins_users ?? [],
    ...rest,
    name: category?.name ?? null,
    parent: ownParent ? String(ownParent.id) : parent ? String(parent.id) : null,
    organizational_units: own.length ? own : toUnitIds(parent?.organizational_units),
  }
}

export function toArticleModel(article?: ResourceArticle | null, category?: ResourceCategory | null): ArticleModel {
  const { category: own, organizational_units: units, ...rest } = article ?? {}
  const holder = own ?? category
  const entries = (article?.resources ?? []).map((resource) => ({
    ...resource,
    organizational_units: toUnitIds(resource.organizational_units),
  }))
  return {
    content: null,
    position: 0,
    contact: null,
    owners: [],
    media: null,
    ...rest,
    title: article?.title ?? null,
    category: holder ? String(holder.id) : null,
    organizational_units: toUnitIds(units),
    shared_document_article_resources: (entries as ResourceEntry[]).sort(byPosition),
  }
}

/** A new resource at the end of a binder, for the binder's groups. */
export const createEntry = ({ organizational_units, shared_document_article_resources: entries }: ArticleModel) => {
  const position = Math.max(0, ...entries.map((entry) => Number(entry.position) || 0)) + 1
  const units = [...organizational_units]
  return {
    type: null,
    attachment: null,
    link: null,
    action: {},
    organizational_units: units,
    position,
  } as ResourceEntry
}

/** The groups of the binder, or if it has none, of its folder. They also see its resources. */
export const getUnitsAround = ({ organizational_units: own, category }: ResourceArticle) =>
  own?.length ? own : category?.organizational_units

/** A stored resource keeps its own groups. Those around it count where it has none, as for its readers. */
export function toResourceModel(article: ResourceArticle, resource?: SharedResource | null): ResourceModel {
  const own = toUnitIds(resource?.organizational_units)
  return {
    link: null,
    position: 0,
    label: null,
    action: {},
    ...resource,
    type: resource?.type ?? null,
    media: resource?.attachment ?? null,
    articleId: resource?.article_id ?? article.id,
    article,
    organizational_units: own.length ? own : toUnitIds(getUnitsAround(article)),
  }
}

const leadsSomewhere = (action?: ResourceAction | null) => Boolean(action?.workspace || action?.category)

/** Whether there is what its type asks for: a file, an address, or a place to write in. */
function hasValue(
  { type, link, action }: Pick<ResourceEntry | ResourceModel, 'type' | 'link' | 'action'>,
  file?: FileAttachment | null,
) {
  if (type === 'attachment') return isSet(file)
  return type === 'link' ? Boolean(link?.trim()) : leadsSomewhere(action)
}

const lackedValues = { attachment: 'UI_ADD_FILE_FIRST', link: 'UI_FILL_IN', action: 'UI_MAKE_CHOICE' }

/** What a resource still needs, by field: also a group that can see it. */
export function findMissingOfResource(resource: ResourceModel) {
  const { label, type, position, media, organizational_units: units } = resource
  return {
    label: !label?.trim() && 'UI_FILL_IN',
    type: !type && 'UI_MAKE_CHOICE',
    value: type && !hasValue(resource, media) && lackedValues[type],
    organizational_units: !units.length && 'SHARED_DOCUMENT_SELECT_AT_LEAST_ONE_OU',
    position: (position ?? null) === null && 'UI_FILL_IN',
  }
}

/** What a binder still needs, by field; that of its resources with their place: "0.label". */
export function findMissingOfBinder(binder: ArticleModel) {
  const { title, category, organizational_units: units, shared_document_article_resources: entries = [] } = binder
  const ofEntries = entries.flatMap((entry, index) => {
    const { label, type } = entry
    const isWritten = !entry.id || entry.edit
    return [
      // Whoever has typed a name and taken it out again wants none.
      [`${index}.label`, (label ?? null) === null && 'SHARED_DOCUMENT_ARTICLE_NO_LABEL_RESOURCES'],
      [`${index}.type`, !type && 'UI_MAKE_CHOICE'],
      [`${index}.value`, isWritten && type && !hasValue(entry, entry.attachment) && lackedValues[type]],
    ]
  })
  return {
    title: !title?.trim() && 'UI_FILL_IN',
    organizational_units: !units.length && 'SHARED_DOCUMENT_SELECT_AT_LEAST_ONE_OU',
    category: !category && 'ADMIN_MENU_HELPDESK_COMMON_ARTICLE_NO_CATEGORY_ERROR',
    ...(Object.fromEntries(ofEntries) as Record<string, string | false>),
  }
}

/** The resources in the binder's order: by default the highest position first. Returns a new list. */
export function sortEntries({ shared_document_article_resources: entries, resource_order: order }: ArticleModel) {
  const isByName = order?.startsWith('alpha')
  const sorted = [...entries].sort((one, other) =>
    isByName ? compareTexts(one.label ?? '', other.label ?? '') : byPosition(one, other),
  )
  return order?.endsWith('asc') ? sorted : sorted.reverse()
}

/** A folder and everything within it: the folder can't be moved there. */
export function findWithin(categories: ResourceCategory[], id?: number) {
  const within = new Set(id === undefined ? [] : [String(id)])
  for (let size = -1; size !== within.size;) {
    size = within.size
    for (const { id: each, parent } of categories) if (parent && within.has(String(parent.id))) within.add(String(each))
  }
  return within
}

/** The result for one file of an imported ZIP. */
export interface ImportResult {
  name?: string
  error?: string
  resource?: { file_name: string; article_name: string }
}

async function findIcon(name: string) {
  const icons = await loadIconSet().then(
    (set) => set.icons,
    () => [],
  )
  return icons.find(({ properties }) => properties.name === name)
}

/** Requests that change the resources space. */
class ResourceEditingService {
  /** All folders, with their managers and groups. */
  getAllCategories(articleId?: number) {
    return Http.get('/all/shared/documents/categories', { params: { articleId }, reads: list(resourceCategoryShape) })
  }

  /** The server expects the whole entry of the icon set. An unknown icon name is sent as it is. */
  async saveCategory(category: CategoryModel) {
    const { icon: stored } = category
    const icon = typeof stored === 'string' ? ((await findIcon(stored)) ?? stored) : stored
    const send = () =>
      Http.post('/shared/documents/categories', { category: { ...category, icon } }, { doubles: !category.id })
    return category.id ? sendFresh(send) : send()
  }

  saveArticle(article: ArticleModel) {
    return Http.post('/shared/documents/articles', { article }, { doubles: !article.id })
  }

  importZip(file: UploadedFile, categoryId: number, articleId?: number) {
    const body = { file: { ...file, articleId } }
    return Http.post<ImportResult[]>(apiPath`/shared/documents/resources/${categoryId}`, body, {
      reads: records,
      doubles: true,
    })
  }

  addFiles(files: UploadedFile[], articleId: number) {
    return Http.post(apiPath`/shared/documents/multiple/resources/${articleId}`, { files }, { doubles: true })
  }
}

export const ResourceEditing = new ResourceEditingService()
