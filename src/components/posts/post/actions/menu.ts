/*
 * Turns one table of entries into the action sheet of a card. `showActions` keeps the entries that
 * the card's rules and `isOffered` let through, works out their texts for this card and hands the
 * buttons to the sheet. The table holds no card of its own: labels and `run` receive it, so the
 * same entries serve every card. Subscribing takes a second sheet, which leads back to the first
 * when cancelled.
 */
import { copyText } from '@/services/clipboard'
import { runAction } from '@/core/navbar/actions'
import { Alert } from '@/core/alert/alert'
import { Config } from '@/core/config/config'
import { t } from '@/core/translations/translate'
import { act } from '@/services/actions'
import { Attachment } from '@/services/files/attachment/attachment'
import { follow, toggleLock, unfollow } from '@/services/posts/actions'
import type { RuleName } from '@/services/posts/permissions'
import { PostExports } from '@/services/posts/exports'
import { Posts, SubscriptionTypes } from '@/services/posts/posts'
import { Tree } from '@/services/workspaces/tree/tree'
import type { Card } from '@/components/posts/post/card'
import { canCompose, compose, editPost } from '@/components/posts/post/composing'
import { removePost } from './removal'
import { reportPost, reportUser } from './reports'
import { editPostStatus } from '@/components/posts/post/status/statuses'
import { addPostTags } from '@/components/posts/post/body/tagging'

interface Entry {
  /** A text's key. */
  label: string | ((card: Card) => string)
  /** Who may; without it everybody. */
  rule?: RuleName
  /**
   * Asked in addition to the rule; both must agree.
   */
  isOffered?: () => boolean
  isRed?: boolean
  run: (card: Card) => unknown
}

async function putForward({ post }: Card) {
  const send = () => Posts.putPostUpdatedDate(post.id)
  await act(post, 'forward', { send, done: 'POST_UPDATED_OK' })
}

/**
 * `||` rather than `??`, so that an empty front address also gives way to the server's.
 */
const copyLink = ({ post }: Card) =>
  copyText((Config.frontUrl || Config.serverUrl) + Tree.getPostLink(post), 'POST_LINK_COPIED')

function chooseSubscription(card: Card) {
  const { post } = card
  Alert.showActionSheet({
    title: t('POST_FOLLOW'),
    text: t('POST_YOU_CAN'),
    buttons: [
      { label: t('POST_FOLLOW_COMMENTS'), callback: () => follow(post, SubscriptionTypes.comments) },
      { label: t('POST_FOLLOW_COMMENTS_AND_LIKES'), callback: () => follow(post, SubscriptionTypes.commentsAndLikes) },
    ],
    // Back to the first sheet, whose entries are worked out anew from the card.
    cancel: () => showActions(card),
  })
}

/**
 * The buttons stand in the order of this table.
 */
const entries: Entry[] = [
  {
    label: ({ shownTags }) => (shownTags.value.length ? 'UPDATE_THE_TAG' : 'TAG_THAT_POST'),
    rule: 'canTag',
    run: addPostTags,
  },
  { label: 'UPDATE_THE_STATUS', rule: 'canUpdateStatus', run: editPostStatus },
  {
    label: ({ post }) => (post.locked ? 'UNLOCK_COMMENTS' : 'LOCK_COMMENTS'),
    rule: 'canUserLockComments',
    run: ({ post }) => toggleLock(post),
  },
  { label: 'POST_UP', rule: 'canPutForward', run: putForward },
  {
    label: 'POST_DUPLICATE',
    rule: 'canDuplicate',
    isOffered: canCompose,
    run: (card) => compose(card, { fromPost: card.post }),
  },
  { label: 'COPY_LINK_ADDRESS_POST', run: copyLink },
  {
    label: 'PDF_EXPORT',
    rule: 'canExportPdf',
    run: ({ post }) => Config.openUrl(PostExports.downloadPostAsPdf(post.id)),
  },
  {
    label: 'DL_ALL_FILES',
    rule: 'canDownloadAllFiles',
    run: ({ post }) => Attachment.download(Attachment.forgeAllPostAttachmentsUrl(post.id)),
  },
  { label: 'POST_EDIT', rule: 'canEdit', isOffered: canCompose, run: editPost },
  {
    label: ({ may }) => (may('isReported') ? 'POST_UNREPORT_CONFIRM_TITLE' : 'POST_REPORT'),
    rule: 'canReport',
    run: reportPost,
  },
  {
    label: ({ may }) => (may('isUserReported') ? 'POST_UNREPORT_USER_CONFIRM_TITLE' : 'POST_REPORT_USER'),
    rule: 'canReport',
    run: reportUser,
  },
  { label: 'POST_DELETE', rule: 'canDelete', isRed: true, run: removePost },
  {
    label: ({ post }) => (post.user_is_subscribed ? 'POST_UNFOLLOW' : 'POST_FOLLOW'),
    rule: 'canFollow',
    // Reads the subscription at the press, not when the label was drawn. Ending one takes a single
    // step, while starting one first asks what to follow.
    run: (card) => (card.post.user_is_subscribed ? unfollow(card.post) : chooseSubscription(card)),
  },
  {
    label: 'EXPORT_POST_COMMENTS',
    rule: 'canExportComments',
    run: ({ post }) => Config.openUrl(PostExports.downloadPostComments(post.id)),
  },
]

/** The menu of the three dots. */
export function showActions(card: Card) {
  // `!== false` matters: without `isOffered` the call gives undefined, which must let the entry
  // through. Copying the link has neither rule nor `isOffered`, so it is there for everybody.
  const offered = entries.filter(({ rule, isOffered }) => (!rule || card.may(rule)) && isOffered?.() !== false)
  const buttons = offered.map(({ label, isRed, run }) => {
    const key = typeof label === 'string' ? label : label(card)
    // Goes by the key just worked out, since one entry serves both ways: POST_UNFOLLOW is red,
    // POST_FOLLOW from the same entry is not.
    const classes = isRed || key === 'POST_UNFOLLOW' ? ['red'] : []
    return { label: t(key), classes, callback: () => void run(card) }
  })
  // Compares the function itself, so an entry that wraps `canCompose` in another function would no
  // longer count. With duplicating or editing on offer, the composer is prepared before anybody
  // presses.
  if (offered.some(({ isOffered }) => isOffered === canCompose)) runAction('prepareComposer')
  Alert.showActionSheet({ title: t('CHAT_DETAILS_PANEL_ACTIONS_TITLE_LABEL'), buttons })
}
