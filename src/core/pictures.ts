import { Config } from '@/core/config/config'
import { isFileAddress, parseAddress } from '@/core/fileAddress'
import type { Shape } from '@/core/answerShapes'

const isOurs = (url: URL) =>
  [location.href, Config.apiUrl].some((own) => parseAddress(own)?.origin === url.origin) || Config.isInternalLink(url)

/** What loads without a press, on the platform itself, may only be a file. */
export const isHarmless = (url: URL) => !url.protocol.startsWith('http') || !isOurs(url) || isFileAddress(url)

/** The address of a picture in a record. One that does something else counts as none. */
export const picture: Shape<string> = {
  read(value) {
    const url = typeof value === 'string' ? parseAddress(value) : null
    return url && isHarmless(url) ? (value as string) : undefined
  },
}

/** The address of a picture that the server knows by its name. No name leads out of its folder. */
export function forgePictureUrl(folder: string, name?: string | null) {
  const given = String(name)
  const safe = /\.\.|[?#%\\]/.test(given) ? encodeURIComponent(given.replace(/^.*[\\/]/, '')) : given
  return `${Config.staticUrl}download/${folder}/${safe}`
}
