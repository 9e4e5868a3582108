import type { Dialog } from '@/core/modal/modal'
import { dialogs as carousel } from './carousel/dialogs'
import { dialogs as homeScreen } from './homeScreen/dialogs'
import { dialogs as joinDocument } from './joinDocument/dialogs'
import { dialogs as media } from './media/dialogs'
import { dialogs as previewDocument } from './previewDocument/dialogs'
import { dialogs as previewPost } from './previewPost/dialogs'
import { dialogs as changePassword } from './profile/changePassword/dialogs'
import { dialogs as secureDocument } from './secureDocument/dialogs'
import { dialogs as tags } from './tags/dialogs'
import { dialogs as treeModal } from './treeModal/dialogs'
import { dialogs as usersLike } from './usersLike/dialogs'

/** The dialogs that every screen can open, in the order in which the page holds them. */
export const dialogs: Dialog[] = [
  ...carousel,
  ...changePassword,
  ...homeScreen,
  ...joinDocument,
  ...media,
  ...previewDocument,
  ...previewPost,
  ...secureDocument,
  ...tags,
  ...treeModal,
  ...usersLike,
]
