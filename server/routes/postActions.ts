import type { Person } from '../records/people'
import { hasRole } from '../records/people'
import { PostNews } from '../records/postNews'
import type { Post } from '../records/posts'
import { allowed, defineRoutes, found, only, refuse } from '../requests'

interface OfPost {
  Params: { id: number; userId: number; tagId: number }
  Body: Record<string, unknown>
}

/** Actions on posts: reacting, following, tagging, reporting, moving. */
export default defineRoutes((server) => {
  const { api, posts, workspaces, people, discussions, files, badges, now } = server
  const news = new PostNews(server)
  const manages = (post: Post, person: Person) => workspaces.mayManage(posts.workspaceOf(post), person)
  const managed = ({ user, params }: { user: Person; params: OfPost['Params'] }) =>
    allowed(posts.readable(params.id, user), (post) => manages(post, user))

  server.notices.setPostDescription((postId, personId) => {
    const post = posts.all.get(postId)
    const person = people.all.get(personId)
    if (!post || !person || !posts.mayRead(post, person)) return undefined
    const record = posts.record(post, person)
    return {
      post: {
        id: post.id,
        aId: record.attachments.find(({ type }) => type.startsWith('image/'))?.id,
        uId: post.userId,
        firstName: record.user.first_name,
        lastName: record.user.last_name,
        wName: record.workspace.name,
        createdAt: post.created_at,
        updatedAt: post.edited_at,
        countLikes: record.likes.length,
        countReactions: record.react_people.length,
        countComments: record.comments.length,
        content: post.content,
        workspace_form_input_values: record.workspace_form_input_values,
      },
      subscribed: record.user_is_subscribed,
    }
  })

  api.post<OfPost>('/posts/reactions', ({ user, body }) => {
    const post = posts.readable(Number(body.post_id), user)
    const kind = found(workspaces.reactions.get(Number(body.reaction_id)))
    if (kind.workspaceId !== post.workspaceId || kind.deleted_at || !posts.isPublished(post) || posts.isClosed(post))
      refuse(400)
    const earlier = posts.reactionsOf(post).find(({ personId }) => personId === user.id)
    if (earlier?.reactionId === kind.id) return posts.reactionRecord(earlier)
    if (earlier) withdraw(earlier.id)
    const reaction = posts.reactions.insert({ postId: post.id, personId: user.id, reactionId: kind.id })
    news.reacted(reaction, post, user)
    return posts.reactionRecord(reaction)
  })
  function withdraw(id: number) {
    const reaction = posts.reactions.get(id)!
    posts.reactions.remove(id)
    news.reactionWithdrawn(reaction, posts.all.get(reaction.postId)!)
  }
  api.delete<OfPost>('/posts/:id(\\d+)/reaction', ({ user, params }) =>
    withdraw(allowed(posts.reactions.get(params.id), ({ personId }) => personId === user.id).id),
  )
  api.get<OfPost>('/posts/reactions/:id(\\d+)', ({ user, params }) =>
    posts.reactionsOf(posts.readable(params.id, user)).flatMap(({ reactionId, personId }) => {
      const kind = workspaces.reactions.get(reactionId)
      const { first_name, last_name, image_profile_name } = people.ref(personId)
      const who = { firstName: first_name, lastName: last_name, imageProfileName: image_profile_name }
      return kind ? [{ rId: kind.id, name: kind.name, color: kind.color, icon: kind.icon, ...who }] : []
    }),
  )

  // Reading a post, and the feedback that its author asks for
  api.post<OfPost>('/posts/consultation/history/confirmed/:id(\\d+)', ({ user, params }) => {
    const post = posts.readable(params.id, user)
    return posts.readingRecord(posts.read(post, user, { confirmed_at: now() }))
  })
  api.post<OfPost>('/feedback/rating/:id(\\d+)', ({ user, params, body }) => {
    const post = posts.readable(params.id, user)
    const rating = Number(body.rating)
    if (!post.has_feedback_rating || ![1, 2, 3, 4, 5].includes(rating)) refuse(400)
    return posts.readingRecord(posts.read(post, user, { feedback_rating: rating }))
  })
  api.post<OfPost>('/feedback/action/:id(\\d+)', ({ user, params }) => {
    const post = posts.readable(params.id, user)
    if (!post.has_feedback_action) refuse(400)
    return posts.readingRecord(posts.read(post, user, { feedback_confirmed: true }))
  })
  api.get<OfPost>('/feedback/stats/:id(\\d+)', ({ user, params }) => {
    const post = posts.readable(params.id, user)
    const readings = posts.readingsOf(post)
    const confirmed = readings.filter((reading) => reading.feedback_confirmed).length
    const ratings = readings.flatMap((reading) => reading.feedback_rating ?? [])
    const workspaceReaders = workspaces.peopleWith(posts.workspaceOf(post), 'is_readable').length
    return {
      confirmed,
      workspaceReaders,
      percent: workspaceReaders ? Math.round((100 * confirmed) / workspaceReaders) : 0,
      starAVG: ratings.length ? Number((ratings.reduce((sum, one) => sum + one, 0) / ratings.length).toFixed(1)) : 0,
    }
  })

  // Following a post oneself
  const follow = ({ user, params }: { user: Person; params: OfPost['Params'] }, type: number) => {
    if (params.userId !== user.id) refuse(403)
    const post = posts.readable(params.id, user)
    posts.follows.insert({ id: `${post.id}/${user.id}`, postId: post.id, personId: user.id, type })
  }
  api.post<OfPost>('/posts/:id(\\d+)/users/:userId(\\d+)/subscriptions', (request) =>
    follow(request, Number(request.body.type) === 2 ? 2 : 1),
  )
  api.delete<OfPost>('/posts/:id(\\d+)/users/:userId(\\d+)/subscription', (request) => follow(request, 0))

  api.post<OfPost>('/posts/reports', ({ user, body }) => {
    const post = posts.readable(Number(body.post_id), user)
    const { reports, answer } = discussions.toggleReport(post, user)
    posts.all.update(post.id, { reports })
    return answer
  })

  api.put<OfPost>('/posts/:id(\\d+)/tag', ({ user, params, body }) => {
    const post = posts.readable(params.id, user)
    const tag = found(posts.tagsFor(user).find(({ id }) => id === Number(body.tag_id)))
    if (!post.tagIds.includes(tag.id)) {
      posts.all.update(post.id, { tagIds: [...post.tagIds, tag.id] })
      if (tag.admin) news.tagged(post, tag, user)
    }
    return tag
  })
  api.delete<OfPost>('/posts/:id(\\d+)/:tagId(\\d+)', ({ user, params }) => {
    const post = posts.readable(params.id, user)
    const { id } = found(posts.tagsFor(user).find((tag) => tag.id === params.tagId))
    posts.all.update(post.id, { tagIds: post.tagIds.filter((tagId) => tagId !== id) })
  })

  // Managing
  api.put<OfPost>('/posts/:id(\\d+)/updated', only('ROLE_ADMIN'), ({ user, params }) => {
    const post = posts.readable(params.id, user)
    posts.all.update(post.id, { updated_at: now(), last_update_reason: 'POST_UP' })
    news.changed(post)
  })
  api.put<OfPost>('/posts/:id(\\d+)/locked', (request) => {
    const post = managed(request)
    posts.all.update(post.id, { locked: Boolean(request.body.locked) })
    news.changed(post, request.user)
  })
  api.put<OfPost>('/posts/:id(\\d+)/status', ({ user, params, body }) => {
    const post = posts.readable(params.id, user)
    const workspace = posts.workspaceOf(post)
    const status = workspaces.statusesOf(workspace.id).find(({ id }) => id === Number(body.status_id)) ?? refuse(400)
    const mayChange = manages(post, user) || (workspace.can_writer_change_status && post.userId === user.id)
    if (!mayChange || posts.isClosed(post)) refuse(403)
    const isMoved = !workspace.disable_update_date_on_status
    posts.all.update(post.id, { statusId: status.id, statusUserId: user.id, ...(isMoved && { updated_at: now() }) })
    badges.creditStatus(post, status)
    news.tellFollowers(post, user)
    return posts.status(post.statusId, post.statusUserId)
  })
  api.put<OfPost>('/posts/:id(\\d+)/folder', ({ user, params, body }) => {
    const post = posts.readable(params.id, user)
    const workspace = posts.workspaceOf(post)
    if (!workspaces.mayWrite(workspace, user)) refuse(403)
    const folderId = Number(body.folder_id) || null
    if (folderId && workspaces.folders.get(folderId)?.workspaceId !== workspace.id) refuse(400)
    posts.all.update(post.id, { folderId })
  })

  // The summary of a post, shown in the list of a shared tag
  const summarised = ({ user, params }: { user: Person; params: OfPost['Params'] }) =>
    allowed(posts.readable(params.id, user), ({ tagIds }) => {
      const isManaged = posts.tags.find((tag) => tagIds.includes(tag.id) && posts.managesTag(tag, user))
      return Boolean(isManaged) || hasRole(user, 'ROLE_ADMIN')
    })
  api.post<OfPost>('/posts/:id(\\d+)/resume', (request) => {
    posts.all.update(summarised(request).id, { resume: String(request.body.resume ?? '') })
  })
  api.post<OfPost>('/posts/:id(\\d+)/image/resume', async (request) => {
    const { id } = summarised(request)
    const { file } = await files.receive(request, { picture: true })
    posts.all.update(id, { image_resume: file.id })
    return { hard_name: file.id }
  })
})
