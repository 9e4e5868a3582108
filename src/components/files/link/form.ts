/*
 * Chooses how a link shows by trying forms in order: a trusted provider's tweet or frame, then a
 * photo or video file, and a plain card when nothing fits.
 */
import { picture } from '@/core/pictures'
import { Links } from '@/services/files/links/links'
import type { Link } from '@/services/files/links/records'
import { findFrame, type EmbeddedFrame } from './embed'

type LinkForm =
  { kind: 'frame'; frame: EmbeddedFrame } | { kind: 'photo' | 'video'; src: string } | { kind: 'tweet' | 'card' }

/** How a shared address shows. Only trusted providers bring a player of their own. */
export function getLinkForm({ url, type, provider, code, picture_url }: Link): LinkForm {
  if (code && Links.isTrusted(provider)) {
    if (provider!.toLowerCase() === 'twitter') return { kind: 'tweet' }
    const frame = findFrame(code, provider!)
    // Without a usable frame, the link goes on to the tests below and may still show as a photo,
    // video or card.
    if (frame) return { kind: 'frame', frame }
  }
  if (type === 'photo' && picture_url) return { kind: 'photo', src: picture_url }
  const src = picture.read(url)
  if (src && type === 'video' && Links.isVideoFile(src)) return { kind: 'video', src }
  if (src && type !== 'video' && Links.isPhotoFile(src)) return { kind: 'photo', src }
  return { kind: 'card' }
}
