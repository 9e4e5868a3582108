import type { ParamDeclaration } from '@uirouter/core'

/** A parameter that is left out of the address when it has its default value. */
export const optional = (value: unknown, more: Partial<ParamDeclaration> = {}) => ({ value, squash: true, ...more })
/** A change of the parameter changes the address, but doesn't create the screen anew. */
export const dynamic = { dynamic: true }

/** The id that a parameter holds, else null. */
export const toId = (value: unknown) => (value && Number.isFinite(Number(value)) ? Number(value) : null)
