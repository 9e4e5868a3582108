import { isHarmless } from '@/core/pictures'
import { toFrameAddress } from '@/presentation/html/addresses'

/** Where each video service writes the id of a video, and the address of its player. */
const services: [address: RegExp, player: string][] = [
  [
    /^(?:www\.|m\.|music\.)?youtube(?:-nocookie)?\.com\/(?:watch\/?\?(?:.*&)?v=|embed\/|shorts\/|live\/|v\/)([\w-]{6,})/,
    'https://www.youtube-nocookie.com/embed/$1?autoplay=1',
  ],
  [/^youtu\.be\/([\w-]{6,})/, 'https://www.youtube-nocookie.com/embed/$1?autoplay=1'],
  [
    /^(?:www\.)?(?:player\.)?vimeo\.com\/(?:video\/|channels\/[\w-]+\/|groups\/[\w-]+\/videos\/)?(\d+)/,
    'https://player.vimeo.com/video/$1?autoplay=1',
  ],
  [
    /^(?:www\.)?dailymotion\.com\/(?:embed\/)?video\/([a-z0-9]+)/i,
    'https://www.dailymotion.com/embed/video/$1?autoplay=1',
  ],
  [/^dai\.ly\/([a-z0-9]+)/i, 'https://www.dailymotion.com/embed/video/$1?autoplay=1'],
]

const mediaFile = /\.(mp4|webm|ogv|ogg|mov|m4v|mp3|m4a|wav)$/i
const soundFile = /\.(mp3|m4a|wav)$/i

interface PlayableMedia {
  kind: 'frame' | 'video' | 'audio'
  src: string
}

/** How an outside address can be played; null when it can't, or the platform forbids its service. */
export function findMedia(address: string): PlayableMedia | null {
  if (!URL.canParse(address)) return null
  const url = new URL(address)
  const { protocol, host, pathname, search } = url
  if ((protocol !== 'https:' && protocol !== 'http:') || !isHarmless(url)) return null
  if (mediaFile.test(pathname)) return { kind: soundFile.test(pathname) ? 'audio' : 'video', src: address }
  for (const [pattern, player] of services) {
    const found = pattern.exec(host + pathname + search)
    const src = found && toFrameAddress(player.replace('$1', found[1]))
    if (src) return { kind: 'frame', src }
  }
  return null
}
