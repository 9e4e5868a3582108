import { Config } from '@/core/config/config'
import { frameHosts } from './allowed'

const linkSchemes = ['http:', 'https:', 'ftp:', 'mailto:', 'tel:', 'sms:', 'local:']
const imageSchemes = ['http:', 'https:', 'local:', 'blob:', 'chrome-extension:']
// Documents that hold no script. A page written into its own address could run one.
const linkData = /^data:(image\/(png|jpe?g|gif|webp)|application\/pdf|text\/(plain|csv))[;,]/
const mediaData = /^data:(image|audio|video)\//

/** As the browser reads it: blanks, capitals and line breaks hide no scheme. */
function parse(address: string) {
  return URL.canParse(address, document.baseURI) ? new URL(address, document.baseURI) : null
}

function isAllowed(address: string, schemes: string[], data: RegExp) {
  const url = parse(address)
  // The phone shell serves the page below a scheme of its own.
  return url !== null && (schemes.includes(url.protocol) || url.protocol === location.protocol || data.test(url.href))
}

export const isAllowedLink = (address: string) => isAllowed(address, linkSchemes, linkData)
export const isAllowedImage = (address: string) => isAllowed(address, imageSchemes, mediaData)

/** The address of a frame that may be shown, else null. Players are always fetched securely. */
export function toFrameAddress(address: string) {
  const url = parse(address)
  if (!url || !['http:', 'https:'].includes(url.protocol)) return null
  if (url.origin === location.origin) return address
  const host = Object.keys(frameHosts).find((each) => url.hostname === each || url.hostname.endsWith(`.${each}`))
  if (host) {
    url.protocol = 'https:'
    return Config.isExternalDependencyRestricted(frameHosts[host]) ? null : url.href
  }
  return url.protocol === 'https:' && Config.isInternalLink(url) ? url.href : null
}
