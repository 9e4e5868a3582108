import { Config } from '@/core/config/config'
import { isCall, isFileAddress, parseAddress } from '@/core/fileAddress'
import { isPlainColor, type Shape } from '@/core/answerShapes'

/** Whether an address is the platform's own: of its pages, which the phone application holds, its server or its files. */
export const isOwn = ({ origin }: URL) =>
  [location.href, Config.frontUrl, Config.apiUrl, Config.staticUrl].some((own) =>
    origin.endsWith(`//${parseAddress(own ?? '')?.host}`),
  )

/** Whether a server of the house would take it for the reader's wish when the address loads. */
export const callsUs = (url: URL) => isCall(url) && (isOwn(url) || Config.isInternalLink(url))

/** What loads without a press, on the platform itself, may only be a file. */
export const isHarmless = (url: URL) =>
  !url.protocol.startsWith('http') || (isOwn(url) ? isFileAddress(url) : !callsUs(url))

/** The address of a picture in a record. One that does something else counts as none. */
export const picture: Shape<string> = {
  read(value) {
    if (typeof value !== 'string') return undefined
    const url = parseAddress(value)
    return !value || (url && isHarmless(url)) ? value : undefined
  },
}

/**
 * A colour in a record. One that asks for a picture, in the reader's name, counts as none. Answers need this only where
 * the member's name doesn't tell that it is a colour.
 */
export const color: Shape<string> = {
  read: (value) => (typeof value === 'string' && isPlainColor(value) ? value : undefined),
}
