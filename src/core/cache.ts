import { followChanges, type Subject } from './changes'
import { firstScreen } from './firstScreen'
import type { Answer } from './http'
import { later } from './later'
import { parseRecords } from './records'

const prefix = 'quorvel.caches.'
const maximumAge = 600000
const capacity = 30

/** Answers of GET requests under their full address, kept in this tab's storage. */
export class Cache {
  /** When each address was stored; the least recently used comes first. */
  private storedAt = new Map<string, number>()
  private underWay = new Map<string, Promise<Answer<unknown>>>()

  constructor(private name: string) {}

  /** Answers from a fresh entry, from the same request if it is under way, or by asking the server. */
  async get<Data>(address: string, ask: () => Promise<Answer<Data>>): Promise<Answer<Data>> {
    const entry = this.read<Data>(address)
    if (entry) return { ...entry, isCached: true }
    const sameRequest = this.underWay.get(address)
    if (sameRequest) return sameRequest as Promise<Answer<Data>>

    const request = ask()
    this.underWay.set(address, request)
    // The cache was emptied while the request was under way: its answer is out of date.
    const settle = (run = () => {}) => {
      if (this.underWay.get(address) !== request) return
      run()
      this.underWay.delete(address)
    }
    try {
      const answer = await request
      firstScreen.then(() => settle(() => this.write(address, answer)))
      return answer
    } catch (failure) {
      settle()
      throw failure
    }
  }

  get isEmpty() {
    return !this.storedAt.size
  }

  removeAll() {
    this.underWay.clear()
    for (const address of this.storedAt.keys()) this.drop(address)
  }

  private read<Data>(address: string): Answer<Data> | null {
    const storedAt = this.storedAt.get(address)
    if (storedAt === undefined) return null
    this.storedAt.delete(address)
    if (Date.now() - storedAt >= maximumAge) {
      this.drop(address)
      return null
    }
    this.storedAt.set(address, storedAt)
    try {
      const entry = sessionStorage.getItem(this.keyOf(address))!
      return { status: Number(entry.slice(0, 3)), data: parseRecords(entry.slice(3)) }
    } catch {
      return null
    }
  }

  private write(address: string, { status, json }: Answer<unknown>) {
    if (!json) return
    try {
      sessionStorage.setItem(this.keyOf(address), status + json)
    } catch {
      return // full or forbidden: the next request goes to the server
    }
    const now = Date.now()
    this.storedAt.delete(address)
    this.storedAt.set(address, now)
    later(() => this.storedAt.get(address) === now && this.drop(address), maximumAge)
    if (this.storedAt.size > capacity) this.drop(this.storedAt.keys().next().value!)
  }

  private drop(address: string) {
    this.storedAt.delete(address)
    try {
      sessionStorage.removeItem(this.keyOf(address))
    } catch {
      // forbidden storage holds nothing
    }
  }

  private keyOf(address: string) {
    return `${prefix}${this.name}:${address}`
  }
}

/** After a reload, the tab's storage still holds the entries of the page before. */
function dropLeftovers() {
  try {
    for (const key of Object.keys(sessionStorage)) if (key.startsWith(prefix)) sessionStorage.removeItem(key)
  } catch {
    // forbidden storage holds nothing
  }
}
firstScreen.then(dropLeftovers) // before the first entry is written

const caches = new Map<string, Cache>()

export function getCache(name: Subject) {
  const known = caches.get(name)
  if (known) return known
  const cache = new Cache(name)
  caches.set(name, cache)
  followChanges([name], () => cache.removeAll())
  return cache
}

export function clearCaches() {
  for (const cache of caches.values()) cache.removeAll()
}
