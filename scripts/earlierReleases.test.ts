/*
 * Builds a tiny page six times in a temporary folder and checks whose scripts remain in dist. The
 * clock is mocked, so that each build names its day, and the plugin's record in dist carries over
 * to the next build. The order matters: each expectation rests on what the earlier builds left.
 */
import { existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { build } from 'vite'
import { keepEarlierReleases } from './earlierReleases'

test('the files of earlier releases stay for some days beside the new ones, of the same customer alone', async () => {
  const root = mkdtempSync(join(tmpdir(), 'releases-'))
  onTestFinished(() => rmSync(root, { recursive: true }))
  mkdirSync(join(root, 'public'))
  writeFileSync(join(root, 'index.html'), '<script type="module" src="./main.js"></script>')
  writeFileSync(join(root, 'public/old.txt'), 'old')
  const day = 86_400_000
  const begun = Date.now()

  /** Which releases have their script in dist, and which one the page names. */
  async function release(number: number, after: number, customer = 'acme') {
    vi.spyOn(Date, 'now').mockReturnValue(begun + after * day)
    writeFileSync(join(root, 'main.js'), `console.log("release ${number}")`)
    await build({ root, configFile: false, logLevel: 'silent', plugins: [keepEarlierReleases(customer)] })
    const read = (name: string) => readFileSync(join(root, 'dist', name), 'utf8')
    const scripts = readdirSync(join(root, 'dist/assets')).map((name) => [
      name,
      /release (\d)/.exec(read(`assets/${name}`))![1],
    ])
    // For example ['12', '2']: the scripts of releases 1 and 2 are there, and the page loads that
    // of 2.
    return [
      scripts
        .map(([, of]) => of)
        .sort()
        .join(''),
      scripts.find(([name]) => read('index.html').includes(name))?.[1],
    ]
  }
  expect(await release(1, 0)).toEqual(['1', '1'])
  rmSync(join(root, 'public/old.txt'))
  // Release 1 is 30 days old but was replaced only now, and the days count from its replacement.
  // Files outside assets, like old.txt, don't stay.
  expect(await release(2, 30)).toEqual(['12', '2'])
  expect(existsSync(join(root, 'dist/old.txt'))).toBe(false)
  expect(await release(3, 35)).toEqual(['123', '3'])
  // Release 1 was replaced on day 30, eight days ago, which is past the limit of seven. Release 2
  // was replaced on day 35 and stays.
  expect(await release(4, 38)).toEqual(['234', '4'])
  expect(await release(5, 39, 'other')).toEqual(['5', '5'])

  // Built before there were records.
  rmSync(join(root, 'dist/.vite/releases.json'))
  // Without a record, this label and the names in dist/assets take its place, so release 5 is
  // still known.
  writeFileSync(join(root, 'dist/.customer'), 'other')
  expect(await release(6, 40, 'other')).toEqual(['56', '6'])
})
