/*
 * Puts each selector into a small style sheet, lints it with `namedSubjects` and expects exactly
 * the partial and unnamed ones to be reported.
 */
import { Linter } from 'eslint'
import { expect, test } from 'vitest'
import { styleSheets } from './browsers.mjs'
import { namedSubjects } from './subjects.mjs'

test('finds rules that have the page styled anew, and leaves those that name what they mean', () => {
  const partial = [".a [class*='b'] .c", ":is(p, [class^='b']) > p"]
  const unnamed = ['p + *', 'a,\n.b ~ *::before', '.c:has(table) > * > *', ':deep(.d + *)', '@media print {\n.e + *']
  // A `*` before the `+` is fine, as only the end of a selector must be named. The last row shows
  // that each selector of a list is judged alone: `a + b` has the `+`, `.h > *` the `*`.
  const named = [
    ".d [class*='e']",
    "i:where([class^='f-'], [class*=' f-'])::before",
    'p + :is(p, div)',
    '* + ul',
    'table:has(td) > tbody',
    '.f > *',
    '/* a + b */ .g > *',
    'a + b,\n.h > *',
  ]
  // The `+` within `calc` must not count: what stands before the last `}` is cut off ahead of the
  // test.
  const check = (selector: string) =>
    new Linter().verify(
      `.a {\n  inset: calc(1px + 2px);\n}\n${selector} {\n  inset: 0;\n}`,
      {
        files: ['**/*.css'],
        plugins: { quorvel: { rules: { named: namedSubjects } } },
        languageOptions: { parser: styleSheets },
        rules: { 'quorvel/named': 'error' },
      },
      { filename: 'src/a.css' },
    )
  expect([...partial, ...unnamed, ...named].filter((selector) => check(selector).length)).toEqual([
    ...partial,
    ...unnamed,
  ])
})
