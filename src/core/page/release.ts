import { Alert } from '@/core/alert/alert'
import { isConfirmed, tell } from '@/core/alert/questions'
import { firstScreen } from '@/core/firstScreen'
import { isPartStuck, loadPart } from '@/core/parts'
import { t } from '@/core/translations/translate'
import { agreesToLeave } from './leaving'

const scripts = () =>
  [...document.querySelectorAll('script[type=module][src]')].map((script) => script.getAttribute('src')!)

const askAnew = (address: string, method = 'GET') =>
  fetch(address, { method, cache: 'no-store', signal: AbortSignal.timeout(5000) })

/**
 * Whether missing code can only be loaded with a new page: a newer release has replaced the files, or the browser doesn't
 * ask for them again although they can be reached.
 */
export async function needsNewPage() {
  try {
    const answer = await askAnew('/')
    const page = await answer.text()
    if (!answer.ok) return false
    if (scripts().some((file) => !page.includes(file))) return true
    return isPartStuck() && (await askAnew(scripts()[0], 'HEAD')).ok
  } catch {
    return false // the line is cut
  }
}

/** Reloads the page, with the newest release. Asks first if there is unsent input. */
export async function renewPage() {
  if (await agreesToLeave()) location.reload()
}

/** Tries to load something again, and reloads the page when only that helps. */
export async function tryAgain(load: () => unknown) {
  if (await needsNewPage()) {
    Alert.cancel() // a menu whose code is missing: the question about unsaved work would wait behind it
    await renewPage()
  }
  return load()
}

/** Says that a press did nothing because its code couldn't be loaded. */
export async function tellMissing() {
  if (!(await needsNewPage())) return tell('UI_LOAD_FAILED')
  const button = { label: t('BOOTSTRAP_FAILED_ACTION') }
  if (await isConfirmed({ text: t('POSTS_AVAILABLE_UPDATE_TEXT'), button })) await renewPage()
}

/** Runs an action once its code is there. */
export async function withPart<Module>(load: () => Promise<Module>, run: (part: Module) => unknown) {
  const part = await loadPart(load).catch(() => null)
  if (part) await run(part)
  else await tellMissing()
}

/** Loads code that the first screen doesn't need right after it. The returned function runs an action in it. */
export function afterFirstScreen<Module>(load: () => Promise<Module>) {
  firstScreen.then(() => loadPart(load)).catch(() => {}) // the action loads it again
  return (run: (part: Module) => unknown) => withPart(load, run)
}
