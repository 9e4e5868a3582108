/*
 * Works out who should hear of a change to a post, comment, like or status, and reaches them in
 * three ways: live events that refresh open pages, notices, and mails. The public methods choose
 * the ids; notices then go through `give` and mails through `mail`, which both leave out the
 * person who acted. Several events hold nothing but ids, so a change should be stored before these
 * methods are called. Where one deed could reach somebody twice, the ids already told are handed
 * on to the next step, which is why mentions come first. Nothing is kept here between calls.
 */
import { toPlainText } from '../html'
import type { Comment, Like } from './discussions'
import type { Server } from '../server'
import { findFollowers } from './followRules'
import { type Notice, pictureOf } from './notices'
import type { Person } from './people'
import { allAnswers } from './postAnswers'
import type { Post, PostReaction, Tag } from './posts'
import { referByPost } from './referrals'
import type { Workspace } from './workspaces'
import { tagByTriggers } from './triggers'

/** The ids of the colleagues whom a text names. */
export const findMentioned = (text: string) => [
  ...new Set([...text.matchAll(/<(?=[^<>]*\bmention\b)[^<>]*\bdata-id="(\d+)"/g)].map(([, id]) => Number(id))),
]

/**
 * Puts the comment's id beside the notice, so the receiver can tell which comment of the post is
 * meant. A comment with id 31 gives `{ notification, params: { id: 31 } }`.
 */
const wrapFor =
  ({ id }: Comment) =>
  (notification: Notice) => ({ notification, params: { id } })

/**
 * Informs people about posts: live events for everybody who can see the post, and notifications for the people
 * concerned.
 */
export class PostNews {
  constructor(private readonly server: Server) {}

  /** The members by which the client finds the post of a notification. */
  private subject(post: Post) {
    const workspace = this.server.posts.workspaceOf(post)
    return {
      postId: post.id,
      workspaceId: workspace.id,
      workspaceName: workspace.name,
      workspaceColor: workspace.icon_color,
      categoryId: workspace.categoryId,
    }
  }

  /** Notifies people of something that a person has done. That person isn't notified. */
  private give(ids: number[], topic: string, by: Person, notice: Partial<Notice>, wrap?: (given: Notice) => unknown) {
    const { notices } = this.server
    const { type = 'post', workspaceId } = notice
    // A suggestion's notice carries no `workspaceId`, so there may be no workspace here; the image
    // then falls back to the person's own picture.
    const workspace = this.server.workspaces.all.get(workspaceId as number | undefined)
    // Likes, comments and mentions show the person, the others the workspace.
    const image = type !== 'post' ? by.image_profile_name : (workspace?.icon_name ?? pictureOf(by))
    const others = ids.filter((id) => id !== by.id)
    // The notice is spread over the empty title and the chosen image, so a caller can replace
    // both. `type` stands last, so an undefined type in the notice can't undo the default.
    notices.give(others, topic, { title: '', image, ...notice, type }, wrap)
  }

  private author(post: Post) {
    return this.server.people.all.get(post.userId)!
  }

  /** Leaves out those who have switched such notifications off. */
  private wantedBy(ids: number[], choice: string) {
    // `LIKES_ON_MY_POSTS` is looked up as `HAS_ALLOW_NOTIFICATIONS_ON_LIKES_ON_MY_POSTS`. Where no
    // choice is found, `?? true` counts that as a yes; a stored false stays false.
    return ids.filter((id) => this.server.settings.choiceOf(`HAS_ALLOW_NOTIFICATIONS_ON_${choice}`, id) ?? true)
  }

  /** The author, unless they have stopped following the post, or switched such notifications off. */
  private authorWanting(post: Post, choice: string) {
    const isFollowing = this.server.posts.isFollowedBy(post, { id: post.userId })
    return isFollowing ? this.wantedBy([post.userId], choice) : []
  }

  /** Informs readers of a new post, or moderators if it must be approved. */
  added(post: Post) {
    // The order of the exits matters: drafts, posts in a review slot, scheduled posts, suggestions
    // and posts waiting for approval leave before the publishing part, so none of them is marked
    // as announced, tagged or shown to readers here.
    const { posts, slots, workspaces, live } = this.server
    const author = this.author(post)
    const workspace = posts.workspaceOf(post)
    const subject = this.subject(post)
    if (post.drafted_at) return
    const slot = post.waiting_for_review && slots.ofPost(post)
    if (slot) return slots.tellModerators(slot, author)
    if (posts.isScheduled(post)) return
    if (post.suggest) {
      const title = `${author.full_name} vous suggère une actualité`
      const told = workspaces.suggestionDeciders(workspace).map(({ id }) => id)
      return this.give(told, 'new_suggestion_notification', author, { title, post_suggest_id: post.id })
    }
    if (post.waiting_for_review) {
      const title = `${author.full_name} attend votre avis sur une actualité dans « ${workspace.name} »`
      const notice = { title, postReviewId: post.id, workspaceId: workspace.id }
      const reviewers = this.reviewers(post, author)
      if (workspace.send_email_to_workspace_admins_post_moderate) this.mail(reviewers, author, title, post)
      return this.give(reviewers, 'new_post_for_review_notification', author, notice)
    }
    posts.all.update(post.id, { announced: true })
    // Tagging and referring run before `meantFor` is asked; below it, whatever they change about
    // the post would come too late for the audience.
    tagByTriggers(this.server, post)
    referByPost(this.server, post)
    const meant = posts.meantFor(post)
    // The author belongs to the audience of the live event even if `meantFor` leaves them out, so
    // their own open pages hear of the new post as well. The notices below still skip them,
    // because `give` drops the one who acts.
    const audience = new Set([author.id, ...meant.map(({ id }) => id)])
    live.notify(audience, 'new_post', { workspace_id: workspace.id, user_id: author.id, post_id: post.id })

    // Whoever wrote it may have sent it days ago.
    const texts = [post.content, ...allAnswers(post).map(({ text }) => text ?? '')]
    // Mentions are read from the post's own text and answers, so no list of ids from the client is
    // needed. This must come before the general notice, because the ids found here are left out
    // there.
    const mentioned = this.named(post, findMentioned(texts.join('')), author)

    // A pushed post reaches the people who can read the workspace, any other those who follow it.
    // `subscription_less` counts as pushed, so such a workspace doesn't depend on anybody
    // following it.
    const isPushed = post.push_at_publish || workspace.force_push_when_new_post || workspace.subscription_less
    const hears = (person: Person) => !workspaces.rightsOf(workspace, person).is_half_readable
    const told = workspaces
      .peopleWith(workspace, isPushed ? 'is_readable' : 'followed')
      .filter(hears)
      .map(({ id }) => id)
    const published = `${author.full_name} a publié dans « ${workspace.name} »`
    // Targets are added to the workspace's people, then whoever isn't in the audience or has just
    // got a mention notice is dropped. With told [2, 3], targets [5], audience {1, 2, 3} and
    // mentioned [2], only 3 is left.
    const others = [...told, ...post.targetIds].filter((id) => audience.has(id) && !mentioned.includes(id))
    this.give(others, 'new_post_notification', author, { ...subject, important: post.important, title: published })
    const mailed = [
      ...(workspace.send_email ? this.managers(post) : []),
      ...(workspace.force_email_push_mentions_follow_up ? [...mentioned, ...post.targetIds] : []),
    ]
    const readers = meant.filter(hears).map(({ id }) => id)
    const mailedIds = [...mailed, ...(post.email_push_at_publish ? readers : [])]
    // Managers, mentioned people, targets and readers may overlap in this list; `mail` turns it
    // into a set, so nobody gets this message twice.
    this.mail(mailedIds, author, published, post)
    if (post.event?.sendToReaders) this.mail(readers, author, `Invitation : ${post.event.title}`, post)
    // Notices and mails are handed over apart: whoever had just a notice can still get a mail from
    // the workspace's rules, and the other way round.
    this.tellFollowers(post, author, { notified: [...mentioned, ...others], mailed: mailedIds })
  }

  /** Notifies people whom a post names, and returns the ids of those who can read it. */
  named(post: Post, ids: number[], by: Person) {
    // Ids of people who can't read the post are dropped silently. The result may still contain
    // `by`, whom `give` doesn't notify. The type 'post_mention' makes `give` show the person's
    // picture instead of the workspace's.
    const { posts } = this.server
    const told = posts.readersAmong(post, ids)
    const title = `${by.full_name} vous a mentionné dans « ${posts.workspaceOf(post).name} »`
    this.give(told, 'new_post_notification', by, { ...this.subject(post), type: 'post_mention', title })
    return told
  }

  /** Notifies the people who are named in the post's answers. */
  tellRecipients(post: Post) {
    const author = this.author(post)
    const title = `${author.full_name} vous adresse une actualité`
    const ids = allAnswers(post).flatMap(({ recipientIds = [] }) => recipientIds)
    // One person can be the recipient of several answers: [4, 7] and [7] become [4, 7], so they
    // are told once.
    this.give([...new Set(ids)], 'new_post_notification', author, { ...this.subject(post), title })
  }

  /** Updates the readers' pages after an import, without a notification for each post. */
  refresh(workspace: Workspace, by: Person) {
    const { live, workspaces } = this.server
    const readers = workspaces.peopleWith(workspace, 'is_readable').map(({ id }) => id)
    live.notify(readers, 'new_post', { workspace_id: workspace.id, user_id: by.id })
  }

  /** Writes to each of these people once, except to whoever has done it. */
  private mail(ids: number[], by: Person, subject: string, post: Post) {
    const { people, mails } = this.server
    const text = `Par ${by.full_name}.\n\n${toPlainText(post.content)}`.trim()
    const { workspaceId, categoryId } = this.subject(post)
    const address = `/posts/category/${categoryId}/workspace/${workspaceId}/post/${post.id}`
    const links = [{ label: 'Voir l’actualité', address }]
    // Ids may repeat, and the set takes care of that. Each must belong to somebody in
    // `people.all`, because a missing person would throw here and end the loop before the rest are
    // written to.
    for (const id of new Set(ids)) if (id !== by.id) mails.send({ to: people.all.get(id)!.email, subject, text, links })
  }

  /** Notifies the people whom the workspace's rules choose for this post, unless they have just been told of it. */
  tellFollowers(post: Post, by: Person, told: { notified: number[]; mailed: number[] } = { notified: [], mailed: [] }) {
    const { byMail, byNotice } = findFollowers(this.server, post)
    const title = `Une actualité que vous suivez dans « ${this.server.posts.workspaceOf(post).name} »`
    const without = (people: Person[], known: number[]) => people.flatMap(({ id }) => (known.includes(id) ? [] : id))
    const subject = { ...this.subject(post), title }
    this.give(without(byNotice, told.notified), 'new_post_notification', by, subject)
    this.mail(without(byMail, told.mailed), by, title, post)
  }

  private managers(post: Post) {
    const { posts, workspaces } = this.server
    return workspaces.managersOf(posts.workspaceOf(post)).map(({ id }) => id)
  }

  /** Who can publish what somebody else has written. */
  private reviewers(post: Post, by: Person) {
    // The author is taken out before `deciders` is asked, so that it decides on the basis of the
    // others alone. The tests expect an administrator to be told when no manager is left.
    const others = this.managers(post).filter((id) => id !== by.id)
    return this.server.people.deciders(others).map(({ id }) => id)
  }

  /** Updates the readers' pages. The person who made the change can be left out. */
  changed(post: Post, by?: Person, readers = this.server.posts.readers(post)) {
    const { live } = this.server
    const told = readers.filter((id) => id !== by?.id)
    live.notify(told, 'update_post_notification', {
      workspace_id: post.workspaceId,
      post_id: post.id,
      params: {},
    })
  }

  /** Removes the post from the pages of its earlier readers. */
  removed(post: Post, readers: number[]) {
    // The readers must be collected by the caller beforehand, as the post may no longer tell who
    // they were.
    this.server.live.notify(readers, 'delete_post_notification', { workspace_id: post.workspaceId, post_id: post.id })
  }

  approved(post: Post, by: Person) {
    // For a post that isn't scheduled the empty array leaves `day` undefined, which picks the
    // second title. '2031-01-02 08:00:00' splits into day and time and is shown as 02/01/2031 and
    // 08:00.
    const [day, time] = this.server.posts.isScheduled(post) ? post.postdated_at!.split(' ') : []
    const title = day
      ? `${by.full_name} a validé votre proposition : elle paraîtra le ${day.split('-').reverse().join('/')} à ${time.slice(0, 5)}`
      : `${by.full_name} a publié votre proposition`
    this.give([post.userId], 'new_post_notification', by, { ...this.subject(post), title })
  }
  sentBack(post: Post, by: Person) {
    const title = `${by.full_name} vous propose de revoir votre actualité`
    this.give([post.userId], 'new_instructions_for_review_notification', by, { ...this.subject(post), title })
  }

  /** Informs the post's card, and all pages with lists of posts. */
  private show(post: Post, change: string, members: object) {
    const { posts, live } = this.server
    const readers = posts.readers(post)
    const payload = { post: { id: post.id }, ...members }
    // With the change 'add_like' and post 12, the card is told by 'add_like_12' and lists of posts
    // by 'add_like'. Both get the same payload.
    live.sendToUsers(readers, `${change}_${post.id}`, payload)
    live.notify(readers, change, payload)
  }

  liked(like: Like, post: Post, by: Person) {
    const { posts, discussions } = this.server
    this.show(post, 'add_like', { like: discussions.likeRecord(like) })
    const notice = {
      ...this.subject(post),
      type: 'like',
      title: `${by.full_name} aime une actualité que vous suivez`,
    }
    // The author gets a title of their own, and only if they want it; that is why they are taken
    // out of the followers below. Someone who has switched likes off must not get the followers'
    // version instead.
    const author = this.authorWanting(post, 'LIKES_ON_MY_POSTS')
    this.give(author, 'new_like', by, { ...notice, title: `${by.full_name} aime votre actualité` })
    const others = posts.followers(post, true).filter((id) => id !== post.userId)
    this.give(others, 'new_like', by, notice)
  }
  unliked(post: Post, personId: number) {
    this.show(post, 'delete_like', { dislike_user_id: personId })
  }

  reacted(reaction: PostReaction, post: Post, by: Person) {
    const post_reaction = this.server.posts.reactionRecord(reaction)
    this.show(post, 'add_post_reaction', { user: { id: by.id }, reaction: { id: reaction.reactionId }, post_reaction })
    const title = `${by.full_name} a réagi à votre actualité`
    const told = this.authorWanting(post, 'LIKES_ON_MY_POSTS')
    this.give(told, 'new_reaction', by, { ...this.subject(post), type: 'like', title })
  }
  reactionWithdrawn({ reactionId, personId }: PostReaction, post: Post) {
    this.show(post, 'delete_post_reaction', { reaction: { id: reactionId }, disable_post_reaction_user_id: personId })
  }

  commented(comment: Comment, post: Post, mentionIds: number[]) {
    const by = this.server.people.all.get(comment.personId)!
    const subject = this.subject(post)
    const isInstruction = comment.isReviewInstruction
    if (comment.waiting_for_review) {
      const title = `${by.full_name} a écrit un commentaire à relire`
      const notice = { title, commentReviewId: comment.id, workspaceId: post.workspaceId }
      return this.give(this.reviewers(post, by), 'new_comment_for_review_notification', by, notice)
    }
    this.showComment(comment, post)
    if (isInstruction) {
      const title = `${by.full_name} a laissé une consigne sur une actualité à relire`
      const concerned = [post.userId, ...this.managers(post)]
      return this.give(concerned, 'new_instructions_comment_for_review_notification', by, { ...subject, title })
    }
    // Mentioned people are told first and then skipped, so that one comment doesn't give them two
    // notices.
    const mentioned = this.mentioned(comment, post, mentionIds)
    this.tellConcerned(comment, post, (about) => `a commenté ${about}`, mentioned)
  }
  /** Notifies those who follow the post, have written it or have commented on it. */
  private tellConcerned(comment: Comment, post: Post, deed: (about: string) => string, alreadyTold: number[] = []) {
    const { posts, people } = this.server
    const by = people.all.get(comment.personId)!
    const tell = (ids: number[], about: string) => {
      const notice = { ...this.subject(post), type: 'comment', title: `${by.full_name} ${deed(about)}` }
      const others = ids.filter((id) => !alreadyTold.includes(id))
      this.give(others, 'add_comment_notification', by, notice, wrapFor(comment))
    }
    const followers = posts.followers(post)
    const isAuthor = (id: number) => id === post.userId
    tell(this.wantedBy(followers.filter(isAuthor), 'COMMENTS_ON_MY_POSTS'), 'votre actualité')
    tell(
      followers.filter((id) => !isAuthor(id)),
      'une actualité que vous suivez',
    )
    // The groups aren't compared with each other here. The tests expect one notice for somebody
    // who has both commented and follows, and none after they stop following.
    tell(posts.commenters(post), 'une actualité que vous avez commentée')
  }
  /** Pages that show the comment load it again. If it must be approved again, it is removed. */
  commentChanged(comment: Comment, post: Post, mentionIds: number[]) {
    if (comment.waiting_for_review) {
      // The post's readers are passed explicitly, because a waiting comment has fewer readers of
      // its own than a published one, and those who lose it must be told to remove it.
      this.commentRemoved(comment, post, this.server.posts.readers(post))
      return this.commented(comment, post, [])
    }
    this.showComment(comment, post)
    this.mentioned(comment, post, mentionIds)
  }
  private showComment(comment: Comment, post: Post) {
    const { id, personId } = comment
    const payload = { id, post_id: post.id, comment_user_id: personId }
    this.server.live.sendToUsers(this.readersOf(comment, post), `add_comment_${post.id}`, payload)
  }
  /** Returns the ids of the notified people. */
  private mentioned(comment: Comment, post: Post, ids: number[]) {
    const by = this.server.people.all.get(comment.personId)!
    const told = this.server.posts.readersAmong(post, ids)
    const title = `${by.full_name} vous a mentionné dans un commentaire`
    const notice = { ...this.subject(post), type: 'comment_mention', title }
    this.give(told, 'add_comment_notification', by, notice, wrapFor(comment))
    return told
  }
  private readersOf(comment: Comment, post: Post) {
    const { posts, people, discussions } = this.server
    // Being able to read the post isn't enough: `isFor` also decides per person, for example about
    // comments that still wait for approval.
    return posts.readers(post).filter((id) => discussions.isFor(comment, people.all.get(id)!))
  }
  commentRemoved(comment: Comment, post: Post, readers = this.readersOf(comment, post)) {
    const { live } = this.server
    const payload = { id: comment.id, post_id: post.id, comment_user_id: comment.personId }
    live.sendToUsers(readers, `delete_comment_${post.id}`, payload)
    live.notify(readers, 'delete_comment_posts', payload)
  }

  commentLiked(like: Like, comment: Comment, post: Post, isNew: boolean) {
    const { live, discussions, people } = this.server
    const readers = this.readersOf(comment, post)
    const subject = { comment: { id: comment.id } }
    if (!isNew) {
      return live.sendToUsers(readers, `delete_comment_like_${comment.id}`, {
        ...subject,
        dislike_user_id: like.personId,
      })
    }
    live.sendToUsers(readers, `add_comment_like_${comment.id}`, { ...subject, like: discussions.likeRecord(like) })
    const by = people.all.get(like.personId)!
    const title = `${by.full_name} aime votre commentaire`
    this.give([comment.personId], 'new_like', by, { ...this.subject(post), type: 'like_comment', title })
  }

  /** The comment that tells of the new status is missing where the workspace wants none. */
  statusChanged(post: Post, by: Person, comment?: Comment) {
    const { posts, live, workspaces } = this.server
    const payload = { user_id: by.id, post_status_id: post.statusId, comment_id: comment?.id }
    // Cards are updated before the check for a comment, so they show the new status also where no
    // comment is written.
    live.notify(posts.readers(post), `post_status_changed_${post.id}`, payload)
    if (!comment) return
    const { label } = workspaces.statuses.get(post.statusId)!
    // The workspace's rules have just told theirs of the new status.
    const alreadyTold = findFollowers(this.server, post).byNotice.map(({ id }) => id)
    // The callback is filled in per group: with 'votre actualité' and the label 'Adopté' the
    // author reads, after the name, 'a passé votre actualité à « Adopté »'.
    this.tellConcerned(comment, post, (about) => `a passé ${about} à « ${label} »`, alreadyTold)
  }

  tagged(post: Post, tag: Tag, by: Person) {
    const { posts } = this.server
    const title = `${by.full_name} a ajouté une actualité à « ${tag.name} »`
    // Managing a tag doesn't imply being able to read each post that bears it, so managers whom
    // the post isn't for are dropped.
    const told = posts.managersOf(tag).flatMap((person) => (posts.isFor(post, person) ? person.id : []))
    this.give(told, 'post_added_to_admin_tag_notification', by, { ...this.subject(post), title })
  }
}
