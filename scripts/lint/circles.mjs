import { relative } from 'node:path'
import { readImports } from '../imports.mjs'

/** The shortest way from a file through its imports back to itself: `{ index, path }` for each step, or nothing. */
export function findCircle(file, options, known = new Map()) {
  const importsOf = (path) => {
    if (!known.has(path)) known.set(path, readImports(path, options))
    return known.get(path)
  }
  const seen = new Set()
  let ways = [[{ path: file }]]
  while (ways.length) {
    const longer = []
    for (const way of ways)
      for (const step of importsOf(way.at(-1).path)) {
        if (step.path === file) return [...way.slice(1), step]
        if (seen.has(step.path)) continue
        seen.add(step.path)
        longer.push([...way, step])
      }
    ways = longer
  }
}

const knownByOptions = new Map()

/** Files that import each other in a circle can't be read, tested or changed alone. */
export const noCircles = {
  meta: {
    type: 'problem',
    schema: [{ type: 'object', properties: { types: { type: 'boolean' }, onDemand: { type: 'boolean' } } }],
  },
  create(context) {
    const options = { types: false, onDemand: false, ...context.options[0], root: context.cwd }
    const key = JSON.stringify(options)
    if (!knownByOptions.has(key)) knownByOptions.set(key, new Map())
    return {
      Program() {
        const circle = findCircle(context.filename, options, knownByOptions.get(key))
        if (!circle) return
        const way = circle.map(({ path }) => relative(context.cwd, path)).join(' → ')
        const loc = context.sourceCode.getLocFromIndex(circle[0].index)
        context.report({ loc, message: `This import leads back here: ${way}. Cut one of them.` })
      },
    }
  },
}
