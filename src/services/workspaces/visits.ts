import { Broadcast } from '@/core/dispatcher'
import { quietly, type ErrorBody } from '@/core/http'
import { isFinal } from '@/core/refusals'
import { NotedStore } from '@/core/storage'
import { ofPerson, watchPerson } from '@/core/user/person'
import { User } from '@/core/user/user'
import { Tree } from './tree/tree'
import { Workspaces } from './workspaces'

/** Their requests have failed: they are told again with the next visit, or once the line is back. */
const untold = ofPerson(new Set<number>())
Broadcast.addListener('connection:back', () => tellVisits([]))

/** The last place that was visited, for the other windows of the same person. */
const visited = 'visited'
NotedStore.onChange(visited, () => {
  const visit = NotedStore.get<{ id: number }>(visited)
  if (visit) Tree.noteVisit(visit.id)
})

/**
 * Tells the server that the reader has seen the new posts of these workspaces. While an administrator assists somebody,
 * nothing is sent.
 */
export async function tellVisits(workspaceIds: number[]) {
  if (User.isSwitched()) return
  const isSame = watchPerson()
  const tell = async (id: number) => {
    try {
      await quietly(Workspaces.putWorkspaceUser(id))
      Tree.noteVisit(id)
      NotedStore.set(visited, { id, at: Date.now() }) // each visit is a change
    } catch (failure) {
      if (isSame() && !isFinal(failure as ErrorBody)) untold.add(id)
    }
  }
  const ids = new Set([...workspaceIds, ...untold])
  untold.clear()
  await Promise.all([...ids].map(tell))
}
