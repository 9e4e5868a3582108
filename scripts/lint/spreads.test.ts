/*
 * Applies the fix of `noLiteralSpreads` and compares the text that comes out.
 */
import { Linter } from 'eslint'
import { expect, test } from 'vitest'
import { noLiteralSpreads } from './spreads.mjs'

test('writes the members of a literal out, and leaves what is spread on a condition', () => {
  // Nested spreads need more than one pass, which `verifyAndFix` makes: the outer one leaves `b,
  // ...{ c: 1, }`, the next `b, c: 1`.
  const { output } = new Linter().verifyAndFix(
    'const a = { ...{ b, ...{ c: 1, }, }, ...(b && { d }), ...e, f: [...[g]] }',
    {
      plugins: { quorvel: { rules: { spreads: noLiteralSpreads } } },
      rules: { 'quorvel/spreads': 'error' },
    },
  )
  expect(output).toBe('const a = { b, c: 1, ...(b && { d }), ...e, f: [...[g]] }')
})
