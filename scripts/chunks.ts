import { existsSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import type { Plugin, Rolldown } from 'vite'
import { firstFiles } from './firstPage.mjs'

interface ModuleGraph {
  getModuleInfo: (id: string) => { importedIds: string[]; dynamicallyImportedIds: string[] } | null
}

function toId(path: string) {
  const id = fileURLToPath(new URL(`../src/${path}`, import.meta.url))
  if (!existsSync(id)) throw new Error(`scripts/firstPage.mjs names ${path}, which doesn't exist`)
  return id
}
const { start, signIn, article, parts, feed, afterwards, alerts, areas } = Object.fromEntries(
  Object.entries(firstFiles).map(([name, paths]) => [name, paths.map(toId)]),
) as Record<keyof typeof firstFiles, string[]>

/** These modules and everything that they import, directly or not. */
function collect(graph: ModuleGraph, ids: string[], found = new Set<string>()) {
  for (const id of ids) {
    if (found.has(id)) continue
    found.add(id)
    collect(graph, graph.getModuleInfo(id)?.importedIds ?? [], found)
  }
  return found
}

// Several files of one size load sooner than one large file, and the first ones run while the others still load.
const libraries = {
  vue: /node_modules.@?vue/,
  router: /node_modules.@uirouter|core.(otherAreas|parts|router.(history|moves|press|router|views))\.ts/,
  tools: /node_modules.(dayjs|dompurify)/,
}
const findLibrary = (id: string) => Object.entries(libraries).find(([, pattern]) => pattern.test(id))?.[0]

/** The first file that holds a module; each file needs only those above it. */
function sortFirstModules(graph: ModuleGraph) {
  const [atStart, forSignedOut, forReading, inParts, forFeed, forLater, forAlerts, forAreas] = [
    start,
    signIn,
    article,
    parts,
    [...parts, ...feed],
    afterwards,
    alerts,
    areas,
  ].map((ids) => collect(graph, ids))
  return (id: string) => {
    if (atStart.has(id)) return findLibrary(id) ?? 'start'
    if (forFeed.has(id) && forSignedOut.has(id)) return 'start'
    if (forFeed.has(id) && forReading.has(id)) return 'reading'
    if (inParts.has(id)) return 'parts'
    if (forFeed.has(id)) return 'feed'
    if (forSignedOut.has(id)) return 'signIn'
    if (forLater.has(id)) return 'afterwards'
    if (forAlerts.has(id)) return 'alerts'
    if (forReading.has(id)) return 'article'
    return forAreas.has(id) ? 'areas' : null
  }
}

// The features of these areas have little in common: each gets its own file, and what they share a common one.
const wideAreas = /^(ui|files|posts|people|knowledge|campaigns|admin|campaignManagement)$/

/** Returns "chat", "people/profile" or "admin/users". The screens of one feature share a file. */
function findFeature(id: string) {
  const [, area, feature] = /src.(?:components.)?([\w-]+)(?:.([\w-]+))?/.exec(id) ?? []
  return wideAreas.test(area) && feature ? `${area}/${feature}` : area
}

const many = 3

const opensLater = /^(admin|campaignManagement|landing)\b/

/**
 * The file for code that these features share: named after one feature, an area, a few areas, or "common". What a part
 * that opens later shares with others comes with theirs.
 */
function findFile(all: string[]): string {
  const early = all.filter((feature) => !opensLater.test(feature))
  const features = early.length ? early : all
  if (features.length < 2) return features[0]
  const areas = [...new Set(features.map((feature) => feature.split('/')[0]))]
  return areas.length < many ? areas.sort().join('-') : 'common'
}

const isLibrary = (id: string) => id.includes('node_modules')

/** "quill", or one file of a package that is loaded file by file: "dayjs-esm-locale-de". */
function findLibraryName(id: string, isOnDemand: boolean) {
  const path = id.split('node_modules/').at(-1)!.replace('@', '')
  const [name] = isOnDemand ? [path.replace(/\.\w+$/, '')] : path.split('/')
  return name.replace(/\W+/g, '-')
}

function sortByArea(graph: ModuleGraph, isFirst: (id: string) => boolean) {
  const users = new Map<string, Set<string>>()
  const seen = new Set<string>()

  function use(id: string, feature: string) {
    const known = users.get(id) ?? new Set()
    if (isFirst(id) || known.has(feature)) return
    users.set(id, known.add(feature))
    for (const next of graph.getModuleInfo(id)?.importedIds ?? [])
      if (isLibrary(id) || !isLibrary(next)) use(next, feature)
  }
  function visit(id: string) {
    if (seen.has(id)) return
    seen.add(id)
    if (/src.(components|admin|campaignManagement|landing)/.test(id)) use(id, findFeature(id))
    const { importedIds = [], dynamicallyImportedIds = [] } = graph.getModuleInfo(id) ?? {}
    const all = [...importedIds, ...dynamicallyImportedIds]
    // Libraries are large and few screens need them: each gets its own file.
    if (!isLibrary(id))
      for (const next of all.filter(isLibrary)) use(next, findLibraryName(next, !importedIds.includes(next)))
    all.forEach(visit)
  }
  for (const id of start) visit(id)

  return (id: string) => {
    const names = [...(users.get(id) ?? [])]
    if (!names.length) return null
    return isLibrary(id) ? names.sort().join('-').slice(0, 60) : findFile(names).replace('/', '-')
  }
}

function sortModules(graph: ModuleGraph) {
  const findFirst = sortFirstModules(graph)
  const findByArea = sortByArea(graph, (id) => findFirst(id) !== null)
  return (id: string) => {
    const [, language, part] = /src.translations.([\w-]+)[/\\]\w+\.json(?:\?(\w+))?$/.exec(id) ?? []
    if (language) return `${part === 'first' ? 'translates' : 'texts'}-${language}`
    if (/dayjs.*locale.fr\./.test(id)) return 'translates-fr'
    // It imports a large library, which most pages of its area don't need.
    if (/metrics.chart.Drawing\.vue/.test(id)) return 'chart'
    if (/core.socketClient\.ts/.test(id)) return 'socket-io-client' // its library
    return findFirst(id) ?? findByArea(id)
  }
}

/**
 * Everybody starts at the news feed. Its code is packed into a few files, which the browser loads at the same time,
 * instead of the forty that other screens share with it. Signed-out visitors load none of it. All other code is packed
 * by area.
 */
export function createChunks() {
  let findChunk: ((id: string) => string | null) | null = null
  return {
    debugName: 'screens',
    name: (id: string, graph: ModuleGraph) => (findChunk ??= sortModules(graph))(id),
    includeDependenciesRecursively: false,
  }
}

const firstChunks = [...Object.keys(libraries), 'start', 'reading', 'parts', 'feed']

/**
 * Nearly all code in these files runs before the first post shows, so the browser is told to compile it while it loads.
 */
export const compileEarly: Plugin = {
  name: 'compile-early',
  generateBundle: {
    order: 'post', // the mark counts only on the first line, so it is added last
    handler(_options, bundle) {
      for (const file of Object.values(bundle))
        if (file.type === 'chunk' && firstChunks.includes(file.name))
          file.code = `//# allFunctionsCalledOnLoad\n${file.code}`
    },
  },
}

/** The files that a part of the client needs, styles included, and that the page doesn't name yet. */
export function getMissingFiles(html: string, bundle: Rolldown.OutputBundle, part: string) {
  const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
  const chunk = chunks.find(({ name }) => name === part)
  const scripts = chunk ? [...chunk.imports, chunk.fileName] : []
  const styles = chunks
    .filter(({ fileName }) => scripts.includes(fileName))
    .flatMap(({ viteMetadata }) => [...(viteMetadata?.importedCss ?? [])])
  return [...scripts, ...styles].map((file) => `/${file}`).filter((file) => !html.includes(file))
}
