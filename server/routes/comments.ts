/*
 * Takes in comments on posts, articles, campaigns and activities, and runs their moderation. The
 * routes that add an ordinary comment work out the kind and id of its subject and hand them to
 * `write`, which checks, stores and then calls the hooks that `discussions` holds for that kind.
 * The hooks for posts are registered here; they answer from the post and its workspace and pass
 * news on to `PostNews`. A comment with `waiting_for_review` set is stored at once, but counts as
 * hidden until the publish route clears the flag and runs `onComment` again.
 */
import type { FastifyRequest } from 'fastify'
import { simplify } from '../../src/core/simplify'
import { toCommentState } from '../../src/services/posts/comments/comparedState'
import { CampaignKind, File, Link } from '../forms'
import { Each, Figure, Flag, Html, Id, List, Named, type Sent } from '../bodies'
import { toText } from '../html'
import { blankComment, type Comment, type SubjectKind } from '../records/discussions'
import { pictureOf } from '../records/notices'
import type { Person } from '../records/people'
import { findMentioned, PostNews } from '../records/postNews'
import { checkSeen, defineRoutes, needs, only, refuse, takes } from '../requests'
import { statusToWire } from '../records/workspaces'

/** How many of those that wait for a moderator go out at once. */
const reviewPageSize = 50

/**
 * Shared by the routes that create a comment from a person's text and the one that changes it; the
 * former add the field that names the subject.
 */
const written = {
  content: Html,
  attachments: List(File),
  link: Link,
  mentionUserIds: List(Id('know person')),
  has_forbidden_word: Flag,
  isReviewInstruction: Flag,
}
/**
 * The subject may be named by either pair, campaign or activity; the route decides which one
 * counts.
 */
const writtenOnCampaign = {
  ...written,
  ...Each(Figure, 'campaign_id', 'activity_id'),
  ...Each(CampaignKind, 'campaign_type', 'activity_type'),
  level_id: Id('know level'),
}
type Written = Sent<typeof writtenOnCampaign>

/**
 * Splits a text into runs of letters and digits. `match` gives null where there are none, hence
 * the empty list.
 */
const toWords = (text: string): string[] => simplify(text).match(/[\p{L}\d]+/gu) ?? []

/** Comments, for all kinds of records. */
export default defineRoutes((server) => {
  const { api, discussions, posts, workspaces, people, files, links, notices, settings, now } = server
  const { comments } = discussions
  const news = new PostNews(server)

  /** "Merci @Ana !" brings no post back up, on platforms that have listed such words. */
  function isMereCourtesy({ content, attachmentIds, linkId }: Comment, mentionIds: number[]) {
    // A file or a link makes a comment more than a courtesy, whatever its words.
    if (!settings.isOn('HAS_WORD_FILTER_FOR_POST_UPDATE') || attachmentIds.length || linkId) return false
    const names = mentionIds.map((id) => people.all.get(id)?.full_name)
    const courtesies = new Set(toWords([settings.text('FORBIDDEN_WORDS_FOR_POST_UPDATE'), ...names].join(' ')))
    const said = toWords(toText(content))
    // `every` is true for an empty list, so without the check of the length a comment of mere
    // punctuation would count as a courtesy.
    return said.length > 0 && said.every((word) => courtesies.has(word))
  }

  // Teaches `discussions` the rules for posts. `mayRead` checks that the post is present;
  // `mayComment`, `isClosed` and `mayModerate` take it for granted, so they need the id of an
  // existing post.
  discussions.support('post', {
    mayRead: (id, person) => Boolean(posts.present(id) && posts.mayRead(posts.all.get(id)!, person)),
    mayComment: (id, person) => posts.mayComment(posts.all.get(id)!, person),
    isAuthor: (id, person) => posts.all.get(id)?.userId === person.id,
    isClosed: (id) => posts.isClosed(posts.all.get(id)!),
    mayModerate: (id, person) => workspaces.mayManage(posts.workspaceOf(posts.all.get(id)!), person),
    // `waitingFor` spreads this into each comment's record, so that the review list also carries
    // the post and its workspace.
    describe(id) {
      const post = posts.all.get(id)!
      const { security_level, waiting_for_review, statusId, statusUserId } = post
      const { id: workspaceId, name, ownerId, categoryId, disable_attachments_in_comments } = posts.workspaceOf(post)
      const owner = ownerId ? people.ref(ownerId) : null
      const workspace = { id: workspaceId, name, owner, category: { id: categoryId }, disable_attachments_in_comments }
      return {
        post: { id, security_level, waiting_for_review, post_status: posts.status(statusId, statusUserId), workspace },
      }
    },
    onLike: (like) => news.liked(like, posts.all.get(like.subjectId)!, people.all.get(like.personId)!),
    onUnlike: ({ subjectId, personId }) => news.unliked(posts.all.get(subjectId)!, personId),
    // Runs when a comment is written and again when it is published. One that was held back
    // therefore passes twice, and can only bring the post back up the second time.
    onComment(comment, mentionIds) {
      const post = posts.all.get(comment.subjectId)!
      const isHidden = comment.waiting_for_review || comment.isReviewInstruction
      const isKept = posts.workspaceOf(post).disable_update_date_on_comment || isMereCourtesy(comment, mentionIds)
      const isMoved = !isHidden && !isKept
      if (isMoved && posts.isPublished(post)) posts.all.update(post.id, { updated_at: now(), last_update_reason: '' })
      // Hidden comments and courtesies are passed on too; the conditions above only concern the
      // date of the post.
      news.commented(comment, post, mentionIds)
    },
    onCommentChanged: (comment, mentionIds) =>
      news.commentChanged(comment, posts.all.get(comment.subjectId)!, mentionIds),
    onCommentRemoved: (comment) => news.commentRemoved(comment, posts.all.get(comment.subjectId)!),
  })

  // The order matters: permissions first, then the files, then the insert, and the hooks last,
  // since they work with the stored comment.
  function write(kind: SubjectKind, id: number, { user, body }: { user: Person; body: Written }) {
    const subject = discussions.readable(kind, id, user)
    // Only an explicit false refuses. A kind without `mayComment` gives undefined, so whoever may
    // read it may also comment.
    if (subject.mayComment?.(id, user, body.level_id ?? undefined) === false) {
      if (kind === 'post' && subject.isClosed?.(id)) refuse(409, { error: 'REFUSED_CLOSED' })
      refuse(403)
    }
    const post = kind === 'post' ? posts.all.get(id)! : null
    // The switch belongs to the workspace of a post, so comments on other kinds take files
    // regardless.
    const takesFiles = !post || !posts.workspaceOf(post).disable_attachments_in_comments
    if (body.attachments?.length && !takesFiles)
      refuse(409, { message: 'Les commentaires de ce data feed ne prennent plus de fichiers : retirez les vôtres.' })
    const attachmentIds = files.take(body.attachments, user, { postId: post?.id })
    // Text, a file or a link is enough by itself, and text of spaces alone counts as none. The
    // files have to be taken first, as the ids that came back are what is counted.
    if (!body.content?.trim() && !attachmentIds.length && !body.link) refuse(400)
    const comment = comments.insert({
      ...blankComment,
      kind,
      subjectId: id,
      personId: user.id,
      levelId: body.level_id ?? undefined,
      content: body.content ?? '',
      created_at: now(),
      updated_at: now(),
      attachmentIds,
      reports: [],
      waiting_for_review: Boolean(body.has_forbidden_word),
      // What was written to a moderator or an author stays between them, though the post may be out by now.
      isReviewInstruction: Boolean(post && (post.waiting_for_review || body.isReviewInstruction)),
      linkId: links.take(body.link, user),
    })
    if (comment.waiting_for_review && !post) tellReviewers(comment, user)
    subject.onComment?.(comment, body.mentionUserIds ?? [])
    return discussions.commentRecord(comment, user)
  }
  /** Of comments on posts, `PostNews` tells. */
  function tellReviewers(comment: Comment, by: Person) {
    // `mayModerate` is called apart from its object, so no kind may use `this` in it.
    const { mayModerate } = discussions.subject(comment.kind)
    // Both are required: the right to moderate this subject, and being a moderator at all.
    const mayReview = (person: Person) => mayModerate(comment.subjectId, person) && workspaces.moderates(person)
    const others = people.all.filter((person) => person.id !== by.id && mayReview(person))
    notices.give(
      people.deciders(others.map(({ id }) => id)).map(({ id }) => id),
      'new_comment_for_review_notification',
      {
        type: 'comment',
        title: `${by.full_name} a écrit un commentaire à relire`,
        image: pictureOf(by),
        commentReviewId: comment.id,
      },
    )
  }
  api.post('/posts/comments', takes({ ...written, post_id: Named('read post') }), (request) =>
    write('post', request.named.post.id, request),
  )
  api.post('/blog-article/comments', takes({ ...written, blog_article_id: Named('read article') }), (request) =>
    write('blog_article', request.named.article.id, request),
  )
  /** Campaigns and missions are named by their id and their kind. */
  api.post('/campaigns/comments', takes(writtenOnCampaign), (request) => {
    const { campaign_id, campaign_type, activity_id, activity_type } = request.body
    // An activity goes before a campaign if both are sent, and `campaign_type` is only required
    // without one. The kind is made from the type, so the type "x" would give "x_activity".
    if (activity_id) return write(`${activity_type}_activity`, activity_id, request)
    const kind = campaign_type ?? refuse(400)
    return write(kind, request.need(`read ${kind}`, campaign_id).id, request)
  })

  /** Adds a comment that announces a new status, unless the workspace has switched these off. */
  const telling = takes({ post_id: Named('read post'), post_status_id: Figure })
  api.post('/comments/posts/statuses', telling, ({ user, named: { post }, body }) => {
    // The status must already be on the post, set by this same person: this route announces a
    // change and doesn't make it.
    if (post.statusId !== body.post_status_id || post.statusUserId !== user.id) refuse(403)
    const written = {
      ...blankComment,
      kind: 'post',
      subjectId: post.id,
      personId: user.id,
      content: 'GUY_HAS_BEEN_UPDATED_POST_STATUS',
      created_at: now(),
      updated_at: now(),
      attachmentIds: [],
      reports: [],
      statusId: post.statusId,
    }
    // With these comments switched off, the news goes out without one. The client still gets a
    // record of the usual shape, with the id 0 because nothing was stored.
    if (posts.workspaceOf(post).mute_status) {
      news.statusChanged(post, user)
      return discussions.commentRecord({ ...written, id: 0 }, user)
    }
    const comment = comments.insert(written)
    news.statusChanged(post, user, comment)
    return {
      ...discussions.commentRecord(comment, user),
      post_status: statusToWire(workspaces.statuses.get(post.statusId)!),
    }
  })

  api.get('/comments/:id(\\d+)', needs({ id: 'read comment' }), ({ user, named }) =>
    discussions.commentRecord(named.comment, user),
  )
  api.put(
    '/comments/:id(\\d+)',
    takes(written, needs({ id: 'change comment' })),
    ({ user, named: { comment }, body }) => {
      const attachmentIds = files.take(body.attachments, user, {
        postId: comment.kind === 'post' ? comment.subjectId : undefined,
        kept: comment.attachmentIds,
      })
      // Removes the files that the new list has dropped: with 4 and 5 before and 5 and 6 now, file
      // 4 goes. It reads the old ids, so it has to come before the update that replaces them.
      files.removeAll(comment.attachmentIds.filter((id) => !attachmentIds.includes(id)))
      // Content that isn't sent becomes empty, so the client has to send the whole comment. An
      // edit can put a comment on hold, but doesn't release one that is waiting; that is left to
      // the publish route.
      comments.update(comment.id, {
        content: body.content ?? '',
        updated_at: now(),
        attachmentIds,
        linkId: links.take(body.link, user, comment.linkId),
        waiting_for_review: comment.waiting_for_review || Boolean(body.has_forbidden_word),
      })
      discussions.subject(comment.kind).onCommentChanged?.(comment, body.mentionUserIds ?? [])
      return discussions.commentRecord(comment, user)
    },
  )
  api.delete('/comments/:id(\\d+)', needs({ id: 'delete comment' }), ({ user, named: { comment }, query }) => {
    // The comparison comes before the removal, so a refusal leaves the comment as it was.
    checkSeen(query, toCommentState(discussions.commentRecord(comment, user)))
    discussions.removeComment(comment)
    discussions.subject(comment.kind).onCommentRemoved?.(comment)
  })

  const moderating = needs({ id: 'moderate comment' })
  api.put('/comments/:id(\\d+)/sticky', moderating, ({ named: { comment } }) => {
    comments.update(comment.id, { sticky: !comment.sticky })
    // A comment on hold is pinned without a word to the hooks. Pinning mentions nobody, hence the
    // empty list.
    if (!comment.waiting_for_review) discussions.subject(comment.kind).onCommentChanged?.(comment, [])
  })
  api.put('/comments/:id(\\d+)/publish', moderating, ({ user, named: { comment }, query }) => {
    // Where two moderators have the same comment before them, the second gets this error instead
    // of announcing it twice.
    if (!comment.waiting_for_review) refuse(409, { error: 'REFUSED_ACCEPTED' })
    checkSeen(query, toCommentState(discussions.commentRecord(comment, user)))
    comments.update(comment.id, { waiting_for_review: false })
    // The flag is cleared first, because the hook for posts reads it to tell whether the comment
    // is hidden. `write` doesn't store the ids of those mentioned, so they are found again in the
    // content.
    discussions.subject(comment.kind).onComment?.(comment, findMentioned(comment.content))
  })
  api.post('/comments/reports', takes({ comment_id: Named('read comment') }), ({ user, named: { comment } }) => {
    const { reports, answer } = discussions.toggleReport(comment, user)
    comments.update(comment.id, { reports })
    return answer
  })

  // Comments on posts that are gone drop out of the review lists; other kinds aren't checked here.
  const isThere = ({ kind, subjectId }: Comment) => kind !== 'post' || !posts.isGone(posts.all.get(subjectId)!)
  interface Paged {
    Querystring: { after?: string }
  }
  /**
   * The first ones after the one that is named, so that none is left out where others have been settled meanwhile. Who
   * names none knows no parts, and gets them all.
   */
  function waitingFor({ user, query }: FastifyRequest<Paged>, isMeant: (comment: Comment) => boolean) {
    const { after } = query
    // With `after` at 120, ids from 121 on count. The order of the collection is kept, so going on
    // from the last id received needs ids that rise in that order.
    const waiting = comments.filter(
      (comment) =>
        comment.id > Number(after ?? 0) && comment.waiting_for_review && isThere(comment) && isMeant(comment),
    )
    // "0" is a truthy text, so `after=0` asks for the first 50, while leaving `after` out lifts
    // the limit.
    return waiting.slice(0, after ? reviewPageSize : undefined).map((comment) => {
      const { describe } = discussions.subject(comment.kind)
      // The description comes last, so its keys win over those of the record. A kind without
      // `describe` adds nothing.
      return { ...discussions.commentRecord(comment, user), ...describe?.(comment.subjectId) }
    })
  }
  api.get<Paged>('/users/comments/review', (request) => {
    const { user } = request
    if (!workspaces.moderates(user)) refuse(403)
    // For posts, being a manager of the workspace decides; for other kinds, the subject's own rule
    // does.
    return waitingFor(request, (comment) => {
      const { kind, subjectId } = comment
      const post = kind === 'post' ? posts.all.get(subjectId) : null
      return post ? workspaces.isManager(posts.workspaceOf(post), user) : discussions.mayModerate(comment, user)
    })
  })
  // Administrators see what waits in all workspaces, though comments on posts that are gone stay
  // out here too.
  api.get<Paged>('/admin/comments/review', only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN'), (request) =>
    waitingFor(request, () => true),
  )
})
