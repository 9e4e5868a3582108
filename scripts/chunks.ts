import { fileURLToPath } from 'node:url'
import type { Plugin, Rolldown } from 'vite'

interface ModuleGraph {
  getModuleInfo: (id: string) => { importedIds: string[] } | null
}

const toIds = (...paths: string[]) => paths.map((path) => fileURLToPath(new URL(`../src/${path}`, import.meta.url)))

const start = toIds('main.ts')
const signedOut = toIds(
  'components/entrance/login/Login.vue',
  'components/entrance/reset/Reset.vue',
  'components/entrance/welcome/Welcome.vue',
)
// Half of what the feed needs.
const parts = toIds('components/shell/auth/Auth.vue', 'components/posts/comments/CommentList.vue')
// Visitors come to read an article, and need little of the feed's parts for it.
const reading = toIds(
  'components/shell/public/Public.vue',
  'components/knowledge/blog/frame/screen.ts',
  'components/knowledge/blog/article/screen.ts',
)
const feed = toIds('components/posts/screen.ts', 'components/posts/feed/screen.ts')

/** Everything that these modules need before they run, and they themselves. */
function collect(graph: ModuleGraph, ids: string[], found = new Set<string>()) {
  for (const id of ids) {
    if (found.has(id)) continue
    found.add(id)
    collect(graph, graph.getModuleInfo(id)?.importedIds ?? [], found)
  }
  return found
}

// Several files of one size are ready sooner than one, and the first ones run while the others still come.
const libraries = {
  vue: /node_modules.@?vue/,
  router: /node_modules.@uirouter|core.(otherAreas|parts|router.(history|moves|router|views))\.ts/,
  tools: /node_modules.(dayjs|dompurify)/,
}
const findLibrary = (id: string) => Object.entries(libraries).find(([, pattern]) => pattern.test(id))?.[0]

/** The first file that holds a module; each file needs only those above it. */
function sortModules(graph: ModuleGraph) {
  const [atStart, forSignedOut, forReading, inParts, forFeed] = [
    start,
    signedOut,
    reading,
    parts,
    [...parts, ...feed],
  ].map((ids) => collect(graph, ids))
  return (id: string) => {
    const [, , language] = /(src.translations|ownTexts).([\w-]+)\.(json|ts)$/.exec(id) ?? []
    if (language) return `translates-${language}`
    if (/dayjs.*locale.fr\./.test(id)) return 'translates-fr'
    if (atStart.has(id)) return findLibrary(id) ?? 'start'
    if (forFeed.has(id) && forSignedOut.has(id)) return 'start'
    if (forFeed.has(id) && forReading.has(id)) return 'reading'
    if (inParts.has(id)) return 'parts'
    return forFeed.has(id) ? 'feed' : null
  }
}

/**
 * Everybody begins at the news feed. Its code comes in a few files, which the browser reads side by side, instead of the
 * forty that other screens share with it, and signed-out visitors get none of it.
 */
export function createFirstChunks() {
  let findChunk: ((id: string) => string | null) | null = null
  return {
    debugName: 'first screens',
    name: (id: string, graph: ModuleGraph) => (findChunk ??= sortModules(graph))(id),
    includeDependenciesRecursively: false,
  }
}

const firstChunks = [...Object.keys(libraries), 'start', 'reading', 'parts', 'feed']

/** Nearly all of these files runs before the first post shows: the browser compiles them whole while they arrive. */
export const compileEarly: Plugin = {
  name: 'compile-early',
  generateBundle: {
    order: 'post', // the mark counts only at the very beginning
    handler(_options, bundle) {
      for (const file of Object.values(bundle))
        if (file.type === 'chunk' && firstChunks.includes(file.name))
          file.code = `//# allFunctionsCalledOnLoad\n${file.code}`
    },
  },
}

/** The files of a part of the client that the page doesn't name yet: what it needs, itself, and their styles. */
export function getMissingFiles(html: string, bundle: Rolldown.OutputBundle, part: string) {
  const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
  const chunk = chunks.find(({ name }) => name === part)
  const scripts = chunk ? [...chunk.imports, chunk.fileName] : []
  const styles = chunks
    .filter(({ fileName }) => scripts.includes(fileName))
    .flatMap(({ viteMetadata }) => [...(viteMetadata?.importedCss ?? [])])
  return [...scripts, ...styles].map((file) => `/${file}`).filter((file) => !html.includes(file))
}

/** Nothing shows without the French texts, which every other language lies upon: the page itself loads them. */
export const loadTexts: Plugin = {
  name: 'load-texts',
  transformIndexHtml: {
    order: 'post',
    handler: (html, { bundle = {} }) =>
      getMissingFiles(html, bundle, 'translates-fr').map((src) => ({
        tag: 'script',
        attrs: { type: 'module', async: true, crossorigin: true, src },
        injectTo: 'head',
      })),
  },
}
