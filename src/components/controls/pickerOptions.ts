import { computed, onScopeDispose, ref, shallowRef, watch, type Ref } from 'vue'
import { later } from '@/core/later'

type Member = string | number | undefined

/** A record answers by its id, else its value, else its name. Numbers and texts are alike: the server mixes them. */
export function getKey(option: unknown) {
  if (typeof option !== 'object' || option === null) return String(option)
  const { id, value, name } = option as Record<string, Member>
  return String(id ?? value ?? name)
}

export function getText(option: unknown) {
  if (typeof option !== 'object' || option === null) return String(option ?? '')
  const { name, label } = option as Record<string, Member>
  return String(name ?? label ?? '')
}

/** What remains of a text for comparing: no accents, no capitals. */
export const simplify = (text: string) =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase()
    .trim()

export interface OptionGroup<Option> {
  name: string
  entries: { option: Option; position: number }[]
}

/** Groups in the order of their names, options in their own order; positions count through the whole list. */
export function groupOptions<Option>(options: Option[], groupOf?: (option: Option) => string): OptionGroup<Option>[] {
  const groups = new Map<string, Option[]>()
  for (const option of options) {
    const name = groupOf?.(option) ?? ''
    const members = groups.get(name)
    if (members) members.push(option)
    else groups.set(name, [option])
  }
  let position = 0
  return [...groups]
    .sort(([one], [other]) => (one < other ? -1 : Number(one > other)))
    .map(([name, members]) => ({ name, entries: members.map((option) => ({ option, position: position++ })) }))
}

const shortestSearch = 2
const typingPause = 250

/** The options that match what is typed: from the list, or from the server, whose last question alone counts. */
export function useOptions<Option>(
  query: Ref<string>,
  props: { options?: Option[]; search?: (text: string) => Promise<Option[]>; textOf: (option: Option) => string },
) {
  const found = shallowRef<Option[]>([])
  const state = ref<'ready' | 'loading' | 'failed'>('ready')
  const asksServer = computed(() => Boolean(props.search) && query.value.trim().length >= shortestSearch)
  let question = 0
  let forget = () => {}

  async function ask(text: string, turn: number) {
    try {
      const answer = await props.search!(text)
      if (turn === question) [found.value, state.value] = [answer, 'ready']
    } catch {
      if (turn === question) [found.value, state.value] = [[], 'failed']
    }
  }

  watch(query, (text) => {
    forget()
    const turn = ++question
    state.value = asksServer.value ? 'loading' : 'ready'
    if (asksServer.value) forget = later(() => ask(text.trim(), turn), typingPause)
    else found.value = []
  })
  onScopeDispose(() => forget())

  const matching = computed(() => {
    if (asksServer.value) return found.value
    const wanted = simplify(query.value)
    const options = props.options ?? []
    return wanted ? options.filter((option) => simplify(props.textOf(option)).includes(wanted)) : options
  })
  const needsText = computed(() => Boolean(props.search) && !asksServer.value && !matching.value.length)
  return { matching, state, needsText }
}
