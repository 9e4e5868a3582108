import { type AttributeMap, Delta, Parchment } from 'quill/core'

const { Attributor, Scope } = Parchment

/**
 * Where a line comes from: the block of the stored text from which it was opened (`origin`), and the one beside which somebody
 * has put it since (`home`). As formats of the line, the library keeps them when lines are parted, joined, moved and brought
 * back. What comes from elsewhere has no origin.
 */
export const origins = ['origin', 'home'].map((name) => new Attributor(name, `data-${name}`, { scope: Scope.BLOCK }))

export const isOrigin = (format: string) => format === 'origin' || format === 'home'

export function withoutOrigins(formats: AttributeMap = {}): AttributeMap {
  const { origin: _origin, home: _home, ...others } = formats
  return others
}

/** Lines as they look, wherever they come from. */
export const toLook = ({ ops }: Delta) =>
  new Delta(
    ops.map((op) => {
      if (!op.attributes || !Object.keys(op.attributes).some(isOrigin)) return op
      const attributes = withoutOrigins(op.attributes)
      return Object.keys(attributes).length ? { ...op, attributes } : { insert: op.insert }
    }),
  )

/** The text that somebody copies, for other places. */
export const leaveOrigins = (html: string) => html.replace(/ data-(?:origin|home)="\d*"/g, '')
