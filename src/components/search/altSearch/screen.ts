import type { Transition } from '@uirouter/core'
import { sendRequest } from '@/components/posts/feed/request'
import type { Params } from '@/core/router/router'
import { findPosts, type Found } from '@/components/search/parts/found'
import { AltSearch } from '@/services/search/altSearch'

export { default } from './AltSearch.vue'

const loadBeside = (params: Params) => ({
  important: sendRequest(() => AltSearch.getSearchImportantPostsResults(params)),
  documents: sendRequest(() => AltSearch.getSearchDocumentsResults(params)),
})

export type AltFound = Found<ReturnType<typeof loadBeside>>

export const findAltResults = (params: Params, transition: Transition): Promise<AltFound> =>
  findPosts(
    transition,
    params,
    (wanted) => AltSearch.getSearchResults(wanted),
    () => loadBeside(params),
  )
