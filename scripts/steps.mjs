// Runs the checks and counts the tests that passed and failed.
import { spawn } from 'node:child_process'
import { mkdirSync, readFileSync, rmSync } from 'node:fs'

const results = 'test-results/reports'
const counts = []

rmSync('test-results', { recursive: true, force: true })
mkdirSync(results, { recursive: true })

// A test that passes only at the second try counts as passed, but is named: it may not wait for something it needs.

/** Reads from a report how many tests passed and how many failed. */
const readUnits = ({ numPassedTests, numFailedTests }) => [numPassedTests, numFailedTests]
const readJourneys = ({ stats }) => [stats.expected + stats.flaky, stats.unexpected]

/** A check without a report counts as one. */
function count(isPassed, { report, read }) {
  if (!report) return [Number(isPassed), Number(!isPassed)]
  try {
    const [passed, failed] = read(JSON.parse(readFileSync(report, 'utf8')))
    return [passed, isPassed ? failed : Math.max(failed, 1)]
  } catch {
    return [0, 1]
  }
}

/** Runs a command of the project, and prints what it said if it fails or is worth reading. */
function run(name, [command, ...args], options = {}) {
  const startedAt = Date.now()
  return new Promise((resolve) => {
    const child = spawn(command, args, { env: { ...process.env, ...options.env }, shell: process.platform === 'win32' })
    let output = ''
    child.stdout.on('data', (text) => (output += text))
    child.stderr.on('data', (text) => (output += text))
    child.on('close', (code) => {
      const isPassed = code === 0
      console.log(`${isPassed ? '✓' : '✗'} ${name} (${((Date.now() - startedAt) / 1000).toFixed(1)} s)`)
      if (!isPassed || options.isTold?.(output)) console.log(output.trimEnd())
      counts.push(count(isPassed, options))
      resolve(isPassed)
    })
  })
}

export const checkFormat = (files) =>
  run('formatting', ['npx', 'prettier', '--check', '--log-level', 'warn', '--ignore-unknown', ...files])

export const checkTypes = () =>
  run('types', ['npx', 'vue-tsc', '--noEmit', '--incremental', '--tsBuildInfoFile', 'node_modules/.cache/types.json'])

export const lint = (files) =>
  run('lint', [
    ...['npx', 'eslint', '--max-warnings', '0', '--no-warn-ignored'],
    ...['--cache', '--cache-strategy', 'content', '--cache-location', 'node_modules/.cache/eslint'],
    ...files,
  ])

/** All, or those that import one of the changed files. */
export function runUnitTests(name = 'unit tests', { changed, options = [] } = {}) {
  const report = `${results}/${name}.json`
  const reporters = ['default', 'json', './scripts/flaky.mjs'].map((reporter) => `--reporter=${reporter}`)
  const command = [
    ...['npx', 'vitest', ...(changed ? ['related', '--run', ...changed] : ['run'])],
    ...['--retry=1', ...reporters, `--outputFile=${report}`, ...options],
  ]
  return run(name, command, { report, read: readUnits, isTold: (output) => /^flaky: /m.test(output) })
}

export const build = () => run('build', ['npx', 'vite', 'build', '--logLevel', 'warn'])
export const checkSize = () => run('size budget', ['node', 'scripts/budget.mjs'], { isTold: () => true })

export function runJourneys(...files) {
  const report = `${results}/journeys.json`
  const env = { PLAYWRIGHT_JSON_OUTPUT_NAME: report }
  const command = ['npx', 'playwright', 'test', '--retries=1', '--reporter=dot,json', ...files]
  const isTold = (output) => /^ +\d+ flaky/m.test(output)
  return run('browser journeys', command, { report, read: readJourneys, env, isTold })
}

/** Prints the totals and sets the exit code. */
export function finish() {
  const [passed, failed] = [0, 1].map((index) => counts.reduce((sum, count) => sum + count[index], 0))
  console.log(`\n${passed} passed, ${failed} failed`)
  process.exit(failed ? 1 : 0)
}
