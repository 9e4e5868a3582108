import type { Op } from 'quill/core'

/** A mention remains as the name that it shows. */
function toText({ insert }: Op) {
  const { mention } = insert as { mention?: { value: string } }
  return mention ? `@${mention.value}` : insert
}

/** What remains of pasted pieces: text, with the allowed formats only. */
export function keepFormats(ops: Op[], allowed: string[]): Op[] {
  const isAllowed = (name: string) => allowed.includes(name)
  return ops
    .map((op) => ({ insert: toText(op), attributes: op.attributes ?? {} }))
    .filter(({ insert }) => typeof insert === 'string' || Object.keys(insert ?? {}).some(isAllowed))
    .map(({ insert, attributes }) => {
      const kept = Object.entries(attributes).filter(([name]) => isAllowed(name))
      return kept.length ? { insert, attributes: Object.fromEntries(kept) } : { insert }
    })
}
