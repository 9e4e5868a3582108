/*
 * Checks that paths in backticks, in Markdown files and in the comments of code, lead to something
 * on disk. The test collects all lost ones before it compares, so that one run names them together
 * with their files.
 */
import { execFileSync } from 'node:child_process'
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { expect, test } from 'vitest'

const endings = ['', '.ts', '.vue', '.mjs']
const rooms = [...readdirSync('src'), 'server', 'tests', 'scripts', 'docs', 'config']
const isComment = (line: string) => /^\s*(\/\/|\/?\*)|\/\/ /.test(line)

/** The places that a file names in its text, such as `core/http` or `server/README.md`. */
function readPlaces(file: string) {
  const lines = readFileSync(file, 'utf8').split('\n')
  const texts = file.endsWith('.md') ? lines : lines.filter(isComment)
  return [...texts.join('\n').matchAll(/`((?:\.\.?|\w+)\/[\w./-]+)`/g)].map(([, place]) => place)
}

function isThere(place: string, file: string) {
  // A first part that is no known folder, as in `text/html`, means something else than a place.
  if (!place.startsWith('.') && !rooms.includes(place.split('/')[0])) return true
  // `core/http` is also looked for as `src/core/http.ts`; a path with a dot counts from the folder
  // of its file.
  const paths = place.startsWith('.') ? [join(dirname(file), place)] : [place, join('src', place)]
  return paths.some((path) => endings.some((ending) => existsSync(path + ending)))
}

test('documents and comments lead to files that are there', () => {
  const files = execFileSync('git', ['ls-files', '*.md', '*.ts', '*.vue', '*.mjs'], { encoding: 'utf8' }).trim()
  const lost = files
    .split('\n')
    .filter(existsSync)
    .flatMap((file) => readPlaces(file).flatMap((place) => (isThere(place, file) ? [] : `${file}: ${place}`)))
  expect(lost).toEqual([])
})
