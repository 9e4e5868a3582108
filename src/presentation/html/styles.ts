import { isAllowedImage } from './addresses'
import { allowedProperties } from './allowed'

const endsWithFunction = /(?:^|[^\w-])(?:rgba?|hsla?|linear-gradient|radial-gradient|url)?$/i
const canPullOut = /^(margin|text-indent)/

const withoutQuotes = (text: string) => text.replace(/^(["'])([^]*)\1$/, '$2')

function isHarmless(property: string, value: string) {
  if (!allowedProperties.has(property)) return false
  // Escapes and comments could hide a harmful value.
  if (/[\\{}<>@]|\/\*/.test(value)) return false
  if (canPullOut.test(property) && /-\s*[\d.]*[1-9]/.test(value)) return false
  if (
    !value
      .split('(')
      .slice(0, -1)
      .every((before) => endsWithFunction.test(before))
  )
    return false
  const addresses = [...value.matchAll(/url\(([^()]*)\)/gi)].map(([, address]) => withoutQuotes(address.trim()))
  const mentions = value.match(/url/gi)?.length ?? 0
  return (
    mentions < 10 &&
    addresses.length === mentions &&
    addresses.every((address) => !/["']/.test(address) && isAllowedImage(address))
  )
}

/**
 * Keeps the harmless declarations of a style attribute. They are split at every ";", even inside quotes: a declaration
 * may then be cut in two, but two are never checked as one.
 */
export const keepHarmlessStyles = (style: string) =>
  style
    .split(';')
    .map((declaration) => {
      const colon = declaration.indexOf(':')
      return [declaration.slice(0, colon).trim().toLowerCase(), declaration.slice(colon + 1).trim(), declaration.trim()]
    })
    .filter(([property, value]) => isHarmless(property, value))
    .map(([, , declaration]) => `${declaration};`)
    .join(' ')
