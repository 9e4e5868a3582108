import { simplify } from '@/core/simplify'
import type { UserRef } from '@/core/user/records'

/** Some records hold the whole name alone. */
export type Named = Pick<Partial<UserRef>, 'first_name' | 'last_name' | 'full_name' | 'name'>

/** Two strangers may both be called "Le" something. */
const particles = ['da', 'de', 'del', 'den', 'der', 'di', 'du', 'el', 'la', 'le', 'van', 'von']

/** By what an account's owner is known again. */
export function toWords({ first_name, last_name, full_name, name }: Named) {
  const own = `${first_name ?? ''} ${last_name ?? ''}`
  const words = simplify(own.trim() || (full_name ?? name ?? '')).match(/[^\s-]+/g) ?? []
  const telling = words.filter((word) => !particles.includes(word))
  return telling.length ? telling : words
}

/**
 * Whether an account has gone to another person, as far as names tell. Whoever marries keeps a first name, and whoever
 * corrects one the other.
 */
export const isSuccessor = (now: Named, before: Named) => areOthers(toWords(now), toWords(before))

/** The same for their `toWords`. */
export const areOthers = (words: string[], known: string[]) =>
  words.length > 0 && known.length > 0 && !words.some((word) => known.includes(word))
