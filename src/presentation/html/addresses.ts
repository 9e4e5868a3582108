import { Config } from '@/core/config/config'
import { parseAddress } from '@/core/fileAddress'
import { isHarmless } from '@/core/pictures'
import { frameHosts } from './allowed'
import { getRest } from './untangle'

const linkSchemes = ['http:', 'https:', 'ftp:', 'mailto:', 'tel:', 'sms:', 'local:']
const imageSchemes = ['http:', 'https:', 'local:', 'blob:', 'chrome-extension:']
// Only kinds of documents that can't contain scripts, as an HTML page in a "data:" address could.
const linkData = /^data:(image\/(png|jpe?g|gif|webp)|application\/pdf|text\/(plain|csv))[;,]/
const mediaData = /^data:(image|audio|video)\//
const drawing = /^data:image\/svg/i

function isAllowed(address: string, schemes: string[], data: RegExp) {
  const url = parseAddress(address)
  // The phone application has a scheme of its own for its pages.
  return url !== null && (schemes.includes(url.protocol) || url.protocol === location.protocol || data.test(url.href))
}

export const isAllowedLink = (address: string) => isAllowed(address, linkSchemes, linkData)
export function isAllowedImage(address: string) {
  const url = isAllowed(address, imageSchemes, mediaData) && parseAddress(address)
  return url && isHarmless(url) && (!drawing.test(url.href) || Boolean(getRest()?.isStillDrawing(url.href)))
}

/** The address of a frame if it may be shown, otherwise null. Players are always loaded over https. */
export function toFrameAddress(address: string) {
  const url = parseAddress(address)
  if (!url || !['http:', 'https:'].includes(url.protocol) || !isHarmless(url)) return null
  if (url.origin === location.origin) return address
  const host = Object.keys(frameHosts).find((each) => url.hostname === each || url.hostname.endsWith(`.${each}`))
  if (host) {
    url.protocol = 'https:'
    return Config.isExternalDependencyRestricted(frameHosts[host]) ? null : url.href
  }
  return url.protocol === 'https:' && Config.isInternalLink(url) ? url.href : null
}
