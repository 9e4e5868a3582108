import { shallowRef } from 'vue'

const code = /:([a-z0-9_+-]+):/g
const names = shallowRef<Record<string, string>>()
let loading: Promise<void> | undefined

async function loadNames() {
  const { nameToEmoji } = await import('gemoji')
  names.value = nameToEmoji
}

/**
 * Replaces codes such as ":smile:" with the emoji, drawn by the device's own font. The names are loaded with the first
 * text that needs them; texts shown before then are drawn again.
 */
export function emoji(text: string) {
  if (text.search(code) < 0) return text
  const known = names.value
  if (!known) {
    loading ??= loadNames().catch(() => (loading = undefined))
    return text
  }
  return text.replace(code, (written, name: string) => (Object.hasOwn(known, name) ? known[name] : written))
}

/** Part of the key for cached results of `emoji`: they change once the names are loaded. */
export const hasEmojiNames = () => names.value !== undefined
