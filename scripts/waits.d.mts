/**
 * Gives TypeScript code the types of the limits in `waits.mjs`.
 */
export const waits: Record<'one' | 'unitTest' | 'journey', number>
