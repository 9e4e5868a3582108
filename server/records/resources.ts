import { compareTexts } from '../../src/core/compareTexts'
import type { Store } from '../store'
import type * as Wire from '../wire'
import type { Files } from './files'
import type { Organisation } from './organisation'
import { type People, type Person, hasRole } from './people'
import { TextIndex } from './textIndex'
import type { Workspaces } from './workspaces'

/** If a part of the space has no user groups, those of the part around it count. */
interface Targeted {
  id: number
  unitIds: number[]
}

export interface StoredCategory extends Targeted {
  name: string
  description: string | null
  /** Its name in the icon set. */
  icon: string | null
  mediaId: number | null
  position: number
  parentId: number | null
  contactId: number | null
  ownerId: number | null
  adminIds: number[]
  is_for_palvoren: boolean
}

export interface StoredArticle extends Targeted {
  title: string
  /** HTML. */
  content: string | null
  categoryId: number
  contactId: number | null
  ownerIds: number[]
  mediaId: number | null
  position: number
  resource_order: Wire.ResourceOrder | null
}

export interface StoredResource extends Targeted {
  articleId: number
  type: NonNullable<Wire.SharedResource['type']>
  label: string
  position: number
  attachmentId: number | null
  link: string | null
  action: { workspaceId?: number; categoryId?: number } | null
  security_level: Wire.SecurityLevel
  created_at: string
  updated_at: string | null
}

/** A person has opened a resource. */
interface Consultation {
  id: number
  resourceId: number
  personId: number
  at: string
}

interface Shared {
  store: Store
  people: People
  files: Files
  organisation: Organisation
  workspaces: Workspaces
}

const latestCount = 5
const mostFound = 200
const byPosition = (one: { position: number; id: number }, other: { position: number; id: number }) =>
  one.position - other.position || one.id - other.id
const byLabel = (one: StoredResource, other: StoredResource) => compareTexts(one.label, other.label)

/** The resources space: folders, the binders in them, and the resources of each binder. */
export class SharedDocuments {
  private readonly store: Store
  private readonly people: People
  private readonly files: Files
  private readonly organisation: Organisation
  private readonly workspaces: Workspaces

  readonly childrenOf: (parentId: number | null) => StoredCategory[]
  readonly articlesIn: (categoryId: number) => StoredArticle[]
  private readonly resourcesIn: (articleId: number) => StoredResource[]
  private readonly resourcesWith: (attachmentId: number | null) => StoredResource[]
  private readonly consultationsOf: (resourceId: number) => Consultation[]
  private readonly indexes

  constructor({ store, people, files, organisation, workspaces }: Shared) {
    this.store = store
    this.people = people
    this.files = files
    this.organisation = organisation
    this.workspaces = workspaces
    this.childrenOf = this.categories.groupedBy(({ parentId }) => parentId)
    this.articlesIn = this.articles.groupedBy(({ categoryId }) => categoryId)
    this.resourcesIn = this.resources.groupedBy(({ articleId }) => articleId)
    this.resourcesWith = this.resources.groupedBy(({ attachmentId }) => attachmentId)
    this.consultationsOf = this.consultations.groupedBy(({ resourceId }) => resourceId)
    this.indexes = {
      categories: new TextIndex(this.categories, ({ name, description }) => ({ title: name, text: description ?? '' })),
      articles: new TextIndex(this.articles, ({ title }) => ({ title })),
      resources: new TextIndex(this.resources, ({ label, attachmentId }) => ({
        title: label,
        files: files.attachments.get(attachmentId)?.name ?? '',
      })),
    }

    const categoriesWith = this.categories.groupedBy(({ mediaId }) => mediaId)
    const articlesWith = this.articles.groupedBy(({ mediaId }) => mediaId)
    files.allow((attachment, person) => {
      if (!person) return false
      return (
        this.resourcesWith(attachment.id).some((resource) => this.mayReadResource(resource, person)) ||
        categoriesWith(attachment.id).some((category) => this.mayReadCategory(category, person)) ||
        articlesWith(attachment.id).some((article) => this.mayReadArticle(article, person))
      )
    })
    files.protect(({ id }) => this.resourcesWith(id)[0]?.security_level)
  }

  get categories() {
    return this.store.collection<StoredCategory>('resource_categories')
  }
  get articles() {
    return this.store.collection<StoredArticle>('resource_articles')
  }
  get resources() {
    return this.store.collection<StoredResource>('shared_resources')
  }
  get consultations() {
    return this.store.collection<Consultation>('resource_consultations')
  }

  /** The resources of a binder, in the order chosen by its editors. */
  resourcesOf({ id, resource_order }: StoredArticle) {
    const sorted = [...this.resourcesIn(id)].sort(resource_order?.startsWith('alpha') ? byLabel : byPosition)
    return resource_order?.endsWith('desc') ? sorted.reverse() : sorted
  }

  // Who may do what

  /**
   * Administrators of a folder can also manage its direct subfolders. At the top level, only the platform's
   * administrators can.
   */
  mayManage(category: StoredCategory | null | undefined, person: Person): boolean {
    return (
      hasRole(person, 'ROLE_ADMIN', 'ROLE_SUPER_ADMIN') ||
      this.isAdminOf(category, person) ||
      this.isAdminOf(this.categories.get(category?.parentId), person)
    )
  }
  mayEditArticle({ ownerIds, categoryId }: StoredArticle, person: Person) {
    return ownerIds.includes(person.id) || this.mayManage(this.categories.get(categoryId), person)
  }

  /** Binders also go with a folder that is deleted: whoever manages one learns of all that lies in it. */
  mayRemoveArticle(article: StoredArticle, person: Person) {
    const around = this.chainOf(this.categories.get(article.categoryId))
    return this.mayEditArticle(article, person) || around.some((folder) => this.mayManage(folder, person))
  }

  mayReadCategory(category: StoredCategory, person: Person): boolean {
    return this.mayManage(category, person) || isMeantFor(person, this.unitsOfCategory(category))
  }
  mayReadArticle(article: StoredArticle, person: Person): boolean {
    return this.mayEditArticle(article, person) || isMeantFor(person, this.unitsOfArticle(article))
  }
  mayReadResource(resource: StoredResource, person: Person): boolean {
    const article = this.articles.get(resource.articleId)
    return Boolean(article && this.toReadTest(article, person)(resource))
  }

  /** Returns a test for the resources of a binder. It checks the person's rights on the binder only once. */
  private toReadTest(article: StoredArticle, person: Person) {
    const mayReadAll = this.mayEditArticle(article, person)
    const isMeant = isMeantFor(person, this.unitsOfArticle(article))
    return ({ unitIds }: StoredResource) => mayReadAll || (unitIds.length ? isMeantFor(person, unitIds) : isMeant)
  }

  private isAdminOf(category: StoredCategory | null | undefined, person: Person) {
    return Boolean(category?.adminIds.includes(person.id) || category?.ownerId === person.id)
  }
  private unitsOfCategory(category: StoredCategory): number[] {
    return this.chainOf(category).find(({ unitIds }) => unitIds.length)?.unitIds ?? []
  }
  private unitsOfArticle({ unitIds, categoryId }: StoredArticle): number[] {
    const category = this.categories.get(categoryId)
    return unitIds.length || !category ? unitIds : this.unitsOfCategory(category)
  }

  /** The folder and all its parents, up to the top. */
  chainOf(category: StoredCategory | undefined): StoredCategory[] {
    const chain: StoredCategory[] = []
    for (let each = category; each && !chain.includes(each); each = this.categories.get(each.parentId)) chain.push(each)
    return chain
  }

  // What the client gets

  /** A folder with its parents, and short records of its content. */
  category(category: StoredCategory, person: Person) {
    return {
      ...this.categorySummary(category, person),
      simple_data: false,
      children: this.childrenFor(category.id, person),
      articles: this.articlesFor(category, person),
      owner: category.ownerId ? this.people.ref(category.ownerId) : null,
      organizational_units: this.units(category.unitIds),
      shared_document_category_admins_users: category.adminIds.map((id) => this.people.ref(id)),
      parent: this.parents(category, person),
    } satisfies Wire.ResourceCategory
  }

  childrenFor(parentId: number | null, person: Person) {
    return this.readableIn(parentId, person).map((child) => this.categorySummary(child, person))
  }

  /** The folders that help with recommendations, wherever they lie. */
  forSponsorship(person: Person) {
    return this.categories
      .filter((category) => category.is_for_palvoren && this.mayReadCategory(category, person))
      .map((category) => ({ ...this.categorySummary(category, person), parent: this.parents(category, person) }))
  }

  /** The parents of a folder, each within the next. */
  parents({ parentId }: StoredCategory, person: Person): Wire.ResourceCategory | null {
    return this.chainOf(this.categories.get(parentId)).reduceRight<Wire.ResourceCategory | null>((parent, around) => {
      const { id, name, is_for_palvoren } = around
      return { id, name, is_for_palvoren, current_user_is_category_admin: this.isAdminOf(around, person), parent }
    }, null)
  }

  private categorySummary(category: StoredCategory, person: Person) {
    const { id, name, description, icon, position, is_for_palvoren, contactId } = category
    const children = this.readableIn(id, person)
    const articles = this.readableArticles(id, person)
    return {
      id,
      name,
      description,
      icon,
      position,
      is_for_palvoren,
      media: this.file(category.mediaId),
      contact: contactId ? this.people.ref(contactId) : null,
      children: children.map((child) => ({ id: child.id, name: child.name })),
      articles: articles.map((article) => ({ id: article.id, title: article.title })),
      children_number: children.length + articles.length,
      organizational_units_names: this.unitNames(category.unitIds),
      latest_resources: this.latest(articles, person),
      current_user_is_category_admin: this.isAdminOf(category, person),
      simple_data: true,
    } satisfies Wire.ResourceCategory
  }

  private articlesFor({ id }: StoredCategory, person: Person) {
    return this.readableArticles(id, person).map((article) => this.articleSummary(article, person))
  }

  articleSummary(article: StoredArticle, person: Person) {
    const { id, title, position, contactId, unitIds } = article
    return {
      id,
      title,
      position,
      contact: contactId ? this.people.ref(contactId) : null,
      organizational_units_names: this.unitNames(unitIds),
      resources_count: this.readableResources(article, person).length,
      simple_data: true,
    } satisfies Wire.ResourceArticle
  }

  article(article: StoredArticle, person: Person) {
    const { content, resource_order, ownerIds, unitIds, mediaId } = article
    const category = this.categories.get(article.categoryId)
    return {
      ...this.articleSummary(article, person),
      content,
      resource_order,
      simple_data: false,
      media: this.file(mediaId),
      owners: ownerIds.map((id) => this.people.ref(id)),
      is_owner: ownerIds.includes(person.id),
      organizational_units: this.units(unitIds),
      resources: this.readableResources(article, person).map((resource) => this.resource(resource, person)),
      ...(category && {
        category: {
          id: category.id,
          name: category.name,
          is_for_palvoren: category.is_for_palvoren,
          organizational_units: this.units(category.unitIds),
          current_user_is_category_admin: this.isAdminOf(category, person),
          parent: this.parents(category, person),
        },
      }),
    } satisfies Wire.ResourceArticle
  }

  resource(resource: StoredResource, person: Person) {
    const { id, articleId, type, label, position, link, security_level, created_at, updated_at, unitIds } = resource
    const article = this.articles.get(articleId)
    const workspace = this.workspaces.all.get(resource.action?.workspaceId)
    const category = this.workspaces.categories.get(resource.action?.categoryId)
    return {
      id,
      type,
      label,
      position,
      link,
      security_level,
      created_at,
      updated_at,
      attachment: this.file(resource.attachmentId),
      action:
        type === 'action'
          ? {
              ...(workspace && {
                workspace: {
                  id: workspace.id,
                  name: workspace.name,
                  category: this.workspaces.category(this.workspaces.categories.get(workspace.categoryId)!),
                },
              }),
              ...(category && { category: { id: category.id, name: category.name } }),
            }
          : null,
      organizational_units: this.units(unitIds),
      organizational_units_names: this.unitNames(unitIds),
      article_id: articleId,
      category_id: article?.categoryId,
      ...(article && this.mayEditArticle(article, person) && { count: this.consultationsOf(id).length }),
    } satisfies Wire.SharedResource
  }

  /** The best matches first, only those that the person can read. */
  search(text: string, person: Person) {
    const { categories, articles, resources } = this.indexes
    return {
      categories: categories.find(text).flatMap((id) => {
        const found = this.categories.get(id)
        return found && this.mayReadCategory(found, person) ? [found] : []
      }),
      articles: articles.find(text).flatMap((id) => {
        const found = this.articles.get(id)
        return found && this.mayReadArticle(found, person) ? [found] : []
      }),
      resources: resources.find(text).flatMap((id) => {
        const found = this.resources.get(id)
        return found && this.mayReadResource(found, person) ? [found] : []
      }),
    }
  }

  /** The results for a list without pages. */
  searchAll(text: string, person: Person) {
    const found = this.search(text, person)
    return {
      categories: found.categories.slice(0, mostFound).map((each) => this.categorySummary(each, person)),
      articles: found.articles.slice(0, mostFound).map((each) => this.articleSummary(each, person)),
      resources: found.resources.slice(0, mostFound).map((each) => this.resource(each, person)),
    }
  }

  // Changes

  removeCategory(category: StoredCategory) {
    for (const child of this.childrenOf(category.id)) this.removeCategory(child)
    for (const article of this.articlesIn(category.id)) this.removeArticle(article)
    this.categories.remove(category.id)
    this.removeFile(category.mediaId)
  }
  removeArticle(article: StoredArticle) {
    this.removeResources(article)
    this.removeFile(article.mediaId)
    this.articles.remove(article.id)
  }
  removeResources({ id }: StoredArticle) {
    for (const resource of this.resourcesIn(id)) this.removeResource(resource)
  }
  removeResource({ id, attachmentId }: StoredResource) {
    this.removeFile(attachmentId) // first, as its security level is that of the resource
    this.resources.remove(id)
  }

  private removeFile(id: number | null) {
    if (id) this.files.removeAll([id])
  }

  // Parts of the records

  private readableIn(parentId: number | null, person: Person) {
    return this.childrenOf(parentId)
      .filter((category) => this.mayReadCategory(category, person))
      .sort(byPosition)
  }
  private readableArticles(categoryId: number, person: Person) {
    return this.articlesIn(categoryId)
      .filter((article) => this.mayReadArticle(article, person))
      .sort(byPosition)
  }
  readableResources(article: StoredArticle, person: Person) {
    return this.resourcesOf(article).filter(this.toReadTest(article, person))
  }
  private latest(articles: StoredArticle[], person: Person) {
    return articles
      .flatMap((article) => this.resourcesIn(article.id).filter(this.toReadTest(article, person)))
      .sort((one, other) => (one.created_at < other.created_at ? 1 : -1))
      .slice(0, latestCount)
      .map((resource) => this.resource(resource, person))
  }
  private file(id: number | null) {
    return id ? (this.files.records([id])[0] ?? null) : null
  }
  private units(ids: number[]) {
    return ids.flatMap((id) => {
      const unit = this.organisation.units.get(id)
      return unit ? [{ id, name: unit.name }] : []
    })
  }
  private unitNames(ids: number[]) {
    return this.units(ids)
      .map(({ name }) => name)
      .join(', ')
  }
}

const isMeantFor = ({ organizational_units }: Person, unitIds: number[]) =>
  !unitIds.length || organizational_units.some(({ id }) => unitIds.includes(id))
