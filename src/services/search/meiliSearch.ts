/*
 * Settles what a search covers, opens its results page, and fetches posts, documents, shared
 * documents and campaigns separately. `search` goes straight to the page for a confirmed post, and
 * otherwise through `postSearch`, which asks for the scope. Posts and campaigns are exchanged for
 * shared objects; both kinds of documents are returned as read.
 */
import { Config } from '@/core/config/config'
import { Http } from '@/core/http'
import { go, Route } from '@/core/router/router'
import { User } from '@/core/user/user'
import { Campaigns } from '@/services/campaigns/campaigns'
import { keepPosts } from './keepPosts'
import { askForScope, askForPost, isPostId } from './scope'
import {
  foundCampaignsShape,
  foundDocumentsShape,
  foundResourcesShape,
  type FoundCampaigns,
  type MeiliSearchParams,
} from './records'

/** The default period of a search, in days. */
export const getDefaultPeriod = () => String(Config.meilisearch_default_period || 365)

const open = (params: MeiliSearchParams) => go('auth.meili-search', { ...params })

/** The search engine: posts, documents, resources and campaigns, by period and author. */
class MeiliSearchService {
  /** Asks what to search, then opens the results. */
  async search(query: string) {
    // The period is a text. A setting of 0 counts as unset and gives '365'.
    const params = { query, days: getDefaultPeriod() }
    // Without the role, even a query that looks like an id is searched as plain text, and no
    // question about a post appears.
    const mayBePost = User.hasRole('HAS_SEARCH_BY_ID') && isPostId(query)
    if (mayBePost && (await askForPost(query, 'SEARCH_CONFIRM_POST', 'SEARCH_EVERYWHERE_POST')))
      return open({ ...params, postId: query })
    return this.postSearch(params)
  }

  async postSearch(params: MeiliSearchParams) {
    // Read before the question about the scope, so it is the category of the page where the search
    // began.
    const { category } = Route.params
    const scope = await askForScope()
    // The category goes along just when a workspace was chosen; otherwise nothing is spread. The
    // scope comes last, so its members win over those in `params`.
    return open({ ...params, ...(scope.workspace && { category }), ...scope })
  }

  getSearchResults(params: MeiliSearchParams) {
    return keepPosts(Http.get('/meili/search', { params: { ...params } }))
  }

  getSearchDocumentsResults(params: MeiliSearchParams) {
    return Http.get('/meili/search/documents', { params: { ...params }, reads: foundDocumentsShape })
  }

  getSearchSharedDocumentsResults(params: MeiliSearchParams) {
    return Http.get('/meili/search/shared/documents', { params: { ...params }, reads: foundResourcesShape })
  }

  async getSearchCampaignsResults(params: MeiliSearchParams): Promise<FoundCampaigns> {
    const answer = Http.get('/meili/search/campaigns', { params: { ...params }, reads: foundCampaignsShape })
    // Called with the pending promise, so that the campaigns are dated by the request. An answer
    // without campaigns gives an empty list.
    const campaigns = await Campaigns.keep(answer.then((found) => found.campaigns ?? []))
    // `campaigns` must follow the spread, or the answer's own objects would replace the shared
    // ones.
    return { ...(await answer), campaigns }
  }
}

export const MeiliSearch = new MeiliSearchService()
