import { firstScreen } from '@/core/firstScreen'
import { whenIdle } from '@/core/later'
import { Modal, type Dialog } from '@/core/modal/modal'
import { registerActions } from '@/core/navbar/actions'
import { loadPart } from '@/core/parts'

const loadDialog = () => import('./searchBox/SearchBoxDialog.vue')
const loadBox = () => import('./searchBox/searchBox')

export const dialogs: Dialog[] = [{ modalName: 'search-box', component: () => loadPart(loadDialog) }]

registerActions({
  openSearch() {
    // At once, so that it gets what is typed from now on; should its code not come, the dialog says so.
    Modal.open('search-box')
    loadPart(loadBox).then(
      ({ SearchBox }) => SearchBox.beforeShow(),
      () => {},
    )
  },
})

// Loaded ahead: people press Ctrl+F and type on at once.
firstScreen
  .then(() => whenIdle())
  .then(() => Promise.all([loadPart(loadBox), loadPart(loadDialog)]))
  .catch(() => {}) // opening it loads it again, and shows a failure
