import { Alert } from '@/core/alert/alert'
import { isConfirmed } from '@/core/alert/questions'
import { firstScreen } from '@/core/firstScreen'
import { loadPart } from '@/core/parts'
import { t } from '@/core/translations/translate'
import { agreesToLeave } from './leaving'

const scripts = () =>
  [...document.querySelectorAll('script[type=module][src]')].map((script) => script.getAttribute('src')!)

/**
 * Whether only a new page brings what is missing: a newer release has replaced the files. Somebody who has tried in vain
 * before gets one as soon as the server answers, since some browsers never ask for a missing file again.
 */
export async function needsNewPage(hasTried = false) {
  try {
    const answer = await fetch('/', { cache: 'no-store', signal: AbortSignal.timeout(5000) })
    const page = await answer.text()
    return answer.ok && (hasTried || scripts().some((file) => !page.includes(file)))
  } catch {
    return false // the line is cut
  }
}

/** Loads the page anew, with the newest release. Whoever has begun something on it is asked first. */
export async function renewPage() {
  if (await agreesToLeave()) location.reload()
}

/** Loads once more what has not come, or the page when only that helps. */
export async function tryAgain(load: () => unknown, hasTried = false) {
  if (await needsNewPage(hasTried)) await renewPage()
  return load()
}

/** Tells of a press that did nothing, because its code couldn't be loaded. */
export async function tellMissing() {
  if (!(await needsNewPage())) return Alert.showToast({ text: t('UI_LOAD_FAILED') })
  const button = { label: t('BOOTSTRAP_FAILED_ACTION') }
  if (await isConfirmed({ text: t('POSTS_AVAILABLE_UPDATE_TEXT'), button })) await renewPage()
}

/** What a press needs and the first screen doesn't: it comes right after that. A press before runs once it is there. */
export function afterFirstScreen<Module>(load: () => Promise<Module>) {
  firstScreen.then(() => loadPart(load)).catch(() => {}) // whoever needs it asks again
  return async (run: (part: Module) => unknown) => {
    const part = await loadPart(load).catch(() => null)
    if (part) run(part)
    else tellMissing()
  }
}
