/*
 * Runs npm ci without installing anything, and expects exit code 0 and an empty stderr, where npm
 * prints its warnings.
 */
import { spawnSync } from 'node:child_process'
import { expect, test } from 'vitest'

test('whoever installs the client with its oldest Node.js is warned of nothing', () => {
  const options = ['--dry-run', '--no-audit', '--no-fund', '--loglevel=warn']
  const { status, stderr } = spawnSync('npm', ['ci', ...options], { encoding: 'utf8', shell: true })
  expect([status, stderr.trim()]).toEqual([0, ''])
})
