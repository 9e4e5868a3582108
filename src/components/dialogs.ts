import type { Dialog } from '@/core/modal/modal'
import { dialogs as articleEditor } from './knowledge/blog/editor/dialogs'
import { dialogs as carousel } from './files/carousel/dialogs'
import { dialogs as chat } from './chat/dialogs'
import { dialogs as composer } from './composer/dialogs'
import { dialogs as homeScreen } from './entrance/homeScreen/dialogs'
import { dialogs as resourcePicker } from './knowledge/resourcePicker/dialogs'
import { dialogs as joinDocument } from './files/joinDocument/dialogs'
import { dialogs as joinLink } from './files/joinLink/dialogs'
import { dialogs as media } from './files/media/dialogs'
import { dialogs as manageSubscriptions } from './posts/manageSubscriptions/dialogs'
import { dialogs as moveFolder } from './views/moveFolder/dialogs'
import { dialogs as previewDocument } from './files/previewDocument/dialogs'
import { dialogs as previewPost } from './posts/previewPost/dialogs'
import { dialogs as videoView } from './files/videoView/dialogs'
import { dialogs as changePassword } from './people/profile/changePassword/dialogs'
import { dialogs as campaigns } from './campaigns/dialogs'
import { dialogs as missions } from './missions/dialogs'
import { dialogs as editing } from './ui/editing/dialogs'
import { dialogs as editProfile } from './people/profile/edit/dialogs'
import { dialogs as secureDocument } from './files/secureDocument/dialogs'
import { dialogs as notifications } from './notifications/dialogs'
import { dialogs as search } from './search/dialogs'
import { dialogs as resourcePanels } from './knowledge/resourcePanels/dialogs'
import { dialogs as springboard } from './springboard/dialogs'
import { dialogs as slots } from './slots/dialogs'
import { dialogs as tags } from './posts/tags/dialogs'
import { dialogs as treeModal } from './posts/treeModal/dialogs'
import { dialogs as usersLike } from './posts/usersLike/dialogs'
import { dialogs as workspace } from './posts/workspace/dialogs'
import { dialogs as workspaceList } from './posts/workspaceList/dialogs'
import './campaigns/inFeed'
import './people/badges/inFeed'

/** The dialogs that every screen can open, in the order in which the page holds them. */
export const dialogs: Dialog[] = [
  ...articleEditor,
  ...carousel,
  ...campaigns,
  ...changePassword,
  ...editProfile,
  ...editing,
  ...chat,
  ...composer,
  ...homeScreen,
  ...joinDocument,
  ...manageSubscriptions,
  ...joinLink,
  ...media,
  ...missions,
  ...moveFolder,
  ...previewDocument,
  ...previewPost,
  ...resourcePicker,
  ...resourcePanels,
  ...search,
  ...notifications,
  ...secureDocument,
  ...slots,
  ...springboard,
  ...tags,
  ...treeModal,
  ...usersLike,
  ...videoView,
  ...workspace,
  ...workspaceList,
]
