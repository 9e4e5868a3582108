/*
 * Turns likes and comments on articles into messages. Each handler in `subject` sends a live event
 * through `show` to everyone who may read the article, and a new like or comment also gives its
 * author a lasting notice through `tellAuthor`. The handlers need the article to exist still,
 * since both helpers look it up by its id.
 */
import type { Server } from '../server'
import type { Article } from './blog'
import type { Comment, Subject } from './discussions'
import type { Notice } from './notices'

/** Informs people about articles: live events for all readers, and notifications for the people concerned. */
export class BlogNews {
  constructor(private readonly server: Server) {}

  /**
   * Arrow functions keep `this`, so the handlers can be passed on by themselves.
   */
  readonly subject: Pick<Subject, 'onLike' | 'onUnlike' | 'onComment' | 'onCommentChanged' | 'onCommentRemoved'> = {
    onLike: (like) => {
      const notification = { type: 'blog_article_like', blogArticleId: like.subjectId }
      const params = { like: this.server.discussions.likeRecord(like) }
      this.show(like.subjectId, 'add_blog_article_like', { notification, params })
      this.tellAuthor(like.subjectId, like.personId, 'new_blog_article_like', 'like', 'aime votre article')
    },
    onUnlike: ({ subjectId, personId }) =>
      this.show(subjectId, 'delete_blog_article_like', {
        type: 'blog_article_delete_like',
        blogArticleId: subjectId,
        dislike_user_id: personId,
      }),
    onComment: (comment) => {
      // A comment that waits for review stays silent: neither the readers nor the author hear of
      // it.
      if (comment.waiting_for_review) return
      this.showComment(comment)
      const topic = 'add_blog_article_comment_notification'
      const wrap = (notification: Notice) => ({ notification, params: { id: comment.id } })
      this.tellAuthor(comment.subjectId, comment.personId, topic, 'comment', 'a commenté votre article', wrap)
    },
    // An approved comment appears through the same event as a new one, and one sent back to review
    // disappears as if removed. Neither gives the author a notice.
    onCommentChanged: (comment) => (comment.waiting_for_review ? this.dropComment(comment) : this.showComment(comment)),
    onCommentRemoved: (comment) => this.dropComment(comment),
  }

  private show(articleId: number, topic: string, notification: object) {
    const { blog, live } = this.server
    // Worked out anew for each event, so a change of rights counts from the next one on.
    const readers = blog.readers(blog.articles.get(articleId)!)
    // The id is part of the topic, as in "add_blog_article_like_12" for article 12.
    live.notify(readers, `${topic}_${articleId}`, notification)
  }
  private showComment({ id, subjectId }: Comment) {
    const notification = { type: 'blog_article_comment', blogArticleId: subjectId, id }
    this.show(subjectId, 'add_blog_article_comment', { notification, params: { id } })
  }
  private dropComment({ id, subjectId }: Comment) {
    const notification = { type: 'blog_article_delete_comment', blogArticleId: subjectId, id }
    this.show(subjectId, 'delete_comment_blog_article', notification)
  }

  /** The members by which the client finds the article of a notification. */
  subjectOf({ id, type, contents }: Article) {
    // The slug is that of the first language. The type is called `articleType` because `type` in a
    // notice already says "like" or "comment".
    return { blogArticleId: id, slug: contents[0]?.slug ?? '', articleType: type }
  }

  private tellAuthor(
    articleId: number,
    personId: number,
    topic: string,
    type: string,
    deed: string,
    wrap?: (given: Notice) => unknown,
  ) {
    const { blog, notices, people } = this.server
    const article = blog.articles.get(articleId)!
    // People get no notice of what they do to their own article.
    if (article.userId === personId) return
    const by = people.ref(personId)
    const notice = {
      ...this.subjectOf(article),
      type,
      title: `${by.full_name} ${deed}`,
      image: by.image_profile_name ?? '',
    }
    notices.give([article.userId], topic, notice, wrap)
  }
}
