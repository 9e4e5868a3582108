/*
 * Writes a few modules that import each other to a temporary folder and asks `findCircle` for the
 * way from one of them back to itself.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { expect, test } from 'vitest'
import { findCircle } from './circles.mjs'

/**
 * Three circles: a, b and Part.vue through values, typed and e through types, early and late
 * through `import()`. `apart.ts` leads into the first without being part of it.
 */
const files = {
  'a.ts': "import x from 'x'\nimport {\n  b,\n  type B,\n} from './b'",
  'b.ts': "import type { E } from './e'\nexport * from './Part.vue'",
  'Part.vue': '<script setup lang="ts">\nimport \'./a\'\n</script>',
  'apart.ts': "import { a } from './a'",
  'typed.ts': "import { type E } from './e'",
  'e.ts': "import type { T } from './typed'",
  'early.ts': "const load = () => import('./late')",
  'late.ts': "import './early'",
}

test('finds the way back through values, and through types and later imports where they count', () => {
  const root = mkdtempSync(join(tmpdir(), 'circles-'))
  try {
    for (const [name, text] of Object.entries(files)) writeFileSync(join(root, name), text)
    // No `known` map is passed, so each search reads the imports anew: lists read under other
    // options would give wrong ways.
    const find = (name: string, options = {}) =>
      findCircle(join(root, name), { root, types: false, onDemand: false, ...options })?.map(({ path }) =>
        basename(path),
      )
    expect(find('a.ts')).toEqual(['b.ts', 'Part.vue', 'a.ts'])
    for (const name of ['apart.ts', 'typed.ts', 'early.ts']) expect(find(name), name).toBeUndefined()
    expect(find('typed.ts', { types: true })).toEqual(['e.ts', 'typed.ts'])
    expect(find('early.ts', { onDemand: true })).toEqual(['late.ts', 'early.ts'])
  } finally {
    rmSync(root, { recursive: true })
  }
})
