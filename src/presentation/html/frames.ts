import { isOwn } from '@/core/pictures'

/** Limits what another site may do within its frame. */
export function confine(frame: Element) {
  // A page of this platform with both scripts and its own origin could remove its sandbox, and act for the reader.
  const rights = isOwn(new URL(frame.getAttribute('src')!, document.baseURI)) ? '' : ' allow-same-origin'
  frame.setAttribute('sandbox', `allow-scripts allow-popups allow-forms allow-presentation${rights}`)
  frame.setAttribute('allow', 'fullscreen; encrypted-media; picture-in-picture')
  frame.removeAttribute('allowfullscreen') // `allow` has the same effect, and browsers complain when both are there
  frame.setAttribute('referrerpolicy', 'strict-origin-when-cross-origin')
  frame.setAttribute('loading', 'lazy')
}
