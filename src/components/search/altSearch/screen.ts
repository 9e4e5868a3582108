/*
 * Searches for posts and, beside them, for important posts and documents. The screen gets its
 * results once the important posts are no longer pending, or after three seconds at the latest;
 * the documents aren't waited for.
 */
import type { Transition } from '@uirouter/core'
import { watch } from 'vue'
import { sendRequest } from '@/core/request'
import { wait } from '@/core/later'
import type { Params } from '@/core/router/router'
import { findPosts, type Found } from '@/components/search/parts/findPosts'
import { AltSearch } from '@/services/search/altSearch'

export { default } from './AltSearch.vue'

const loadBeside = (params: Params) => ({
  important: sendRequest(() => AltSearch.getSearchImportantPostsResults(params)),
  documents: sendRequest(() => AltSearch.getSearchDocumentsResults(params)),
})

export type AltFound = Found<ReturnType<typeof loadBeside>>

/** The best posts stand above or beside the others: coming late, they would push them away. */
const longestWait = 3000

export async function findAltResults(params: Params, transition: Transition): Promise<AltFound> {
  const found = await findPosts(
    transition,
    params,
    (wanted) => AltSearch.getSearchResults(wanted),
    () => loadBeside(params),
  )
  // With immediate, a request that has already ended resolves this at once; otherwise the watcher
  // would wait for a change that never comes.
  const isThere = new Promise<void>((resolve) =>
    watch(
      () => found.beside.important.isPending,
      (isPending) => isPending || resolve(),
      { immediate: true, flush: 'sync' },
    ),
  )
  // When the time runs out first, the results are returned with the important posts still pending,
  // and these can fill in later.
  await Promise.race([isThere, wait(longestWait)])
  return found
}
