// Everything that must hold before a change lands, side by side where it can be.
import { spawn } from 'node:child_process'
import { mkdirSync, readFileSync, rmSync } from 'node:fs'
import { findChromium, installChromium } from './chromium.mjs'

const results = 'test-results/reports'
const steps = []

function run(name, command, args, env = {}) {
  const startedAt = Date.now()
  return new Promise((resolve) => {
    const child = spawn(command, args, { env: { ...process.env, ...env }, shell: process.platform === 'win32' })
    let output = ''
    child.stdout.on('data', (text) => (output += text))
    child.stderr.on('data', (text) => (output += text))
    child.on('close', (code) => {
      const seconds = ((Date.now() - startedAt) / 1000).toFixed(1)
      console.log(`${code === 0 ? '✓' : '✗'} ${name} (${seconds} s)`)
      if (code !== 0 || name === 'size budget') console.log(output.trimEnd())
      steps.push({ name, isPassed: code === 0 })
      resolve(code === 0)
    })
  })
}

const npx = (name, ...args) => run(name, 'npx', args)

function countUnitTests() {
  const { numPassedTests, numFailedTests } = JSON.parse(readFileSync(`${results}/unit.json`, 'utf8'))
  return [numPassedTests, numFailedTests]
}

function countJourneys() {
  const { expected, flaky, unexpected } = JSON.parse(readFileSync(`${results}/journeys.json`, 'utf8')).stats
  return [expected + flaky, unexpected]
}

/** A step without a report counts as one check of its own. */
function countTests() {
  const reports = { 'unit tests': countUnitTests, 'browser journeys': countJourneys }
  return steps.map(({ name, isPassed }) => {
    try {
      const [passed, failed] = reports[name]?.() ?? [Number(isPassed), Number(!isPassed)]
      return isPassed || failed ? [passed, failed] : [passed, 1]
    } catch {
      return [0, 1]
    }
  })
}

if (!findChromium()) installChromium()
rmSync('test-results', { recursive: true, force: true })
mkdirSync(results, { recursive: true })

async function checkClient() {
  if (!(await npx('build', 'vite', 'build', '--logLevel', 'warn'))) return
  await run('size budget', 'node', ['scripts/budget.mjs'])
  const reporters = { PLAYWRIGHT_JSON_OUTPUT_NAME: `${results}/journeys.json` }
  await run('browser journeys', 'npx', ['playwright', 'test', '--reporter=line,json'], reporters)
}

async function checkCode() {
  await Promise.all([
    npx('formatting', 'prettier', '--check', '--log-level', 'warn', '.'),
    npx('types', 'vue-tsc', '--noEmit'),
  ])
  await Promise.all([
    npx('lint', 'eslint', '.', '--max-warnings', '0'),
    npx('unit tests', 'vitest', 'run', '--reporter=default', '--reporter=json', `--outputFile=${results}/unit.json`),
  ])
}

await checkCode()
await checkClient()

const counts = countTests()
const [passed, failed] = [0, 1].map((index) => counts.reduce((sum, count) => sum + count[index], 0))
console.log(`\n${passed} passed, ${failed} failed`)
process.exit(failed ? 1 : 0)
