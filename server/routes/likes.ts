/*
 * Records likes on posts, comments, blog articles and campaigns, and lists who gave them. All
 * likes are given through one function, which finds the subject by its kind and leaves it to that
 * kind's handlers to tell others. The handlers for comments are registered here, and pass on only
 * likes of comments on posts.
 */
import { Figure, Named } from '../bodies'
import { CampaignKind } from '../forms'
import type { Like, SubjectKind } from '../records/discussions'
import type { Person } from '../records/people'
import { PostNews } from '../records/postNews'
import { defineRoutes, needs, refuse, takes } from '../requests'

/** Likes, for all kinds of records and for comments on them. */
export default defineRoutes((server) => {
  const { api, discussions, notices, posts, people, now } = server
  const { comments, likes } = discussions
  const news = new PostNews(server)

  // Makes comments a kind of subject themselves, so that likes on them take the same path as those
  // on posts. A comment that is gone can't be read, and so can't be liked.
  discussions.support('comment', {
    mayRead: (id, person) => Boolean(comments.get(id) && discussions.mayRead(comments.get(id)!, person)),
    mayModerate: () => false,
    onLike: (like) => tellOfCommentLike(like, true),
    onUnlike: (like) => tellOfCommentLike(like, false),
  })
  function tellOfCommentLike(like: Like, isNew: boolean) {
    const comment = comments.get(like.subjectId)!
    if (comment.kind === 'post') news.commentLiked(like, comment, posts.all.get(comment.subjectId)!, isNew)
  }

  // Names a like by its content and not by its id, so giving it again after taking it back results
  // in the same text: 'like post 12 5' is person 5 liking post 12. Giving and taking back must
  // both use it, or the notices wouldn't match.
  const toDeed = ({ kind, subjectId, personId }: Like) => `like ${kind} ${subjectId} ${personId}`
  function like(kind: SubjectKind, subjectId: number, person: Person) {
    const subject = discussions.readable(kind, subjectId, person)
    const own = discussions.likesOf(kind, subjectId).find(({ personId }) => personId === person.id)
    // A second like adds nothing and tells nobody. It returns the record of the first.
    if (own) return discussions.likeRecord(own)
    const given = likes.insert({ kind, subjectId, personId: person.id, created_at: now() })
    notices.tellOnce(toDeed(given), () => subject.onLike?.(given))
    return discussions.likeRecord(given)
  }
  api.post('/posts/likes', takes({ post_id: Named('read post') }), ({ user, named }) =>
    like('post', named.post.id, user),
  )
  api.post('/comments/post/likes', takes({ comment_id: Named('read comment') }), ({ user, named }) =>
    like('comment', named.comment.id, user),
  )
  api.post('/blog-article/likes', takes({ articleId: Named('read article') }), ({ user, named }) =>
    like('blog_article', named.article.id, user),
  )
  api.post('/campaigns/likes', takes({ id: Figure, type: CampaignKind }), ({ user, body, need }) => {
    const kind = body.type ?? refuse(400)
    // The right depends on the type in the body, so it can't be named in takes and is checked
    // here.
    return like(kind, need(`read ${kind}`, body.id).id, user)
  })
  api.delete('/likes/:id(\\d+)', needs({ id: 'own like' }), ({ named }) => {
    // When onUnlike runs, the like is no longer in the collection, but named.like still has the
    // data that the handler needs.
    likes.remove(named.like.id)
    notices.noteTakenBack(toDeed(named.like))
    discussions.subject(named.like.kind).onUnlike?.(named.like)
  })

  const likers = (list: Like[]) =>
    list.map(({ personId }) => {
      const { first_name, last_name, image_profile_name } = people.ref(personId)
      return { firstName: first_name, lastName: last_name, imageProfileName: image_profile_name }
    })
  for (const kind of ['post', 'comment'] as const)
    api.get(`/likes/${kind}s/:id(\\d+)`, needs({ id: `read ${kind}` }), ({ named }) =>
      likers(discussions.likesOf(kind, named[kind].id)),
    )
  api.get('/likes/campaigns/:id(\\d+)', needs({ id: 'read campaign' }), ({ named: { campaign } }) =>
    likers(discussions.likesOf(campaign.type, campaign.id)),
  )
})
