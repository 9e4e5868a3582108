import { reactive } from 'vue'

interface Page<Item> {
  items: Item[]
  hasMore: boolean
}

interface Options<Item> {
  load: (page: number) => Promise<Page<Item>>
  /** The page that is there, or is on its way: the next one follows it. */
  page: number
  /** Tells entries apart where their ids don't. */
  toKey?: (item: Item) => unknown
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

  /** What others have added meanwhile moves entries to the next page, which then brings them once more. */
  protected add(items: Item[]) {
    const { toKey = ({ id }) => id } = this.options
    const known = new Set(this.items.map(toKey))
    this.items.push(...items.filter((item) => !known.has(toKey(item))))
  }

  /** Returns what the next page has brought, or null. */
  async loadMore() {
    return this.ask(this.page + 1)
  }

  /** A page counts once it is there: whoever tries again misses nothing. */
  protected ask(page: number) {
    return this.run(async () => {
      this.hasFailed = false
      try {
        const answer = await this.options.load(page)
        this.take(answer)
        this.page = page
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
