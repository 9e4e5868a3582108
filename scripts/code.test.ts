/*
 * Checks which edits leave a file's code the same, and which imported types count as code. The
 * table of edits compares plain texts, while the last test writes a component and its imports to a
 * temporary folder, because the lookup reads files.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { findTypesOfProps, isSameCode } from './code.mjs'

/**
 * The replacements below match this text literally. After a rewording here, a replacement that
 * finds nothing returns the text unchanged, and a row that expects true would pass without testing
 * anything.
 */
const before = `import { flag, shape } from '@/core/answerShapes'
export interface Post { id: number }
export const postShape = shape<Post>({ locked: flag })`

// A switch added last compiles to {locked:flag,seen:flag} and is taken out with the comma before
// it, one added first with the comma after it. Renaming locked to closed fails: without closed, an
// empty shape remains, which differs from the old one.
test.each([
  ['a member of a type', true, before.replace('id: number', 'id: number; seen?: string')],
  ['a comment and an import for types', true, `import type { User } from './user' // who\n${before}`],
  ['a switch that a shape names', true, before.replace('locked: flag', 'locked: flag,\n  seen: flag,')],
  ['a switch before the others', true, before.replace('locked', 'seen: flag, locked')],
  ['a switch that is no longer named', false, before.replace('locked: flag', '')],
  ['a switch with another name', false, before.replace('locked', 'closed')],
  ['another kind of member', false, before.replace('locked: flag', 'locked: flag, title: text')],
  ['a text', false, `${before}\nexport const title = 'Posts'`],
])('%s: the code is the same? %s', (_change, isSame, after) => {
  expect(isSameCode(before, after)).toBe(isSame)
})

test('a type that a component takes as its props becomes code', () => {
  const root = mkdtempSync(join(tmpdir(), 'code-'))
  const add = (name: string, text: string) => {
    writeFileSync(join(root, name), text)
    return join(root, name)
  }
  try {
    // Empty files will do, as the lookup only asks whether an imported path exists.
    const [field, post] = [add('field.ts', ''), add('post.ts', '')]
    const imports = "import type { Post } from './post'\nimport { tell, type FieldProps } from './field'\n"
    const component = add('Field.vue', `${imports}defineProps<FieldProps & { post: Post; tell: () => void }>()`)
    // Post and tell stand within braces, which are cut away before names are collected. FieldProps
    // is left, so only field.ts is found.
    expect(findTypesOfProps([component, field, post], root)).toEqual([field])
  } finally {
    rmSync(root, { recursive: true })
  }
})
