import type { ParamDeclaration } from '@uirouter/core'

/** In the address only when it says something. */
export const optional = (value: unknown, more: Partial<ParamDeclaration> = {}) => ({ value, squash: true, ...more })
/** Changes the address without making the screen anew. */
export const dynamic = { dynamic: true }

/** The id that a parameter holds, else null. */
export const toId = (value: unknown) => (value && Number.isFinite(Number(value)) ? Number(value) : null)
