/*
 * Registers the routes by which administrators create, change, copy, archive, arrange and delete
 * workspaces, and look after their statuses and reactions. The larger changes to a workspace are
 * passed on to the functions of `workspaceSettings`, while statuses and reactions are put together
 * here. For these two, one route both creates and updates: an id in the body selects the existing
 * record, and without one a record is inserted. Handlers get the records that the address names
 * through `named`, after the `needs` entry has named the right they require.
 */
import { toListedState } from '../../src/services/comparedState'
import { toTreeState } from '../../src/services/workspaces/comparedState'
import { Fields, Figure, Flag, Id, List } from '../bodies'
import { checkSeen, defineRoutes, found, needs, only, refuse, takes } from '../requests'
import {
  changeWorkspace,
  copyRights,
  createWorkspace,
  duplicateWorkspace,
  reactionForm,
  removeWorkspace,
  statusForm,
  workspaceForm,
} from '../records/workspaceSettings'
import { reactionToWire, statusToWire } from '../records/workspaces'

const editors = only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN')

const administering = needs({ id: 'administer workspace' })

/** Requests of administrators about workspaces: their settings, statuses and reactions. */
export default defineRoutes((server) => {
  const { api, workspaces, posts, now } = server
  const { all, statuses, reactions } = workspaces
  const get = (id: number) => found(all.get(id))

  api.post('/workspaces', takes(workspaceForm, editors), ({ body, user }) =>
    workspaces.record(createWorkspace(server, body, user), user),
  )
  const changing = takes(workspaceForm, administering)
  api.put('/workspaces/:id(\\d+)', changing, ({ named: { workspace }, body, user }) => {
    changeWorkspace(server, workspace, body, user)
    // Fetched again so that the answer shows what is stored after the change, since `workspace`
    // was looked up before it.
    return workspaces.record(get(workspace.id), user)
  })
  api.delete('/workspaces/:id(\\d+)', administering, ({ named: { workspace }, query }) => {
    // Only published posts are counted. Both counts must be taken before the removal, since they
    // are part of the state that is checked against the query.
    const held = posts.all.filter((post) => post.workspaceId === workspace.id && posts.isPublished(post))
    const losses = { folders: workspaces.foldersIn(workspace.id).length, posts: held.length }
    checkSeen(query, toTreeState(workspace, losses))
    removeWorkspace(server, workspace)
  })
  api.post('/workspaces/duplicate/:id(\\d+)', administering, ({ named }) => {
    duplicateWorkspace(server, named.workspace)
  })
  api.post('/workspaces/archive/:id(\\d+)', administering, ({ named }) => {
    const { id, archived_at } = named.workspace
    // Archiving a second time keeps the first date instead of moving it.
    all.update(id, { archived_at: archived_at ?? now() })
  })
  const positions = List(Fields({ workspaceId: Id('administer workspace'), position: Figure }))
  api.patch('/workspaces/position', takes({ workspacesData: positions }, editors), ({ body }) => {
    // A missing list is refused, but entries without an id are skipped, and a missing position is
    // saved as 0.
    for (const { workspaceId, position } of body.workspacesData ?? refuse(400))
      if (workspaceId) all.update(workspaceId, { position: position ?? 0 })
  })
  // The enrol right is asked for both workspaces, not just for one. As both are of the same kind,
  // `named.workspace` gives one of them and the other is looked up from the params.
  const copying = needs({ id: 'enrol workspace', otherId: 'enrol workspace' }, editors)
  api.put<{ Params: { otherId: number } }>(
    '/workspaces/:id(\\d+)/rules/:otherId(\\d+)/copy',
    copying,
    ({ named, params }) => copyRights(server, named.workspace, get(params.otherId)),
  )

  // Statuses

  const text = (value: string | null | undefined) => value?.trim() ?? ''
  // The leading 0 covers an empty list, for which `Math.max` would otherwise give -Infinity.
  // Orders 1, 4 and 2 give 4.
  const lastOrder = (list: { order: number }[]) => Math.max(0, ...list.map(({ order }) => order))

  api.post(
    '/post/status/:id(\\d+)',
    takes({ ...statusForm, withCount: Flag }, administering),
    ({ named, body: sent }) => {
      const { id: workspaceId } = named.workspace
      const siblings = workspaces.statusesOf(workspaceId)
      // Searching among the siblings means that an id from another workspace isn't found, so it
      // can't be updated from here.
      const known = sent.id ? found(siblings.find(({ id }) => id === sent.id)) : undefined
      const next = 1 + lastOrder(siblings)
      // Points below 0 become 0. An order that is missing or 0 falls back to the one already
      // stored, then to `next`: with siblings at 1, 2 and 3, a new status gets 4, while a known
      // one at 2 stays there.
      const fields = {
        workspaceId,
        label: text(sent.label),
        action_label: text(sent.action_label),
        color: text(sent.color),
        default: Boolean(sent.default),
        final: Boolean(sent.final),
        with_count: Boolean(sent.with_count ?? sent.withCount),
        has_points: Boolean(sent.has_points),
        points: Math.max(0, sent.points ?? 0),
        order: sent.order || known?.order || next,
        tile_order: sent.tile_order || known?.tile_order || next,
      }
      if (!fields.label || !fields.color) refuse(400)
      // Keeps at most one default when a new one is chosen. For a new status `known` is undefined,
      // so every sibling loses the flag.
      if (fields.default)
        for (const other of siblings) if (other !== known) statuses.update(other.id, { default: false })
      return statusToWire(known ? statuses.update(known.id, fields)! : statuses.insert(fields))
    },
  )
  api.delete('/workspaces/:id(\\d+)/status', needs({ id: 'administer status' }), ({ named, query }) => {
    checkSeen(query, toListedState(named.status))
    const { id, workspaceId } = named.status
    statuses.remove(id)
    // Posts keep existing without a status, as they would otherwise point to one that is gone.
    for (const post of posts.all.filter(({ statusId }) => statusId === id))
      posts.all.update(post.id, { statusId: null })
    // `Number` lets a setting stored as the text "7" match the id 7.
    if (Number(get(workspaceId).default_view_status) === id) all.update(workspaceId, { default_view_status: null })
  })
  const ordering = takes({ postStatuses: List(Fields({ id: Figure, order: Figure })) }, administering)
  api.put('/workspaces/:id(\\d+)/post/statuses/order', ordering, ({ named, body }) => {
    // Ids of statuses from other workspaces are skipped without an error.
    for (const { id, order } of body.postStatuses ?? refuse(400))
      if (id && statuses.get(id)?.workspaceId === named.workspace.id) statuses.update(id, { order: order ?? 0 })
  })

  // Reactions: a kind can only be switched off, not deleted, because posts still show it.

  api.post('/reactions/:id(\\d+)', takes(reactionForm, administering), ({ named, body: sent }) => {
    const { id: workspaceId } = named.workspace
    const known = sent.id ? found(reactions.get(sent.id)) : undefined
    // `fields` sets the workspace below, so without this check an update would move another
    // workspace's reaction into this one.
    if (known && known.workspaceId !== workspaceId) refuse(403)
    // A body without `deleted_at` writes null, which switches a reaction that was off back on.
    const fields = {
      workspaceId,
      name: text(sent.name),
      icon: text(sent.icon),
      color: text(sent.color),
      order: sent.order ?? 0,
      deleted_at: sent.deleted_at ?? null,
    }
    if (!fields.name || !fields.icon || !fields.color) refuse(400)
    return reactionToWire(known ? reactions.update(known.id, fields)! : reactions.insert(fields))
  })
  api.delete('/reactions/:id(\\d+)', needs({ id: 'administer reactionKind' }), ({ named }) => {
    reactions.update(named.reactionKind.id, { deleted_at: now() })
  })
})
