import { readStartTexts } from '@/core/translations/startTexts'

const isReload = () => {
  const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  return visit?.type === 'reload'
}
const isServerThere = () =>
  fetch('/', { method: 'HEAD', cache: 'no-store' }).then(
    ({ ok }) => ok,
    () => false,
  )

/** Nothing of the client is there: not even its styles. */
function tell() {
  const texts = readStartTexts()
  const notice = document.createElement('div')
  notice.setAttribute('role', 'alert')
  notice.style.cssText = `position: fixed; z-index: 1; inset: 0; display: grid; gap: 12px; justify-items: center;
    width: min(300px, 80vw); height: fit-content; margin: auto; padding: 24px; border-radius: 10px; background: #fff;
    box-shadow: 0 8px 32px #0003; font: 16px/1.5 system-ui; text-align: center`
  const [title, text, button] = ['strong', 'p', 'button'].map((name) => document.createElement(name))
  title.textContent = texts.BOOTSTRAP_FAILED_TITLE
  text.style.margin = '0'
  text.textContent = texts.BOOTSTRAP_FAILED_TEXT
  button.textContent = texts.BOOTSTRAP_FAILED_ACTION
  button.style.cssText = 'padding: 10px 16px; border: 1px solid; border-radius: 8px; background: none; font: inherit'
  button.onclick = () => location.reload()
  notice.append(title, text, button)
  document.body.append(notice)
}

/**
 * A page from before a new release names scripts that are gone. It is loaded once more, which brings the new one. If that
 * doesn't help, this says so.
 */
export function watchScripts() {
  let isMissing = false
  addEventListener(
    'error',
    async ({ target }) => {
      // Texts come apart: the client starts without them.
      if (isMissing || !(target instanceof HTMLScriptElement) || target.type !== 'module' || target.async) return
      isMissing = true
      if (!isReload() && (await isServerThere())) location.reload()
      else tell()
    },
    true,
  )
}
