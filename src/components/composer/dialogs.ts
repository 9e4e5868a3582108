import type { Dialog } from '@/core/modal/modal'
import { registerActions } from '@/core/navbar/actions'
import { loadPart } from '@/core/parts'
import { tellMissing } from '@/core/start/release'

const loadDialog = () => import('./ComposerDialog.vue')
const loadComposer = () => import('./composer')

export const dialogs: Dialog[] = [
  { modalName: 'composer', component: () => loadPart(loadDialog) },
  { modalName: 'duplicates-posts', component: () => import('./duplicates/DuplicatesPostsDialog.vue') },
]

registerActions({
  async openComposer(preset) {
    try {
      const { Composer } = await loadPart(loadComposer)
      await Composer.show(preset)
    } catch {
      tellMissing()
    }
  },
})
