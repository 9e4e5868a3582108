// Compares the client with bare pages that draw the same; docs/performance.md explains the figures.
import { cpus } from 'node:os'
import { resolve } from 'node:path'
import { chromium } from '@playwright/test'
import { findChromium } from '../chromium.mjs'
import { parts } from './parts'
import { openBench } from './server'

process.env.TZ = 'Europe/Paris'
/** The names of parts measure those alone: "start", "slow", "list", "writing", "search", "views" … */
const wanted = process.argv.slice(2)
const unknown = wanted.filter((name) => !parts[name])
if (unknown.length) throw new Error(`There is no ${unknown.join(', ')}, only ${Object.keys(parts).join(', ')}`)

const format = (value: number) => value.toFixed(value < 10 ? 1 : 0)
/** Without a figure of the bare page, only the client's is printed. */
function tell(label: string, client: number, bare?: number, unit = '') {
  const others = bare === undefined ? [] : [format(bare) + unit, bare ? `${(client / bare).toFixed(1)} ×` : '']
  const cells = [format(client) + unit, ...others]
  console.log(label.padEnd(48) + cells.map((cell) => cell.padStart(11)).join(''))
}

const browser = await chromium.launch({ executablePath: findChromium(), args: ['--no-first-run'] })
console.log(`${cpus()[0].model.trim()}, ${cpus().length} cores, Chromium ${browser.version()}\n`)
console.log(' '.repeat(48) + ['client', 'bare', 'ratio'].map((title) => title.padStart(11)).join(''))
for (const name of wanted.length ? wanted : Object.keys(parts)) {
  const bench = await openBench(browser, resolve(process.env.QUORVEL_DIST ?? 'dist'))
  await parts[name](bench, tell)
  await bench.close()
}
await browser.close()
