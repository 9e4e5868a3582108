import { createRequire } from 'node:module'

/** The oldest browsers that people use the client in (see the README). Chromium has whatever these have. */
const oldest = { safari: '16.4', safari_ios: '16.4', firefox: 'esr' }

/** Old browsers do without these, and the screen still works. */
const isDecoration =
  /^(contain-intrinsic-.*|content-visibility|overflow-(anchor|clip-margin)|scrollbar-.*|field-sizing|resize|counter-set|text-wrap|hyphens|line-clamp|accent-color|animation-timeline|forced-color-adjust)$/
const hasFallback = new Set(['requestIdleCallback', 'URL.canParse'])

const { api, css, javascript, browsers } = createRequire(import.meta.url)('@mdn/browser-compat-data')
const { builtins } = javascript

const own = (record, name) => (record && Object.hasOwn(record, name) ? record[name] : undefined)
const toNumber = (version) => version.split('.').reduce((sum, part, index) => sum + Number(part) / 1000 ** index, 0)
const lastingFirefox = Object.entries(browsers.firefox.releases).find(([, { status }]) => status === 'esr')[0]

/** The first of the oldest browsers that doesn't know a feature. */
function findLacking(feature) {
  const support = feature?.__compat?.support
  for (const [browser, version] of support ? Object.entries(oldest) : []) {
    const least = toNumber(version === 'esr' ? lastingFirefox : version)
    const knows = ({ version_added: added, version_removed: removed, flags, prefix }) =>
      added && added !== 'preview' && !removed && !flags && !prefix && toNumber(added.replace('≤', '')) <= least
    if (![support[browser] ?? []].flat().some(knows)) return `${browsers[browser].name} ${Math.floor(least)}`
  }
}

/** For "URL.canParse" or "requestIdleCallback". */
function findLackingName(name) {
  if (hasFallback.has(name)) return
  const [owner, member] = name.split('.')
  if (member) return findLacking(own(builtins[owner], member) ?? own(api[owner], `${member}_static`))
  return findLacking(own(builtins, owner) ?? own(api.Window, owner) ?? own(api, owner))
}

function* findLackingProperties(styles) {
  for (const match of styles.matchAll(/^[ \t]+([a-z][a-z-]*):\s/gm)) {
    const browser = !isDecoration.test(match[1]) && findLacking(own(css.properties, match[1]))
    if (browser) yield { name: match[1], index: match.index + match[0].indexOf(match[1]), browser }
  }
}

/** The text of a style sheet, or of each style in a component, and where it begins. */
export function readStyles({ filename, sourceCode }) {
  if (filename.endsWith('.css')) return [{ text: sourceCode.text, start: 0 }]
  const parts = sourceCode.parserServices.getDocumentFragment?.()?.children ?? []
  const styles = parts.filter(({ name }) => name === 'style').flatMap(({ children }) => children)
  return styles.map(({ value, range }) => ({ text: value, start: range[0] }))
}

/** What a browser of ours doesn't know ends the script, or leaves the page without its style. */
export const knownToBrowsers = {
  meta: { type: 'problem', schema: [], messages: { unknown: '{{browser}} does not know {{name}}.' } },
  create(context) {
    const { sourceCode } = context
    const report = (where, name, browser) => context.report({ ...where, messageId: 'unknown', data: { name, browser } })

    return {
      'Program:exit'() {
        for (const { text, start } of readStyles(context))
          for (const { name, index, browser } of findLackingProperties(text))
            report({ loc: sourceCode.getLocFromIndex(start + index) }, name, browser)
        if (context.filename.endsWith('.css')) return
        const { through, variables } = sourceCode.scopeManager.globalScope
        const ofTheLanguage = variables.filter(({ defs }) => !defs.length)
        for (const { identifier, isValueReference } of [
          ...through,
          ...ofTheLanguage.flatMap((one) => one.references),
        ]) {
          if (isValueReference === false) continue
          const { parent, name } = identifier
          const isOwner = parent?.type === 'MemberExpression' && parent.object === identifier && !parent.computed
          for (const used of isOwner ? [name, `${name}.${parent.property.name}`] : [name]) {
            const browser = findLackingName(used)
            if (browser) report({ node: identifier }, used, browser)
          }
        }
      },
    }
  },
}

/** ESLint reads style sheets with this: the rule above needs their text only. */
export const styleSheets = {
  meta: { name: 'style-sheets', version: '1' },
  parse: (text) => ({
    type: 'Program',
    body: [],
    tokens: [],
    comments: [],
    range: [0, text.length],
    loc: { start: { line: 1, column: 0 }, end: { line: text.split('\n').length, column: 0 } },
  }),
}
