import { toFollowRuleState } from '../../src/services/workspaces/workspaceQuerySubscription/comparedState'
import { Fields, Id, Known, List, Named, OneOf, Text } from '../bodies'
import { getFollowRules, type FollowRule } from '../records/followRules'
import { checkOffered } from '../records/renamedValues'
import { statusToWire } from '../records/workspaces'
import { checkSeen, defineRoutes, needs, refuse, takes } from '../requests'

const form = {
  id: Known('administer followRule'),
  workspace: Named('administer workspace'),
  query: List(Fields({ field: Id('know formField'), value: Text })),
  post_statuses: List(Id('know status')),
  /** Addresses, also several in one text with a line for each. */
  users: List(Text),
  push_type: OneOf('0', '1', '2'),
}

const goneStatus = { label: 'Statut supprimé', action_label: '', color: '', order: 0 }

/** Rules that notify people of certain posts in a workspace. */
export default defineRoutes(({ api, store, workspaces, people }) => {
  const rules = getFollowRules(store)

  const toWire = ({ workspaceId: _workspaceId, statusIds, emails, ...rule }: FollowRule) => ({
    ...rule,
    users: emails,
    // Without one that is gone, the rule would look as if it were for all posts, and be so once it is saved again.
    post_statuses: statusIds.map((id) => {
      const status = workspaces.statuses.get(id)
      return status ? statusToWire(status) : { ...goneStatus, id }
    }),
  })
  api.get('/workspaces/:id(\\d+)/queries/subscription.json', needs({ id: 'administer workspace' }), ({ named }) =>
    rules.filter(({ workspaceId }) => workspaceId === named.workspace.id).map(toWire),
  )

  api.post('/workspaces/queries/subscriptions.json', takes(form), ({ body, named: { workspace } }) => {
    const { id, query = [], post_statuses: statusIds = [], users = [] } = body
    const lines = users.flatMap((text) => text.split(/[\r\n]+/))
    const fields = {
      workspaceId: workspace.id,
      query: query.flatMap(({ field, value }) => (field ? { field, value: value || null } : [])),
      statusIds,
      emails: lines.map((line) => line.trim()).filter(Boolean),
      push_type: body.push_type ?? refuse(400),
    }
    const stored = rules.get(id)?.query ?? []
    for (const { field, value } of fields.query)
      if (!stored.some((one) => one.field === field && one.value === value)) checkOffered(workspaces, field, value)
    if (id) rules.update(id, fields)
    else rules.insert(fields)
    return { unknown_emails: people.unknownAmong(fields.emails) }
  })

  // The id is that of the rule.
  const removing = needs({ id: 'administer followRule' })
  api.delete('/workspaces/:id(\\d+)/query/subscription.json', removing, ({ named, query }) => {
    checkSeen(query, toFollowRuleState(toWire(named.followRule)))
    rules.remove(named.followRule.id)
  })
})
