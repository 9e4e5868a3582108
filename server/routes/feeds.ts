/*
 * Answers requests for lists of posts, for the number of their pages and for single posts. A feed
 * route states which posts it wants as a condition, posts.feed applies it for the user, and one
 * common function cuts out the page and builds the items. Posts that wait for review or for their
 * date, and suggestions, are picked from the whole store instead, each with its own check of who
 * may see them. The route for page numbers repeats the conditions of the feeds, so a change to one
 * concerns the other.
 */
import type { FastifyRequest } from 'fastify'
import { dateText, day } from '../dates'
import type { Person } from '../records/people'
import { matchesOptions } from '../records/postForms'
import type { Post, Tag } from '../records/posts'
import { defineRoutes, isTrue, needs, only, pageOf, paging, queryList, queryNumbers, refuse } from '../requests'

/**
 * All values arrive as text. Where they are read as numbers, an absent, unreadable or zero value
 * counts as not given.
 */
interface FeedQuery {
  page?: string
  limit?: string
  type?: string
  mode?: string
  status?: string
  daysLimit?: string
  timestamp?: string
  orderBy?: string
  orderDirection?: string
}
type Feed = { Querystring: FeedQuery }

/** Lists of posts, newest first, and single posts. */
export default defineRoutes(({ api, posts, slots, workspaces, settings, clock, now }) => {
  // 10 applies if the setting is off, and also if its text is empty, zero or not a number.
  const pageSize = (user: Person) =>
    settings.isOn('POST_LIMIT_IN_FEED_ACTIVE', user) ? Number(settings.text('POST_LIMIT_IN_FEED')) || 10 : 10

  /**
   * The first page of a condensed feed holds everything that has changed since the last visit, however much that is, and
   * `least` posts.
   */
  function send({ user, query }: FastifyRequest<Feed>, list: Post[], least = pageSize(user)) {
    const toItems = (shown: Post[]) => shown.map((post) => posts.item(post, user))
    if (query.type !== 'stacked') return toItems(pageOf(list, query.page, query.limit, pageSize(user)))
    // Somebody without a last visit gets the changes of the last few days instead.
    const line = posts.lastVisit(user) ?? dateText(new Date(clock() - bottomLineDays() * day))
    // Not all lists are sorted by updated_at, so a changed post can lie behind unchanged ones;
    // everything up to the last changed post is shown. With changes at positions 0 and 13 and a
    // least of 10, the first page has 14 posts. Without changes the index is -1, and least
    // decides.
    const first = Math.max(least, list.findLastIndex(({ updated_at }) => updated_at > line) + 1)
    const page = Number(query.page) || 1
    // The first page has no fixed length, so the others are counted from its end: page 2 is the
    // first page of the remaining posts.
    return toItems(page === 1 ? list.slice(0, first) : pageOf(list.slice(first), page - 1, query.limit, pageSize(user)))
  }
  const bottomLineDays = () => Number(settings.text('MAX_BOTTOM_LINE_DAYS')) || 10

  /** Of several workspaces: what was written to others stands only in its own. */
  const news = (user: Person, isMeant: (post: Post) => boolean, order?: 'updated_at' | 'edited_at') =>
    posts.feed(user, (post) => isMeant(post) && posts.isFor(post, user), order)

  // With a least of 0, a condensed first page is empty if nothing has changed. The older posts
  // then begin on page 2.
  api.get<Feed>('/posts/all', (request) => send(request, posts.homeFeed(request.user), 0))

  api.get<Feed>('/posts/all/admintags', (request) => {
    const selected = queryNumbers(request, 'selectedTagsId')
    const excluded = queryNumbers(request, 'excludedTagsId')
    // What colleagues have tagged for themselves is for them alone.
    const tags = posts.tagsFor(request.user)
    // Without a selection, the essential tags stand in. Selected ids that aren't among the user's
    // tags have no effect.
    const meant = tags.filter(({ id, isEssential }) => (selected.length ? selected.includes(id) : isEssential))
    const unwanted = tags.filter(({ id }) => excluded.includes(id))
    const wears = ({ tagIds }: Post, some: Tag[]) => some.some(({ id }) => tagIds.includes(id))
    return send(
      request,
      news(request.user, (post) => wears(post, meant) && !wears(post, unwanted), 'edited_at'),
    )
  })

  api.get<Feed>('/categories/:id(\\d+)/posts', needs({ id: 'read category' }), (request) => {
    const { id } = request.named.category
    return send(
      request,
      news(request.user, (post) => workspaces.isWithin(posts.workspaceOf(post).categoryId, id)),
    )
  })

  const opening = needs({ id: 'open workspace' })
  // Shared by list, count and calendar, so all three agree on which posts the filters let through.
  function workspaceFeed(request: FastifyRequest<Feed>) {
    const { user, query, named } = request
    const status = Number(query.status) || 0
    // Dates are compared as text, so dateText must give the form that created_at has. With a
    // daysLimit of 7, a post from eight days ago is left out.
    const oldest = Number(query.daysLimit) ? dateText(new Date(clock() - Number(query.daysLimit) * day)) : ''
    const matches = matchesOptions(queryList(request, 'query'))
    return posts.feed(
      user,
      (post) =>
        post.workspaceId === named.workspace.id &&
        (!status || post.statusId === status) &&
        post.created_at >= oldest &&
        matches(posts.answersFor(post, user)),
    )
  }
  api.get<Feed>('/workspaces/:id(\\d+)/posts', opening, (request) => send(request, workspaceFeed(request)))
  api.get<Feed>('/workspaces/:id(\\d+)/posts/count', opening, (request) => workspaceFeed(request).length)

  // All posts that may lie in this month. Dates in forms can be far from the date of the post, and from each other.
  api.get<Feed>('/workspaces/:id(\\d+)/posts/calendar', opening, (request) => {
    // The timestamp is in seconds, the clock in milliseconds. Without a usable timestamp, the
    // present counts.
    const first = Number(request.query.timestamp) * 1000 || clock()
    // Wider than a month on both sides: from 1 May, this reaches from 21 April to 15 June.
    const [from, to] = [first - 10 * day, first + 45 * day].map((time) => dateText(new Date(time)))
    return workspaceFeed(request)
      .filter((post) => {
        const given = posts.answersFor(post, request.user).map(({ date }) => date)
        const dates = [post.created_at, post.edited_at, post.updated_at, ...given]
        // The two dates needn't be the same one. A post with dates on 2 April and 20 June is kept
        // for May although neither lies in the window, since it may span the month.
        return dates.some((date) => date && date <= to) && dates.some((date) => date && date >= from)
      })
      .map((post) => posts.item(post, request.user))
  })

  // Holds the posts that lie directly in the folder, not those of folders inside it.
  api.get<Feed>('/folders/:id(\\d+)/posts', needs({ id: 'read folder' }), (request) => {
    const { folder } = request.named
    return send(
      request,
      posts.feed(request.user, ({ folderId }) => folderId === folder.id),
    )
  })

  api.get<Feed>('/tags/:id(\\d+)/posts', needs({ id: 'read tag' }), (request) => {
    const { tag } = request.named
    // The order also decides what comes on which page, as the list is cut afterwards.
    const order = tag.isWeeklyListing ? 'edited_at' : 'updated_at'
    return send(
      request,
      posts.feed(request.user, ({ tagIds }) => tagIds.includes(tag.id), order),
    )
  })

  const ofPerson = (request: FastifyRequest<Feed>, personId: number) =>
    send(
      request,
      posts.feed(request.user, ({ userId }) => userId === personId),
    )
  api.get<Feed>('/users/posts', (request) => ofPerson(request, request.user.id))
  api.get<Feed>('/users/posts/:id(\\d+)', needs({ id: 'know person' }), (request) =>
    ofPerson(request, request.named.person.id),
  )

  api.get('/posts/:id(\\d+)', needs({ id: 'read post' }), ({ user, named: { post } }) => {
    // Opening a single post calls posts.read, which the lists here don't do.
    posts.read(post, user)
    return posts.item(post, user)
  })

  api.get<{ Querystring: Record<string, string> }>('/posts/paging', ({ user, query, need }) => {
    const { category_id, workspace_id, folder_id, tag_id, user_id, only_mine } = query
    // The tag comes with the query and not with the path, so the route can't check it beforehand.
    if (Number(tag_id)) need('read tag', Number(tag_id))
    // A given user_id wins over only_mine.
    const author = Number(user_id) || (isTrue(only_mine) ? user.id : 0)
    // A condition that wasn't requested holds for any post. Several values can be given because a
    // post can have several tags.
    const isWanted = (wanted: string | undefined, ...given: (number | null)[]) =>
      !Number(wanted) || given.includes(Number(wanted))
    // A category on its own is counted like the category feed, without posts that were written to
    // others. With a workspace or folder, these count again.
    const hasOthers = Number(category_id) && !Number(workspace_id) && !Number(folder_id)
    const list = posts.feed(
      user,
      (post) =>
        (!Number(category_id) || workspaces.isWithin(posts.workspaceOf(post).categoryId, Number(category_id))) &&
        (!hasOthers || posts.isFor(post, user)) &&
        isWanted(workspace_id, post.workspaceId) &&
        isWanted(folder_id, post.folderId) &&
        isWanted(tag_id, ...post.tagIds) &&
        (!author || post.userId === author),
    )
    return paging(list.length, pageSize(user))
  })

  // Posts that aren't published yet
  const waiting = (isMeant: (post: Post) => boolean, order: 'created_at' | 'updated_at' = 'created_at') =>
    posts.all
      .filter((post) => !posts.isGone(post) && !post.drafted_at && !post.suggest && isMeant(post))
      .sort((one, other) => one[order].localeCompare(other[order]))
  const isOwnWaiting = (user: Person) => (post: Post) =>
    post.userId === user.id && (post.waiting_for_review || posts.isScheduled(post))

  // This list runs from the oldest to the newest, unlike the feeds.
  api.get<Feed>('/users/posts/scheduled', (request) => send(request, waiting(isOwnWaiting(request.user))))
  api.get('/users/has/posts/scheduled', ({ user }) => waiting(isOwnWaiting(user)).length > 0)

  const moderates = (user: Person) => (post: Post) => workspaces.isManager(posts.workspaceOf(post), user)
  api.get<{ Querystring: { forSlot?: string; searchUser?: string } }>('/users/posts/review', ({ user, query }) => {
    const forSlot = isTrue(query.forSlot)
    // It is enough to moderate one track, or one workspace. Which posts this covers is decided for
    // each post below.
    const mayReview = forSlot ? slots.tracks.find((track) => slots.moderates(track, user)) : workspaces.moderates(user)
    if (!mayReview) refuse(403)
    const isMine = moderates(user)
    const author = Number(query.searchUser) || 0
    // Posts for slots are reviewed together with the slots, also if they are already scheduled.
    const isMeant = (post: Post) => {
      // The two queues don't overlap: a post with a slot appears only with forSlot, where the user
      // must moderate its track and also manage its workspace.
      const slot = slots.ofPost(post)
      if (!forSlot) return !slot && !posts.isScheduled(post) && isMine(post)
      return slot && slots.moderates(slots.trackOf(slot), user) && workspaces.mayManage(posts.workspaceOf(post), user)
    }
    // Posts that were sent back are no longer in the queue, though they are still marked as
    // waiting for review.
    return waiting((post) => post.waiting_for_review && !post.sent_back && Boolean(isMeant(post)))
      .filter(({ userId }) => !author || userId === author)
      .map((post) => posts.item(post, user))
  })
  api.get('/users/posts/scheduled/review', ({ user }) => {
    if (!workspaces.moderates(user)) refuse(403)
    const isMine = moderates(user)
    return waiting((post) => posts.isScheduled(post) && isMine(post)).map((post) => posts.item(post, user))
  })
  // The role is enough here: no workspace is checked, and posts for slots and scheduled ones are
  // included.
  api.get('/admin/posts/review', only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN'), ({ user }) =>
    waiting((post) => post.waiting_for_review && !post.sent_back).map((post) => posts.item(post, user)),
  )

  // Suggested posts, for whoever answers them
  const isOpen = ({ suggest, expired_at, deleted_at }: Post) =>
    suggest && !deleted_at && (!expired_at || expired_at > now())
  // Reads the store directly, because waiting leaves out suggestions. A suggestion is closed from
  // the very moment of expired_at.
  api.get('/users/posts/suggested', ({ user }) =>
    posts.all
      .filter((post) => isOpen(post) && posts.answersSuggestion(post, user))
      .map((post) => posts.item(post, user)),
  )

  api.get('/posts/feedback/needed', ({ user }) =>
    posts
      .homeFeed(user, (post) => post.has_feedback && post.userId !== user.id)
      .map((post) => posts.record(post, user))
      .filter(({ post_consultation_history: own, ...post }) => {
        // A post stays in the list until everything it asks for is given: if the action is
        // confirmed but the rating is still open, it is returned.
        const isActionOpen = post.has_feedback_action && !own.feedback_confirmed
        return isActionOpen || (post.has_feedback_rating && !own.feedback_rating)
      })
      .map((post) => ({ post })),
  )

  // Goes through the user's own selection of tags, so other tags of the post aren't revealed.
  api.get('/posts/:id(\\d+)/tags', needs({ id: 'read post' }), ({ user, named: { post } }) =>
    posts.tagsFor(user).filter(({ id }) => post.tagIds.includes(id)),
  )
})
