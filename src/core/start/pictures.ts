import { Config } from '@/core/config/config'
import { Http, quietly } from '@/core/http'
import { User } from '@/core/user/user'

/** The address that each picture was asked for again. */
const repeated = new WeakMap<HTMLImageElement, string>()
let renewal: Promise<unknown> | null = null

/** Any request renews a session that has run out, except those of pictures, which the browser sends by itself. */
const renewSession = () =>
  (renewal ??= quietly(Http.get('/user/token', { isOptional: true }))
    .catch(() => {})
    .finally(() => (renewal = null)))

/**
 * After a pause, pictures may be the first to ask the server. Each one that fails is asked for once more in a renewed
 * session, before anything else hears of its failure.
 */
export function repeatPictures() {
  const repeat = async (event: Event) => {
    const image = event.target
    if (!(image instanceof HTMLImageElement) || !User.isLoggedIn()) return
    const { src } = image
    if (repeated.get(image) === src || !src.startsWith(new URL(Config.staticUrl, location.href).href)) return
    repeated.set(image, src)
    event.stopImmediatePropagation()
    await renewSession()
    if (image.src === src) image.src = src
  }
  document.addEventListener('error', repeat, true)
}
