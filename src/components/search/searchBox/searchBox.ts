import { reactive } from 'vue'
import { later } from '@/core/later'
import { Modal } from '@/core/modal/modal'
import { onlyLatest } from '@/core/request'
import { lookFor, simplify } from '@/core/simplify'
import { People } from '@/services/people/people'
import { User } from '@/core/user/user'
import { isOffered, kinds, sources, toUserEntries, type Entry, type Kind } from './entries'

const modalName = 'search-box'
const latestLists = sources.map((source) => ({ source, ask: onlyLatest() }))
const latestUsers = onlyLatest()

/** Whether something found has the typed words itself. */
export function holds(query: string) {
  const fits = lookFor(query)
  return ({ words }: Entry) => words.some(fits)
}

/** Finds places and people while somebody types. All but the people are looked for in lists that come as it opens. */
class SearchBoxService {
  readonly searcheables = kinds
  lists: Partial<Record<Kind, Entry[]>> = {}
  /** Kinds without a match aren't in it. A kind keeps its place for as long as it has some. */
  results = new Map<Kind, Entry[]>()
  /** As it is compared. */
  private query = ''

  /** Returns when the lists are there; the box is open before. */
  show({ timeout = false } = {}) {
    const loads = this.beforeShow()
    if (timeout) later(() => Modal.open(modalName))
    else Modal.open(modalName)
    return loads
  }

  async beforeShow() {
    const show = (lists: Partial<Record<Kind, Entry[]>>) => {
      Object.assign(this.lists, lists)
      // Whoever has typed already finds what has come since.
      if (this.query) for (const kind of Object.keys(lists) as Kind[]) this.search(this.query, kind)
    }
    const loads = latestLists
      .filter(({ source }) => isOffered(source))
      .map(({ source, ask }) => ask(source.load(), show))
    await Promise.allSettled(loads) // the lists that have come can be searched
  }

  /** Settles when every kind has been searched. */
  async onQueryChange(query: string) {
    this.query = query
    await Promise.all(kinds.map((kind) => this.search(query, kind)))
  }

  async search(query: string, kind: Kind) {
    if (kind !== 'users') return this.processResults(this.findIn(kind, query), kind)
    if (User.hasRole('ROLE_HIDE_LIST_USERS')) return
    await latestUsers(People.findUsersByCriteria(query), (users) => this.processResults(toUserEntries(users), kind))
  }

  processResults(found: Entry[], kind: Kind) {
    if (found.length) this.results.set(kind, found)
    else this.results.delete(kind)
  }

  /** Also drops the answers that are still on their way. */
  clearResults() {
    this.query = ''
    latestUsers.drop()
    this.results.clear()
  }

  normalize(text?: string | null) {
    return simplify(text)
  }

  hasResults() {
    return this.results.size > 0
  }

  reset(withLists = false) {
    this.clearResults()
    if (!withLists) return
    for (const { ask } of latestLists) ask.drop()
    this.lists = {}
  }

  isOpen() {
    return Modal.isOpen(modalName)
  }

  cancel(isLater = false) {
    if (isLater) later(() => Modal.close(modalName))
    else Modal.close(modalName)
  }

  cancelIfOpen(isLater = false) {
    if (this.isOpen()) this.cancel(isLater)
  }

  private findIn(kind: Kind, query: string) {
    return (this.lists[kind] ?? []).filter(holds(query))
  }
}

export const SearchBox = reactive(new SearchBoxService()) as SearchBoxService
