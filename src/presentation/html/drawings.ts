import { isDrawnAtOnce } from '@/core/drawnAtOnce'

const start = /^data:image\/svg\+xml(?:;(?:charset=)?(?:utf-?8|us-ascii))?(;base64)?,/i

/** Whether an SVG picture that stands in its own address holds up nobody. */
export function isStillDrawing(address: string) {
  const [found, isEncoded] = start.exec(address) ?? []
  if (!found) return false
  try {
    const text = decodeURIComponent(address.slice(found.length).replace(/%(?![\da-f]{2})/gi, '%25'))
    if (!isEncoded) return isDrawnAtOnce(text)
    return isDrawnAtOnce(new TextDecoder().decode(Uint8Array.from(atob(text), (sign) => sign.charCodeAt(0))))
  } catch {
    return false
  }
}
