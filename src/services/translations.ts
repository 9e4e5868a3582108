import { simplify } from '@/core/simplify'
import type { TranslationCatalogue, TranslationOverrideTable } from '@/core/translations/catalogues'

/** The platform's own texts in one flat record, with language and key: "fr/LOGIN_TITLE". */
export type CustomTexts = Record<string, string | null>

export function flatten(table: TranslationOverrideTable): CustomTexts {
  const texts: CustomTexts = {}
  for (const [code, catalogue] of Object.entries(table ?? {}))
    for (const [key, text] of Object.entries(catalogue ?? {})) texts[`${code}/${key}`] = text
  return texts
}

/** Languages without texts are left out. */
export function unflatten(texts: CustomTexts): TranslationOverrideTable {
  const table: TranslationOverrideTable = {}
  for (const [name, text] of Object.entries(texts)) {
    if (text === null || text === undefined) continue
    const end = name.indexOf('/')
    ;(table[name.slice(0, end)] ??= {})[name.slice(end + 1)] = text
  }
  return table
}

/** The keys of a language: first those of the catalogue, then those that only the platform has. */
export function findKeys(
  catalogue: TranslationCatalogue,
  own: TranslationCatalogue,
  { query = '', onlyCustom = false },
) {
  const wanted = simplify(query)
  const has = (text?: string) => simplify(text).includes(wanted)
  // The catalogue is sorted; it comes in parts.
  const keys = [...Object.keys(catalogue).sort(), ...Object.keys(own).filter((key) => !Object.hasOwn(catalogue, key))]
  return keys.filter(
    (key) => (!onlyCustom || Object.hasOwn(own, key)) && (has(key) || has(own[key]) || has(catalogue[key])),
  )
}
