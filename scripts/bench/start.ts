import { spawn } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { findChromium } from '../chromium.mjs'
import type { Bench, StartTimes } from './server'

const quiet = ['--no-first-run', '--disable-background-networking', '--disable-component-update', '--disable-sync']

/**
 * How long a page takes from its opening to its first card, or to the first words of its article, with an empty browser
 * cache. The person is signed in unless they are a visitor. No debugger is attached: it would record a stack for every
 * request, which takes longer than the page itself.
 */
export async function measureStart({ server, settings }: Bench, path: string, url = server.url, isVisitor = false) {
  const profile = mkdtempSync(join(tmpdir(), 'quorvel-profile-'))
  const address = isVisitor ? url + path : `${url}/bench/sign-in?to=${path}`
  const options = ['--headless=new', '--no-sandbox', '--window-size=1280,800', `--user-data-dir=${profile}`, ...quiet]
  const time = new Promise<StartTimes>((resolve) => (settings.onFirstCard = resolve))
  const browser = spawn(findChromium()!, [...options, address], { stdio: 'ignore', detached: true })
  const end = new Promise((resolve) => browser.once('exit', resolve))
  try {
    return await time
  } finally {
    process.kill(-browser.pid!, 'SIGKILL') // else it still writes while its folder goes
    await end
    rmSync(profile, { recursive: true, force: true, maxRetries: 5 })
  }
}
