/*
 * Shows the posts of a workspace as a filtered table, as a spreadsheet of that table and as pages
 * of tiles. Table requests decode their filters, match posts against them and build one cell for
 * each configured column; the export runs the same steps and flattens the cells. Tile requests
 * choose posts by period, status and answers, sort them by a count if one is asked for, and build
 * tiles for one page. Both views read the form through `inputsOf`, which leaves out the hidden
 * inputs a person may not see.
 */
import { type Cell, sendFile, xlsx } from '../exports'
import type { Person } from '../records/people'
import { matchesOptions } from '../records/postForms'
import { type Answer, writeAnswer } from '../records/postAnswers'
import type { Post } from '../records/posts'
import {
  decodeTableFilters,
  getPeriodStart,
  isInPeriod,
  readTableFilters,
  type TableFilter,
} from '../records/tableFilters'
import type { FormInput, Workspace } from '../records/workspaces'
import { defineRoutes, download, needs, pageOf, paging, queryList } from '../requests'

/**
 * `type` is either a fixed key such as 'status' or 'input:12' for the form input with id 12;
 * `name` is the heading in the export.
 */
interface Column {
  type: string
  name: string
}
interface TileInput {
  id: number
  order: number
  unfolded_filter?: boolean
}

/**
 * The input types that tiles show as choices and offer as filters.
 */
const choices = ['select', 'radio', 'collection']
const opening = needs({ id: 'open workspace' })

/** The table view and the tile view of a workspace. */
export default defineRoutes(({ api, posts, workspaces, people, files, discussions, clock }) => {
  // Hidden inputs are listed for those who manage the workspace. A workspace without a form gives
  // an empty list.
  const inputsOf = (workspace: Workspace, person: Person) =>
    (workspaces.form(workspace.formId)?.workspace_form_inputs ?? []).filter(
      ({ hidden }) => !hidden || workspaces.mayManage(workspace, person),
    )

  const valueOf = (answer: Answer) => {
    // A date is passed on as stored. Line breaks and repeated spaces in other texts shrink to one
    // space, which keeps a cell on one line.
    const words = answer.date ?? writeAnswer(people, answer)
    return typeof words === 'string' ? words.replace(/\s+/g, ' ') : words
  }

  function cellOf(post: Post, type: string, inputs: FormInput[], person: Person) {
    const status = workspaces.statuses.get(post.statusId)
    // These are functions so that a cell computes its own column alone; counting comments or
    // readings for columns nobody asked for would be wasted on each row.
    const values: Record<string, () => unknown> = {
      author: () => people.ref(post.userId),
      status: () => (status ? { label: status.label, color: status.color } : null),
      created_at: () => post.created_at,
      updated_at: () => post.updated_at,
      comments: () => discussions.countComments('post', post.id),
      likes: () => discussions.likesOf('post', post.id).length + posts.reactionsOf(post).length,
      views: () => posts.readingsOf(post).length,
      handled_by: () => (post.statusUserId ? people.ref(post.statusUserId).full_name : ''),
    }
    if (values[type]) return values[type]()
    // `inputs` holds what this person may see, so a column for an input hidden from them finds no
    // match here.
    const input = inputs.find(({ id }) => `input:${id}` === type)
    const given = posts
      .answersFor(post, person)
      .filter(({ inputId }) => inputId === input?.id)
      .map(valueOf)
    // A single answer keeps its type, so a number reaches the spreadsheet as a number. Several
    // become one text: 'a' and 'b' give 'a, b'. No answer gives an empty text.
    return given.length > 1 ? given.join(', ') : (given[0] ?? '')
  }

  // Filter values arrive as text, hence the conversions of ids. For form inputs, one fitting
  // answer is enough.
  function matches(post: Post, filter: TableFilter, inputs: FormInput[], person: Person) {
    const { key, value } = filter
    if (key === 'status') return post.statusId === Number(value)
    if (key === 'author') return post.userId === Number(value)
    if (key === 'handled_by') return post.statusUserId === Number(value)
    if (key === 'created_at' || key === 'updated_at') return isInPeriod(filter, clock())(post[key])
    const input = inputs.find(({ id }) => `input:${id}` === key)
    const given = posts.answersFor(post, person).filter(({ inputId }) => inputId === input?.id)
    if (input?.type === 'date') return given.some(({ date }) => date && isInPeriod(filter, clock())(date))
    if (input?.type === 'recipients') return given.some(({ recipientIds }) => recipientIds?.includes(Number(value)))
    if (input?.type === 'numeric') {
      const { min, max } = readRange(value)
      // Both bounds are inclusive, and a missing or null one is open: `{"min":5}` accepts 5 and
      // 900 but not 4. The null test lets an answer of 0 count as a number.
      return given.some(({ number }) => number != null && number >= (min ?? -Infinity) && number <= (max ?? Infinity))
    }
    return given.some(({ text }) => text === value)
  }
  // Text that isn't JSON gives no bounds, so the filter then accepts any post with a number in
  // that input.
  function readRange(value: string): { min?: number | null; max?: number | null } {
    try {
      return JSON.parse(value)
    } catch {
      return {}
    }
  }

  function rowsOf(workspace: Workspace, person: Person, filters: TableFilter[]) {
    // Without filters the table stays empty instead of listing the whole workspace.
    if (!filters.length) return []
    const inputs = inputsOf(workspace, person)
    const columns = (workspace.table_configs ?? []) as Column[]
    // A post has to match every filter. Cells are stored under the column's `type`, which is how
    // the export finds them again.
    return posts
      .feed(
        person,
        (post) => post.workspaceId === workspace.id && filters.every((each) => matches(post, each, inputs, person)),
      )
      .map((post): Record<string, unknown> => ({
        id: post.id,
        post_status: posts.status(post.statusId, post.statusUserId),
        created_at: post.created_at,
        ...Object.fromEntries(columns.map(({ type }) => [type, cellOf(post, type, inputs, person)])),
      }))
  }

  type Table = { Params: { id: number }; Querystring: { filters?: string } }
  api.get<Table>('/posts/table/:id(\\d+)', opening, ({ user, named, query }) => ({
    posts: rowsOf(named.workspace, user, decodeTableFilters(query.filters)),
  }))
  api.get<Table>('/posts/table/build/filters', ({ query }) =>
    decodeTableFilters(query.filters).map(({ key, value, period }) => {
      // A period is two values joined by a comma: 'a,b' gives 'a' as `startDate` and 'b' as
      // `endDate`.
      const [startDate, endDate] = period?.split(',') ?? []
      if (period) return { key, value, startDate, endDate }
      // A value that starts with a brace is a numeric range, whose bounds are laid open next to
      // the raw value. This test comes after the one for periods, which take precedence.
      if (value.startsWith('{')) return { key, value, toggle: true, ...readRange(value) }
      const person = people.all.get(Number(value))
      // The path names no workspace, so the input is looked up in all forms.
      const input = workspaces.forms
        .all()
        .flatMap(({ workspace_form_inputs: inputs }) => inputs)
        .find(({ id }) => `input:${id}` === key)
      // The value 7 may be a person's id or just an answer that reads '7'. The key or the type of
      // the input decides, so other fields keep the plain value even if person 7 exists.
      const isPerson = key === 'author' || key === 'handled_by' || input?.type === 'recipients'
      return { key, value: isPerson && person ? { id: person.id, name: person.full_name } : value }
    }),
  )
  const exporting = needs({ id: 'open workspace' }, download)
  api.get<Table>('/download/table/export/:id(\\d+).json', exporting, (request, reply) => {
    const { user, query } = request
    const { workspace } = request.named
    const columns = (workspace.table_configs ?? []) as Column[]
    // Objects can't stand in a cell: a status is written as its label and an author by full name.
    // Null and plain values pass unchanged.
    const toCell = (value: unknown) => {
      if (value && typeof value === 'object')
        return String((value as { label?: string }).label ?? (value as { full_name?: string }).full_name ?? '')
      return value as Cell
    }
    // Of the date in an answer, people have chosen only the day.
    const days = inputsOf(workspace, user).flatMap(({ id, type }) => (type === 'date' ? `input:${id}` : []))
    // The first ten characters of a date answer are its day. `created_at` isn't a form input, so
    // it isn't cut, and an empty cell stays empty.
    const rows = rowsOf(workspace, user, readTableFilters(query.filters ?? '')).map((row) =>
      columns.map(({ type }) => (days.includes(type) ? String(row[type]).slice(0, 10) : toCell(row[type]))),
    )
    // Headings and cells both follow the order of `columns`, which keeps them aligned.
    return sendFile(reply, `${workspace.name}.xlsx`, xlsx([columns.map(({ name }) => name), ...rows]))
  })

  // Tiles

  /** Fields that are new in the form come last, until somebody puts them elsewhere. */
  function tileInputs(workspace: Workspace, person: Person) {
    const disabled = ((workspace.tile_view_disabled_inputs ?? []) as TileInput[]).map(({ id }) => id)
    const settings = new Map(((workspace.tile_view_inputs ?? []) as TileInput[]).map((each) => [each.id, each]))
    // An input without a setting gets Infinity and so sorts last: orders 2, none and 1 come out as
    // 1, 2, none.
    const orderOf = ({ id }: { id: number }) => settings.get(id)?.order ?? Infinity
    // Two inputs without an order give Infinity - Infinity, which is NaN; `|| 0` turns that into a
    // tie, and the stable sort leaves them in form order.
    return inputsOf(workspace, person)
      .filter(({ id, type }) => choices.includes(type) && !disabled.includes(id))
      .sort((one, other) => orderOf(one) - orderOf(other) || 0)
      .map(({ id, label, label_render, values }) => {
        const { unfolded_filter = false } = settings.get(id) ?? {}
        return { id, label, label_render: label_render || label, values, unfolded_filter }
      })
  }
  const defaultPeriod = (workspace: Workspace) => String(workspace.tile_view_default_period || 'start')

  function tileOf(post: Post, workspace: Workspace, person: Person) {
    const answered = inputsOf(workspace, person)
    const answers = posts.answersFor(post, person)
    // Gives one list for each input in form order, empty where the post has no answer, so
    // positions match the inputs and not the answers.
    const answersOf = (types: string[]) =>
      answered
        .filter(({ type }) => types.includes(type))
        .map(({ id }) => answers.filter(({ inputId }) => inputId === id).map(({ text }) => text ?? ''))
    const titleId = (workspace.input_title_tile as { id: number } | null | undefined)?.id
    const title = answers.find(({ inputId }) => inputId === titleId)?.text
    // The input used as the title is left out here, or its text would appear twice on the tile.
    const texts = answered.filter(({ type, id }) => ['text', 'long_text'].includes(type) && id !== titleId)
    const status = workspaces.statuses.get(post.statusId)
    const record = posts.record(post, person)
    const likes = discussions.likesOf('post', post.id)
    // `likesCount` covers likes alone, with reactions sent beside it, whereas sorting by 'like'
    // adds the two. A status that no longer exists gives a null colour and an empty label.
    return {
      id: post.id,
      attachments: files.records(posts.filesFor(post, person)),
      inputs: answersOf(choices),
      ...(title && { inputTitle: { text: title } }),
      // A post may be older than the form.
      textInputs: answers.length
        ? texts.flatMap(({ id }) => answers.filter(({ inputId }) => inputId === id).map(({ text }) => ({ text })))
        : [{ text: post.content }],
      color: status?.color ?? null,
      statusLabel: status?.label ?? '',
      likesCount: likes.length,
      userLikedThePost: likes.some(({ personId }) => personId === person.id),
      post_reactions: record.post_reactions,
      commentsCount: discussions.countComments('post', post.id),
      viewsCount: posts.readingsOf(post).length,
    }
  }

  type Tiles = {
    Params: { id: number }
    Querystring: { page?: string; status?: string; order?: string; since?: string }
  }
  api.get<Tiles>('/tile/workspace/:id(\\d+)/filters', opening, ({ user, named: { workspace } }) => {
    return {
      postStatuses: workspaces.statusesOf(workspace.id).map(({ id, label, color, tile_order }) => {
        return { id, label, color, tile_order }
      }),
      defaultPeriod: defaultPeriod(workspace),
      inputs: tileInputs(workspace, user),
    }
  })
  api.get<Tiles>('/tile/workspace/:id(\\d+)/posts', opening, (request) => {
    const { user, query } = request
    const { workspace } = request.named
    // A period in the request takes precedence over the default of the workspace.
    const start = getPeriodStart(query.since || defaultPeriod(workspace), clock())
    const isChosen = matchesOptions(queryList(request, 'query'))
    // A missing or unreadable status becomes 0, which turns the status filter off.
    const status = Number(query.status) || 0
    const found = posts.feed(
      user,
      (post) =>
        post.workspaceId === workspace.id &&
        post.created_at >= start &&
        (!status || post.statusId === status) &&
        isChosen(posts.answersFor(post, user)),
    )
    const counts: Record<string, (post: Post) => number> = {
      view: (post) => posts.readingsOf(post).length,
      comment: ({ id }) => discussions.countComments('post', id),
      like: (post) => discussions.likesOf('post', post.id).length + posts.reactionsOf(post).length,
    }
    // An empty or missing `order` falls back to the sorting of the workspace. If that names no
    // count either, the posts stay in the order of the feed.
    const count = counts[query.order || String(workspace.tile_view_default_sorting ?? '')]
    // Highest count first; posts with equal counts keep their order from the feed.
    if (count) found.sort((one, other) => count(other) - count(one))
    // Twelve tiles apply when no size is set or it is 0. `paging` and `pageOf` must get the same
    // size, or the totals wouldn't fit the pages. Tiles are built after the page is cut, so the
    // lookups in `tileOf` run for the posts shown and not for all that were found.
    const size = Number(workspace.tile_pagination) || 12
    const { nb_pages: totalPages, total: totalItems } = paging(found.length, size)
    return {
      posts: pageOf(found, query.page, size).map((post) => tileOf(post, workspace, user)),
      totalPages,
      totalItems,
    }
  })
})
