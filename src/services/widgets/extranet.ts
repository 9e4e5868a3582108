import { Config } from '@/core/config/config'
import type { Extranet } from '@/core/config/records'

const toHex = (bytes: ArrayBuffer) =>
  [...new Uint8Array(bytes)].map((byte) => byte.toString(16).padStart(2, '0')).join('')

/** A signed address that opens the customer's extranet for a short time. The key itself is never sent. */
export async function signExtranetAddress({ host, key, digest }: Extranet, email: string) {
  const time = Math.floor(Date.now() / 1000)
  const text = new TextEncoder().encode(`${email};${time};${key}`)
  const signature = toHex(await crypto.subtle.digest(digest, text))
  return `https://${host}/?t=${signature}&uid=${email}&d=${time}`
}

export const openExtranet = async (extranet: Extranet, email: string) =>
  Config.openUrl(await signExtranetAddress(extranet, email), '_blank', false)
