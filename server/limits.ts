import { refuse } from './answers'

const deepest = 40
/** Pictures of the device can be part of a text. */
export const longest = 6_000_000

/** The limits for whatever clients send, also where nobody has declared what it may be. */
export function checkSize<Content>(sent: Content, depth = 0): Content {
  if (depth > deepest) refuse(400)
  if (typeof sent === 'string' && sent.length > longest) refuse(413, { error: 'REFUSED_TOO_LONG' })
  if (sent && typeof sent === 'object') for (const inner of Object.values(sent)) checkSize(inner, depth + 1)
  return sent
}
