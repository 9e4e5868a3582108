import { readFileSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin } from 'vite'
import { getMissingFiles } from './chunks.ts'
import { firstFiles } from './firstPage.mjs'
import { readImports } from './imports.mjs'

const root = join(import.meta.dirname, '..')
const folder = join(root, 'src/translations')

/** Tells which texts the first page may ask for: their keys stand in its code, whole or in part. */
function findFirstTexts() {
  const { areas, ...first } = firstFiles
  // The states of the first page are found by their names, so no import leads to them.
  const states = readdirSync(join(root, 'src'), { recursive: true, encoding: 'utf8' }).filter((path) =>
    path.endsWith('firstStates.ts'),
  )
  const files = new Set([...Object.values(first).flat(), ...states].map((path) => join(root, 'src', path)))
  const later = areas.map((path) => join(root, 'src', path))
  let code = ''
  for (const file of files) {
    code += readFileSync(file, 'utf8')
    if (!/\.(ts|vue)$/.test(file)) continue
    for (const { path } of readImports(file, { root, types: false, onDemand: true }))
      if (!later.includes(path)) files.add(path)
  }
  const words = new Set(code.match(/[A-Z][A-Z\d_]*/g))
  const beginnings = [...code.matchAll(/\b([A-Z][A-Z\d_]{3,})\$\{/g)].map(([, part]) => part)
  const endings = [...code.matchAll(/\}([A-Z\d_]{4,})/g)].map(([, part]) => part)
  return (key: string) =>
    words.has(key) || beginnings.some((part) => key.startsWith(part)) || endings.some((part) => key.endsWith(part))
}

/** French writes a blank before some marks, and a line never begins with one of them. Switzerland writes no "ß". */
const spellings: Record<string, (texts: string) => string> = {
  fr: (texts) => texts.replace(/ (?=[:!?;»])/g, '\u00a0'),
  dech: (texts) => texts.replaceAll('ß', 'ss').replaceAll('„', '«').replaceAll('“', '»'),
}
/** Swiss German holds only what it words otherwise than German, apart from its catalogue. */
const bases: Record<string, string> = { dech: 'de' }

/**
 * The first page loads only the texts that it may ask for (`?first`): all others (`?others`) follow it. Both come with
 * those of the file beside the catalogue, so that each language is one file.
 */
export function splitTexts(): Plugin {
  let isFirst: ReturnType<typeof findFirstTexts> | null = null
  return {
    name: 'split-texts',
    enforce: 'pre',
    buildStart: () => void (isFirst = null),
    transform(source, id) {
      const [, language, part] = /src.translations.([\w-]+)[/\\]\w+\.json(?:\?(first|others))?$/.exec(id) ?? []
      if (!language) return null
      const spell = spellings[language] ?? String
      if (!part) return spell(source)
      const read = (path: string) => {
        this.addWatchFile(join(folder, path))
        return readFileSync(join(folder, path), 'utf8')
      }
      const base = bases[language]
      const sources = [
        ...(base ? [read(`${base}/catalogue.json`), read(`${base}/client.json`)] : []),
        source,
        read(`${language}/client.json`),
      ]
      const all: Record<string, string> = Object.assign({}, ...sources.map((each) => JSON.parse(spell(each))))
      const isWanted = (isFirst ??= findFirstTexts())
      const texts = Object.entries(all).filter(([key]) => isWanted(key) === (part === 'first'))
      const text = JSON.stringify(JSON.stringify(Object.fromEntries(texts)))
      return { code: `export default JSON.parse(${text})`, moduleType: 'js' }
    },
  }
}

/** How browsers call the languages whose catalogues have names of their own. */
const browserNames: Record<string, string> = { bu: 'bg', cs: 'zh', 'nl-be': 'nl' }

function readStartTexts(language: string) {
  const files = readdirSync(join(folder, language)).map((file) => readFileSync(join(folder, language, file), 'utf8'))
  const texts = Object.entries<string>(Object.assign({}, ...files.map((file) => JSON.parse(file))))
  const own = Object.fromEntries(texts.filter(([key]) => key.startsWith('BOOTSTRAP_FAILED_')))
  return [browserNames[language] ?? language, own]
}

/** The few texts, in all languages, for when nothing else can be loaded: they stand in the page. */
export const writeStartTexts: Plugin = {
  name: 'start-texts',
  transformIndexHtml() {
    const languages = readdirSync(folder).filter((language) => language !== 'dech')
    const children = JSON.stringify(Object.fromEntries(languages.map(readStartTexts))).replaceAll('<', '\\u003c')
    return [{ tag: 'script', attrs: { type: 'application/json', id: 'start-texts' }, children, injectTo: 'body' }]
  },
}

/** The page itself loads the French texts: nothing can be shown without them, and other languages only replace some. */
export const loadTexts: Plugin = {
  name: 'load-texts',
  transformIndexHtml: {
    order: 'post',
    handler: (html, { bundle = {} }) =>
      getMissingFiles(html, bundle, 'translates-fr').map((src) => ({
        tag: 'script',
        attrs: { type: 'module', async: true, crossorigin: true, fetchpriority: 'low', src },
        injectTo: 'head',
      })),
  },
}
