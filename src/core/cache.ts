import { followChanges, type Subject } from './changes'
import type { Answer } from './http'
import { later } from './later'

const maximumAge = 600000
const capacity = 30
/** In characters. Somebody's list of posts may hold thousands of likes. */
const maximumSize = 10_000_000

interface Entry {
  status: number
  json: string
  storedAt: number
}

/** Answers of GET requests under their full address, kept as the texts that they came as. */
export class Cache {
  /** The least recently used comes first. */
  private entries = new Map<string, Entry>()
  private underWay = new Map<string, Promise<Answer<unknown>>>()

  /** Answers from a fresh entry, from the same request if it is under way, or by asking the server. */
  async get<Data>(
    address: string,
    ask: () => Promise<Answer<Data>>,
    read: (json: string) => Data,
  ): Promise<Answer<Data>> {
    const entry = this.find(address)
    if (entry) return { status: entry.status, data: read(entry.json), isCached: true }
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
      settle(() => this.write(address, answer))
      return answer
    } catch (failure) {
      settle()
      throw failure
    }
  }

  removeAll() {
    this.underWay.clear()
    this.entries.clear()
  }

  private find(address: string) {
    const entry = this.entries.get(address)
    if (!entry) return null
    this.entries.delete(address)
    if (Date.now() - entry.storedAt >= maximumAge) return null
    this.entries.set(address, entry)
    return entry
  }

  private write(address: string, { status, json }: Answer<unknown>) {
    if (!json) return
    const storedAt = Date.now()
    this.entries.delete(address)
    this.entries.set(address, { status, json, storedAt })
    // It knows the time alone: with the entry, it would hold megabytes that have left the cache long before.
    later(() => this.entries.get(address)?.storedAt === storedAt && this.entries.delete(address), maximumAge)
    while (this.entries.size > capacity || this.getSize() > maximumSize)
      this.entries.delete(this.entries.keys().next().value!)
  }

  private getSize() {
    return [...this.entries.values()].reduce((size, { json }) => size + json.length, 0)
  }
}

const caches = new Map<string, Cache>()

export function getCache(name: Subject) {
  const known = caches.get(name)
  if (known) return known
  const cache = new Cache()
  caches.set(name, cache)
  followChanges([name], () => cache.removeAll())
  return cache
}

export function clearCaches() {
  for (const cache of caches.values()) cache.removeAll()
}
