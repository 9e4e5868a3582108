import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'

interface ModuleGraph {
  getModuleInfo: (id: string) => { importedIds: string[] } | null
}

const toIds = (...paths: string[]) => paths.map((path) => fileURLToPath(new URL(`../src/${path}`, import.meta.url)))

const start = toIds('main.ts')
const signedOut = toIds('components/login/Login.vue', 'components/reset/Reset.vue', 'components/welcome/Welcome.vue')
const feed = toIds('components/auth/Auth.vue', 'components/posts/Posts.vue', 'components/posts/feed/Feed.vue')

/** Everything that these modules need before they run, and they themselves. */
function collect(graph: ModuleGraph, ids: string[], found = new Set<string>()) {
  for (const id of ids) {
    if (found.has(id)) continue
    found.add(id)
    collect(graph, graph.getModuleInfo(id)?.importedIds ?? [], found)
  }
  return found
}

function sortModules(graph: ModuleGraph) {
  const [atStart, forSignedOut, forFeed] = [start, signedOut, feed].map((ids) => collect(graph, ids))
  return (id: string) => {
    if (start.includes(id)) return null
    if (atStart.has(id)) return 'start'
    if (forFeed.has(id)) return forSignedOut.has(id) ? 'start' : 'feed'
    return null
  }
}

/**
 * Everybody begins at the news feed. Its code comes in one file instead of the forty that other screens share with it,
 * and signed-out visitors get none of it.
 */
export function createFirstChunks() {
  let findChunk: ((id: string) => string | null) | null = null
  return {
    debugName: 'first screens',
    name: (id: string, graph: ModuleGraph) => (findChunk ??= sortModules(graph))(id),
    includeDependenciesRecursively: false,
  }
}

/** Nothing shows without the French texts, which every other language lies upon: the page itself asks for them. */
export const preloadTexts: Plugin = {
  name: 'preload-texts',
  transformIndexHtml: {
    order: 'post',
    handler(_html, { bundle = {} }) {
      const [texts] = Object.values(bundle).filter(
        (file) => file.type === 'chunk' && file.facadeModuleId?.endsWith('/translations/fr.json'),
      )
      const attrs = { rel: 'modulepreload', crossorigin: true, href: `/${texts?.fileName}` }
      return texts ? [{ tag: 'link', attrs, injectTo: 'head' }] : []
    },
  },
}
