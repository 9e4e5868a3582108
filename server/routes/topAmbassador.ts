/*
 * Keeps named workspace selections for ambassadors in a collection of its own: people list, save
 * and delete their own entries, which are recognised by `personId`. Bodies arrive unchecked here,
 * so the POST handler converts the values itself before it stores them.
 */
import { allowed, defineRoutes, only, refuse } from '../requests'
import type { Entity } from '../store'

export interface Target extends Entity {
  id: number
  personId: number
  name: string
  workspace_ids: number[]
}

/** Named selections of workspaces for people who suggest posts. */
export default defineRoutes(({ api, store, workspaces }) => {
  const targets = store.collection<Target>('top_ambassador_targets')
  const ambassadors = only('ROLE_TOP_AMBASSADOR')

  api.get('/top-ambassador/targets', ambassadors, ({ user }) =>
    targets
      .filter(({ personId }) => personId === user.id)
      .map(({ id, name, workspace_ids }) => ({ id, name, workspace_ids })),
  )
  api.post<{ Body: { name?: unknown; workspaces?: unknown[] } }>(
    '/top-ambassador/targets',
    ambassadors,
    ({ user, body }) => {
      const name = String(body.name ?? '').trim() || refuse(400)
      // Anything but an array counts as an empty list. A value that isn't a number becomes NaN,
      // finds no workspace and drops out in the filter below.
      const ids = (Array.isArray(body.workspaces) ? body.workspaces : []).map(Number)
      const workspace_ids = ids.filter((id) => {
        const workspace = workspaces.all.get(id)
        return workspace && workspaces.mayRead(workspace, user)
      })
      targets.insert({ personId: user.id, name, workspace_ids })
    },
  )
  api.delete<{ Params: { id: number } }>('/top-ambassador/targets/:id(\\d+)', ambassadors, ({ user, params }) => {
    // The owner is checked before anything is removed, as `allowed` hands back the target only if
    // the condition holds for it.
    targets.remove(allowed(targets.get(params.id), ({ personId }) => personId === user.id).id)
  })
})
