/*
 * Serves three families of search routes, /search, /alt/search and /meili/search, which differ
 * mainly in how they name their parameters and shape their answers. A handler turns the query
 * string into a scope of converted values, asks for the full list of matches, and only then cuts
 * out a page or the first few. Totals given for paging therefore count the whole result, not the
 * page. Records are built last, for the person who asks. Nothing is remembered between requests.
 */
import type { Person } from '../records/people'
import type { Post } from '../records/posts'
import { Search, type SearchScope } from '../records/search'
import { defineRoutes, pageOf, refuse } from '../requests'

type Query = Record<string, string | undefined>
type Found = { Querystring: Query }

const pageSize = 10
const filesOnPage = 20
/** People type more words instead of reading longer lists. */
const bestCount = 10
/**
 * Counts posts, not files: a post with several attachments takes one of the thirty places.
 */
const longestFileList = 30

/**
 * Text that is not a number becomes undefined, and so do an empty string, null and 0. An id of 0
 * can therefore never be searched for.
 */
const toId = (value: unknown) => Number(value) || undefined
/**
 * Only the shape of the beginning is checked, not the calendar. Whatever follows the first ten
 * characters, such as a time, is cut off, and text in another form gives undefined.
 */
const toDay = (value: unknown) => (/^\d{4}-\d\d-\d\d/.test(`${value}`) ? `${value}`.slice(0, 10) : undefined)
/**
 * Rounds up, so 21 results at 10 a page make 3 pages, and no results make 0 pages.
 */
const paging = (total: number, size: number) => ({ nb_pages: Math.ceil(total / size), total })

/** Three search engines for the same posts. Each platform has switched on one of them. */
export default defineRoutes((server) => {
  const { api, posts, people, files, campaigns, sharedDocuments } = server
  const search = new Search(server)

  const items = (list: Post[], page: unknown, user: Person) =>
    pageOf(list, page, pageSize).map((post) => posts.item(post, user))

  // The filters are sent as JSON.
  function findWithFilters({ user, query }: { user: Person; query: Query }, wanted?: 'files') {
    // Stays unassigned if parsing fails, which works only because refuse ends the request there.
    let filters: Record<string, unknown>
    try {
      // Missing or empty filters count as an empty object. The ?? is for the text null, which is
      // valid JSON but could not be destructured below.
      filters = JSON.parse(query.filters || '{}') ?? {}
    } catch {
      refuse(400)
    }
    const { orderBy, start, end, user: author, workspace, tag } = filters
    const scope = {
      start: toDay(start),
      end: toDay(end),
      author: toId(author),
      workspace: toId(workspace),
      tag: toId(tag),
    }
    // Wanted is not passed on when sorting by date, so /search/documents relies on its own filter
    // to drop posts without attachments.
    if (orderBy === 'date') return search.findNewestPosts(user, query.q ?? '', scope)
    return search.findPosts(user, query.q ?? '', scope, { wanted })
  }
  api.get<Found>('/search/posts', (request) => {
    const found = findWithFilters(request)
    return { posts: items(found, request.query.page, request.user), paging: paging(found.length, pageSize) }
  })
  api.get<Found>('/search/documents', (request) => {
    const { user, query } = request
    const found = findWithFilters(request, 'files').filter(({ attachmentIds }) => attachmentIds.length)
    const shown = pageOf(found, query.page, filesOnPage).map((post) => ({ post: posts.record(post, user) }))
    return { posts: shown, paging: paging(found.length, filesOnPage) }
  })

  // Shows the newest posts, the best matches and files side by side.
  const toScope = ({ category, workspace, folder, tag, postId }: Query): SearchScope => ({
    category: toId(category),
    workspace: toId(workspace),
    folder: toId(folder),
    tag: toId(tag),
    postId: toId(postId),
  })
  api.get<Found>('/alt/search', ({ user, query }) => {
    const found = search.findNewestPosts(user, query.query ?? '', toScope(query))
    const pages = paging(found.length, pageSize)
    return { posts: items(found, query.page, user), paging: pages, postsCount: found.length }
  })
  api.get<Found>('/alt/search/important-posts', ({ user, query }) => {
    // The list is cut before it is counted, so importantPostsCount is at most ten.
    const found = search.findPosts(user, query.query ?? '', toScope(query), { column: 'title' }).slice(0, bestCount)
    return {
      importantPosts: found.map((post) => ({ post: posts.item(post, user) })),
      importantPostsCount: found.length,
    }
  })
  api.get<Found>('/alt/search/documents', ({ user, query }) => {
    const found = search
      .findPosts(user, query.query ?? '', toScope(query), { wanted: 'files' })
      .filter(({ attachmentIds }) => attachmentIds.length)
      .slice(0, longestFileList)
    // Adds up files rather than posts: three posts with 1, 2 and 4 attachments give 7. Posts
    // beyond the thirtieth are already gone by then.
    const documentPostsCount = found.reduce((sum, { attachmentIds }) => sum + attachmentIds.length, 0)
    return { documentPosts: found.map((post) => ({ post: posts.record(post, user) })), documentPostsCount }
  })

  // Searches by period and author, with separate pages for each kind of result.
  function toFullScope(query: Query): SearchScope {
    // With days=7 the period starts at search.daysAgo(7) and has no end. The two dates are read
    // only when days is 'custom'; any other text leaves the period open.
    const { days, startDate, endDate, userId } = query
    const period =
      days === 'custom'
        ? { start: toDay(startDate), end: toDay(endDate) }
        : { start: Number(days) ? search.daysAgo(Number(days)) : undefined }
    return { ...toScope(query), ...period, author: toId(userId) }
  }
  // A page parameter of its own lets one kind of result be leafed through while the others stay
  // put. Without it, the common page applies.
  const pageIn = ({ page, ...query }: Query, own: string) => query[own] ?? page
  api.get<Found>('/meili/search', ({ user, query }) => {
    const found = search.findPosts(user, query.query ?? '', toFullScope(query))
    // Looked up apart from the posts, so the author is returned even when nothing matches.
    const author = people.all.get(toId(query.userId))
    return {
      posts: items(found, query.page, user),
      paging: paging(found.length, pageSize),
      postsCount: found.length,
      user: author ? { ...people.ref(author), name: author.full_name } : null,
    }
  })
  api.get<Found>('/meili/search/documents', ({ user, query }) => {
    // Makes one row per file, so a post with three files fills three of the twenty places, and the
    // total counts files.
    const found = search
      .findPosts(user, query.query ?? '', toFullScope(query), { wanted: 'files' })
      .flatMap((post) => posts.filesFor(post, user).map((id) => ({ id, post })))
    return {
      documentPosts: pageOf(found, pageIn(query, 'documentsPage'), filesOnPage).map(({ id, post }) => ({
        type: 'attachment',
        attachment: files.records([id])[0],
        post: posts.record(post, user),
      })),
      paging: paging(found.length, filesOnPage),
      documentPostsCount: found.length,
    }
  })
  api.get<Found>('/meili/search/campaigns', ({ user, query }) => {
    const found = search.findCampaigns(user, query.query ?? '', toFullScope(query))
    return {
      campaigns: pageOf(found, pageIn(query, 'campaignsPage'), pageSize).map((one) => campaigns.record(one, user)),
      paging: paging(found.length, pageSize),
      campaignsCount: found.length,
    }
  })
  api.get<Found>('/meili/search/shared/documents', ({ user, query }) => {
    // Only the period of the scope is used here. Days are compared as text, and both ends are
    // included: created_at is cut to its day, because with its time it would sort after the bare
    // end day.
    const { start, end } = toFullScope(query)
    const isInPeriod = ({ created_at }: { created_at: string }) =>
      (!start || created_at.slice(0, 10) >= start) && (!end || created_at.slice(0, 10) <= end)
    const found = sharedDocuments
      .search(query.query ?? '', user)
      .resources.filter((resource) => resource.type === 'attachment' && isInPeriod(resource))
    return {
      sharedDocumentResources: pageOf(found, pageIn(query, 'sharedDocumentPage'), filesOnPage).map((one) =>
        sharedDocuments.resource(one, user),
      ),
      paging: paging(found.length, filesOnPage),
      sharedDocumentResourcesCount: found.length,
    }
  })
})
