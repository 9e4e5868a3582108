/**
 * Writing a post: `runAction('openComposer', preset)` from any screen, `prepareComposer` when somebody comes near the
 * button. `services/composer` holds the rules: what may be chosen (`options`), and what is sent (`submission`). The
 * fields of a workspace's own form, and the rules between them, are in `services/workspaces/forms`; `admin/forms`
 * builds such forms.
 */
import { quietly } from '@/core/http'
import type { Dialog } from '@/core/modal/modal'
import { releaseTyping } from '@/core/modal/typingAhead'
import { registerActions } from '@/core/navbar/actions'
import { loadPart } from '@/core/parts'
import { tellMissing } from '@/core/page/release'

const loadDialog = () => import('./ComposerDialog.vue')
const loadComposer = () => import('./composer')
async function loadTree() {
  const { Tree } = await import('@/services/workspaces/tree/tree')
  return Tree.getTree()
}

export const dialogs: Dialog[] = [
  { modalName: 'composer', component: () => loadPart(loadDialog) },
  { modalName: 'duplicates-posts', component: () => import('./duplicates/DuplicatesPostsDialog.vue') },
]

registerActions({
  // A failure here doesn't matter: opening the composer loads it again.
  async prepareComposer() {
    const parts = [loadPart(loadDialog), loadPart(loadComposer)]
    await Promise.all([...parts, quietly(loadTree())]).catch(() => {})
  },

  async openComposer(preset) {
    const part = await loadPart(loadComposer).catch(() => null)
    if (part) await part.Composer.show(preset)
    else {
      releaseTyping('composer')
      tellMissing()
    }
  },
})
