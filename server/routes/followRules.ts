import { getFollowRules, type FollowRule } from '../records/followRules'
import { statusToWire } from '../records/workspaces'
import { defineRoutes, found, idsOf, only, refuse } from '../requests'

interface SentRule {
  id?: number | string
  workspace?: { id?: number | string }
  query?: { field?: { id: number | string } | number | null; value?: string | null }[]
  post_statuses?: { id: number | string }[]
  users?: string | string[]
  push_type?: string
}

const editors = only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN')

/** Rules that notify people of certain posts in a workspace. */
export default defineRoutes(({ api, store, workspaces }) => {
  const rules = getFollowRules(store)

  const toWire = ({ workspaceId: _workspaceId, statusIds, emails, ...rule }: FollowRule) => ({
    ...rule,
    users: emails,
    post_statuses: statusIds.flatMap((id) => {
      const status = workspaces.statuses.get(id)
      return status ? statusToWire(status) : []
    }),
  })
  api.get<{ Params: { id: number } }>('/workspaces/:id(\\d+)/queries/subscription.json', editors, ({ params }) =>
    rules.filter(({ workspaceId }) => workspaceId === params.id).map(toWire),
  )

  api.post<{ Body: SentRule }>('/workspaces/queries/subscriptions.json', editors, ({ body }) => {
    const { query = [], users = [], push_type = '' } = body
    const workspace = found(workspaces.all.get(Number(body.workspace?.id)))
    if (!['0', '1', '2'].includes(push_type)) refuse(400)
    const lines = typeof users === 'string' ? users.split(/[\r\n]+/) : users
    const fields = {
      workspaceId: workspace.id,
      query: query.flatMap(({ field, value }) => {
        const id = Number(typeof field === 'object' ? field?.id : field)
        return id ? { field: id, value: value || null } : []
      }),
      statusIds: idsOf(body.post_statuses),
      emails: lines.map((line) => line.trim()).filter(Boolean),
      push_type,
    }
    if (body.id) found(rules.update(Number(body.id), fields))
    else rules.insert(fields)
  })

  api.delete<{ Params: { id: number } }>('/workspaces/:id(\\d+)/query/subscription.json', editors, ({ params }) => {
    if (!rules.remove(params.id)) refuse(404)
  })
})
