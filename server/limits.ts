import { refuse } from './answers'

const deepest = 40

/** For whatever clients send, also where nobody has declared what it may be. */
export function checkDepth<Content>(sent: Content, depth = 0): Content {
  if (depth > deepest) refuse(400)
  if (sent && typeof sent === 'object') for (const inner of Object.values(sent)) checkDepth(inner, depth + 1)
  return sent
}
