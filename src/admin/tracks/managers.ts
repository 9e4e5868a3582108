import { shallowReactive } from 'vue'
import { ofPerson } from '@/core/user/person'
import { WorkspaceAdministration } from '@/services/workspaces/administration'

/** How many people run a workspace, as it was when it was chosen last. */
export const managers = ofPerson(shallowReactive(new Map<number, number>()))

export async function countManagers(id: number) {
  managers.delete(id)
  const { users } = await WorkspaceAdministration.getAdmins(id)
  managers.set(id, users?.length ?? 0)
}
