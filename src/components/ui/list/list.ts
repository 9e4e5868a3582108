/**
 * A screen that lists records is one file, and a line in the `states.ts` of its area:
 *
 *   { name: 'auth.admin.brands', ...listAddress('/brands'), component: () => import('./content/brands') }
 *
 *   export default defineList<Brand>({
 *     title: 'ADMIN_MENU_BRANDS_TITLE_LABEL',
 *     load: () => Brands.getBrands(),
 *     search: ({ name }) => [name],
 *     columns: () => [{ key: 'name', name: 'ADMIN_MENU_BRANDS_NAME_LABEL', selector: ({ name }) => name, sortable: true }],
 *     edit: {
 *       panel: brandPanel, // see `../editing/editPanel`
 *       title: 'ADMIN_MENU_BRANDS_ADD_EDIT_BRAND_TITLE',
 *       blank: () => ({ name: '' }),
 *       fields: () => [text('name', 'ADMIN_MENU_BRANDS_NAME_LABEL', { required: true })],
 *     },
 *     remove: { send: (brand, seen) => Brands.deleteBrand(brand, seen) },
 *   })
 *
 * Search, filters, order and page stand in the address; `listAddress` (`core/router/listAddress`) names the filters. An
 * unusual screen replaces one of the `parts`, or uses `useList` and `<ListScreen :list>` itself.
 */
import { onScopeDispose, reactive, watch, type Component } from 'vue'
import type { AnyEditPanel } from '@/components/ui/editing/editPanel'
import { followLate } from '@/core/page/renewal'
import { lookFor } from '@/core/simplify'
import type { FormField } from '@/components/ui/form/fields'
import type { Column } from '@/components/ui/table/columns'
import { sendRequest, type Request } from '@/core/request'
import { Route, setParams } from '@/core/router/router'
import { dropDecided } from '@/presentation/decided'

export interface Entry {
  id?: number
}

/** What a list is narrowed to, as the address holds it. */
export interface ListQuery {
  search: string
  page: number
  /** The key of a column; with a "-" before it, from the last to the first. */
  order: string
  /** The values of the filters. */
  [filter: string]: unknown
}

/** One page of a list that the server sorts and cuts. */
interface RowsPage<Row> {
  rows: Row[]
  pages: number
  total?: number
}

export interface ListColumn<Row> extends Column<Row> {
  /** Names the column in the address; without it, the address can't hold the order. */
  key?: string
}

export interface ListFilter<Row> {
  /** The filter's parameter, in the address and for `load`. */
  name: string
  label: string
  /** Without any, the filter is a box to tick. */
  options?: { name: string; value: string }[]
  /** For lists that the browser filters. */
  matches?: (row: Row, value: string) => boolean
  /** Whoever leafs through the list stays at their page. */
  keepsPage?: boolean
}

export interface RowAction<Row> {
  /** As in the icon set, without "icon-". Without one, the label shows. */
  icon?: string
  label: string
  run: (row: Row) => unknown
  isDanger?: boolean
  /** The phone's menu leaves it out. */
  isWideOnly?: boolean
  /** Shown, but can't be pressed. */
  isDisabled?: boolean
}

interface ListAction {
  label: string
  icon?: string
  run: () => unknown
  isMain?: boolean
}

/** A screen that lists records. Texts, columns and actions are asked for late: they depend on language and rights. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- most forms offer nothing that has to be loaded
export interface ListDeclaration<Row extends Entry, Lists = any> {
  title: string
  /** All rows, which the browser sorts and pages; or one page of them, which the server has. */
  load: (query: ListQuery) => Promise<Row[] | RowsPage<Row>>
  isPagedByServer?: boolean
  /** The server searches and filters; the browser sorts and pages what it gives. */
  isNarrowedByServer?: boolean
  searchLabel?: string
  columns: (list: List<Row>) => ListColumn<Row>[]
  /** The words that a search in the browser looks in. Without it, and without a server that searches, there is none. */
  search?: (row: Row) => unknown[]
  filters?: () => ListFilter<Row>[]
  /** What one can do here, after "add". */
  actions?: (list: List<Row>) => ListAction[]
  rowActions?: (row: Row, list: List<Row>) => RowAction<Row>[]
  /** For the rows that are ticked. */
  bulkActions?: (list: List<Row>) => RowAction<Row[]>[]
  edit?: {
    panel: AnyEditPanel<Row>
    /** Of the dialog that the list draws; without it, the screen draws one of its own. */
    title?: string | ((row: Row) => string)
    /** Of the buttons, where the common words don't fit. */
    label?: string
    addLabel?: string
    saveLabel?: string
    closeLabel?: string
    /** Told when somebody wants to save while something is missing. */
    incomplete?: string
    isOffered?: (row: Row) => boolean
    blank?: (list: List<Row>) => Row
    /** What the form offers for choice, asked for at each opening. */
    load?: () => Promise<Lists>
    fields?: (row: Row, list: List<Row>, lists: Lists) => FormField[]
    /** The rows are loaded again after a save: what is stored isn't what is listed, or has another place. */
    reloads?: true
    isFullscreen?: boolean
  }
  remove?: {
    /** `seen` goes into the request's options (`services/decisions`). */
    send: (row: Row, seen: string | undefined) => Promise<unknown>
    /** What one goes by, if not `toListedState` (`services/comparedState`); the server compares the same. */
    toState?: (row: Row) => unknown
    /** The question; the common one without it. */
    title?: string
    text?: string | ((row: Row) => string | undefined | Promise<string | undefined>)
    button?: string
    /** Of the button in the row. */
    label?: string
    done?: string
    failed?: string
    isOffered?: (row: Row) => boolean
  }
  /** How the rows are ordered when nobody has chosen otherwise. */
  sort?: (one: Row, other: Row) => number
  /**
   * Parts of an unusual screen, each with the prop `list`: above the rows, in place of them, and below. `details` lies
   * within a row that one opens, and has it as `row`.
   */
  parts?: { above?: Component; rows?: Component; below?: Component; details?: Component }
  emptyText?: string
}

type Answer<Row> = Row[] | RowsPage<Row>
const isSame = (one: Entry, other: Entry) => one === other || (one.id != null && Number(one.id) === Number(other.id))
const isSet = (value: unknown) => value !== '' && value !== false

/** The rows of a list screen, and what happens to them. */
export class List<Row extends Entry> {
  /** All that have come: the whole list, or a page of the server's. */
  rows: Row[] = []
  pages?: number
  total?: number
  /** A few rows are read faster than searched. As it was when they came: a search that comes or goes would move them. */
  isLong?: boolean
  /** The rows that are ticked. */
  selected: Row[] = []
  added: Row | null = null
  request: Request<Answer<Row>> | null = null
  query: ListQuery = { search: '', page: 1, order: '' }
  readonly filters: ListFilter<Row>[]

  constructor(readonly declaration: ListDeclaration<Row>) {
    this.filters = declaration.filters?.() ?? []
  }

  readAddress() {
    const { page, search, order, ...others } = Route.params
    // Besides the filters, a part of the screen may have a parameter of its own.
    const narrowing = Object.fromEntries(Object.entries(others).map(([name, value]) => [name, value ?? '']))
    this.query = { ...narrowing, page: Number(page) || 1, search: search ?? '', order: order ?? '' }
  }

  isNarrowed() {
    const { page, order, ...narrowing } = this.query
    return Object.values(narrowing).some(isSet)
  }

  /** The answer to the latest question counts; the former rows stay until it is there. */
  async load() {
    const { query } = this
    const request = sendRequest(() => this.declaration.load(query))
    this.request = request
    await request.opening
    this.take(request)
  }
  async retry() {
    const request = this.request!
    await request.send()
    this.take(request)
  }

  private take(request: Request<Answer<Row>>) {
    const answer = request.value
    if (!answer || this.request !== request) return
    const { rows, pages, total } = Array.isArray(answer) ? { rows: answer } : answer
    Object.assign(this, { rows, pages, total })
    this.isLong ??= rows.length > 8 || Boolean(this.query.search)
    // A filter, or somebody else, may have taken away what filled this page.
    if (pages && this.query.page > pages) this.change({ page: pages }, true)
  }

  /** Writes into the address, which the rows follow. */
  change(params: Partial<ListQuery>, replace = false) {
    const entries = Object.entries(params).map(([name, value]) => [name, isSet(value) ? value : null])
    return setParams(Object.fromEntries(entries), { replace })
  }
  /** The same for the search and the filters: from the first page on. */
  narrow(params: Partial<ListQuery>, replace = false) {
    return this.change({ ...params, page: 1 }, replace)
  }

  /** The rows that the search and the filters leave. */
  find() {
    const { isPagedByServer, isNarrowedByServer, search, sort } = this.declaration
    if (isPagedByServer || isNarrowedByServer) return this.rows
    const fits = lookFor(this.query.search)
    const chosen = this.filters.filter(({ name, matches }) => matches && this.query[name])
    const found = this.rows.filter(
      (row) =>
        (!this.query.search || !search || fits(search(row).join(' '))) &&
        chosen.every(({ name, matches }) => matches!(row, String(this.query[name]))),
    )
    return sort ? found.sort(sort) : found
  }

  /** What its title column shows. */
  nameOf(row: Row) {
    const columns = this.declaration.columns(this)
    return String((columns.find(({ isTitle }) => isTitle) ?? columns[0])?.selector?.(row) ?? '')
  }

  /** The rows that the screen shows, as they are by now. */
  async loadNow() {
    const answer = await this.declaration.load(this.query)
    return Array.isArray(answer) ? answer : answer.rows
  }

  select(rows: Row[]) {
    this.selected = rows
  }

  /** A row has been changed or added. */
  put(row: Row) {
    const index = this.rows.findIndex((each) => isSame(each, row))
    if (index >= 0) this.rows.splice(index, 1, row)
    else this.rows.push(row)
  }
  /** One that was just added may stand on another page, or far below. Without its id, it is the one that wasn't there `before`. */
  bringIntoView(row: Row, before: Row[]) {
    const isAdded = (each: Row) => (row.id == null ? !before.some((known) => isSame(known, each)) : isSame(each, row))
    this.added = this.rows.find(isAdded) ?? null
  }
  drop(row: Row) {
    dropDecided(row, () => (this.rows = this.rows.filter((each) => !isSame(each, row))))
  }
}

/** The list of a screen: it follows the address as long as the screen is there. */
export function useList<Row extends Entry>(declaration: ListDeclaration<Row>) {
  const list = reactive(new List(declaration)) as unknown as List<Row>
  const state = Route.name
  // On the way to another screen, its parameters are not this one's.
  watch(
    () => Route.name === state && JSON.stringify(Route.params),
    (isHere) => isHere && list.readAddress(),
    {
      immediate: true,
    },
  )
  watch(
    () => {
      const { page, order, ...narrowing } = list.query
      if (declaration.isPagedByServer) return JSON.stringify(list.query)
      return declaration.isNarrowedByServer && JSON.stringify(narrowing)
    },
    () => list.load(),
    { immediate: true },
  )
  onScopeDispose(followLate(() => list.load()))
  return list
}
