/*
 * Handles what people do with a single post, from reacting and rating to changing its status or
 * folder. Guards resolve the ids and check the rights, so handlers receive records in `named` and
 * only test what depends on the post's state. They change the store first and then let `news`,
 * `notices` or `badges` know. At start-up the module also gives `notices` two functions, with
 * which it can look up whether something awaits review and how to describe a post.
 */
import type { Person } from '../records/people'
import { PostNews } from '../records/postNews'
import type { Post, PostReaction } from '../records/posts'
import { Figure, Flag, Html, Id, Named, OneOf } from '../bodies'
import { defineRoutes, found, needs, only, refuse, takes } from '../requests'

const reading = needs({ id: 'read post' })

/** Actions on posts: reacting, following, tagging, reporting, moving. */
export default defineRoutes((server) => {
  const { api, posts, workspaces, people, discussions, files, badges, notices, now } = server
  const news = new PostNews(server)
  const manages = (post: Post, person: Person) => workspaces.mayManage(posts.workspaceOf(post), person)

  // A review of a post takes precedence over one of a comment. If the record is gone, it counts as
  // not waiting.
  notices.isWaiting = ({ postReviewId, commentReviewId }) => {
    const held = postReviewId ? posts.present(postReviewId) : discussions.comments.get(commentReviewId)
    return Boolean(held?.waiting_for_review)
  }
  // The right to read is tested whenever a description is asked for, so somebody who has lost
  // access to the post gets none. The same goes for a post or person that no longer exists.
  notices.setPostDescription((postId, personId) => {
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

  // The kind of reaction is left out on purpose of the key: changing from one kind to another on
  // post 12 by person 7 stays "reaction 12 7", so `notices` sees the same deed.
  const toDeed = ({ postId, personId }: PostReaction) => `reaction ${postId} ${personId}`
  const reacting = takes({ post_id: Named('read post'), reaction_id: Named('know reactionKind') })
  api.post('/posts/reactions', reacting, ({ user, named: { post, reactionKind: kind } }) => {
    if (posts.isClosed(post)) refuse(409, { error: 'REFUSED_CLOSED' })
    // Kinds belong to a workspace, so one from elsewhere is treated like a deleted one.
    if (kind.workspaceId !== post.workspaceId || kind.deleted_at) refuse(404)
    if (!posts.isPublished(post)) refuse(400)
    const earlier = posts.reactionsOf(post).find(({ personId }) => personId === user.id)
    // Sending the same kind again changes nothing and tells nobody; the existing reaction is the
    // answer.
    if (earlier?.reactionId === kind.id) return posts.reactionRecord(earlier)
    // A person has one reaction to a post at most. The earlier one has to go before the insert,
    // and its note is taken back before `tellOnce` runs with the same key.
    if (earlier) withdraw(earlier.id)
    const reaction = posts.reactions.insert({ postId: post.id, personId: user.id, reactionId: kind.id })
    notices.tellOnce(toDeed(reaction), () => news.reacted(reaction, post, user))
    return posts.reactionRecord(reaction)
  })
  function withdraw(id: number) {
    // Fetched before the removal, since the key and the news still need its post and person.
    // Callers pass only ids of existing reactions.
    const reaction = posts.reactions.get(id)!
    posts.reactions.remove(id)
    notices.noteTakenBack(toDeed(reaction))
    news.reactionWithdrawn(reaction, posts.all.get(reaction.postId)!)
  }
  // The id in this path is that of the reaction, not of the post.
  api.delete('/posts/:id(\\d+)/reaction', needs({ id: 'own reaction' }), ({ named }) => withdraw(named.reaction.id))
  api.get('/posts/reactions/:id(\\d+)', reading, ({ named }) =>
    posts.reactionsOf(named.post).flatMap(({ reactionId, personId }) => {
      // A reaction whose kind can no longer be found is left out of the list.
      const kind = workspaces.reactions.get(reactionId)
      const { first_name, last_name, image_profile_name } = people.ref(personId)
      const who = { firstName: first_name, lastName: last_name, imageProfileName: image_profile_name }
      return kind ? [{ rId: kind.id, name: kind.name, color: kind.color, icon: kind.icon, ...who }] : []
    }),
  )

  // Reading a post, and the feedback that its author asks for
  api.post('/posts/consultation/history/confirmed/:id(\\d+)', reading, ({ user, named: { post } }) => {
    return posts.readingRecord(posts.read(post, user, { confirmed_at: now() }))
  })
  const rating = takes({ rating: OneOf(1, 2, 3, 4, 5) }, reading)
  api.post('/feedback/rating/:id(\\d+)', rating, ({ user, named: { post }, body }) => {
    // A missing rating is refused here, as is a rating for a post that does not ask for one.
    if (!post.has_feedback_rating || !body.rating) refuse(400)
    return posts.readingRecord(posts.read(post, user, { feedback_rating: body.rating }))
  })
  api.post('/feedback/action/:id(\\d+)', reading, ({ user, named: { post } }) => {
    if (!post.has_feedback_action) refuse(400)
    return posts.readingRecord(posts.read(post, user, { feedback_confirmed: true }))
  })
  api.get('/feedback/stats/:id(\\d+)', reading, ({ named: { post } }) => {
    const readings = posts.readingsOf(post)
    const confirmed = readings.filter((reading) => reading.feedback_confirmed).length
    const ratings = readings.flatMap((reading) => reading.feedback_rating ?? [])
    // The share is measured against everybody the post is meant for, not just those who opened it.
    // With 3 confirmations among 8 people the result is 38, and ratings of 4, 5 and 4 average 4.3.
    // Without readers or ratings the answer is 0, which avoids a division by zero.
    const workspaceReaders = posts.meantFor(post).length
    return {
      confirmed,
      workspaceReaders,
      percent: workspaceReaders ? Math.round((100 * confirmed) / workspaceReaders) : 0,
      starAVG: ratings.length ? Number((ratings.reduce((sum, one) => sum + one, 0) / ratings.length).toFixed(1)) : 0,
    }
  })

  // Following a post oneself
  const following = needs({ id: 'read post', userId: 'be person' })
  // Type 2 is kept and anything else, even a missing type, becomes 1. The route below uses 0 to
  // stop following.
  api.post(
    '/posts/:id(\\d+)/users/:userId(\\d+)/subscriptions',
    takes({ type: Figure }, following),
    ({ user, named, body }) => posts.follow(named.post, user, body.type === 2 ? 2 : 1),
  )
  api.delete('/posts/:id(\\d+)/users/:userId(\\d+)/subscription', following, ({ user, named }) =>
    posts.follow(named.post, user, 0),
  )

  api.post('/posts/reports', takes({ post_id: Named('read post') }), ({ user, named: { post } }) => {
    const { reports, answer } = discussions.toggleReport(post, user)
    posts.all.update(post.id, { reports })
    return answer
  })

  api.put('/posts/:id(\\d+)/tag', takes({ tag_id: Named('read tag') }, reading), ({ user, named: { post, tag } }) => {
    // Adding a tag twice neither doubles it nor repeats the news, and only tags marked `admin` are
    // announced at all.
    if (!post.tagIds.includes(tag.id)) {
      posts.all.update(post.id, { tagIds: [...post.tagIds, tag.id] })
      if (tag.admin) news.tagged(post, tag, user)
    }
    return posts.tagFor(tag, user)
  })
  api.delete(
    '/posts/:id(\\d+)/:tagId(\\d+)',
    needs({ id: 'read post', tagId: 'read tag' }),
    ({ named: { post, tag } }) => {
      posts.all.update(post.id, { tagIds: post.tagIds.filter((tagId) => tagId !== tag.id) })
    },
  )

  // Managing
  api.put('/posts/:id(\\d+)/updated', needs({ id: 'read post' }, only('ROLE_ADMIN')), ({ named: { post } }) => {
    posts.all.update(post.id, { updated_at: now(), last_update_reason: 'POST_UP' })
    news.changed(post)
  })
  const locking = takes({ locked: Flag }, needs({ id: 'manage post' }))
  api.put('/posts/:id(\\d+)/locked', locking, ({ user, named: { post }, body }) => {
    // A body without `locked` unlocks the post.
    posts.all.update(post.id, { locked: Boolean(body.locked) })
    news.changed(post, user)
  })
  const moving = takes({ status_id: Id('know status') }, reading)
  api.put('/posts/:id(\\d+)/status', moving, ({ user, named: { post }, body }) => {
    const workspace = posts.workspaceOf(post)
    // Searched among the statuses of the post's own workspace, so an existing status of another
    // one does not count.
    const status = found(workspaces.statusesOf(workspace.id).find(({ id }) => id === body.status_id))
    // Managers may always change the status, authors only where the workspace allows it. The right
    // is tested before the closed state, so others get 403 even for a closed post.
    const mayChange = manages(post, user) || (workspace.can_writer_change_status && post.userId === user.id)
    if (!mayChange) refuse(403)
    if (posts.isClosed(post)) refuse(409, { error: 'REFUSED_CLOSED' })
    // If the workspace turns this off, `moved` is false, and spreading false adds nothing: the
    // post keeps its date and its last reason.
    const moved = !workspace.disable_update_date_on_status && { updated_at: now(), last_update_reason: '' }
    posts.all.update(post.id, { statusId: status.id, statusUserId: user.id, ...moved })
    badges.creditStatus(post, status)
    // Muting concerns the followers only; badges are credited either way.
    if (!workspace.mute_status) news.tellFollowers(post, user)
    // Read from `post` after the update, so the answer shows the new status only as long as
    // `update` changes that same object.
    return posts.status(post.statusId, post.statusUserId)
  })
  const filing = takes({ folder_id: Id('know folder') }, needs({ id: 'file post' }))
  // A missing `folder_id` becomes null, which takes the post out of its folder.
  api.put('/posts/:id(\\d+)/folder', filing, ({ named: { post }, body: { folder_id: folderId = null } }) => {
    const folder = workspaces.folders.get(folderId)
    // An id without a folder gives 409, for instance when the folder has been deleted meanwhile; a
    // folder of another workspace gives 400.
    if (folderId && !folder) refuse(409, { error: 'REFUSED_FOLDER' })
    if (folder && folder.workspaceId !== post.workspaceId) refuse(400)
    posts.all.update(post.id, { folderId })
  })

  // The summary of a post, shown in the list of a shared tag
  const summarising = needs({ id: 'summarise post' })
  api.post('/posts/:id(\\d+)/resume', takes({ resume: Html }, summarising), ({ named, body }) => {
    // Leaving out the text clears the summary.
    posts.all.update(named.post.id, { resume: body.resume ?? '' })
  })
  api.post('/posts/:id(\\d+)/image/resume', summarising, async (request) => {
    // The file has to be received first, as its id is what the post stores. The client gets the
    // same id as `hard_name`.
    const { file } = await files.receive(request, { picture: true })
    posts.all.update(request.named.post.id, { image_resume: file.id })
    return { hard_name: file.id }
  })
})
