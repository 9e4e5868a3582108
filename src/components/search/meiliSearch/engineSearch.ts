/*
 * Runs one search over posts, documents, resources and campaigns, and keeps it in step with the
 * address. Both a changed address (read) and a change on the page (change) end up in params, from
 * which goSearch asks for each kind of result. Each kind has its own items, count and page, so one
 * can fail or turn pages without the others. useEngineSearch makes the whole reactive and feeds it
 * the parameters of the route it was created on.
 */
import { reactive, watch } from 'vue'
import type { ErrorBody } from '@/core/http'
import { onlyLatest } from '@/core/request'
import { Route, setParams, type Params } from '@/core/router/router'
import type { UserRef } from '@/core/user/records'
import { User } from '@/core/user/user'
import { getDefaultPeriod, MeiliSearch } from '@/services/search/meiliSearch'
import type { MeiliSearchParams, ResourceSearchItem } from '@/services/search/records'
import type { Campaign } from '@/services/campaigns/records'
import type { DocumentItem, Paging, Post } from '@/services/posts/records'

export type TabName = 'posts' | 'documents' | 'resources' | 'campaigns'
type PageName = 'page' | 'documentsPage' | 'sharedDocumentPage' | 'campaignsPage'

interface Answer<Item> {
  items?: Item[]
  paging?: Partial<Paging>
  count?: number
  /** Whom the posts are narrowed to, from servers that say so. */
  user?: UserRef | null
}

/** One kind of result with pages of its own. What fails leaves what was there. */
class Results<Item> {
  items: Item[] = []
  count = 0
  pages = 0
  isLoaded = false
  failure: ErrorBody | null = null
  private readonly latest = onlyLatest()

  constructor(
    readonly page: PageName,
    private readonly load: (params: MeiliSearchParams) => Promise<Answer<Item>>,
  ) {}

  /** Returns the answer if it still counts. */
  ask(params: MeiliSearchParams) {
    // Only the failure is reset: the earlier items stay on the screen until the new answer
    // replaces them.
    this.failure = null
    return this.latest(
      this.load(params),
      (answer) => {
        const { items, paging, count } = answer
        // The number may come as text or not at all: "12" gives 12, a missing one 0. With 0 pages,
        // the search doesn't try to turn back to a last page.
        const pages = Number(paging?.nb_pages) || 0
        Object.assign(this, { items: items ?? [], count: Number(count) || 0, pages, isLoaded: true })
        return answer
      },
      (failure) => (this.failure = failure),
    )
  }

  clear() {
    // Dropped first, so that an answer still under way can't fill the emptied list again. isLoaded
    // is true afterwards: this counts as a finished search without results.
    this.latest.drop()
    Object.assign(this, { items: [], count: 0, pages: 0, isLoaded: true, failure: null })
  }
}

const hiddenBy: Partial<Record<TabName, string>> = {
  documents: 'SEARCH_HIDE_DOCUMENT_TAB',
  resources: 'SEARCH_HIDE_RESOURCE_TAB',
  campaigns: 'SEARCH_HIDE_CAMPAIGN_TAB',
}
/**
 * Decides whether a request is sent, while isOffered decides whether a tab shows. Posts have no
 * role that hides them, so they are searched for everybody.
 */
const isSearched = (name: TabName) => !hiddenBy[name] || !User.hasRole(hiddenBy[name])
const isOffered = (name: TabName) =>
  isSearched(name) &&
  (name !== 'resources' || User.hasRole('HAS_RESOURCES_SPACE')) &&
  (name !== 'campaigns' || User.hasQV())

const allTabs: TabName[] = ['posts', 'documents', 'resources', 'campaigns']
const own = [
  'query',
  'postId',
  'days',
  'startDate',
  'endDate',
  'userId',
  'tab',
  'page',
  'documentsPage',
  'campaignsPage',
] as const

/** What the page shows, as its address says. Every change searches again in place, and is written into the address. */
class EngineSearch {
  params: MeiliSearchParams = {}
  /** The author whom the posts are narrowed to. */
  currentUser: UserRef | null = null

  readonly results = {
    posts: new Results<Post>('page', async (params) => {
      const { posts, paging, postsCount, user } = await MeiliSearch.getSearchResults(params)
      return { items: posts, paging, count: postsCount, user }
    }),
    documents: new Results<DocumentItem>('documentsPage', async (params) => {
      const { documentPosts, paging, documentPostsCount } = await MeiliSearch.getSearchDocumentsResults(params)
      return { items: documentPosts, paging, count: documentPostsCount }
    }),
    resources: new Results<ResourceSearchItem>('sharedDocumentPage', async (params) => {
      const answer = await MeiliSearch.getSearchSharedDocumentsResults(params)
      const { sharedDocumentResources, paging, sharedDocumentResourcesCount } = answer
      return { items: sharedDocumentResources, paging, count: sharedDocumentResourcesCount }
    }),
    campaigns: new Results<Campaign>('campaignsPage', async (params) => {
      const { campaigns, paging, campaignsCount } = await MeiliSearch.getSearchCampaignsResults(params)
      return { items: campaigns, paging, count: campaignsCount }
    }),
  }

  getActiveTabs() {
    return allTabs.filter(isOffered)
  }

  get tab() {
    const { tab } = this.params
    // A tab that is unknown, or that this user isn't offered, falls back to the posts.
    return this.getActiveTabs().find((name) => name === tab) ?? 'posts'
  }

  /** The address has changed, by us or by the browser's buttons. */
  read(address: Params) {
    // An address without a period gets the default one before the comparison, so leaving it out
    // and naming the default count as the same search.
    const wanted = { ...address, days: address.days || getDefaultPeriod() } as MeiliSearchParams
    // Null and undefined count as equal, so a filter that was set to null and is then missing from
    // the address starts no search. Values that change has already put into params aren't seen as
    // new either when the address follows.
    const changed = own.filter((name) => (wanted[name] ?? null) !== (this.params[name] ?? null))
    Object.assign(this.params, wanted)
    // All kinds are searched together, so another tab alone needs no new request.
    if (changed.some((name) => name !== 'tab')) this.goSearch()
  }

  /** Narrows or widens the search. */
  change(changes: MeiliSearchParams) {
    Object.assign(this.params, changes)
    this.goSearch()
    return this.updateStateParams()
  }

  chooseAuthor(author: UserRef | null) {
    this.currentUser = author
    // Null takes the limit away again. The author is set before the search so that the name shows
    // at once, and searchPosts decides later whether it stays.
    return this.change({ userId: author?.id ?? null })
  }

  changeTab(tab: string) {
    this.params.tab = tab
    return this.updateStateParams()
  }

  goSearch() {
    const { query, days, startDate, endDate, userId, category, workspace, folder, tag, postId } = this.params
    // Without words nothing is asked, and the results stay as they are.
    if (!query) return
    const { posts, documents, resources, campaigns } = this.results
    // A period of one's own has been chosen but has no dates yet: everything is emptied instead of
    // being searched without limits. One of the two dates is enough to search.
    if (days === 'custom' && !startDate && !endDate) {
      for (const each of [posts, documents, resources, campaigns]) each.clear()
      return
    }
    const words = { query, days, startDate, endDate }
    // These apply to posts and documents; resources and campaigns are narrowed only by the words
    // and the period.
    const limits = { userId, category, workspace, folder, tag, postId }
    this.searchPosts({ ...words, ...limits, page: this.params.page ?? 1 })
    if (isSearched('documents')) this.ask(documents, { ...words, ...limits, page: this.params.documentsPage ?? 1 })
    if (isSearched('resources')) this.ask(resources, { ...words, page: this.params.sharedDocumentPage ?? 1 })
    if (isSearched('campaigns')) this.ask(campaigns, { ...words, page: this.params.campaignsPage ?? 1 })
  }

  /** A narrower search may have fewer pages than one has turned: then its last one shows. */
  private async ask<Item>(results: Results<Item>, params: MeiliSearchParams) {
    const answer = await results.ask(params)
    // Example: page 7 is asked for, but the answer has 3 pages. 7 is more than 3, so page 3 goes
    // into params and the address, and is asked for in a second request. With page 2 the first
    // answer would be returned as it is.
    if (!answer || !results.pages || params.page! <= results.pages) return answer
    // The first answer came from a page that doesn't exist, so it must not show as the result
    // while the second is on its way.
    results.isLoaded = false
    this.params[results.page] = results.pages
    // Replaces the address, so that going back doesn't lead to the page that isn't there.
    this.updateStateParams({ replace: true })
    return results.ask({ ...params, page: results.pages })
  }

  private updateStateParams(options?: { replace: boolean }) {
    const { params } = this
    const names = [...own, 'sharedDocumentPage'] as const
    // Names without a value are written as null rather than left out, so that a filter that was
    // taken away also leaves the address.
    return setParams(Object.fromEntries(names.map((name) => [name, params[name] ?? null])), options)
  }

  /** A server that doesn't name the author leaves the one whom somebody has just chosen. */
  private async searchPosts(params: MeiliSearchParams) {
    const answer = await this.ask(this.results.posts, params)
    // An author in the answer is taken over. Without one, the current author is cleared if the
    // search wasn't narrowed to anybody, and kept if it was. An answer that no longer counts
    // changes nothing.
    if (answer && (answer.user || !params.userId)) this.currentUser = answer.user ?? null
  }
}
export type { EngineSearch }

export function useEngineSearch() {
  const search = reactive(new EngineSearch() as object) as EngineSearch
  // Remembered when the page is set up: once the route is another one, its parameters belong to
  // another page and must not start a search here.
  const name = Route.name
  watch(
    () => Route.params,
    (params) => Route.name === name && search.read(params),
    { immediate: true },
  )
  return search
}
