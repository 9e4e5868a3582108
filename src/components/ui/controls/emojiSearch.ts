/*
 * Replaces the search of an emoji database with one over word lists that ignore accents. The first
 * search loads all groups and keeps them for later ones; each then compares emoticons as a whole
 * and words by their beginnings.
 */
import type { Database } from 'emoji-picker-element'
import type { NativeEmoji } from 'emoji-picker-element/shared'
import { simplify } from '@/core/simplify'

const groupCount = 10
const toWords = (text: string) => simplify(text).split(/[^\p{L}\p{N}]+/u)

/** The picker finds words only as they are written: this finds "fête" for "fete" as well, and "cœur" for "coeur". */
export function findWithoutAccents(database: Pick<Database, 'getEmojiByGroup' | 'getEmojiBySearchQuery'>) {
  let known: Promise<{ emoji: NativeEmoji; words: string[] }[]> | undefined
  async function load() {
    const groups = await Promise.all(Array.from({ length: groupCount }, (_, group) => database.getEmojiByGroup(group)))
    return groups
      .flat()
      .map((emoji) => ({ emoji, words: toWords([emoji.annotation, ...(emoji.tags ?? [])].join(' ')) }))
  }
  database.getEmojiBySearchQuery = async (query) => {
    // The promise itself is kept, so a search that starts during the first load waits for that one
    // instead of loading again.
    const all = await (known ??= load())
    const typed = query.trim().toLowerCase()
    const drawn = all.filter(({ emoji }) => emoji.emoticon?.toLowerCase() === typed) // ":D"
    const wanted = toWords(query).filter(Boolean)
    const named = all.filter(({ words }) => wanted.every((each) => words.some((word) => word.startsWith(each))))
    // An emoticon goes before words: "<3" would otherwise look for words that begin with "3".
    // Signs alone leave no wanted word, for which `every` would accept all emojis.
    return (drawn.length || !wanted.length ? drawn : named).map(({ emoji }) => emoji)
  }
}
