import { quietly } from '@/core/http'
import { computed, shallowRef, watch, type Ref } from 'vue'
import { lookFor, simplify } from '@/core/simplify'
import { t } from '@/core/translations/translate'
import { askWhileTyping } from './askWhileTyping'
import { findMeant, isAddress, rateRow } from './findByName'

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

export interface OptionGroup<Option> {
  name: string
  entries: { option: Option; position: number }[]
}

/**
 * Groups in the order of their names, or as the options bring them; options in their own order. Positions count through
 * the whole list.
 */
export function groupOptions<Option>(
  options: Option[],
  groupOf?: (option: Option) => string,
  keepsOrder = false,
): OptionGroup<Option>[] {
  const groups = new Map<string, Option[]>()
  for (const option of options) {
    const name = groupOf?.(option) ?? ''
    const members = groups.get(name)
    if (members) members.push(option)
    else groups.set(name, [option])
  }
  let position = 0
  return [...groups]
    .sort(([one], [other]) => (keepsOrder ? 0 : one < other ? -1 : Number(one > other)))
    .map(([name, members]) => ({ name, entries: members.map((option) => ({ option, position: position++ })) }))
}

export interface OptionSource<Option> {
  options?: Option[]
  search?: (text: string) => Promise<Option[]>
  /** From how many characters on the server is asked; 2 without it. */
  searchesFrom?: number
  textOf: (option: Option) => string
  /** What typing looks in, where that isn't the text. */
  wordsOf?: (option: Option) => string
  groupOf?: (option: Option) => string
  /** The groups come as the options bring them, not by their names. */
  keepsGroupOrder?: boolean
  create?: (text: string) => Option
  /** Found by something else than its own name, as a conversation by a member's: only arrows or a press choose it. */
  isOnlyOffered?: (option: Option, typed: string) => boolean
  /** Typing leaves the list whole, and only leads to the first entry that fits. */
  keepsAll?: boolean
}

const shortestSearch = 2

/** What the server finds for the typed text. */
function useSearch<Option>(query: Ref<string>, source: OptionSource<Option>) {
  /** The latest answer; without options where there was none. */
  const answer = shallowRef<{ text: string; options: Option[] | null } | null>(null)
  const wanted = computed(() => {
    const text = query.value.trim()
    return source.search && text.length >= (source.searchesFrom ?? shortestSearch) ? text : null
  })
  const state = computed(() => {
    if (wanted.value === null) return 'idle'
    if (answer.value?.text !== wanted.value) return 'loading'
    return answer.value.options ? 'ready' : 'failed'
  })
  const asking = askWhileTyping(
    () => wanted.value,
    async (text) => {
      const options = await quietly(source.search!(text)).catch(() => null)
      if (wanted.value === text) answer.value = { text, options }
      return options
    },
  )

  watch(wanted, (text) => {
    if (text === null) answer.value = null
    else asking.start()
  })
  const found = computed(() => answer.value?.options ?? [])
  return { found, state, askNow: asking.askNow }
}

/** What a picker offers for the typed text, from its list or from the server. */
export function useOptions<Option>(query: Ref<string>, source: OptionSource<Option>) {
  const { found, state, askNow } = useSearch(query, source)
  /** Until then, the list belongs to fewer letters. */
  const isAnswered = computed(() => state.value !== 'loading')
  const fitting = computed(() => {
    if (state.value !== 'idle') return found.value
    const fits = lookFor(query.value)
    const wordsOf = source.wordsOf ?? source.textOf
    const options = source.options ?? []
    return query.value ? options.filter((option) => fits(wordsOf(option))) : options
  })
  const matching = computed(() => (source.keepsAll && state.value === 'idle' ? (source.options ?? []) : fitting.value))
  /** The typed text as an entry of its own, where that is allowed and no option has it. */
  const fresh = computed(() => {
    const text = simplify(query.value)
    const isKnown = matching.value.some((option) => simplify(source.textOf(option)) === text)
    return source.create && text && !isKnown && isAnswered.value ? source.create(query.value.trim()) : null
  })
  const groups = computed(() => {
    const known = groupOptions(matching.value, source.groupOf, source.keepsGroupOrder)
    if (fresh.value) known.push({ name: '', entries: [{ option: fresh.value, position: matching.value.length }] })
    return known
  })
  const ordered = computed(() => groups.value.flatMap(({ entries }) => entries.map(({ option }) => option)))

  /**
   * The row that Enter chooses: the one that fits best, and none for letters within a word, as in "Idé" and "incidents", or
   * where several have its name. What the server has found may fit by more than its text; an address leads to whom it means.
   */
  const best = computed(() => {
    if (!simplify(query.value) || !isAnswered.value) return -1
    if (isAddress(query.value, source))
      return ordered.value.indexOf(findMeant(query.value, ordered.value, source, true) as Option)
    const rates = ordered.value.map((option) => {
      if (option === fresh.value) return 3
      return source.isOnlyOffered?.(option, query.value) ? -1 : rateRow(option, query.value, source)
    })
    const highest = rates.reduce((one, other) => Math.max(one, other), -1)
    if (Math.floor(highest) === 1 || highest < (state.value === 'ready' ? 0 : 1)) return -1
    const row = rates.indexOf(highest)
    const isShared = ordered.value.some((option, index) => index !== row && hasSameName(option, ordered.value[row]))
    return isShared ? -1 : row
  })
  const hasSameName = (one: Option, other: Option) => source.textOf(one) === source.textOf(other)

  /** What the typed text means, once that is known. */
  async function findTyped(isFilter: boolean) {
    const text = query.value.trim()
    const isKnown = state.value === 'idle' || state.value === 'ready'
    return findMeant(text, isKnown ? fitting.value : ((await askNow()) ?? []), source, isFilter)
  }

  const notice = computed(() => {
    if (state.value === 'failed') return t('UI_LOAD_FAILED')
    if (ordered.value.length) return ''
    if (state.value === 'loading') return t('UI_LOADING')
    return t(state.value === 'idle' && source.search ? 'UI_TYPE_TO_SEARCH' : 'UI_NOTHING_FOUND')
  })
  return { groups, ordered, fresh, best, isAnswered, notice, findTyped }
}

const moves: Record<string, (from: number, last: number) => number> = {
  ArrowDown: (from, last) => (from >= last ? 0 : from + 1),
  ArrowUp: (from, last) => (from <= 0 ? last : from - 1),
  PageDown: (from, last) => Math.min(from + 10, last),
  PageUp: (from) => Math.max(from - 10, 0),
}

export const isMove = (key: string) => key in moves
export const moveRow = (key: string, from: number, total: number) => (total ? moves[key](from, total - 1) : -1)
