import { tell } from '@/core/alert/questions'
import { isPhoneShell } from '@/core/config/browser'
import { Config } from '@/core/config/config'
import { Connection } from '@/core/sending/connection'
import { goOn } from '@/core/sending/delivery'
import { Phone } from '@/core/device/phone'
import { Http, isRefused, type ErrorBody } from '@/core/http'
import { isGone } from '@/core/refusals'
import { readWhole } from '@/core/start/answersAhead'
import { User } from '@/core/user/user'

/** What somebody has stored. The server makes all other files anew each time, so nobody asks for them twice. */
const isStored = (address: string) => /\/download\/(blog-article\/|tmp\/)?attachments(\/\d+|\?)/.test(address)

/** Browsers open no window long after a press. */
const longestWait = 3000

/** Returns as soon as the answer begins. One that leads on, to a store or a gateway, leads somewhere. */
async function ask(address: string) {
  const request = async () => {
    const answer = await fetch(address, {
      credentials: 'include',
      headers: Http.getSenderHeaders(address),
      redirect: 'manual',
      cache: 'no-store',
      signal: AbortSignal.timeout(longestWait),
    })
    if (isRefused(answer)) return readWhole(answer)
    void answer.body?.cancel()
    const status = answer.type === 'opaqueredirect' ? 200 : answer.status
    return { status, isOk: status < 400, isJson: false, text: '' }
  }
  const { status } = await Http.hear(request).catch((failure: ErrorBody) => {
    if (failure instanceof Error) throw failure
    return failure
  })
  return { status }
}

/**
 * Safari opens windows during a press only: once an answer has been awaited, it silently doesn't. So the page stands still
 * there until the server has said whether the file opens.
 */
function opensInPress(address: string) {
  const target = isStored(address) ? address : `${Config.apiUrl}/user/token`
  const question = new XMLHttpRequest()
  question.open('HEAD', target, false)
  question.withCredentials = true
  try {
    question.send()
  } catch {
    return true // a store elsewhere doesn't tell
  }
  return ![401, 403, 404, 410].includes(question.status)
}

/** Whether a file opens for this person. If it doesn't, they are told. A session that has run out is renewed for it. */
async function opens(address: string) {
  if (!isStored(address)) return !User.isLoggedIn() || User.getToken().then(() => true)
  try {
    const refused = await ask(address)
    const isOver = refused.status === 401 && User.isLoggedIn()
    const answer = isOver ? await goOn(Http, () => ask(address), refused) : refused
    if (answer.status < 400) return true
    if (isGone({ ...answer, data: null })) tell('UI_FILE_GONE')
    else Http.onFailure({ ...answer, data: null })
    return false
  } catch (error) {
    if ((error as Error).name === 'TimeoutError' || !(await Connection.check())) return true // nobody can tell
    Http.onFailure({ status: 0, data: null })
    return false
  }
}

/**
 * The address with which a file opens for this person, or none, and they are told why. The session's cookie opens files in
 * a browser. The key goes along only where there is none: in the phone's own browser, and for the person whom an
 * administrator assists.
 */
export async function findFile(address: string) {
  if (!Config.isServerAddress(address)) return address
  if (Config.isSafari && !isPhoneShell() && opensInPress(address)) return address
  if (!(await opens(address))) return null
  return isPhoneShell() || User.isSwitched() ? Config.getUrlWithToken(address) : address
}

/** What the server makes for whoever asks, to be saved. Phones put a calendar's entry where it belongs. */
const isMade = (address: string) =>
  !isStored(address) && /\/(download(?!\/links)|exports?|pdf|stats)\b/.test(new URL(address).pathname)

/** Saves what is to be saved. WebKit leaves a window open, and empty, that was opened for that. */
async function findOrSave(address: string, savedAs?: string) {
  const url = await findFile(address)
  const isSaved = savedAs !== undefined || (Config.isSafari && Config.isServerAddress(address) && isMade(address))
  // Elsewhere than on the page's own server, a refusal would take the page's place.
  if (!url || !isSaved || new URL(url).origin !== location.origin) return url
  const link = Object.assign(document.createElement('a'), { href: url, download: savedAs ?? '' })
  link.dataset.isOpened = ''
  document.body.append(link)
  link.click()
  link.remove()
  return null
}

/** An iPhone's application ignores a click that comes after an answer, so its system has to show the file. */
async function showOnPhone(address: string) {
  if (!Config.isServerAddress(address)) return address
  const url = await findFile(address)
  if (url) await Phone.openBrowser({ url })
  return null
}

export function openFilesInSession() {
  Config.findFile = isPhoneShell() ? showOnPhone : findOrSave
}
