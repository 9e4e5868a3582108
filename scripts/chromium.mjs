import { execFile } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { promisify } from 'node:util'

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']
/** The same browser without a window, which takes a third of the work. */
const windowless = 'chromium-headless-shell'

function find(names) {
  const folders = (process.env.PATH ?? '').split(delimiter)
  const candidates = folders.flatMap((folder) => names.map((name) => join(folder, name)))
  return [process.env.CHROMIUM, ...candidates].find((path) => path && existsSync(path))
}

/** The browser on this machine, if possible as people use it; CHROMIUM names another one. */
export const findChromium = () => find(names) ?? find([windowless])

/** The browser for journeys. */
export const findTestBrowser = () => find([windowless]) ?? findChromium()

/** Installs Debian's package if that needs no password. Otherwise journeys run in any other browser that is there. */
export async function installTestBrowser() {
  const apt = (...args) =>
    promisify(execFile)('apt-get', [...args, '-qq', '-o', 'Acquire::Retries=1', '-o', 'Acquire::http::Timeout=15'], {
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
      timeout: 180_000,
    }).catch(() => {})
  if (!find([windowless]) && process.getuid?.() === 0) {
    console.log('Installing a browser for the journeys …')
    await apt('update')
    await apt('install', '-y', windowless)
    if (!findTestBrowser()) await apt('install', '-y', 'chromium')
  }
  if (!findTestBrowser())
    throw new Error('No Chromium found. Install it, or name it: CHROMIUM=/path/to/chromium npm test')
}
