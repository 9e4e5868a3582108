/*
 * Lists, saves and deletes the named workspace selections of ambassadors; `personId` ties each one
 * to the person who saved it, and the list shows people only their own.
 */
import { targetsOf } from '../records/targets'
import { Id, List, Text } from '../bodies'
import { defineRoutes, needs, only, refuse, takes } from '../requests'

/** Named selections of workspaces for people who suggest posts. */
export default defineRoutes(({ api, store, workspaces }) => {
  const targets = targetsOf(store)
  const ambassadors = only('ROLE_TOP_AMBASSADOR')

  api.get('/top-ambassador/targets', ambassadors, ({ user }) =>
    targets
      .filter(({ personId }) => personId === user.id)
      .map(({ id, name, workspace_ids }) => ({ id, name, workspace_ids })),
  )
  const saving = takes({ name: Text, workspaces: List(Id('know workspace')) }, ambassadors)
  api.post('/top-ambassador/targets', saving, ({ user, body }) => {
    const name = body.name?.trim() || refuse(400)
    // Workspaces that are gone, or for which this person may not suggest posts, are dropped
    // without an error. The saved selection can therefore be shorter than the one sent, or even
    // empty.
    const workspace_ids = (body.workspaces ?? []).filter((id) => {
      const workspace = workspaces.all.get(id)
      return workspace && workspaces.maySuggest(workspace, user)
    })
    targets.insert({ personId: user.id, name, workspace_ids })
  })
  api.delete('/top-ambassador/targets/:id(\\d+)', needs({ id: 'own target' }, ambassadors), ({ named }) => {
    targets.remove(named.target.id)
  })
})
