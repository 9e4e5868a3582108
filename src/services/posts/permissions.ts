/*
 * Decides what a post's card shows and offers to one reader on one screen. createCardContext
 * gathers the viewer, the workspace rights and the current page once per card; roles and the
 * card's own state are asked again at each call. Every rule takes the post and that context and
 * answers with a boolean, and many build on one another through `rules`. Changing a shared one
 * such as isScheduledPost or isWorkspaceAdmin therefore changes editing, commenting, reactions and
 * the menu together.
 */
import { RoleStore } from '@/core/roles'
import { isWithin, Route } from '@/core/router/router'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import type { PublicationSlot } from '@/services/slots/records'
import type { Tag } from './tags/records'
import { getOffered } from '@/services/reactions/counts'
import { Tree } from '@/services/workspaces/tree/tree'
import { hasAttachments } from './answers'
import type { Post, WorkspaceFormInputValue } from './records'

/**
 * A missing member counts as off, so an empty state stands for a card with its body shown, no
 * preview and no tags to add.
 */
export interface CardState {
  isPostPreview?: boolean
  hideForSearch?: boolean
  /** The content is hidden behind a summary or a note. */
  hideAll?: boolean
  showComments?: boolean
  /** The reader wants to comment, or there are comments. */
  doComment?: boolean
  isAdminTagFeed?: boolean
  slot?: PublicationSlot | null
  /** There are tags that can be added. */
  hasTags?: boolean
  /** The post's own tags. */
  shownTags?: Tag[]
}

/** The person who sees a card, and the screen on which it is. */
export interface CardContext {
  /**
   * Only the id is certain; rules must cope with the other members being absent.
   */
  viewer: Pick<UserRecord, 'id'> & Partial<UserRecord>
  hasRole: (name: string) => boolean
  /** The person's rights on the post's workspace. */
  rights: { read: boolean; write: boolean; admin: boolean }
  /**
   * Worked out once when the context is created, so a context kept after a change of route still
   * answers for the earlier screen.
   */
  page: { isSlots: boolean; isReview: boolean; isScheduled: boolean; isAdminReview: boolean; isSinglePost: boolean }
  card: CardState
}

/** Create one for each card. `card` may be reactive: the rules follow its changes. */
export function createCardContext({ id, workspace }: Post, card: CardState = {}): CardContext {
  // Rights come from names built with the workspace's id: for workspace 4 they are `4_WRITE` and
  // `4_ADMIN`. Only `card` is passed on as the same object, which is what lets the rules see later
  // changes to it.
  return {
    // Posts may still arrive after somebody has signed out.
    viewer: User.getUserObject() ?? { id: 0 },
    hasRole: (name) => User.userHasRole(name),
    rights: {
      read: User.isAllowToRead(workspace.id),
      write: RoleStore.has(`${workspace.id}_WRITE`),
      admin: RoleStore.has(`${workspace.id}_ADMIN`),
    },
    page: {
      isSlots: isWithin('auth.slots.**'),
      isReview: isWithin('auth.posts.review.**'),
      isScheduled: isWithin('auth.posts.scheduled.**'),
      isAdminReview: isWithin('auth.admin.review.**'),
      isSinglePost: Route.name === `auth.${Tree.getFilterableView()}.post` && Number(Route.params.post) === id,
    },
    card,
  }
}

type Rule = (post: Post, context: CardContext) => boolean

/**
 * Compares strictly, without the Number() used for targetUsers and track admins, so both ids must
 * already be numbers.
 */
const isAuthor: Rule = ({ user }, { viewer }) => user.id === viewer.id
const isAdministrator: Rule = (_post, { hasRole }) => hasRole('ROLE_ADMIN')
/**
 * A post without a status counts as open; only a final status closes it.
 */
const isOpen = ({ post_status }: Post) => !post_status?.final
/**
 * A scheduled post passes this too, which is why canReact and showCounters ask isScheduledPost as
 * well.
 */
const isPublished = ({ suggest, waiting_for_review }: Post) => !suggest && !waiting_for_review
const isBodyShown = ({ card }: CardContext) => !card.hideAll && !card.hideForSearch
/**
 * Needs both the workspace's setting and the admin right. Owning the workspace isn't enough here,
 * unlike in isWorkspaceAdmin.
 */
const editsEveryPost: Rule = ({ workspace }, { rights }) =>
  Boolean(workspace.allow_workspace_admin_to_edit_all_posts) && rights.admin

/**
 * The more is known of the slot, the narrower the question: without a slot the viewer's
 * isTrackAdmin decides, without a track isTrackModerator, and with a track only its own list of
 * admins. A track without that list has no moderators.
 */
function moderatesTrack({ viewer, card: { slot } }: CardContext) {
  if (!slot) return Boolean(viewer.isTrackAdmin)
  if (!slot.track) return Boolean(viewer.isTrackModerator)
  return slot.track.trackWorkspaceAdmins?.some(({ id }) => Number(id) === viewer.id) ?? false
}

/**
 * `satisfies` checks each entry as a Rule but keeps the names for RuleName. Entries may call
 * `rules`, declared further down, because they run only after the module has loaded. The written
 * return types keep TypeScript from inferring in circles.
 */
const table = {
  // The reader's relation to the post
  isOwnerOfPostWorkspace: ({ workspace }, { viewer }): boolean => workspace.owner?.id === viewer.id,
  isWorkspaceAdmin: (post, context): boolean => context.rights.admin || rules.isOwnerOfPostWorkspace(post, context),
  // One reason is enough: somebody named in targetUsers may read the post without any right on its
  // workspace.
  isAllowToRead: (post, context): boolean =>
    isAdministrator(post, context) ||
    rules.isWorkspaceAdmin(post, context) ||
    isAuthor(post, context) ||
    Boolean(post.targetUsers?.some(({ id }) => Number(id) === context.viewer.id)) ||
    context.rights.read,
  isReported: ({ reports = [] }, { viewer }): boolean => reports.some(({ user }) => user.id === viewer.id),
  isUserReported: ({ is_campaign, user }, { viewer }): boolean =>
    !is_campaign && Boolean(viewer.users_reported?.includes(user.id)),
  // Either list of unread ids will do. They are compared as numbers since they may arrive as
  // texts, and a missing list holds nothing.
  isNew: ({ id }, { viewer }): boolean =>
    [viewer.unread_posts, viewer.own_unread_posts].some((ids) => ids?.some((each) => Number(each) === Number(id))),
  isConsultationConfirmed: ({ post_consultation_history }, { page }): boolean =>
    !page.isSlots && Boolean(post_consultation_history?.confirmed),

  // The post on this screen
  isSinglePost: (_post, { page }): boolean => page.isSinglePost,
  // Depends on the screen, not on the date alone. In the review any post with postdated_at counts;
  // among the scheduled posts the author's own count even without a date. Elsewhere the answer is
  // false, even for a post dated tomorrow.
  isScheduledPost: (post, context): boolean =>
    (context.page.isReview && Boolean(post.postdated_at)) || (context.page.isScheduled && isAuthor(post, context)),
  isPostScheduledAndPostdated: (post, context): boolean =>
    Boolean(post.postdated_at) && rules.isScheduledPost(post, context),
  isAdminTagFeed: (_post, { card }): boolean => Boolean(card.isAdminTagFeed),
  hasReactions: ({ workspace }): boolean => getOffered(workspace).length > 0,

  // Comments
  isAllowToComment: (post, context): boolean =>
    (isOpen(post) || !post.post_status?.user || post.post_status.user.id === context.viewer.id) &&
    (!post.locked || isAuthor(post, context)) &&
    (!post.workspace.only_writer_can_comment || context.rights.write),
  // Without HAS_LIKES comments are always shown. With it they need a reason: a wish to comment,
  // offered reactions or the slots screen.
  showComment: (post, context): boolean =>
    !context.hasRole('HAS_LIKES') ||
    Boolean(context.card.doComment) ||
    rules.hasReactions(post, context) ||
    context.page.isSlots,
  hasCommentEditor: (post, context): boolean =>
    isBodyShown(context) && !context.card.isPostPreview && !rules.isScheduledPost(post, context),
  canComment: (post, context): boolean => {
    const { card } = context
    // isAllowToComment leaves a closed post open to whoever set its status: if person 7 closed it,
    // 7 passes and 8 doesn't. If the status names nobody, closing it stops no one.
    if (!rules.hasCommentEditor(post, context) || !rules.isAllowToComment(post, context)) return false
    // In the admin tag feed only showComments counts, and the reasons in showComment are not
    // asked.
    return card.isAdminTagFeed ? Boolean(card.showComments) : rules.showComment(post, context)
  },
  canUserLockComments: (post, context): boolean =>
    isAdministrator(post, context) || context.hasRole('ROLE_SUPER_ADMIN') || rules.isWorkspaceAdmin(post, context),

  // Likes, reactions and counters
  canLike: (post, context): boolean =>
    context.hasRole('HAS_LIKES') &&
    !rules.hasReactions(post, context) &&
    isPublished(post) &&
    isOpen(post) &&
    isBodyShown(context),
  // canLike demands that no reactions are offered and this rule that some are, so a card never
  // offers both.
  canReact: (post, context): boolean =>
    rules.hasReactions(post, context) &&
    !rules.isScheduledPost(post, context) &&
    isPublished(post) &&
    isOpen(post) &&
    isBodyShown(context),
  // Doesn't ask isOpen: a closed post keeps its counters although it takes no more likes or
  // reactions.
  showCounters: (post, context): boolean =>
    isPublished(post) && !rules.isScheduledPost(post, context) && isBodyShown(context),
  // This role takes something away: whoever has it doesn't see the list.
  canSeeLikers: (_post, { hasRole }): boolean => !hasRole('ROLE_HIDE_LIKE_LIST_USERS'),
  canUserSeeConsultations: (post, context): boolean =>
    isAdministrator(post, context) || !context.hasRole('POST_CONSULTATIONS_ONLY_FOR_ADMIN'),
  canSeeReaders: (post, context): boolean =>
    isAdministrator(post, context) || rules.isOwnerOfPostWorkspace(post, context),
  // Checks the type, not the truth, so a count of 0 is still shown while a missing one is not.
  canSeeStrictReach: (post, context): boolean =>
    typeof post.confirmed_post_consultations === 'number' &&
    context.hasRole('DISPLAY_STRICT_REACH_METRICS') &&
    (rules.canSeeReaders(post, context) || context.hasRole('ROLE_SUPER_ADMIN')),
  displayFooter: (_post, { hasRole, page }): boolean => hasRole('HAS_LIKES') && !page.isSlots,

  // Review and drafts
  canReviewPost: (post, context): boolean => {
    const { isReview, isAdminReview, isSlots } = context.page
    // A draft isn't up for review yet, even if it is marked as waiting.
    if (!post.waiting_for_review || post.drafted_at) return false
    return (
      (isReview && rules.isWorkspaceAdmin(post, context)) ||
      (isAdminReview && isAdministrator(post, context)) ||
      (isSlots && moderatesTrack(context))
    )
  },
  // Doesn't ask whether the post is under review; allowToEdit combines it with canReviewPost for
  // that.
  canEditReviewPost: (post, context): boolean => isAdministrator(post, context) || editsEveryPost(post, context),
  canEditDraft: (post, context): boolean => Boolean(post.slot) && Boolean(post.drafted_at) && isAuthor(post, context),

  // The button under the body
  allowToEdit: (post, context): boolean => {
    const { workspace, waiting_for_review, drafted_at } = post
    const { page, rights } = context
    if (rules.isScheduledPost(post, context)) return false
    // The buttons of a moderator offer it already.
    if (rules.canReviewPost(post, context) && rules.canEditReviewPost(post, context)) return false
    // Returns here in any case, so on the slots screen the ways open to authors and writers below
    // don't apply.
    if (page.isSlots) return !drafted_at && editsEveryPost(post, context)
    // An author gets the button only for a waiting post on its own page, a writer only where the
    // workspace lets writers edit everything. In the review, admins are left out here.
    return (
      (Boolean(waiting_for_review) && isAuthor(post, context) && page.isSinglePost) ||
      (Boolean(workspace.allow_writer_to_edit_all_posts) && rights.write) ||
      (editsEveryPost(post, context) && !page.isReview)
    )
  },

  // Statuses and tags
  showPostStatus: (post, context): boolean => Boolean(post.post_status) && !rules.isScheduledPost(post, context),
  // Needs an open post, so once a final status is set this rule no longer lets anybody change it.
  canEditPostStatus: (post, context): boolean =>
    (context.rights.admin || (Boolean(post.workspace.can_writer_change_status) && isAuthor(post, context))) &&
    Boolean(post.workspace.post_status?.length) &&
    isOpen(post),
  canTag: (_post, { hasRole, card }): boolean => hasRole('SHOW_TAGS') && Boolean(card.hasTags),
  // The last shown tag must be an admin tag, but the viewer may belong to any admin tag shown. An
  // admin tag with the viewer followed by a plain tag gives false; followed by another admin tag,
  // true. No tags give false.
  canWriteResume: (_post, { viewer, card: { shownTags = [] } }): boolean =>
    Boolean(shownTags.at(-1)?.admin) &&
    shownTags.some(({ admin, tagUsers }) => admin && tagUsers?.some(({ id }) => id === viewer.id)),

  // The menu
  canUpdateStatus: (post, context): boolean =>
    context.rights.admin &&
    Boolean(post.workspace.post_status?.length) &&
    isOpen(post) &&
    !rules.isScheduledPost(post, context),
  canPutForward: (post, context): boolean => isAdministrator(post, context) && !rules.isScheduledPost(post, context),
  canDuplicate: (post, context): boolean => isAdministrator(post, context) && !post.workspace.workspace_form,
  canExportPdf: ({ workspace }): boolean => Boolean(workspace.posts_pdf),
  canDownloadAllFiles: (post, context): boolean =>
    hasAttachments(post) && (isAdministrator(post, context) || context.rights.admin),
  canEdit: (post, context): boolean => {
    const { workspace, waiting_for_review, drafted_at } = post
    const isAdmin = isAdministrator(post, context)
    // Closing a post ends this for its author, but not for an administrator who also has
    // HAS_ALLOW_ADMIN_TO_EDIT_POST.
    const isTheirs =
      (isAuthor(post, context) && isOpen(post)) || (isAdmin && context.hasRole('HAS_ALLOW_ADMIN_TO_EDIT_POST'))
    // Where posts must be reviewed, a post that passed the review stays closed to changes unless
    // the workspace allows them afterwards. not_editable overrules all of that.
    const isEditable =
      !workspace.not_editable &&
      (!workspace.post_must_be_reviewed ||
        Boolean(waiting_for_review || workspace.allow_user_to_edit_after_moderation || drafted_at))
    // The workspace's limits don't bind administrators: with not_editable, a plain author gets
    // false, an administrator who wrote the open post true.
    return isTheirs && (isAdmin || isEditable)
  },
  canReport: (post, context): boolean =>
    (!context.hasRole('ROLE_INTERNAL') || context.hasRole('HAS_REPORT_FOR_ALL_USERS')) && !isAuthor(post, context),
  // Borrows canSeeReaders for administrators and workspace owners, so changing who sees the
  // readers also changes who may delete. not_editable holds back only the author's own claim.
  canDelete: (post, context): boolean =>
    (isAuthor(post, context) && !post.workspace.not_editable) || rules.canSeeReaders(post, context),
  canFollow: (post, context): boolean => context.viewer.default_subscription_type !== 2 || !isAuthor(post, context),
  canExportComments: (post, context): boolean =>
    isAdministrator(post, context) || rules.isWorkspaceAdmin(post, context),

  // Parts of the body
  canSeeHiddenAnswers: (post, context): boolean =>
    isAdministrator(post, context) || rules.isWorkspaceAdmin(post, context) || isAuthor(post, context),
  canSeeBlogArticle: (_post, { hasRole }): boolean => hasRole('HAS_BLOG') || hasRole('ROLE_ADMIN_BLOG'),
  allowToDownloadFeedBack: (post, context): boolean =>
    isAuthor(post, context) || isAdministrator(post, context) || editsEveryPost(post, context),
  showPostId: (_post, { hasRole }): boolean => hasRole('SHOW_POST_ID'),
} satisfies Record<string, Rule>

export type RuleName = keyof typeof table

/** All rules that decide what a card shows and offers. */
export const rules: Record<RuleName, Rule> = table

/** The answers that the reader may see. */
export function getVisibleAnswers(answers: WorkspaceFormInputValue[], post: Post, context: CardContext) {
  // Asked once, since it depends on the post and the reader and not on the single answer.
  const seesHidden = rules.canSeeHiddenAnswers(post, context)
  // hidden_for_admin hides an answer from everybody, administrators and the author included;
  // hidden only from those without seesHidden.
  return answers.filter(
    ({ workspace_form_input: { hidden, hidden_for_admin } }) => !hidden_for_admin && (!hidden || seesHidden),
  )
}
