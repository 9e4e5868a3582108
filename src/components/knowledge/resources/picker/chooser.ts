/*
 * Keeps the state of a file picker that moves through folders, binders and search results.
 * `openCategory`, `openArticle` and `search` all go through `load`, which tracks waiting and
 * failure, and then through `show`, which swaps the view. The breadcrumb follows in a second
 * request after a folder or binder has arrived. `lists` gives the template one shape for all three
 * views.
 */
import { reactive } from 'vue'
import { onlyLatest } from '@/core/request'
import { collection } from '@/services/knowledge/resources/collection'
import type { ResourceArticle, ResourceCategory, SharedResource } from '@/services/knowledge/resources/records'
import { SharedDocuments, type FoundInSpace } from '@/services/knowledge/resources/sharedDocuments'
import { getWay } from '@/services/knowledge/resources/space'
import { Attachment } from '@/services/files/attachment/attachment'

/** Where somebody is who looks for files, from the home folder down. The last request alone counts. */
export class Chooser {
  currentView: 'CATEGORY' | 'ARTICLE' | 'SEARCH' | null = null
  currentCategory: ResourceCategory | null = null
  currentArticle: ResourceArticle | null = null
  searchResult: FoundInSpace | null = null
  breadcrumbCategories: ResourceCategory[] = []
  isLoading = false
  /** What to do once more after a failure. */
  retry: (() => void) | null = null
  /**
   * Shared by content and breadcrumb requests: opening something else also drops a breadcrumb that
   * is still on its way.
   */
  private readonly latest = onlyLatest()

  constructor(
    private readonly homeId: number,
    private readonly onlyImages: boolean,
  ) {}

  openHome() {
    return this.openCategory(this.homeId)
  }

  openCategory(id: number) {
    return this.load(
      () => SharedDocuments.getCategory(id),
      (category) => {
        this.show('CATEGORY', { currentCategory: category })
        // `isAtHome` reads what `show` has just set, so this has to come after it. Only the home
        // folder goes into the shared `collection`.
        if (this.isAtHome()) collection.value = category
        this.updateBreadcrumb(category.id)
      },
    )
  }

  openArticle(id: number) {
    return this.load(
      () => SharedDocuments.getArticleResources(id),
      (article) => {
        // A copy with the filtered list, so the loaded binder itself stays as it came.
        this.show('ARTICLE', { currentArticle: { ...article, resources: this.filter(article.resources) } })
        this.updateBreadcrumb(article.category?.id)
      },
    )
  }

  search(text: string) {
    // Clearing the search field leads back to the home folder instead of searching for nothing.
    if (!text.trim()) return this.openHome()
    return this.load(
      () => SharedDocuments.search(text.trim()),
      (found) => this.show('SEARCH', { searchResult: { ...found, resources: this.filter(found.resources) } }),
    )
  }

  isAtHome() {
    return this.currentView === 'CATEGORY' && Number(this.currentCategory?.id) === Number(this.homeId)
  }

  /** What is shown: search results, or the contents of a binder or a folder. */
  get lists(): FoundInSpace {
    if (this.currentView === 'SEARCH') return this.searchResult ?? {}
    if (this.currentView === 'ARTICLE') return { resources: this.currentArticle?.resources }
    return { categories: this.currentCategory?.children, articles: this.currentCategory?.articles }
  }

  private show(currentView: Chooser['currentView'], content: Partial<Chooser>) {
    // The three contents are emptied first and the new one is laid over them, so at most one is
    // filled and it fits `currentView`.
    Object.assign(this, { currentCategory: null, currentArticle: null, searchResult: null, ...content, currentView })
  }

  private load<Answer>(ask: () => Promise<Answer>, settle: (answer: Answer) => void): Promise<void> {
    // A new request also takes away the offer to retry the former one.
    Object.assign(this, { isLoading: true, retry: null })
    return this.latest(
      ask(),
      (answer) => {
        this.isLoading = false
        // The retry keeps the same two functions, so it repeats exactly the step that failed, with
        // its id or text.
        settle(answer)
      },
      () => Object.assign(this, { isLoading: false, retry: () => void this.load(ask, settle) }),
    )
  }

  /** From the home folder down to the one that is open. */
  private updateBreadcrumb(id?: number) {
    const show = (category: ResourceCategory) => {
      const way = getWay(category)
      const home = way.findIndex((each) => Number(each.id) === Number(this.homeId))
      // Folders above the home folder are cut off. With home 4, the way 1, 4, 9 becomes 4, 9. If
      // home isn't on the way, `findIndex` gives -1, which `Math.max` turns into 0, and the whole
      // way shows.
      this.breadcrumbCategories = way.slice(Math.max(home, 0))
    }
    if (id) this.latest(SharedDocuments.getCategoryHierarchy(id), show, () => {}) // the former way stays
  }

  /**
   * Only resources with an attachment that count as files are offered, and only images if the
   * picker asks for them. A missing list becomes an empty one.
   */
  private filter(resources?: SharedResource[] | null) {
    const isOffered = (resource: SharedResource) =>
      SharedDocuments.isFile(resource) && (!this.onlyImages || Attachment.isImageAttachment(resource.attachment))
    return (resources ?? []).filter((resource) => resource.attachment && isOffered(resource))
  }
}

/**
 * Methods called on the proxy change its fields through it, so Vue notices. The cast is needed
 * because the type that `reactive` returns loses the private members.
 */
export const createChooser = (homeId: number, onlyImages: boolean) =>
  reactive(new Chooser(homeId, onlyImages)) as Chooser
