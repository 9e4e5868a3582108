import { getFollowRules, type FollowRule } from '../records/followRules'
import { checkOffered } from '../records/renamedValues'
import { statusToWire } from '../records/workspaces'
import { defineRoutes, idsOf, needs, refuse } from '../requests'

interface SentRule {
  id?: number | string
  query?: { field?: { id: number | string } | number | null; value?: string | null }[]
  post_statuses?: { id: number | string }[]
  users?: string | string[]
  push_type?: string
}

/** Rules that notify people of certain posts in a workspace. */
export default defineRoutes(({ api, store, workspaces, people }) => {
  const rules = getFollowRules(store)

  const toWire = ({ workspaceId: _workspaceId, statusIds, emails, ...rule }: FollowRule) => ({
    ...rule,
    users: emails,
    post_statuses: statusIds.flatMap((id) => {
      const status = workspaces.statuses.get(id)
      return status ? statusToWire(status) : []
    }),
  })
  api.get('/workspaces/:id(\\d+)/queries/subscription.json', needs({ id: 'administer workspace' }), ({ named }) =>
    rules.filter(({ workspaceId }) => workspaceId === named.workspace.id).map(toWire),
  )

  const saving = needs({ 'body.workspace': 'administer workspace', 'body.id?': 'administer followRule' })
  api.post<{ Body: SentRule }>('/workspaces/queries/subscriptions.json', saving, ({ body, named: { workspace } }) => {
    const { query = [], users = [], push_type = '' } = body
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
    const stored = rules.get(Number(body.id))?.query ?? []
    for (const { field, value } of fields.query)
      if (!stored.some((one) => one.field === field && one.value === value)) checkOffered(workspaces, field, value)
    if (body.id) rules.update(Number(body.id), fields)
    else rules.insert(fields)
    return { unknown_emails: people.unknownAmong(fields.emails) }
  })

  // The id is that of the rule.
  const removing = needs({ id: 'administer followRule' })
  api.delete('/workspaces/:id(\\d+)/query/subscription.json', removing, ({ named }) => {
    rules.remove(named.followRule.id)
  })
})
