/*
 * Keeps what is typed, unfolded and selected in the search box, and turns the shared results into
 * rows. A change of `query` drops the search before it, waits for a pause and then has `SearchBox`
 * search each kind. Results arrive in `SearchBox.results`, from which groups and rows are computed
 * anew. The selection is therefore a key and not a row object, and it outlasts such a change as
 * long as the key is still there.
 */
import { computed, nextTick, reactive, ref, watch, type Ref } from 'vue'
import { later } from '@/core/later'
import { runAction } from '@/core/navbar/actions'
import { onlyLatest } from '@/core/request'
import { startSearch } from '@/services/search/startSearch'
import type { Entry, Kind } from './entries'
import { holds, SearchBox } from './searchBox'

/**
 * With four matches a kind shows three of them and a `more` row; with three it has no such row.
 */
const maxResults = 3
const pause = 275

/** A line that one can choose: the search for words, something found, or more of its kind. */
export interface Row {
  key: string
  kind?: Kind
  entry?: Entry
}

export interface Group {
  kind: Kind
  total: number
  rows: Row[]
  /** Unfolds what doesn't show at first, or folds it again. */
  more: Row | null
}

/**
 * Has neither kind nor entry, so `open` takes it for the search for words and `move` never passes
 * over it.
 */
const all: Row = { key: 'all' }

/** What is typed and chosen in the box. */
export function useSearchBox(area: Readonly<Ref<HTMLElement | null>>) {
  const query = ref('')
  const isSearching = ref(false)
  const expanded = reactive(new Set<Kind>())
  const selected = ref<string | null>(null)
  let cancelSearch = () => {}
  const latest = onlyLatest()

  const wanted = computed(() => SearchBox.normalize(query.value))
  const hasQuery = computed(() => wanted.value.length >= 2)
  const groups = computed(() =>
    [...SearchBox.results].map(([kind, entries]): Group => {
      const shown = expanded.has(kind) ? entries : entries.slice(0, maxResults)
      return {
        kind,
        total: entries.length,
        rows: shown.map((entry) => ({ key: `${kind} ${entry.id}`, kind, entry })),
        more: entries.length > maxResults ? { key: `${kind} more`, kind } : null,
      }
    }),
  )
  const rows = computed(() => [all, ...groups.value.flatMap(({ rows, more }) => (more ? [...rows, more] : rows))])
  const selectedRow = computed(() => rows.value.find(({ key }) => key === selected.value) ?? null)

  function forget() {
    cancelSearch()
    // Without this a search that ends late would set `isSearching` to false while the next one is
    // still waiting.
    latest.drop()
    isSearching.value = false
    expanded.clear()
    selected.value = null
  }

  watch(query, () => {
    forget()
    const normalized = wanted.value
    if (!hasQuery.value) return SearchBox.clearResults()
    isSearching.value = true
    cancelSearch = later(() => {
      const search = SearchBox.onQueryChange(normalized).catch(() => {}) // the request shows it; the other results show
      latest(search, () => (isSearching.value = false))
    }, pause)
  })

  async function scrollIfNeeded() {
    await nextTick()
    const row = area.value?.querySelector('.selected')
    if (row) row.scrollIntoView({ block: 'nearest' })
    else if (area.value) area.value.scrollTop = 0
  }

  function select(row: Row | null, { scrolls = true } = {}) {
    selected.value = row?.key ?? null
    if (scrolls) scrollIfNeeded()
  }

  /** Passes over what still answers fewer letters, unless it has the typed words, too. */
  function move(step: number) {
    if (!SearchBox.hasResults()) return
    const fits = holds(query.value)
    // A `more` row is near only if each match of its kind has the typed words, the folded ones
    // included.
    const isNear = ({ kind, entry }: Row) => !kind || (entry ? [entry] : SearchBox.results.get(kind)!).every(fits)
    const near = isSearching.value ? rows.value.filter(isNear) : rows.value
    // With nothing selected `findIndex` gives -1: a step of 1 leads to 0, the row `all`, and a
    // step of -1 to -2, which selects nothing. From the last of five rows a step of 1 gives 5,
    // held at 4.
    const index = near.findIndex(({ key }) => key === selected.value) + step
    select(index < 0 ? null : near[Math.min(index, near.length - 1)])
  }

  /** By keyboard one goes on with the first of those that have come. */
  function toggle(row: Row, { selects = false } = {}) {
    // Taken before unfolding, since the `more` row then moves down. After `all` and three entries
    // it stands at 4, where the fourth entry stands afterwards.
    const index = rows.value.findIndex(({ key }) => key === row.key)
    if (expanded.delete(row.kind!)) return scrollIfNeeded()
    expanded.add(row.kind!)
    if (selects) select(rows.value[index])
  }

  const searchWords = () => startSearch(query.value, 'HAS_MEILI_SEARCH')

  function open(row: Row | null) {
    if (row?.entry) row.entry.go()
    else if (row?.kind) toggle(row, { selects: true })
    else searchWords()
  }

  function write({ preset }: Entry) {
    SearchBox.cancel()
    runAction('openComposer', preset)
  }

  function reset() {
    query.value = ''
    // Called here too, because the watcher doesn't run if the query was empty already.
    forget()
  }

  return {
    query,
    isSearching,
    hasQuery,
    groups,
    rows,
    selected,
    selectedRow,
    all,
    expanded,
    select,
    move,
    toggle,
    open,
    write,
    searchWords,
    reset,
  }
}
export type Box = ReturnType<typeof useSearchBox>
