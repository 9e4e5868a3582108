import { existsSync, readFileSync, statSync } from 'node:fs'
import { dirname, join, resolve } from 'node:path'

export const statement = /^(?:import|export)\s(type\s)?([\w$*{},\s]*)'([^']+)'/gm
const laterImport = /\bimport\('([^']+)'\)/g
const isFile = (path) => existsSync(path) && statSync(path).isFile()

/** `{ a, type B }` needs the file, `{ type A, type B }` only its types. */
const hasTypesOnly = (names) => /^\{\s*(?:type\s[^,}]+,\s*)*(?:type\s[^,}]+)?\}/.test(names)

export function locate(name, file, root) {
  const path = name.startsWith('@/')
    ? join(root, 'src', name.slice(2))
    : name.startsWith('.') && resolve(dirname(file), name)
  return path && [path, `${path}.ts`].find(isFile)
}

/**
 * The files that a file imports: with `types` those too that it needs for its types only, with `onDemand` those that load
 * later, each with the position of its import.
 */
export function readImports(file, { root, types, onDemand }) {
  const text = readFileSync(file, 'utf8')
  const found = [...text.matchAll(statement)]
    .filter(([, type, names]) => types || !(type || hasTypesOnly(names)))
    .map(({ index, 3: name }) => ({ index, name }))
  if (onDemand) found.push(...[...text.matchAll(laterImport)].map(({ index, 1: name }) => ({ index, name })))
  return found.map(({ index, name }) => ({ index, path: locate(name, file, root) })).filter(({ path }) => path)
}

/** Those of the files that import a changed one, directly or not, and the changed ones themselves. */
export function findDependents(changed, files, root) {
  const importers = new Map()
  for (const file of files)
    for (const { path } of readImports(file, { root, types: false, onDemand: true }))
      importers.set(path, [...(importers.get(path) ?? []), file])
  const found = new Set(changed)
  for (const file of found) for (const importer of importers.get(file) ?? []) found.add(importer)
  return [...found]
}
