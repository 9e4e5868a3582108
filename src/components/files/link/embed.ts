import { toFrameAddress } from '@/presentation/html/addresses'
import { parse } from '@/presentation/html/markup'

export interface EmbeddedFrame {
  src: string
  /** As high as its provider makes it; none for a video, which keeps its proportions. */
  height?: number
}

const videoProviders = ['youtube', 'dailymotion', 'vimeo']

/** All that is used of a provider's code: its frame, when it comes from a host that may be shown. */
export function findFrame(code: string, provider = ''): EmbeddedFrame | null {
  const frame = parse(code).content.querySelector('iframe')
  const src = toFrameAddress(frame?.getAttribute('src') || 'about:blank')
  if (!src) return null
  if (!videoProviders.includes(provider.toLowerCase())) return { src, height: parseInt(frame!.height) || undefined }
  const url = new URL(src, document.baseURI)
  url.searchParams.set('autoplay', '1')
  return { src: url.href }
}
