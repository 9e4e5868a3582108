import { onlyLatest } from '@/core/request'
import { computed, ref, shallowRef } from 'vue'
import type { UserRef } from '@/core/user/records'
import { simplify } from '@/components/ui/controls/pickerOptions'

/** Finds who can be mentioned for a few letters of a name. */
export type MentionSource = (text: string) => Promise<UserRef[]>

const letters = 'A-Za-zÅÄÖåäöéáíóúüñàèìòùâêîôûëïßç'
const mention = new RegExp(`(?:^|[^\\p{L}\\p{N}])@((?:[${letters}][${letters}\\s]{0,30})?)$`, 'u')

/** The name being typed after "@" at the end of a text; null when there is none. An e-mail address is no mention. */
export const readMention = (before: string) => mention.exec(before)?.[1] ?? null

/**
 * One question to the server for each "@": the letters that follow only narrow what it found.
 * Whoever is mentioned already isn't offered again.
 */
export function useMentionSearch(ask: MentionSource, isMentioned: (id: number) => boolean) {
  const term = ref('')
  const found = shallowRef<UserRef[]>([])
  let askedFor = ''
  let isAsking = false
  const latest = onlyLatest()

  const offered = computed(() =>
    term.value
      ? found.value.filter(
          ({ id, name }) => !isMentioned(id) && (term.value === askedFor || simplify(name ?? '').includes(term.value)),
        )
      : [],
  )

  function search(text: string) {
    term.value = simplify(text)
    if (!term.value) {
      found.value = []
      isAsking = false
      latest.drop()
    }
    if (!term.value || isAsking || found.value.length) return
    isAsking = true
    askedFor = term.value
    const show = (people: UserRef[]) => {
      isAsking = false
      found.value = people
    }
    return latest(ask(askedFor), show, () => show([]))
  }

  return { offered, search }
}
