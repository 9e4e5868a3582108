import { shallowRef } from 'vue'

const code = /:([a-z0-9_+-]+):/g
const names = shallowRef<Record<string, string>>()
let loading: Promise<void> | undefined

async function loadNames() {
  const { nameToEmoji } = await import('gemoji')
  names.value = nameToEmoji
}

/**
 * Writes colon codes such as ":smile:" as the emoji they name, drawn by the device's own font. The names load with
 * the first text that needs them; whatever was drawn before then draws itself anew.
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

/** Read by whoever keeps a result that `emoji` had a part in. */
export const hasEmojiNames = () => names.value !== undefined
