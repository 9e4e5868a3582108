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
class GrowingList<Item extends { id?: unknown }> {
  items: Item[] = []
  isLoaded = false
  hasMore = false
  isLoading = false
  hasFailed = false
  private page: number

  constructor(private readonly options: Options<Item>) {
    this.page = options.page
  }

  /** Adds a page. What others have added meanwhile moves entries to the next page, which then brings them once more. */
  take({ items, hasMore }: Page<Item>) {
    const { toKey = ({ id }) => id } = this.options
    const known = new Set(this.items.map(toKey))
    this.items.push(...items.filter((item) => !known.has(toKey(item))))
    Object.assign(this, { hasMore, isLoaded: true })
  }

  /** A page counts once it is there: whoever tries again misses nothing. */
  async loadMore() {
    if (this.isLoading) return
    Object.assign(this, { isLoading: true, hasFailed: false })
    try {
      this.take(await this.options.load(this.page + 1))
      this.page++
    } catch {
      this.hasFailed = true
    } finally {
      this.isLoading = false
    }
  }
}

export const createGrowingList = <Item extends { id?: unknown }>(options: Options<Item>) =>
  reactive(new GrowingList(options)) as unknown as GrowingList<Item>
