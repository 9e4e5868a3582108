import { Config } from '@/core/config/config'
import { Http, quietly } from '@/core/http'
import { wait } from '@/core/later'
import { User } from '@/core/user/user'

/** By picture, film or sound: for which address, and how often, it was asked for again. */
const repeated = new WeakMap<Element, { src: string; times: number }>()
let renewal: Promise<unknown> | null = null

/** Any request renews a session that has run out, except those that the browser sends by itself. */
const renewSession = () =>
  (renewal ??= quietly(Http.get('/user/token', { isOptional: true }))
    .catch(() => {})
    .finally(() => (renewal = null)))

const isOwn = (address: string) => address.startsWith(new URL(Config.staticUrl, location.href).href)

/** Where each film or sound was when it was last asked for again. */
const resumed = new WeakMap<Element, string>()

/** A film asks for its next part only when somebody plays on, or moves on in it: the session may have run out by then. */
async function resume(event: Event) {
  const film = event.target
  if (!(film instanceof HTMLMediaElement) || film.error?.code !== MediaError.MEDIA_ERR_NETWORK) return
  const { currentTime, currentSrc, paused } = film
  const moment = `${currentTime} ${currentSrc}`
  if (!User.isLoggedIn() || resumed.get(film) === moment || !isOwn(currentSrc)) return
  resumed.set(film, moment)
  event.stopImmediatePropagation()
  await renewSession()
  if (film.currentSrc !== currentSrc) return
  film.load()
  film.currentTime = currentTime
  if (!paused) film.play().catch(() => {}) // a browser that wants another press leaves it paused
}

/** Some servers check each new file first, and say until then that there is none. In ms. */
const pauses = [2000, 4000, 8000]
const isStored = (address: string) => /\/attachments\//.test(address)

/**
 * After a pause, pictures and films may be the first to ask the server. Each one that fails is asked for once more in a
 * renewed session, and what somebody has stored a few times, before anything else hears of its failure.
 */
export function repeatPictures(failed: EventTarget[]) {
  const repeat = async (event: Event) => {
    const element = event.target
    const isMeant = element instanceof HTMLImageElement || element instanceof HTMLSourceElement
    if (!isMeant || !User.isLoggedIn()) return
    const { src } = element
    const known = repeated.get(element)
    const times = known?.src === src ? known.times : 0
    if (!isOwn(src) || times > (isStored(src) ? pauses.length : 0)) return
    repeated.set(element, { src, times: times + 1 })
    event.stopImmediatePropagation()
    await (times ? wait(pauses[times - 1]) : renewSession())
    if (element.src !== src) return
    element.src = src
    const media = element.closest<HTMLMediaElement>('video, audio')
    // Another of its files may play by now.
    if (media?.networkState !== HTMLMediaElement.NETWORK_NO_SOURCE) return
    const isStarted = !media.paused
    media.load()
    if (isStarted) media.play().catch(() => {}) // a browser that wants another press leaves it paused
  }
  document.addEventListener('error', repeat, true)
  document.addEventListener('error', resume, true)
  for (const picture of failed) picture.dispatchEvent(new Event('error'))
}
