/*
 * Looks up the paths that documents and comments name in backticks, and fails with a list of those
 * that don't exist. Paths are resolved from the working directory, so the test must run in the
 * root of the project.
 */
import { execFileSync } from 'node:child_process'
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { expect, test } from 'vitest'

const endings = ['', '.ts', '.vue', '.mjs']
const rooms = [...readdirSync('src'), 'server', 'tests', 'scripts', 'docs', 'config']
const isComment = (line: string) => /^\s*(\/\/|\/?\*)|\/\/ /.test(line)

/** The files and folders that a file names in its text, such as `core/http` or `server/README.md`. */
function readPaths(file: string) {
  const lines = readFileSync(file, 'utf8').split('\n')
  // In code only lines with a comment count, since template strings stand in backticks too.
  const texts = file.endsWith('.md') ? lines : lines.filter(isComment)
  return [...texts.join('\n').matchAll(/`((?:\.\.?|\w+)\/[\w./-]+)`/g)].map(([, path]) => path)
}

function isThere(path: string, file: string) {
  if (!path.startsWith('.') && !rooms.includes(path.split('/')[0])) return true
  const found = path.startsWith('.') ? [join(dirname(file), path)] : [path, join('src', path)]
  return found.some((one) => endings.some((ending) => existsSync(one + ending)))
}

test('documents and comments lead to files that are there', () => {
  // Git goes on listing a file that was deleted but not staged; reading it would throw, hence the
  // filter on existence below.
  const files = execFileSync('git', ['ls-files', '*.md', '*.ts', '*.vue', '*.mjs'], { encoding: 'utf8' }).trim()
  const lost = files
    .split('\n')
    .filter(existsSync)
    .flatMap((file) => readPaths(file).flatMap((path) => (isThere(path, file) ? [] : `${file}: ${path}`)))
  expect(lost).toEqual([])
})
