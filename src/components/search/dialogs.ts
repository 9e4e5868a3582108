import type { Dialog } from '@/core/modal/modal'
import { registerActions } from '@/core/navbar/actions'
import { loadPart } from '@/core/parts'
import { tellMissing } from '@/core/start/release'

const loadDialog = () => import('./searchBox/SearchBoxDialog.vue')

export const dialogs: Dialog[] = [{ modalName: 'search-box', component: () => loadPart(loadDialog) }]

registerActions({
  async openSearch() {
    const [part] = await Promise.all([loadPart(() => import('./searchBox/searchBox')), loadPart(loadDialog)]).catch(
      () => [],
    )
    if (part) part.SearchBox.show()
    else tellMissing()
  },
})
