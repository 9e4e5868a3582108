import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import type { Plugin } from 'vite'

/** What dist/assets holds, for the next build. */
interface Releases {
  customer: string
  files: string[]
  /** The latest first. */
  earlier: { replacedAt: number; files: string[] }[]
}

const keptFor = 7 * 86_400_000
/** Whoever tries things out builds many. */
const mostKept = 10

/**
 * Windows that are open while a release replaces another still ask for its files: these stay for some days. Their names
 * hold a hash, so no page ever gets those of another release. A phone application needs none: `vite build --emptyOutDir`.
 */
export function keepEarlierReleases(customer: string): Plugin {
  let dist = ''
  let isEmptied = false
  let before: Releases | null = null
  const getRecord = () => join(dist, '.vite/releases.json')

  function readRecord(): Releases | null {
    if (existsSync(getRecord())) return JSON.parse(readFileSync(getRecord(), 'utf8'))
    // Older releases have no record, but `npm start` has noted their customer.
    const label = join(dist, '.customer')
    if (!existsSync(label)) return null
    const files = readdirSync(join(dist, 'assets')).map((name) => `assets/${name}`)
    return { customer: readFileSync(label, 'utf8'), files, earlier: [] }
  }

  return {
    name: 'earlier-releases',
    apply: 'build',
    config: ({ build }) => ({ build: { emptyOutDir: build?.emptyOutDir ?? false } }),
    configResolved({ build, root }) {
      dist = resolve(root, build.outDir)
      isEmptied = Boolean(build.emptyOutDir)
    },
    renderStart: {
      order: 'pre', // the files that are copied as they are come next
      handler() {
        const known = readRecord()
        before = known?.customer === customer && !isEmptied ? known : null
        for (const name of existsSync(dist) ? readdirSync(dist) : [])
          if (!before || name !== 'assets') rmSync(join(dist, name), { recursive: true })
      },
    },
    writeBundle(_options, bundle) {
      const files = Object.keys(bundle).filter((name) => name.startsWith('assets/'))
      const now = Date.now()
      const earlier = before ? [{ replacedAt: now, files: before.files }, ...before.earlier] : []
      const kept = earlier.filter(({ replacedAt }) => now - replacedAt < keptFor).slice(0, mostKept)
      const wanted = new Set([files, ...kept.map((release) => release.files)].flat())
      for (const name of readdirSync(join(dist, 'assets')))
        if (!wanted.has(`assets/${name}`)) rmSync(join(dist, 'assets', name))
      mkdirSync(join(dist, '.vite'), { recursive: true })
      writeFileSync(getRecord(), JSON.stringify({ customer, files, earlier: kept } satisfies Releases))
    },
  }
}
