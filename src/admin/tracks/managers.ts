import { shallowReactive } from 'vue'
import { ofPerson } from '@/core/user/person'
import { WorkspaceAdministration } from '@/services/workspaces/administration'

/** How many people run a workspace, for those that were chosen since the page was opened. */
export const managers = ofPerson(shallowReactive(new Map<number, number>()))

export async function countManagers(ids: number[]) {
  for (const id of ids.filter((each) => !managers.has(each))) {
    const { users } = await WorkspaceAdministration.getAdmins(id)
    managers.set(id, users?.length ?? 0)
  }
}
