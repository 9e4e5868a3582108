// The client's types for the server's answers: if an answer doesn't fit them, the type check fails.
export type {
  NotificationRecord as Notification,
  UserRecord as User,
  UserRef,
  WorkspaceRule,
} from '../src/core/user/records'
export type { FileAttachment, SecurityLevel } from '../src/services/files/attachment/records'
export type { Comment } from '../src/services/posts/comments/records'
export type { BlogArticle, BlogArticlePage, BlogCategory } from '../src/services/knowledge/blog/records'
export type { WorkspacePostStatus as PostStatus } from '../src/services/posts/postStatus/records'
export type {
  UserLike as Like,
  UserPostReaction as PostReaction,
  WorkspaceReaction as ReactionKind,
} from '../src/services/reactions/records'
export type { FeedItem, Post } from '../src/services/posts/records'
export type { RssFeed } from '../src/services/widgets/rss'
export type { SpringboardConfig, WidgetConfig, WidgetHistoryStats } from '../src/services/widgets/settings/records'
export type { Category } from '../src/services/workspaces/categories/records'
export type { Folder } from '../src/services/workspaces/folders/records'
export type { Workspace, WorkspaceForm } from '../src/services/workspaces/records'
export type {
  ResourceArticle,
  ResourceCategory,
  ResourceOrder,
  SharedResource,
} from '../src/services/knowledge/resources/records'
