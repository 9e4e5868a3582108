// What a page loads before it shows, compressed, catalogues aside. A page is the start plus its screens.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { budgets } from './firstPage.mjs'

const manifest = JSON.parse(readFileSync('dist/.vite/manifest.json', 'utf8'))

function collectScripts(entry, found = new Set()) {
  const chunk = manifest[entry] ?? Object.values(manifest).find(({ name }) => name === entry)
  if (!chunk) throw new Error(`${entry} is no longer a part of its own: name the page's screens anew`)
  if (found.has(chunk.file)) return found
  found.add(chunk.file)
  for (const imported of chunk.imports ?? []) collectScripts(imported, found)
  return found
}

/** The names of a build's files differ each time, and don't compress. */
const withoutHashes = (text) => text.replace(/-[\w-]{8}(?=\.(?:js|css)\b)/g, '')

const sizes = new Map()
function sizeOf(file) {
  if (!sizes.has(file)) sizes.set(file, gzipSync(withoutHashes(readFileSync(join('dist', file), 'utf8'))).length)
  return sizes.get(file)
}

let isOver = false
for (const { name, limit, files: entries } of budgets) {
  const files = entries.reduce((found, entry) => collectScripts(entry, found), new Set(['index.html']))
  const total = [...files].reduce((sum, file) => sum + sizeOf(file), 0) / 1000
  if (total > limit) isOver = true
  console.log(`${name}: ${total.toFixed(1)} kB of ${limit} kB`)
  if (process.argv.includes('--files'))
    for (const file of [...files].sort((one, other) => sizeOf(other) - sizeOf(one)))
      console.log(`  ${(sizeOf(file) / 1000).toFixed(1).padStart(6)} kB  ${file}`)
}

/** Files that import each other in a circle fail as they load: one of them runs while the other is still empty. */
const isCircle = (entry) =>
  (manifest[entry].imports ?? []).some((next) => collectScripts(next).has(manifest[entry].file))
const circles = Object.keys(manifest).filter(isCircle)
if (circles.length) console.log(`These files need each other (scripts/chunks.ts): ${circles.join(', ')}`)

if (isOver) {
  console.log('Over the budget: `node scripts/budget.mjs --files` shows what weighs.')
}
if (isOver || circles.length) process.exit(1)
