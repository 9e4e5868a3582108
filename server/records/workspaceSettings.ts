/*
 * Turns what the back office sends about a workspace into stored records, and carries out what
 * follows from it elsewhere. Creating and changing both pass through `readSettings`, which refuses
 * bad input before either stores a workspace, and drops settings that the sender may not choose.
 * Rights depend partly on the settings and partly on rules for single people, so changes and
 * copies adjust those rules as well. Deleting walks through the other collections that name the
 * workspace or its posts, and takes the workspace itself out last.
 */
import { refuse } from '../answers'
import { AtLeast, Colour, Each, Fields, Figure, Flag, Html, Id, List, type Sent, Text } from '../bodies'
import type { Server } from '../server'
import type { Collection, Entity } from '../store'
import { type Target, toTargetIds } from './audience'
import { getFollowRules } from './followRules'
import { Helpdesk } from './helpdesk'
import { hasRole, type Person } from './people'
import { pdfExportsOf } from './pdfExports'
import { allFiles } from './postAnswers'
import { targetsOf } from './targets'
import type { PostStatus, ReactionKind, Workspace } from './workspaces'

/**
 * The workspace isn't among the fields of a status, because `createWorkspace` adds it from the
 * record it has just stored.
 */
export const statusForm = {
  id: Figure,
  color: Colour,
  ...Each(Text, 'label', 'action_label'),
  ...Each(Flag, 'default', 'final', 'with_count', 'has_points'),
  ...Each(Figure, 'points', 'order', 'tile_order'),
}
/**
 * Whether a reaction is enabled isn't read from here: `reactionToWire` works it out from
 * `deleted_at`.
 */
export const reactionForm = {
  id: Figure,
  ...Each(Text, 'name', 'icon'),
  color: Colour,
  order: Figure,
  deleted_at: Text,
}
/**
 * User groups that a setting is kept for. `isFor` compares only their ids, and takes an empty list
 * to mean everybody.
 */
const groups = List(Fields({ id: Id('know unit'), name: Text, for_externals: Flag }))
const column = Fields(Each(Text, 'type', 'name', 'inputType', 'match'))
const filter = Fields({ id: Figure, order: Figure, label: Html, inputType: Text, unfolded_filter: Flag })

/** The workspace as the back office sends it. What isn't here is computed, or changed by other requests. */
export const workspaceForm = {
  name: Text,
  category: Id('read category'),
  owner: Id('know person'),
  workspace_form: Id('know form'),
  icon: Fields({ hard_name: Text }),
  icon_color: Colour,
  icon_name: Text,
  post_status: List(Fields(statusForm)),
  reactions: List(Fields(reactionForm)),
  ...Each(Html, 'description', 'writer_description'),
  ...Each(Text, 'custom_reward_label', 'custom_post_action_label', 'custom_filter_action_label'),
  // Who reads and writes there
  ...Each(Flag, 'hidden', 'is_secret', 'no_index', 'readable_by_default', 'writable_by_default'),
  ...Each(Flag, 'readable_by_default_for_internals', 'writable_by_default_for_internals'),
  ...Each(Flag, 'readable_by_default_for_externals', 'writable_by_default_for_externals'),
  ...Each(Flag, 'subscription_management_read_by_user', 'subscription_management_write_by_user'),
  ...Each(groups, 'subscription_management_read_by_user_ous', 'subscription_management_write_by_user_ous'),
  subscription_management_half_read_by_user_ous: groups,
  ...Each(Flag, 'silent_mode', 'force_silent_mode', 'subscribers_manageable_by_admins', 'subscription_less'),
  is_subscription_less_required: Flag,
  // How posts are written and published
  ...Each(Flag, 'post_must_be_reviewed', 'allow_user_to_edit_after_moderation', 'post_must_be_in_folder'),
  ...Each(Flag, 'send_email_to_workspace_admins_post_moderate', 'only_owner_folder_create', 'post_can_be_backdated'),
  ...Each(Flag, 'post_can_be_postdated', 'post_can_be_outdated', 'post_can_be_planned_deleted', 'post_can_have_event'),
  ...Each(Flag, 'allow_important_post', 'allow_feedback', 'has_post_preview', 'sensitive_documents'),
  ...Each(Flag, 'allow_display_attachment_in_stacked_view', 'allow_display_attachment_full_width'),
  ...Each(Flag, 'allow_force_push', 'allow_force_email_push', 'allow_force_email_push_stacked'),
  ...Each(Flag, 'force_push_when_new_post', 'force_email_push_mentions_follow_up', 'send_email', 'not_editable'),
  ...Each(Flag, 'allow_writer_to_edit_all_posts', 'allow_workspace_admin_to_edit_all_posts'),
  ...Each(Flag, 'no_author_change_on_post_edit', 'can_writer_change_status', 'only_writer_can_comment'),
  ...Each(Flag, 'disable_attachments_in_comments', 'disable_update_date_on_comment', 'disable_update_date_on_status'),
  ...Each(Flag, 'mute_status', 'auto_delete_posts', 'has_for_actions', 'allow_to_use_in_recruiting_campaign'),
  ...Each(Figure, 'auto_delete_posts_day_number', 'rewards', 'default_view_status'),
  recruiting_campaign_matching: List(column),
  // Views
  ...Each(Flag, 'has_calendar_view', 'has_default_calendar_view', 'has_table_view', 'has_default_table_view'),
  ...Each(Flag, 'has_tile_view', 'has_default_tile_view', 'hide_folder_mode', 'display_title_in_tiles'),
  ...Each(Flag, 'has_calendar_background_color_as_status', 'has_background_color_as_status'),
  ...Each(Text, 'calendar_sort_field', 'calendar_end_field', 'calendar_title_field'),
  calendar_displayed_days: List(Figure),
  table_configs: List(column),
  tile_view_inputs: List(filter),
  tile_view_disabled_inputs: List(filter),
  tile_pagination: AtLeast(0),
  ...Each(Text, 'tile_view_default_period', 'tile_view_default_sorting'),
  input_title_tile: Fields({ id: Figure }),
  // Exports
  ...Each(Flag, 'posts_pdf', 'everyone_can_export', 'writers_can_export', 'disable_dl_all_attachments'),
  custom_pdf_export_filename: Text,
}
type SentWorkspace = Sent<typeof workspaceForm>

/**
 * `readSettings` leaves these out for anybody else instead of refusing the request. Records are
 * sent back whole, so a refusal would keep other administrators from saving anything.
 */
const forSuperAdmins = new Set([
  ...['hidden', 'readable_by_default', 'writable_by_default'],
  ...['readable_by_default_for_internals', 'writable_by_default_for_internals'],
])

/** Turns an uploaded picture into the workspace's icon, which everybody can see. */
export function takeIcon({ files }: Server, icon: SentWorkspace['icon'], by: Person) {
  // Without a new upload nothing is found, and the empty result below leaves the stored
  // `icon_name` alone.
  const upload = files.uploads.get(icon?.hard_name)
  // People can only use pictures that they have uploaded themselves, so nobody can publish another
  // person's file by sending its id.
  if (!upload?.type.startsWith('image/') || upload.personId !== by.id) return {}
  files.uploads.update(upload.id, { picture: true })
  return { icon_name: upload.id }
}

/**
 * Checks the input and renames it to what is stored: `category` becomes `categoryId`, and `owner`
 * becomes `ownerId`.
 */
function readSettings(server: Server, sent: SentWorkspace, by: Person) {
  // The members taken out here must not end up in the record. Statuses and reactions have their
  // own collections, the form is only set on creation, and `icon_name` counts only where
  // `takeIcon` or `createWorkspace` has looked up the upload.
  const { category: categoryId, owner, workspace_form: _, post_status, reactions, icon, icon_name, ...settings } = sent
  const name = sent.name?.trim()
  const category = server.workspaces.categories.get(categoryId)
  // A category that is missing from the request is bad input, while one that was sent but no
  // longer exists is answered with a conflict below.
  if (!name || !categoryId) refuse(400)
  // With deletion switched on, 0 days or fewer are refused. A missing number passes, and so does 0
  // while deletion is off.
  if (sent.auto_delete_posts && (sent.auto_delete_posts_day_number ?? 1) < 1) refuse(400)
  if (!category) return refuse(409, { error: 'UI_CATEGORY_GONE' })
  const isAllowed = (key: string) => !forSuperAdmins.has(key) || hasRole(by, 'ROLE_SUPER_ADMIN')
  // The order matters: `settings` still contains the name as it was sent, which the trimmed one
  // has to replace. An owner who can't be found is stored as null.
  return {
    ...Object.fromEntries(Object.entries(settings).filter(([key]) => isAllowed(key))),
    name,
    categoryId: category.id,
    ownerId: server.people.all.get(owner)?.id ?? null,
    ...takeIcon(server, icon, by),
  }
}

/**
 * Puts a workspace at the end of its category. Positions 0, 1 and 4 give 5, and an empty category
 * gives 0 because of the -1. Archived workspaces count, too.
 */
const nextPosition = ({ workspaces }: Server, categoryId: number) =>
  1 + Math.max(-1, ...workspaces.all.filter((one) => one.categoryId === categoryId).map(({ position }) => position))

/** One that somebody stores anew, after a colleague has deleted it, comes with its form, statuses and reactions. */
export function createWorkspace(server: Server, sent: SentWorkspace, by: Person) {
  // This comes first because it may refuse, and nothing must have been inserted by then.
  const settings = readSettings(server, sent, by)
  const { all, forms, statuses, reactions } = server.workspaces
  // What stands before `settings` is a default that sent values replace, and what stands after it
  // wins over them. `settings` has an `icon_name` only if a new picture was accepted; otherwise
  // the sent one is kept if that upload still exists.
  const workspace = all.insert({
    icon_name: server.files.uploads.get(String(sent.icon_name))?.id ?? '',
    icon_color: '#30CCD6',
    description: '',
    archived_at: null,
    ...settings,
    formId: forms.get(sent.workspace_form)?.id ?? null,
    default_view_status: null,
    position: nextPosition(server, settings.categoryId),
  } as Omit<Workspace, 'id'>)
  // Spread last, this replaces the sent id, which may belong to a status or reaction of another
  // workspace.
  const ofWorkspace = { id: undefined, workspaceId: workspace.id }
  for (const status of sent.post_status ?? []) statuses.insert({ ...status, ...ofWorkspace } as Omit<PostStatus, 'id'>)
  for (const reaction of sent.reactions ?? [])
    reactions.insert({ ...reaction, ...ofWorkspace } as Omit<ReactionKind, 'id'>)
  // No rules are stored for anybody: `ruleOf` derives the rights from the settings and the owner
  // until something is chosen for a person.
  return workspace
}

/** Saves the settings. People get the rights that come with a new setting, but nobody loses a right that they have. */
export function changeWorkspace(server: Server, workspace: Workspace, sent: SentWorkspace, by: Person) {
  const { workspaces, people } = server
  const settings = readSettings(server, sent, by)
  // This must happen before the update. `setRule` fills a missing rule from the settings as they
  // still are, and that is how people keep what they had. It also covers a change of owner: the
  // former one gets a rule with all the owner's rights and so remains a manager.
  for (const person of people.all.all()) {
    const [before, now] = [workspace, { ...workspace, ...settings }].map((each) =>
      Object.entries(workspaces.firstRights(each, person)),
    )
    // Both lists have the same keys in the same order, so the index pairs them. Switching a read
    // setting on gives `is_readable` true, which is written to the rule. Switching it off leaves
    // no changes to write, but `setRule` still stores the old rights.
    const changed = now.filter(([, has], index) => has !== before[index][1])
    // People who would lose a right get a rule of their own that keeps it.
    if (changed.length) workspaces.setRule(workspace, person, Object.fromEntries(changed.filter(([, has]) => has)))
  }
  // The comparison needs the old category, which the update replaces in this very object. A
  // workspace that stays in its category keeps its position.
  const isMoved = settings.categoryId !== workspace.categoryId
  workspaces.all.update(workspace.id, {
    ...settings,
    ...(isMoved && { position: nextPosition(server, settings.categoryId) }),
  })
  // Of the statuses, only their order in the tiles is saved here, and anything else sent about
  // them is ignored.
  for (const { id, tile_order } of sent.post_status ?? []) {
    const status = workspaces.statuses.get(id)
    // Statuses of other workspaces are skipped, since their ids could be sent as well. An order of
    // 0 is valid and must pass.
    if (status?.workspaceId === workspace.id && tile_order != null)
      workspaces.statuses.update(status.id, { tile_order })
  }
}

/** Copies the settings, statuses, reactions and people of a workspace, but not its posts and folders. */
export function duplicateWorkspace(server: Server, workspace: Workspace) {
  const { all, statuses, reactions } = server.workspaces
  // The settings contain lists and objects, which both workspaces would share without a deep copy.
  // Owner and form stay the same, so a later change to the form concerns both.
  const copy = all.insert({
    ...structuredClone(workspace),
    id: undefined,
    name: `${workspace.name} (copie)`,
    position: nextPosition(server, workspace.categoryId),
    archived_at: null,
    default_view_status: null,
  } as unknown as Workspace)
  const isHere = ({ workspaceId }: { workspaceId: number }) => workspaceId === workspace.id
  for (const status of statuses.filter(isHere)) statuses.insert({ ...status, id: undefined, workspaceId: copy.id })
  for (const reaction of reactions.filter(isHere))
    reactions.insert({ ...reaction, id: undefined, workspaceId: copy.id })
  // The copied settings only yield the rights given to everybody. What was chosen for single
  // people stands in rules under the old number, and the new workspace must have its id before it
  // can get its own.
  copyRights(server, workspace, copy)
  return copy
}

/**
 * Stores a rule for every person, so rights that somebody lacks in the source are taken away in
 * the target. Only the four rights are written: whom the target notifies, and what counts as read
 * there, stays as it was. The target's owner is left out by `takenRights`.
 */
export function copyRights({ workspaces, people }: Server, source: Workspace, target: Workspace) {
  for (const person of people.all.all())
    workspaces.setRule(target, person, workspaces.takenRights(target, person, workspaces.rightsOf(source, person)))
}

/**
 * Deletes a workspace with everything in it and about it. Lists that confine somebody to it keep its number, which no
 * other gets: without it, they would confine to nothing.
 */
export function removeWorkspace(server: Server, { id }: Workspace) {
  const { workspaces, posts, discussions, files, organisation, campaigns, notices, sharedDocuments, slots, store } =
    server
  const isHere = ({ workspaceId }: { workspaceId: number }) => workspaceId === id
  // The ids are needed until the end of the clean-up, long after the posts have gone.
  const gone = new Set(posts.all.filter(isHere).map((post) => post.id))
  const isAboutGone = ({ postId }: { postId?: number }) => gone.has(postId!)
  // Files are found through the post that holds them, so this has to run before the posts are
  // removed.
  for (const postId of gone) {
    files.removeAll(allFiles(posts.all.get(postId)!))
    discussions.removeFrom('post', postId)
  }
  posts.readings.removeWhere(isAboutGone)
  posts.reactions.removeWhere(isAboutGone)
  posts.follows.removeWhere(isAboutGone)
  notices.all.removeWhere(isAboutGone)
  slots.forget(gone)
  posts.all.removeWhere(isHere)

  // Takes the number out of a list, and treats a missing list as empty.
  const others = (ids: number[] = []) => ids.filter((other) => other !== id)
  for (const unit of organisation.units.all()) {
    const { readable_workspaces_target: readable = [], writable_workspaces_target: writable = [] } = unit
    if (readable.includes(id) || writable.includes(id))
      organisation.saveUnit({
        ...unit,
        readable_workspaces_target: others(readable),
        writable_workspaces_target: others(writable),
      })
  }
  const exports = pdfExportsOf(store)
  // Pairs each collection with the member in which it lists workspaces. A new collection with such
  // a list has to be added here, or it keeps the deleted number.
  const listing = [
    [campaigns.all, 'workspaces_target'],
    [new Helpdesk(server).articles, 'workspaces_target'],
    [store.collection('events'), 'workspaces_target'],
    [exports, 'workspaces_target'],
    [targetsOf(store), 'workspace_ids'],
    [slots.tracks, 'workspaceIds'],
  ] as unknown as [Collection<Entity & Record<string, Target[]>>, string][]
  // Targets may be objects or plain ids, and they are written back as ids. When 12 is deleted, [{
  // id: 12 }, { id: 3 }] becomes [3]. Records that don't name the workspace aren't touched.
  for (const [collection, name] of listing)
    for (const record of collection.all())
      if (toTargetIds(record[name]).includes(id))
        collection.update(record.id, { [name]: others(toTargetIds(record[name])) })
  // This has to follow the loop, which may have emptied the list of an export that was meant for
  // this workspace alone.
  exports.removeWhere((one) => isHere(one) || !one.workspaces_target.length)
  // A level rule stays even if no rights are left in it, so it can still be opened and given new
  // ones.
  for (const rule of organisation.levelRules.all())
    if (rule.rights.some(isHere))
      organisation.levelRules.update(rule.id, { rights: rule.rights.filter((right) => !isHere(right)) })
  for (const campaign of campaigns.all.filter(({ internalWorkspaceId }) => internalWorkspaceId === id))
    campaigns.all.update(campaign.id, { internalWorkspaceId: null })
  // Only the reference is cleared, and the rest of the action stays with the resource.
  for (const resource of sharedDocuments.resources.filter(({ action }) => action?.workspaceId === id))
    sharedDocuments.resources.update(resource.id, { action: { ...resource.action, workspaceId: undefined } })
  getFollowRules(store).removeWhere(isHere)

  workspaces.statuses.removeWhere(isHere)
  workspaces.reactions.removeWhere(isHere)
  workspaces.folders.removeWhere(isHere)
  // Rules call the member `workspace_id`, so `isHere` would match none of them.
  workspaces.rules.removeWhere(({ workspace_id }) => workspace_id === id)
  // The workspace goes last, so its number still leads to a record while everything above is being
  // cleared.
  workspaces.all.remove(id)
}
