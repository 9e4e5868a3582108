export function findDependents(changed: string[], files: string[], root: string): string[]
