/*
 * Brings the server's events into the posts that the page holds. `listen` splits an event's name
 * into kind and id, finds the posts concerned through `subjects`, and gives the handler an `About`
 * to find and change them with. Likes, reactions and statuses are applied straight from the event.
 * A new or changed comment goes by its id to `awaitComment`, which fetches it when its post is
 * seen. Importing the module starts the listening.
 */
import { Broadcast, LiveEvents } from '@/core/dispatcher'
import { expectMove } from '@/core/page/presses'
import { Dispatcher, type ArticleTopics, type PostTopics } from '@/services/notifications/topics'
import { addLike, isChosen, removeLike } from '@/services/reactions/likes'
import type { UserLike, UserPostReaction } from '@/services/reactions/records'
import { removeComment } from '@/services/posts/comments/lists'
import { Posts } from '@/services/posts/posts'
import { addReaction, removeReaction } from '@/services/reactions/react'
import { ignoreOlderAnswers } from '@/services/registry'
import type { Post } from '@/services/posts/records'
import { dropDraft, getDraft, isBegun, keyOfComment } from '@/components/posts/comments/drafts'
import { awaitComment, forgetComment, type About } from './newComments'

/**
 * Anything of which only the id counts here, so also a comment or a reaction.
 */
type Person = { id: number }

/** The server's events; the id of their subject ends their name. */
interface PostEvents {
  /** A new one, or one that was changed, pinned or published. */
  add_comment: Person
  delete_comment: Person
  add_like: { like: UserLike }
  delete_like: { dislike_user_id: number }
  add_post_reaction: { user: Person; reaction: Person; post_reaction: UserPostReaction }
  delete_post_reaction: { reaction: Person; disable_post_reaction_user_id: number }
}

interface CommentEvents {
  add_comment_like: { like: UserLike }
  delete_comment_like: { dislike_user_id: number }
}

/**
 * `id` is the one that ends the event's name. For a comment's likes it is the comment's, which the
 * event itself doesn't carry.
 */
type Handlers<Events> = { [Name in keyof Events]: (event: Events[Name], about: About, id: number) => void }

/**
 * Forgets the comment before removing it, so that an answer still on its way can't put it back.
 */
function dropComment(id: number, { change }: About) {
  forgetComment(id)
  const key = keyOfComment({ id })
  if (!isBegun(getDraft(key))) dropDraft(key) // else the reader is rewriting it
  change((post) => removeComment(post, id))
}

/**
 * Surely there: `subjects.comment` only gives posts that hold this comment.
 */
const findComment = ({ comments }: Post, id: number) => comments.find((comment) => comment.id === id)!

// The reader's own events count too: they may have done it in another window.
const postEvents: Handlers<PostEvents> = {
  add_comment: ({ id }, about) => awaitComment(id, about),
  delete_comment: ({ id }, about) => dropComment(id, about),
  add_like: ({ like }, { change }) => change((post) => addLike(post, like)),
  delete_like: ({ dislike_user_id: id }, { change }) => change((post) => removeLike(post, id)),
  add_post_reaction: ({ post_reaction }, { change }) => change((post) => addReaction(post, post_reaction)),
  delete_post_reaction: ({ reaction, disable_post_reaction_user_id: id }, { change }) =>
    change((post) => removeReaction(post, reaction.id, id)),
}

const commentEvents: Handlers<CommentEvents> = {
  add_comment_like: ({ like }, { change }, id) => change((post) => addLike(findComment(post, id), like)),
  delete_comment_like: ({ dislike_user_id: userId }, { change }, id) =>
    change((post) => removeLike(findComment(post, id), userId)),
}

const postTopics: Handlers<PostTopics> = {
  post_status_changed({ user_id, post_status_id, comment_id }, about) {
    about.change((post) => {
      if (isChosen(post, 'status', user_id)) return
      const status = post.workspace.post_status?.find(({ id }) => id === post_status_id)
      // Who set a final status may still comment.
      post.post_status = status ? { ...status, user: { id: user_id } } : null
      // A last word begun here no longer sets a status when it is sent.
      post.nextStatusId = null
    })
    // Stands outside `change`, so the comment is awaited even when the status is left as it was.
    if (comment_id) awaitComment(comment_id, about)
  },
}

const articleTopics: Handlers<ArticleTopics> = {
  // Likes that come with a `params.post` are passed over, as are comments with a `params.post_id`
  // below.
  add_blog_article_like({ params }, { change }) {
    const like = params?.like
    if (like && !params.post) change((post) => addLike(post, like))
  },
  delete_blog_article_like({ dislike_user_id, notification }, { change }) {
    // The id may be at the top or inside `notification`; with neither, nothing changes.
    const id = dislike_user_id ?? notification?.dislike_user_id
    if (id) change((post) => removeLike(post, id))
  },
  add_blog_article_comment({ notification, params }, about) {
    if (notification && !params?.post_id) awaitComment(notification.id, about)
  },
  delete_comment_blog_article: ({ id }, about) => dropComment(id, about),
}

/** The posts that an event can be about, by the id in its name. */
const subjects = {
  // Makes a list of whatever is found; an unknown id gives an empty one, and `listen` then skips
  // the event.
  post: (id: number) => [Posts.find(id) ?? []].flat(),
  article: (id: number) => Posts.filter(({ blog_article }) => blog_article?.id === id),
  comment: (id: number) => Posts.filter(({ comments }) => comments.some((comment) => comment.id === id)),
}
type Subject = keyof typeof subjects

/** However many posts there are, the page listens once. */
function listen(source: Pick<typeof LiveEvents, 'hearAll'>, groups: Partial<Record<Subject, object>>) {
  source.hearAll((event, name) => {
    // The last number is the id: `delete_comment_like_31` gives `delete_comment_like` and 31. A
    // name without one has no kind and meets no handler.
    const [, kind, number] = /^(\w+)_(\d+)$/.exec(name) ?? []
    const id = Number(number)
    for (const [subject, handlers] of Object.entries(groups) as [Subject, Handlers<Record<string, never>>][]) {
      // Ends here for posts that the page doesn't hold, so their events cost no request.
      if (!Object.hasOwn(handlers, kind) || !subjects[subject](id).length) continue
      // Looks again at each call, since a fetched comment is added later, when other posts may be
      // held.
      const find = () => subjects[subject](id)
      const change: About['change'] = (alter) => {
        expectMove()
        // Each post is altered before `posts:changed` tells of it, so listeners find its new
        // state.
        for (const post of find()) {
          alter(post)
          ignoreOlderAnswers(post)
          Broadcast.dispatch('posts:changed', post)
        }
        // Once, after the last post is altered.
        Posts.resetCache()
      }
      handlers[kind](event, { find, change }, id)
    }
  })
}
// Each source has its own names: `add_like_5` counts from `LiveEvents`, `post_status_changed_5`
// from `Dispatcher`.
listen(LiveEvents, { post: postEvents, comment: commentEvents })
listen(Dispatcher, { post: postTopics, article: articleTopics })
