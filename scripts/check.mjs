// Runs the checks that a change concerns, compared with the main branch: quick enough to run after every step.
import { execFileSync } from 'node:child_process'
import { existsSync, readFileSync, readdirSync } from 'node:fs'
import { relative, resolve } from 'node:path'
import { installTestBrowser } from './chromium.mjs'
import { findTypesOfProps, isSameCode } from './code.mjs'
import { findDependents } from './imports.mjs'
import { build, checkFormat, checkSize, checkTypes, finish, lint, runJourneys, runUnitTests } from './steps.mjs'

const root = process.cwd()
const toPath = (file) => resolve(root, file)
const read = (...args) => execFileSync('git', args, { encoding: 'utf8', stdio: 'pipe' })
const list = (...args) => read(...args).match(/.+/g) ?? []

const [base] = list('merge-base', 'HEAD', process.argv[2] ?? 'main')
const files = [...list('diff', '--name-only', base), ...list('ls-files', '--others', '--exclude-standard')].filter(
  (file) => existsSync(file),
)
const paths = list('ls-files', 'src')
  .filter((file) => /\.(ts|vue)$/.test(file) && existsSync(file))
  .map(toPath)
const typesOfProps = findTypesOfProps(paths, root)

/** Types are checked as such: where a file does the same as before, no test finds more. */
function doesTheSame(file) {
  if (!/\.m?ts$/.test(file) || typesOfProps.includes(toPath(file))) return false
  try {
    return isSameCode(read('show', `${base}:${file}`), readFileSync(file, 'utf8'))
  } catch {
    return false // it is new, or can't be read
  }
}

const changed = files.filter((file) => !doesTheSame(file))
const isTouched = (pattern) => changed.some((file) => pattern.test(file))

/** Names compare without capitals and a plural "s". */
const singular = (name) => name.toLowerCase().replace(/s$/, '')

/** The changed files and all that import them. */
const findTouched = () => findDependents(changed.map(toPath), paths, root).map((path) => relative(root, path))

/** A journey is touched when a touched file, or a folder above it, has the same name. */
function findJourneys() {
  const names = new Set(
    findTouched()
      .flatMap((file) => file.replace(/\.\w+$/, '').split(/[/.]/))
      .map(singular),
  )
  return readdirSync('tests').filter((file) => {
    const [journey, kind] = file.split('.')
    return kind === 'journey' && [...names].some((name) => name.length > 2 && singular(journey).startsWith(name))
  })
}

async function checkClient() {
  if (!isTouched(/^(src|server|config|public|tests|scripts\/bench|index\.html|vite)/)) return
  // Every change can break the start.
  const journeys = new Set(['start.journey.ts', ...findJourneys()])
  const [isBuilt] = await Promise.all([build(), installTestBrowser()])
  if (isBuilt) await Promise.all([checkSize(), runJourneys(...[...journeys].map((name) => `tests/${name}`))])
}

async function checkUnits() {
  if (isTouched(/^(src|config|vite)/))
    await runUnitTests('client tests', { changed, options: ['--project=client', '--passWithNoTests'] })
  // The server finds its files by itself, so imports don't tell which of its tests a change concerns.
  if (isTouched(/^(server|scripts)\//)) await runUnitTests('server tests', { options: ['--project=server'] })
}

console.log(`${files.length} changed files, ${changed.length} of them in more than their types`)
if (files.length) {
  const code = files.filter((file) => /\.(ts|mjs|js|vue)$/.test(file))
  const checks = code.length ? [checkTypes(), lint(code), checkUnits()] : []
  await Promise.all([checkFormat(files), ...checks])
  await checkClient()
}
finish()
