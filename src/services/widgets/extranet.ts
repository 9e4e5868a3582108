import { sha1 } from '@noble/hashes/legacy.js'
import { sha256, sha384, sha512 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { Config } from '@/core/config/config'
import type { Extranet } from '@/core/config/records'

const digests = { 'SHA-1': sha1, 'SHA-256': sha256, 'SHA-384': sha384, 'SHA-512': sha512 }

/**
 * A signed address that opens the customer's extranet for a short time. The key itself is never sent. The browser's own
 * `crypto.subtle` is missing in the application for iPhones, and answers too late for Safari, which opens windows during a
 * press only.
 */
export function signExtranetAddress({ host, key, digest }: Extranet, email: string) {
  const time = Math.floor(Date.now() / 1000)
  const signature = bytesToHex(digests[digest](utf8ToBytes(`${email};${time};${key}`)))
  return `https://${host}/?t=${signature}&uid=${email}&d=${time}`
}

export const openExtranet = (extranet: Extranet, email: string) =>
  Config.openUrl(signExtranetAddress(extranet, email), '_blank', false)
