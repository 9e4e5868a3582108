/*
 * Writes four small files that import each other to a temporary folder and checks which of them a
 * change to the first one reaches.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { expect, test } from 'vitest'
import { findDependents } from './imports.mjs'

test('a change reaches whatever leans on it, also through parts that load later', () => {
  const files = {
    'list.ts': '',
    'Screen.vue': '<script setup lang="ts">\nimport { List } from \'./list\'\n</script>',
    'states.ts': "export const states = [{ component: () => import('./Screen.vue') }]",
    'other.ts': "import type { List } from './list'",
  }
  const root = mkdtempSync(join(tmpdir(), 'imports-'))
  try {
    const paths = Object.entries(files).map(([name, text]) => {
      writeFileSync(join(root, name), text)
      return join(root, name)
    })
    // From list.ts the search goes to Screen.vue, which imports it, then to states.ts, which loads
    // that on demand. other.ts imports only a type, so it stays out.
    const found = findDependents([paths[0]], paths, root).map((path) => basename(path))
    expect(found).toEqual(['list.ts', 'Screen.vue', 'states.ts'])
  } finally {
    rmSync(root, { recursive: true })
  }
})
