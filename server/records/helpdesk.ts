import type { Server } from '../server'
import { isInAudience, type Audience } from './audience'
import type { Person } from './people'

export interface HelpdeskCategory {
  id: number
  /** By language. */
  name: Record<string, string>
  position: number
  parentId: number | null
}

/** A help page, or a screen that people read after signing in. */
export interface HelpdeskArticle extends Audience {
  id: number
  /** Missing in data from before it was noted: the article has always been there. */
  created_at?: string
  position: number
  homescreen_position: number
  is_homescreen: boolean
  isFirstConnectionHomescreen: boolean
  visibility: 'both' | 'web' | 'mobile'
  startsAt?: string | null
  endsAt?: string | null
  category: number | null
  /** By language, with the ids of the files to download, and of the pictures in the text. */
  contents: Record<string, { name: string; content: string; attachments: number[]; pictureIds?: number[] }>
  /** Who has read it, and when. */
  helpdeskArticleRead: { user_id: number; created_at: string }[]
}

export class Helpdesk {
  constructor(private readonly server: Pick<Server, 'store' | 'people' | 'files'>) {}

  get articles() {
    return this.server.store.collection<HelpdeskArticle>('helpdesk_articles')
  }
  get categories() {
    return this.server.store.collection<HelpdeskCategory>('helpdesk_categories')
  }

  isFor(person: Person, article: HelpdeskArticle) {
    return isInAudience(this.server.people, person, article)
  }

  /** Without the screens that are shown after signing in. */
  pagesFor(person: Person) {
    return this.articles.filter((article) => !article.is_homescreen && this.isFor(person, article))
  }

  /** Whether the article contains this file, as an attachment or in its text. */
  carries({ contents }: HelpdeskArticle, fileId: number) {
    return Object.values(contents).some(
      ({ attachments, pictureIds = [] }) => attachments.includes(fileId) || pictureIds.includes(fileId),
    )
  }

  /** The pictures whose addresses are in a text, if they belong to its writer, or to the article already. */
  picturesIn(text: string, writer: Person, known?: HelpdeskArticle) {
    const ids = [...text.matchAll(/\/attachments\/(\d+)\//g)].map(([, id]) => Number(id))
    const isOwn = (id: number) => this.server.files.attachments.get(id)?.personId === writer.id
    return ids.filter((id) => isOwn(id) || (known && this.carries(known, id)))
  }

  /** Readers get a list of languages, while the back office gets a record by language. */
  forReaders({ helpdeskArticleRead: _, ...article }: HelpdeskArticle) {
    const contents = Object.entries(article.contents).map(([locale, { attachments, pictureIds: _, ...texts }]) => ({
      locale,
      ...texts,
      attachments: this.server.files.records(attachments),
    }))
    return { ...article, contents, category: this.categoryRecord(article.category) }
  }

  private categoryRecord(id: number | null): object | null {
    const category = this.categories.get(id)
    if (!category) return null
    const { parentId, ...fields } = category
    return { ...fields, parent: this.categoryRecord(parentId) }
  }
}
