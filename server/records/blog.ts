/*
 * Keeps the articles, categories and readings of the blog, decides who may read what, and builds
 * the records sent to clients. Nearly every path leads through `mayRead`: lists, downloads of
 * files and the readers who get live events. A request typically takes a list from `published` or
 * `everything`, may narrow it with `search`, and turns it into cards with `page`. Status and date
 * are worked out from the clock at each call, so nothing has to run when a scheduled article comes
 * out.
 */
import { withoutTags } from '../../src/core/html'
import type { BlogArticleStatus, BlogArticleType } from '../../src/services/knowledge/blog/records'
import { simplify } from '../../src/core/simplify'
import { decodeSigns } from '../html'
import type { Store } from '../store'
import type * as Wire from '../wire'
import type { Discussions } from './discussions'
import type { Files } from './files'
import { type Organisation, withoutAddresses } from './organisation'
import { type People, type Person, hasRole } from './people'
import type { Settings } from './settings'
import { TextIndex } from './textIndex'

/**
 * The article in one language. Files are held as ids, and `card` and `record` replace them with
 * file records.
 */
export interface ArticleContent {
  locale: string
  title: string
  slug: string
  excerpt: string | null
  content: string
  timeToRead: number | string | null
  thumbnailId: number | null
  backgroundId: number | null
  attachmentIds: number[]
  pdfIds: number[]
}

/**
 * As stored. `status` stays "postdated" even after the planned time, so use `statusOf` and
 * `dateOf` instead of reading the fields. An empty `unitIds` means that the article is for
 * everyone.
 */
export interface Article {
  id: number
  type: BlogArticleType
  status: BlogArticleStatus
  published_at: string | null
  programmed_at: string | null
  isFrontPage: boolean
  isPublic: boolean
  show_navigation: boolean
  categoryId: number
  unitIds: number[]
  contents: ArticleContent[]
  attachmentId: number | null
  galleryIds: number[]
  userId: number
}

/**
 * `parentId` is null at the top. Rights and filters look at the category and its direct parent
 * only, so they are made for two levels.
 */
export interface ArticleCategory {
  id: number
  name: Record<string, string>
  parentId: number | null
  color: string
  position: number
  unitIds: number[]
}

/** A person or visitor has opened an article. */
interface ArticleReading {
  id: number
  articleId: number
  /**
   * Null for a visitor who isn't signed in.
   */
  personId: number | null
  at: string
}

/**
 * A field that is left out doesn't filter.
 */
export interface Wanted {
  type?: string
  category?: number
}

const articlesOnPage = 9

/** The company's magazine: articles in several languages. Some are also public. */
export class Blog {
  readonly readingsOf: (articleId: number) => ArticleReading[]
  private readonly index: TextIndex<Article>

  constructor(
    private readonly store: Store,
    private readonly people: People,
    private readonly settings: Settings,
    private readonly organisation: Organisation,
    private readonly discussions: Discussions,
    private readonly files: Files,
    private readonly now: () => string,
  ) {
    this.readingsOf = this.readings.groupedBy(({ articleId }) => articleId)
    // The languages are joined, so a search finds an article by its words in any of them.
    this.index = new TextIndex(this.articles, ({ contents }) => ({
      title: contents.map(({ title }) => title).join('\n'),
      text: contents.map(({ content }) => toPlain(content)).join('\n'),
    }))
    // A file of an article can be downloaded by those who may read that article. For a file that
    // no article holds, this rule answers false.
    files.allow(({ id }, person) => {
      const article = this.articles.find((one) => filesOf(one).includes(id))
      return Boolean(article && this.mayRead(article, person))
    })
  }

  get articles() {
    return this.store.collection<Article>('blog_articles')
  }
  get categories() {
    return this.store.collection<ArticleCategory>('blog_categories')
  }
  get readings() {
    return this.store.collection<ArticleReading>('blog_readings')
  }

  isEditor(person: Person | null) {
    return hasRole(person, 'ROLE_ADMIN_BLOG')
  }
  /** Without HAS_BLOG, only editors can open the blog. */
  isOpenTo(person: Person) {
    return this.isEditor(person) || this.settings.isOn('HAS_BLOG', person)
  }

  /** A scheduled article is published automatically. */
  statusOf({ status, programmed_at }: Article): BlogArticleStatus {
    // Compares the dates as text, which needs both in the same format. Nothing is stored. A
    // postdated article without a planned time stays postdated.
    return status === 'postdated' && programmed_at && programmed_at <= this.now() ? 'publish' : status
  }
  dateOf(article: Article) {
    // A scheduled article keeps its planned time as its date, also once it is out.
    return article.status === 'postdated' ? article.programmed_at : article.published_at
  }

  /**
   * The order of the checks matters. Editors come first, since they also read drafts. Public
   * articles come before the checks of the person, so they are open to visitors and to people for
   * whom the blog is off. All others need an open blog and a matching unit, both for the article
   * and for its category. A category that no longer exists doesn't block anyone.
   */
  mayRead(article: Article, person: Person | null): boolean {
    if (person && this.isEditor(person)) return true
    if (this.statusOf(article) !== 'publish') return false
    if (article.isPublic) return true
    if (!person || !this.isOpenTo(person)) return false
    const category = this.categories.get(article.categoryId)
    return isMeantFor(article, person) && (!category || this.mayEnter(category, person))
  }
  /** People who can't see a category can't see its subcategories either. */
  private mayEnter(category: ArticleCategory, person: Person): boolean {
    const parent = this.categories.get(category.parentId)
    return isMeantFor(category, person) && (!parent || isMeantFor(parent, person))
  }

  /**
   * Ids of the enabled people who may read the article now. BlogNews sends its live events to
   * them.
   */
  readers(article: Article) {
    return this.people.all.filter((person) => person.enabled && this.mayRead(article, person)).map(({ id }) => id)
  }

  /** The published articles, newest first. Visitors only get public ones. */
  published(person: Person | null, { type, category }: Wanted = {}): Article[] {
    // The status is checked here although `mayRead` does so too, because `mayRead` lets editors
    // through for drafts as well.
    return this.articles
      .filter(
        (article) =>
          this.statusOf(article) === 'publish' &&
          (person ? this.mayRead(article, person) : article.isPublic) &&
          (!type || article.type === type) &&
          this.isIn(article, category),
      )
      .sort(this.newestFirst)
  }
  /** All articles, including drafts and scheduled ones, for editors. */
  everything(category?: number): Article[] {
    return this.articles.filter((article) => this.isIn(article, category)).sort(this.newestFirst)
  }
  /** A category holds the articles of those within it. */
  private isIn({ categoryId }: Article, category?: number | null) {
    // Without a category, every article matches. With categories 3 and 7, where 7 lies within 3,
    // an article in 7 is found under both.
    return !category || categoryId === category || this.categories.get(categoryId)?.parentId === category
  }
  /**
   * An article without a date counts as "9", which sorts after years such as "2024", so undated
   * drafts come first. Equal dates are ordered by the higher id. It is an arrow function because
   * `sort` gets it without its object.
   */
  private readonly newestFirst = (one: Article, other: Article) =>
    (this.dateOf(other) ?? '9').localeCompare(this.dateOf(one) ?? '9') || other.id - one.id

  /** The best matches first. With `exactPhrase`, the query must occur exactly as typed. */
  search(list: Article[], query: string, { onlyTitle = false, exactPhrase = false } = {}): Article[] {
    const phrase = simplify(query)
    // One language must hold the whole phrase. Both sides go through `simplify`, so "trois metres"
    // matches "trois mètres".
    const holds = ({ contents }: Article) =>
      contents.some(({ title, content }) =>
        simplify(onlyTitle ? title : `${title}\n${toPlain(content)}`).includes(phrase),
      )
    const found = this.index.find(query, onlyTitle ? { column: 'title' } : {})
    // Goes through the ids in the order of the index to keep the ranking, and drops those that
    // aren't in `list`. The index covers all articles, so the caller must pass a list that the
    // person may see.
    return found
      .flatMap((id) => list.find((article) => article.id === id) ?? [])
      .filter((one) => !exactPhrase || holds(one))
  }

  /** Other articles to read, first those of the same category. */
  suggested(article: Article, person: Person | null): Article[] {
    const others = this.published(person).filter(({ id }) => id !== article.id)
    const isNear = ({ categoryId }: Article) => categoryId === article.categoryId
    // At most four, and each part keeps newest first. With two others in the same category, two
    // from elsewhere fill the rest.
    return [...others.filter(isNear), ...others.filter((one) => !isNear(one))].slice(0, 4)
  }

  categoriesFor(person: Person | null): ArticleCategory[] {
    const open = this.categories.filter((category) => {
      if (person) return this.isEditor(person) || this.mayEnter(category, person)
      // Visitors belong to no unit, so they get the categories in which a public article is out.
      // One in a subcategory counts for the parent too.
      return this.published(null, { category: category.id }).length > 0
    })
    return open.sort((one, other) => one.position - other.position || one.id - other.id)
  }

  categoryRecord({ parentId, unitIds, ...category }: ArticleCategory): Wire.BlogCategory {
    // Climbs to the top by calling itself, so a category must never be its own ancestor.
    const parent = this.categories.get(parentId)
    return {
      ...category,
      parent: parent ? this.categoryRecord(parent) : null,
      organizationalUnits: this.units(unitIds),
    }
  }
  private units(ids: number[]) {
    // Ids of units that no longer exist are left out.
    return ids.flatMap((id) => this.organisation.units.get(id) ?? []).map(withoutAddresses)
  }
  private file(id: number | null) {
    // Null both without an id and when there is no record for it.
    return id ? (this.files.records([id])[0] ?? null) : null
  }

  /** What visitors can see of an author. */
  private byline(userId: number): Wire.UserRef {
    // The fields are picked by name, so anything else that `ref` holds, now or later, doesn't
    // reach visitors.
    const { id, first_name, last_name, full_name, image_profile_name } = this.people.ref(userId)
    return { id, first_name, last_name, full_name, image_profile_name }
  }

  /** An article as in lists, without its text. */
  card(article: Article, person: Person | null): Wire.BlogArticle {
    // The ids taken out here don't go into `fields`. They are sent as full records instead.
    const { categoryId, unitIds, contents, attachmentId, galleryIds, userId, ...fields } = article
    const category = this.categories.get(categoryId)
    const readings = this.readingsOf(article.id)
    // One entry for each reading by a signed-in person, repeats included. If person 5 reads twice,
    // person 8 once and visitors twice, there are 5 readings, 2 connected readers and 5 - 3 = 2
    // anonymous readings.
    const readers = readings.flatMap(({ personId }) => personId ?? [])
    return {
      ...fields,
      status: this.statusOf(article),
      published_at: this.statusOf(article) === 'publish' ? this.dateOf(article) : null,
      category: category ? this.categoryRecord(category) : null,
      organizationalUnits: this.units(unitIds),
      contents: contents.map(
        ({ thumbnailId, backgroundId, attachmentIds: _files, pdfIds: _pdfs, content: _, ...one }) => ({
          ...one,
          thumbnail: this.file(thumbnailId),
          backgroundFrontPage: this.file(backgroundId),
        }),
      ),
      attachment: this.file(attachmentId),
      gallery_attachments: this.files.records(galleryIds),
      user: person ? this.people.ref(userId) : this.byline(userId),
      ...(person ? this.discussions.likeMembers('blog_article', article.id, person) : { likes: [] }),
      comments: person ? this.discussions.commentRecords('blog_article', article.id, person) : [],
      readCount: readings.length,
      connectedReadCount: new Set(readers).size,
      anonymousReadCount: readings.length - readers.length,
    }
  }
  record(article: Article, person: Person | null): Wire.BlogArticle {
    const card = this.card(article, person)
    // Matches each language to its card by index, so `card` must keep the order of `contents` and
    // leave none out.
    const contents = article.contents.map(({ content, attachmentIds, pdfIds }, index) => ({
      ...card.contents[index],
      content,
      attachments: this.files.records(attachmentIds),
      pdfs: this.files.records(pdfIds),
    }))
    return { ...card, contents }
  }

  page(list: Article[], page: unknown, person: Person | null): Wire.BlogArticlePage {
    // Text that isn't a number, zero and negative numbers all give page 1, and "2.7" gives page 2.
    const number = Math.max(1, Math.floor(Number(page)) || 1)
    // Page 2 shows the items from index 9 up to 17. A page after the last one is empty.
    // `totalPage` is 1 even for an empty list, and 3 for 20 articles.
    const shown = list.slice((number - 1) * articlesOnPage, number * articlesOnPage)
    return {
      articles: shown.map((article) => this.card(article, person)),
      totalPage: Math.max(1, Math.ceil(list.length / articlesOnPage)),
      totalItems: list.length,
    }
  }

  noteReading(article: Article, person: Person | null) {
    // Every opening adds a reading, also by the same person. `card` tells readings and readers
    // apart.
    this.readings.insert({ articleId: article.id, personId: person?.id ?? null, at: this.now() })
  }
}

/**
 * All files of an article in all its languages. The download rule in the constructor relies on
 * this list, so a new field with files must be added here, or that rule won't let readers download
 * them.
 */
export const filesOf = ({ contents, attachmentId, galleryIds }: Article): number[] => [
  ...contents.flatMap(({ thumbnailId, backgroundId, attachmentIds, pdfIds }) => [
    ...[thumbnailId, backgroundId].flatMap((id) => id ?? []),
    ...attachmentIds,
    ...pdfIds,
  ]),
  ...galleryIds,
  ...(attachmentId ? [attachmentId] : []),
]

/**
 * No units means everyone. Otherwise one shared unit is enough.
 */
const isMeantFor = ({ unitIds }: { unitIds: number[] }, person: Person) =>
  !unitIds.length || person.organizational_units.some(({ id }) => unitIds.includes(id))

/**
 * Tags become spaces, so that the words of two neighbouring paragraphs don't run together. Column
 * marks such as "[col]" and "[/col]" are dropped in the same way, to keep them out of the search.
 */
const toPlain = (content: string) => decodeSigns(withoutTags(content, ' ').replace(/\[\/?col[^[\]]*\]/g, ' '))
