import { computed, ref, shallowRef } from 'vue'
import { onlyLatest } from '@/core/request'
import type { UserRef } from '@/core/user/records'
import { getFullName } from '@/presentation/foundPerson'
import { askWhileTyping } from '@/components/ui/controls/askWhileTyping'
import { rateRow } from '@/components/ui/controls/findByName'
import { lookFor, simplify } from '@/core/simplify'

/** Finds who can be mentioned for a few letters of a name. */
export type MentionSource = (text: string) => Promise<UserRef[]>

/** "Élodie-Jeanne N’Diaye" is one name. */
const mention = /(?:^|[^\p{L}\p{N}])@((?:\p{L}[\p{L}\p{M}\s'’-]{0,30})?)$/u

/** The name being typed after "@" at the end of a text; null when there is none. An e-mail address is no mention. */
export const readMention = (before: string) => mention.exec(before)?.[1] ?? null

/** A name of which the server knows nobody after so many letters isn't asked about further: it is only text. */
const enough = 3

/**
 * Asks for whoever fits as one types: the server names only the first of many people. Until its answer is there, the
 * letters narrow what it found before. Whom they fit best comes first, as Tab and Enter take them. Whoever is mentioned
 * already isn't offered again.
 */
export function useMentionSearch(ask: MentionSource, isMentioned: (id: number) => boolean) {
  const term = ref('')
  const answer = shallowRef<{ text: string; people: UserRef[] } | null>(null)
  const latest = onlyLatest()

  const offered = computed(() => {
    if (!term.value || !answer.value) return []
    const { text, people } = answer.value
    const fitting = people.filter(
      ({ id, name }) => !isMentioned(id) && (term.value === text || lookFor(term.value)(name)),
    )
    const rates = new Map(fitting.map((person) => [person, rateRow(person, term.value, { textOf: getFullName })]))
    return fitting.sort((one, other) => rates.get(other)! - rates.get(one)!)
  })

  const asking = askWhileTyping(
    () => {
      const { text = '', people = [] } = answer.value ?? {}
      const isUnknown = text.length >= enough && !people.length && term.value.startsWith(text)
      return isUnknown ? null : term.value || null
    },
    (text) =>
      latest(
        ask(text),
        (people) => (answer.value = { text, people }),
        () => {}, // the next letter asks again
      ),
  )

  function search(text: string) {
    const wanted = simplify(text)
    if (wanted === term.value) return
    term.value = wanted
    if (wanted) return void asking.start()
    answer.value = null
    latest.drop()
  }

  return { offered, search, isAwaited: asking.isAwaited }
}
