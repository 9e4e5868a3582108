import { isVisible } from '@/admin/tree/branches'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { picker, type FormField } from '@/components/ui/form/fields'
import { ask } from '@/core/alert/questions'
import type { Workspace } from '@/services/workspaces/records'
import { WorkspaceAdministration } from '@/services/workspaces/administration'
import { confirmCopy } from '@/services/workspaces/newReaders'

interface CopiedRights {
  id?: undefined
  /**
   * Null until one is picked; confirm and save rely on the field being required.
   */
  source: Workspace | null
  target: Pick<Workspace, 'id' | 'name'>
}

/** Gives a workspace the participants of another one. */
export const copyPanel = new EditPanel<CopiedRights>({
  name: 'admin_copy_workspace_form',
  load: async (model) => model,
  confirm: ({ source, target }) => confirmCopy(source!, target),
  save: ({ source, target }) => WorkspaceAdministration.copyWorkspaceRules(source!, target),
})

export const copyRights = ({ id, name }: Workspace) =>
  ask(copyPanel.edit({ source: null, target: { id, name } }, { parent: id }))

/**
 * Without loaded workspaces the choice is empty. Ids are compared as numbers, so '7' and 7 count
 * as the same workspace.
 */
export const getCopyFields = ({ target }: CopiedRights, workspaces: Workspace[] | null): FormField<CopiedRights>[] => [
  picker('source', 'WORKSPACE_DUPLICATE_WORKSPACE', {
    required: true,
    props: { options: (workspaces ?? []).filter((each) => isVisible(each) && Number(each.id) !== Number(target.id)) },
  }),
]
