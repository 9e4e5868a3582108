/**
 * Compares two versions of a source as compiled code, and finds the files that components take
 * their props' types from.
 */
export function isSameCode(before: string, after: string): boolean
export function findTypesOfProps(components: string[], root: string): string[]
