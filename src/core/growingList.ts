import { reactive } from 'vue'
import { quietly } from './http'

export interface Page<Item> {
  items: Item[]
  hasMore: boolean
}

interface Options<Item> {
  /** `isAgain` asks for a page as it is by now, not for a kept answer. */
  load: (page: number, isAgain?: boolean) => Promise<Page<Item>>
  /** The page that is loaded first; the next ones follow it. */
  page: number
  /** Identifies entries whose ids aren't unique. */
  toKey?: (item: Item) => unknown
  /** Nothing goes from it while it grows, so that no page is asked for twice. */
  isFixed?: boolean
}

/** A list that grows page by page. */
export class GrowingList<Item extends { id?: unknown }> {
  items: Item[] = []
  /** The first page is there. */
  isLoaded = false
  /** The server may have more. */
  hasMore = false
  isLoading = false
  /** The next page could not be loaded. */
  hasFailed = false
  page: number

  constructor(protected readonly options: Options<Item>) {
    this.page = options.page
  }

  take({ items, hasMore }: Page<Item>) {
    this.add(items)
    Object.assign(this, { hasMore, isLoaded: true })
  }

  /** For somebody who comes back: the first page as it is by now, and below it what they had loaded. */
  takeFirst(first: Page<Item>) {
    const { toKey = ({ id }) => id, page } = this.options
    const last = first.items.at(-1)
    const index = last ? this.items.findIndex((item) => toKey(item) === toKey(last)) : -1
    const older = index < 0 ? [] : this.items.slice(index + 1)
    if (!older.length) Object.assign(this, { hasMore: first.hasMore, page })
    this.items = [...first.items]
    this.add(older)
    Object.assign(this, { isLoaded: true, hasFailed: false })
    if (this.page > page) void this.renewBelow(first)
  }

  /** What is gone from the later pages goes here too, all at once. Until then, and after a failure, they stay. */
  private renewBelow(first: Page<Item>) {
    return this.run(async () => {
      const pages = [first]
      try {
        for (let page = this.options.page + 1; page <= this.page; page++)
          pages.push(await quietly(this.options.load(page)))
      } catch {
        return
      }
      this.items = []
      for (const page of pages) this.take(page)
    })
  }

  private getUnknown(items: Item[]) {
    const { toKey = ({ id }) => id } = this.options
    const known = new Set(this.items.map(toKey))
    return items.filter((item) => !known.has(toKey(item)))
  }

  /** Entries that others add push older ones to the next page, which then repeats some: those are left out. */
  protected add(items: Item[]) {
    this.items.push(...this.getUnknown(items))
  }

  /** Returns the entries of the next page, or null. */
  async loadMore() {
    return this.ask(this.page + 1, this.isLoaded && !this.options.isFixed)
  }

  /** Where others are gone, the first entries of the next page have moved up to the end of this one. */
  private async findMovedUp() {
    const { items } = await this.options.load(this.page, true)
    const unknown = this.getUnknown(items)
    const last = items.findLastIndex((item) => !unknown.includes(item))
    return last < 0 ? [] : items.slice(last + 1) // all of them are new
  }

  /** What follows the list, and up to which page. */
  protected async findNext(page: number, fillsGap: boolean): Promise<Page<Item> & { page: number }> {
    const answer = await this.options.load(page)
    // One after the other: what goes between two requests at once could be missing in both answers.
    const movedUp = fillsGap ? await this.findMovedUp() : []
    return { ...answer, items: [...movedUp, ...answer.items], page }
  }

  /** The page number changes only after a success, so that a second try loads the same page. */
  protected ask(page: number, fillsGap = false) {
    return this.run(async () => {
      this.hasFailed = false
      try {
        const answer = await this.findNext(page, fillsGap)
        this.take(answer)
        this.page = answer.page
        return answer.items
      } catch (failure) {
        this.fail(failure)
        return null
      }
    })
  }

  protected fail(_failure: unknown) {
    this.hasFailed = true
  }

  /** One request at a time. */
  protected async run<Result>(action: () => Promise<Result>) {
    if (this.isLoading) return null
    this.isLoading = true
    try {
      return await action()
    } finally {
      this.isLoading = false
    }
  }
}

export const createGrowingList = <Item extends { id?: unknown }>(options: Options<Item>) =>
  reactive(new GrowingList(options)) as unknown as GrowingList<Item>
