import { Config } from '@/core/config/config'
import { isFileAddress, parseAddress, readPath } from '@/core/fileAddress'
import type { Shape } from '@/core/answerShapes'

/** Whether an address is the platform's own: of its pages, which the phone application holds, its server or its files. */
export const isOwn = ({ origin }: URL) =>
  [location.href, Config.frontUrl, Config.apiUrl, Config.staticUrl].some((own) =>
    origin.endsWith(`//${parseAddress(own ?? '')?.host}`),
  )

/** Whether loading it would call a server of the house, which takes it for the reader's wish. */
export const isCall = (url: URL) => (isOwn(url) || Config.isInternalLink(url)) && readPath(url) === 'call'

/** What loads without a press, on the platform itself, may only be a file. */
export const isHarmless = (url: URL) =>
  !url.protocol.startsWith('http') || (isOwn(url) ? isFileAddress(url) : !isCall(url))

/** The address of a picture in a record. One that does something else counts as none. */
export const picture: Shape<string> = {
  read(value) {
    if (typeof value !== 'string') return undefined
    const url = parseAddress(value)
    return !value || (url && isHarmless(url)) ? value : undefined
  },
}

/** The address of a picture that the server knows by its name. No name leads out of its folder. */
export function forgePictureUrl(folder: string, name?: string | null) {
  const given = String(name)
  const safe = /\.\.|[?#%\\]/.test(given) ? encodeURIComponent(given.replace(/^.*[\\/]/, '')) : given
  return `${Config.staticUrl}download/${folder}/${safe}`
}
