/**
 * Reads the imports of files, and finds which files depend on changed ones.
 */
export function findDependents(changed: string[], files: string[], root: string): string[]
export function readImports(
  file: string,
  options: { root: string; types?: boolean; onDemand?: boolean },
): { index: number; path: string }[]
