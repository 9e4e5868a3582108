import { targetsOf } from '../records/targets'
import { defineRoutes, needs, only, refuse } from '../requests'

/** Named selections of workspaces for people who suggest posts. */
export default defineRoutes(({ api, store, workspaces }) => {
  const targets = targetsOf(store)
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
      const ids = (Array.isArray(body.workspaces) ? body.workspaces : []).map(Number)
      const workspace_ids = ids.filter((id) => {
        const workspace = workspaces.all.get(id)
        return workspace && workspaces.maySuggest(workspace, user)
      })
      targets.insert({ personId: user.id, name, workspace_ids })
    },
  )
  api.delete('/top-ambassador/targets/:id(\\d+)', needs({ id: 'own target' }, ambassadors), ({ named }) => {
    targets.remove(named.target.id)
  })
})
