import { t } from '@/core/translations/translate'

interface Named {
  first_name?: string | null
  last_name?: string | null
}

/** What the server puts in place of what it has made anonymous. */
const standIns = ['ANONYMIZED_NAME', 'ANONYMIZED_TEXT']
const isStandIn = (value?: string | null) => standIns.includes(value ?? '')

/**
 * What people have typed, as it stands. Somebody may be called like one of our texts, so no other key than the server's
 * stand-ins is looked up.
 */
export const asTyped = (value?: string | null) => (isStandIn(value) ? t(value!) : (value ?? ''))

/** The same for a name; one stand-in is enough for both halves. */
export function asTypedNames(person?: Named | null) {
  const { first_name, last_name } = person ?? {}
  const isDoubled = isStandIn(last_name) && last_name === first_name
  return { first_name: asTyped(first_name), last_name: isDoubled ? '' : asTyped(last_name) }
}

export const getTypedName = (person?: Named | null) => Object.values(asTypedNames(person)).filter(Boolean).join(' ')
