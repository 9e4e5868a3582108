/*
 * Runs the `knownToBrowsers` rule over small texts and compares what it reports, one string for
 * each fault. `check` picks the parser by the ending of the file name, so the same rule is tried
 * on scripts and on style sheets.
 */
import { Linter } from 'eslint'
import { parser } from 'typescript-eslint'
import { expect, test } from 'vitest'
import { knownToBrowsers, styleSheets } from './browsers.mjs'

function check(filename: string, text: string) {
  const faults = new Linter().verify(
    text,
    {
      files: ['**/*.{ts,css}'],
      plugins: { quorvel: { rules: { known: knownToBrowsers } } },
      languageOptions: { parser: filename.endsWith('.css') ? styleSheets : (parser as Linter.Parser) },
      rules: { 'quorvel/known': 'error' },
    },
    { filename: `src/${filename}` },
  )
  return faults.map(({ line, message }) => `${line}: ${message}`)
}

test('finds what Safari 16 lacks, and leaves alone what it has or what is our own', () => {
  const lines = [
    'URL.parse(location.href)',
    'Promise.withResolvers()',
    'new CloseWatcher()',
    'let watcher: CloseWatcher',
    'structuredClone(AbortSignal.timeout(5))',
    '{ const URL = { parse() {} }; URL.parse() }',
  ]
  expect(check('a.ts', lines.join('\n'))).toEqual([
    '1: Safari 16 does not know URL.parse.',
    '2: Safari 16 does not know Promise.withResolvers.',
    '3: Safari 16 does not know CloseWatcher.',
  ])
  expect(check('a.css', '.a {\n  inset: 0;\n  anchor-name: --a;\n  scrollbar-width: thin;\n}')).toEqual([
    '3: Safari 16 does not know anchor-name.',
  ])
})
