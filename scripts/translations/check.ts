/*
 * Compares a catalogue with the rules in the registry and gives back its faults as lines of text.
 * `findFaults` first settles which keys the language must have, then sends each expected text that
 * is there through `findTextFaults`, which yields every fault it meets instead of stopping at the
 * first. The read functions bring parameters, tags and date patterns into one form. The registry
 * is compared as it stands, so it must hold them in that form already.
 */
import registry from './registry.json'

export type Catalogue = Record<string, string>

interface KeyRules {
  class: string
  parameters?: string[]
  /** Values that the screen passes although the French text doesn't use them. */
  optionalParameters?: string[]
  tags?: string[]
  pattern?: string
  hasLines?: boolean
  isEmpty?: boolean
  /** The server reads this text: only the words inside single braces may be translated. */
  hasFixedCodes?: boolean
  /** Where a screen puts the text. */
  note?: string
}

interface LanguageRules {
  classes: string
  extraKeys?: string[]
  /** What the text must hold where it differs from the French one. */
  parameters?: Record<string, string[]>
  lines?: Record<string, number>
  patterns?: Record<string, string>
  sameAsFrench?: string[]
}

const keys: Record<string, KeyRules> = registry.keys
const languages = registry.languages as Record<string, LanguageRules>
const sharedWords = new Set(registry.sharedWords.map((word) => word.toLowerCase()))

/** A translation may leave these tags out. */
const optionalTags = ['strong', 'b', 'br']

const unique = (list: string[]) => [...new Set(list)]
/**
 * Gives what `expected` has and `list` lacks. The callers swap the two to find what is unknown
 * instead of missing.
 */
const missingFrom = (list: string[], expected: string[]) => expected.filter((each) => !list.includes(each))

/** The fields of a date pattern. Words in square brackets or quotes are printed as they stand. */
const readPattern = (pattern: string) =>
  (pattern.replace(/\[[^[\]]*\]|'[^']*'/g, '').match(/([YyMDdHhAamsSZ])\1*/g) ?? []).join(' ')

/**
 * Makes spellings comparable: `day | date:"dd/MM/yyyy"` becomes `day | date: dd MM yyyy`, and
 * `tag|upper` becomes `tag | upper`. Separators in a date may thus differ between languages, but
 * not its fields or their order.
 */
function readParameter(expression: string) {
  const [, name, pattern] = /^(\w+)\s*\|\s*date:\s*["'](.*)["']$/.exec(expression.trim()) ?? []
  return name
    ? `${name} | date: ${readPattern(pattern)}`
    : expression
        .trim()
        .split(/\|/)
        .map((part) => part.trim())
        .join(' | ')
}

const readParameters = (text: string) =>
  unique([...text.matchAll(/\{\{([^{}]*)\}\}/g)].map(([, expression]) => readParameter(expression)))

/**
 * Closing tags don't match, as a slash follows their bracket. `<br/>` and `<br>` both give `br`.
 */
const readTags = (text: string) =>
  unique([...text.matchAll(/<(\w[^>]*)>/g)].map(([, tag]) => tag.replace(/\/$/, '').trim()))

const countLines = (text: string) => text.split('\n').filter((line) => line.trim()).length

function hasOpenTag(text: string) {
  // The blank or bracket after the name keeps `<b` from also counting `<br>`.
  const count = (pattern: string) => text.match(new RegExp(pattern, 'g'))?.length ?? 0
  const names = readTags(text).map((tag) => tag.split(' ')[0])
  return names.some((name) => name !== 'br' && count(`<${name}[ >]`) !== count(`</${name}>`))
}

/**
 * A text without words of its own, such as `{{ count }} %`, may equal the French one.
 */
function isUntranslated(text: string) {
  const words = text.replace(/\{\{[^{}]*\}\}|<[^<>]*>/g, '').match(/[\p{L}&]+/gu) ?? []
  return words.some((word) => !sharedWords.has(word.toLowerCase()))
}

function* findTextFaults(key: string, text: string, french: string, language: LanguageRules) {
  const rules = keys[key]
  if (!text !== Boolean(rules.isEmpty)) yield rules.isEmpty ? 'must be empty' : 'is empty'

  const known = [...(rules.parameters ?? []), ...(rules.optionalParameters ?? [])]
  const parameters = readParameters(text)
  for (const name of missingFrom(known, parameters)) yield `unknown parameter {{ ${name} }}`
  // A list of the language replaces the general one. Optional parameters are known above but not
  // demanded here.
  for (const name of missingFrom(parameters, language.parameters?.[key] ?? rules.parameters ?? [])) {
    yield `lacks the parameter {{ ${name} }}`
  }
  // Complete pairs are taken out first, so a double brace that is left has no partner: `{{
  // weekNumber }` leaves `{{`.
  if (/\{\{|\}\}/.test(text.replace(/\{\{[^{}]*\}\}/g, ''))) yield 'has a stray brace'

  const tags = readTags(text)
  const isFrench = text === french
  for (const tag of missingFrom(rules.tags ?? [], tags)) yield `unknown tag <${tag}>`
  for (const tag of missingFrom(tags, rules.tags ?? [])) {
    // Only a text that differs from the French one may drop an optional tag.
    if (isFrench || !optionalTags.includes(tag)) yield `lacks the tag <${tag}>`
  }
  if (hasOpenTag(text)) yield 'has an open tag'

  const lines = language.lines?.[key]
  // A number set for the language must be met exactly; otherwise it matters only whether there is
  // more than one line.
  if (lines ? countLines(text) !== lines : countLines(text) > 1 !== Boolean(rules.hasLines)) {
    yield lines ? `must have ${lines} line(s)` : rules.hasLines ? 'lacks its line breaks' : 'has a line break'
  }

  const pattern = language.patterns?.[key] ?? rules.pattern
  if (pattern && readPattern(text) !== pattern) yield `must hold the date fields ${pattern}`

  // Empties the braces on both sides, so that any difference left lies outside them.
  const withoutWords = (value: string) => value.replace(/\{[^{}]*\}/g, '{}')
  if (rules.hasFixedCodes && withoutWords(text) !== withoutWords(french)) yield 'has changed codes'
}

/** What is wrong with the catalogue of a language, a line for each fault. */
export function findFaults(code: string, catalogue: Catalogue, french: Catalogue) {
  const language = languages[code]
  // `classes` is a single string, so a key belongs to the language if its class occurs anywhere in
  // it.
  const expected = Object.keys(keys).filter((key) => language.classes.includes(keys[key].class))
  const held = Object.keys(catalogue)
  const faults = [
    ...missingFrom(held, [...expected, ...(language.extraKeys ?? [])]).map((key) => `${key}: missing`),
    ...missingFrom([...expected, ...(language.extraKeys ?? [])], held).map((key) => `${key}: unknown key`),
  ]
  // Unknown keys have no rules to look up, so they stop at the line above. Extra keys of a
  // language are checked only for being there.
  for (const key of expected.filter((each) => each in catalogue)) {
    const text = catalogue[key]
    for (const fault of findTextFaults(key, text, french[key], language)) faults.push(`${key}: ${fault}`)
    // French would equal itself in every text.
    if (code === 'fr') continue
    const isSame = text === french[key]
    const mustBeSame = language.sameAsFrench?.includes(key)
    if (mustBeSame && !isSame) faults.push(`${key}: must equal the French text`)
    if (!mustBeSame && isSame && isUntranslated(text)) faults.push(`${key}: is still French`)
  }
  return faults
}
