import { findBorder, omission, readMoreLimits, type Limits } from './clip'

/** A plain text of at most so many characters and lines. */
export function clipText(text: string, limits: Limits = {}) {
  const { characters, lines } = { ...readMoreLimits, ...limits }
  const allowed = text.split('\n').slice(0, lines).join('\n')
  const kept = allowed.slice(0, findBorder(allowed, characters)).trimEnd()
  return kept.length < text.trimEnd().length ? kept + omission : text
}
