import { readFileSync } from 'node:fs'
import { transformSync } from 'esbuild'
import { locate, statement } from './imports.mjs'

const compile = (text) => transformSync(text, { loader: 'ts', minifyWhitespace: true, legalComments: 'none' }).code

/** Switches that a shape names (`locked: flag`), compiled. */
const findSwitches = (code) => Array.from(code.matchAll(/[{,](\w+:flag)(?=[,}])/g), ([, member]) => member)
const leaveOut = (code, member) => code.replace(new RegExp(`(\\{)${member},?|,${member}\\b`), '$1')

/**
 * Whether two versions of a file do the same: only their types, comments or layout differ, or the new one's shapes name
 * more switches. Those change nothing until somebody reads them, who has changed as well.
 */
export function isSameCode(before, after) {
  const [old, current] = [before, after].map(compile)
  const known = findSwitches(old)
  const added = findSwitches(current).filter((member) => !known.includes(member))
  return added.reduce(leaveOut, current) === old
}

const blocks = /\{[^{}]*\}/g

/** The files whose types components take as their props: the build makes code of these. */
export function findTypesOfProps(components, root) {
  return components.flatMap((file) => {
    const text = readFileSync(file, 'utf8')
    let props = /defineProps<([\s\S]*?)>\(\)/.exec(text)?.[1] ?? ''
    while (props.search(blocks) >= 0) props = props.replace(blocks, '')
    const names = new Set(props.match(/\w+/g))
    return [...text.matchAll(statement)]
      .filter(([, , imported]) => imported.match(/\w+/g)?.some((name) => names.has(name)))
      .map(([, , , name]) => locate(name, file, root))
  })
}
