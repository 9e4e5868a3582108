import { toMoment } from '@/core/moments'
import { figureFormat } from './figures'

export type Values = Record<string, unknown>

const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' }
export const escapeHtml = (text: unknown) => String(text ?? '').replace(/[&<>"']/g, (character) => escapes[character])

/** Plain text as an HTML paragraph that keeps its line breaks. */
export const toParagraph = (text: string) => `<p>${escapeHtml(text).replace(/\r?\n/g, '<br>')}</p>`

const filters: Record<string, (value: unknown, argument: string) => unknown> = {
  uppercase: (value) => String(value ?? '').toUpperCase(),
  numberFormat: (value) => figureFormat(value),
  date: (value, pattern) => (value ? formatDate(value as string, pattern) : ''),
}

/** Patterns inside texts write days as "dd", years as "yyyy" and literal words in single quotes. */
function formatDate(value: string | number | Date, pattern: string) {
  const [, ...words] = pattern.split("'")
  const literals = words.filter((_, index) => index % 2 === 0)
  const letters = pattern
    .replace(/'[^']*'/g, '\u0000')
    .replace(/d/g, 'D')
    .replace(/y/g, 'Y')
  let index = 0
  return toMoment(value).format(letters.replace(/\u0000/g, () => `[${literals[index++]}]`))
}

function evaluate(expression: string, values: Values) {
  const [path, ...pipes] = expression.split('|').map((part) => part.trim())
  const value = path.split('.').reduce<unknown>((record, name) => (record as Values | undefined)?.[name], values)
  const result = pipes.reduce((result, pipe) => {
    const [, name, argument = ''] = /^(\w+)\s*(?::(.*))?$/.exec(pipe) ?? []
    return filters[name]?.(result, argument.trim().replace(/^['"]|['"]$/g, '')) ?? result
  }, value)
  return typeof result === 'number' ? figureFormat(result) : result
}

/** Replaces the expressions between double braces. One without a value becomes empty. */
export const fill = (text: string, values: Values, write: (value: unknown) => string) =>
  text.replace(/\{\{([^{}]*)\}\}/g, (_, expression: string) => write(evaluate(expression.trim(), values)))
