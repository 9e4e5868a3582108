/*
 * Lints short modules with `knownOwners`: the first table must give one report each, the second
 * none.
 */
import { Linter } from 'eslint'
import { expect, test } from 'vitest'
import { knownOwners } from './owners.mjs'

const lint = (code: string) =>
  new Linter().verify(code, {
    plugins: { quorvel: { rules: { owners: knownOwners } } },
    rules: { 'quorvel/owners': 'error' },
  })

// Calling `onPersonChange` isn't enough: in the last row its function never mentions `token`, so
// nothing ties the two together.
test.each([
  'export const kept = new Map()',
  'const open = reactive({ id: null })',
  'const open = shallowReactive(new Set())',
  'let token = ""; export const read = () => token; onPersonChange(() => {})',
])('asks whose it is: %s', (code) => {
  expect(lint(code)).toHaveLength(1)
})

// `forget` counts because its name is handed to `onPersonChange`. `names` starts filled, `cards`
// is neither a `Map` nor a `Set`, and `count` starts as a number, so none of them is taken for
// state.
test.each([
  'export const kept = ofPerson(new Map())',
  'const getBoxes = withPerson(() => new Map())',
  'let token = ""; onPersonChange(() => (token = ""))',
  'let token = ""; function forget() { token = "" }; onPersonChange(forget)',
  '/** Of the page: its colours. */\nconst colors = new Map()',
  'const names = new Set(["a"]); const cards = new WeakMap(); let count = 0',
  'export const Posts = reactive(new PostsService())',
  'export function open() { const seen = new Map(); return seen }',
])('is content with %s', (code) => {
  expect(lint(code)).toEqual([])
})
