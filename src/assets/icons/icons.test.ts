/*
 * Checks the icon set against the rest of the client. The first test scans the sources for icon
 * classes and expects each to have a glyph in the loaded set; the second compares that set with
 * the rules in the icon stylesheet, in order.
 */
import { readFileSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import { expect, it } from 'vitest'
import { loadIconSet } from '.'

const sources = readdirSync('src', { recursive: true, encoding: 'utf8' })
  .filter((file) => /(?<!\.test)\.(ts|vue)$/.test(file))
  .map((file) => ({ file, text: readFileSync(join('src', file), 'utf8') }))

const baseStyles = readFileSync('src/assets/styles/base.css', 'utf8')

/** Icon classes in quoted class lists, less those that name colours or have styles of their own. */
function findIconNames(text: string) {
  // An opening quote must be closed by the same one, with only word characters, spaces and hyphens
  // between.
  const classLists = [...text.matchAll(/(['"`])([\w -]*)\1/g)].flatMap(([, , list]) => list.split(/\s+/))
  // 'icon-' alone or 'icon-x-color' fails the pattern.
  return classLists
    .filter(
      (name) => /^icon-[a-z0-9]+(-[a-z0-9]+)*(?<!-color)$/.test(name) && !(baseStyles + text).includes(`.${name}`),
    )
    .map((name) => name.slice('icon-'.length))
}

it('has a glyph for every icon that the client names', async () => {
  const { icons } = await loadIconSet()
  const names = new Set(icons.map((icon) => icon.properties.name))
  const missing = sources.flatMap(({ file, text }) =>
    findIconNames(text)
      .filter((name) => !names.has(name))
      .map((name) => `${file}: icon-${name}`),
  )
  expect(missing).toEqual([])
})

it('draws each listed icon with its own code point', async () => {
  const { icons } = await loadIconSet()
  const styles = readFileSync('src/assets/icons/icons.css', 'utf8')
  // A content of '\e900' is captured as e900 and parsed as 59648.
  const drawn = [...styles.matchAll(/\.icon-([a-z0-9-]+)::before[^{]*\{\s*content: '\\([0-9a-f]+)'/g)]
  expect(drawn.map(([, name, code]) => [name, parseInt(code, 16)])).toEqual(
    icons.map(({ properties }) => [properties.name, properties.code]),
  )
})
