/*
 * Sends the requests with which administrators and owners arrange workspaces, and describes the
 * answers they read. Reading methods pass a shape as `reads`, while changing methods pass options
 * built on `allow` or `write`, or spell out which kinds of data they change. The service keeps no
 * state of its own, so its methods can be called in any order.
 */
import { Config } from '@/core/config/config'
import { apiPath, Http } from '@/core/http'
import { flag, id, list, needed, number, person, records, shape, text, type Shape } from '@/core/answerShapes'
import type { UserRef, WorkspaceRule } from '@/core/user/records'
import { levelConfigShape } from '@/services/people/organisation/records'
import { formShape, workspaceShape, type Workspace, type WorkspaceForm, type WorkspaceUsers } from './records'
import { allow, write } from './workspaces'

/**
 * Methods that take this need nothing but the id, so a whole workspace or a bare `{ id: 5 }` will
 * do.
 */
type WithId = { id: number }
type WithWorkspace = { workspace: WithId }
type Emails = { users: string[] }

/** Some servers name the managers as people. The address is empty where they don't tell it. */
const address: Shape<string> = {
  read: (value) => text.read(typeof value === 'object' ? ((value as UserRef).email ?? '') : value),
}
const emailsShape = shape<Emails>({ users: needed(list(address)) })
const workspaceUsersShape = shape<WorkspaceUsers>({ users: needed(list(person)), levelConfigs: list(levelConfigShape) })

/** With what only its settings show. */
export const workspaceSettingsShape = shape<Workspace>(
  {
    no_index: flag,
    readable_by_default: flag,
    writable_by_default: flag,
    readable_by_default_for_internals: flag,
    writable_by_default_for_internals: flag,
    readable_by_default_for_externals: flag,
    writable_by_default_for_externals: flag,
    subscription_management_read_by_user_ous: records,
    subscription_management_write_by_user_ous: records,
    subscription_management_half_read_by_user_ous: records,
    send_email: flag,
    send_email_to_workspace_admins_post_moderate: flag,
    no_author_change_on_post_edit: flag,
    auto_delete_posts: flag,
    auto_delete_posts_day_number: number,
    recruiting_campaign_matching: records,
    tile_view_inputs: records,
    tile_view_disabled_inputs: records,
    tile_pagination: number,
  },
  workspaceShape,
)

/** Workspaces as administrators and owners arrange them, and who reads and writes in them. */
class WorkspaceAdministrationService {
  getWorkspace(id: number) {
    // Reads with the larger shape, which adds the settings to `workspaceShape`; the list of all
    // workspaces is read with the plain one.
    return Http.get(apiPath`/workspaces/${id}`, { reads: workspaceSettingsShape })
  }

  getWriters(id: number) {
    return Http.get(apiPath`/workspaces/${id}/writers`, { reads: workspaceUsersShape })
  }

  getFollowers(id: number) {
    return Http.get(apiPath`/workspaces/${id}/followers`, { reads: workspaceUsersShape })
  }

  getWriterEmails(id: number) {
    // Gives addresses only, where `getWriters` gives the people themselves and their level
    // configurations.
    return Http.get(apiPath`/workspaces/${id}/writers/email`, { reads: emailsShape })
  }

  getFollowerEmails(id: number) {
    return Http.get(apiPath`/workspaces/${id}/followers/email`, { reads: emailsShape })
  }

  getAdmins(id: number) {
    return Http.get(apiPath`/workspaces/${id}/admins`, { reads: emailsShape })
  }

  /** The settings that its owner may change. */
  putWorkspaceByOwner(workspace: Workspace) {
    return Http.put<Workspace>(apiPath`/workspaces/${workspace.id}/owner`, workspace, write)
  }

  /** If the server refuses, `content` lists the addresses that were left out. */
  putWorkspaceRules(rules: WithId & { writers?: string[]; followers?: string[]; admins?: string[] }) {
    // The id goes into the path and, as part of `rules`, into the body as well.
    return Http.put(apiPath`/workspaces/${rules.id}/rules`, rules, allow)
  }

  getAllWorkspaces(excludedIds?: number[]) {
    // The brackets are part of the parameter's name and have to stay in the key.
    return Http.get('/all/workspaces', { params: { 'excludedIds[]': excludedIds }, reads: list(workspaceShape) })
  }

  getWorkspaceRulesByUser(userId: number) {
    // The shape describes only `workspace.id`. The other fields of a rule are known to the type
    // alone and have no reader here.
    return Http.get<(Omit<WorkspaceRule, 'id' | 'workspace_id'> & WithWorkspace)[]>('/all/workspace/rules/by/user', {
      params: { userId },
      reads: list(shape({ workspace: needed(shape({ id })) })),
    })
  }

  getWorkspaceAdminRulesByUser(userId: number) {
    return Http.get<WithWorkspace[]>('/all/workspace/admin/rules/by/user', {
      params: { userId },
      reads: list(shape({ workspace: needed(shape({ id })) })),
    })
  }

  getAllWorkspaceForms() {
    return Http.get('/all/workspace/forms', { reads: list(shape<WorkspaceForm>({ workspaces: records }, formShape)) })
  }

  postWorkspace(workspace: Partial<Workspace>) {
    // Options written after the spread win over those in `allow`, so `doubles` holds whatever
    // `allow` says.
    return Http.post<Workspace>('/workspaces', workspace, { ...allow, doubles: true })
  }

  putWorkspace(workspace: Workspace) {
    return Http.put<Workspace>(apiPath`/workspaces/${workspace.id}`, workspace, allow)
  }

  copyWorkspaceRules(source: Workspace, target: WithId) {
    // The order of the ids decides the direction: rules go from the first workspace in the path to
    // the second. The whole source is sent as the body.
    return Http.put(apiPath`/workspaces/${source.id}/rules/${target.id}/copy`, source, allow)
  }

  deleteWorkspaceRulesUser(user: WithId) {
    // The path carries this one id and no workspace.
    return Http.delete(apiPath`/workspaces/rules/${user.id}`, allow)
  }

  patchWorkspacesPosition(body: { workspacesData: { workspaceId: number; position: number }[] }) {
    // One request carries the positions of several workspaces, so a new order needn't be sent
    // piece by piece.
    return Http.patch('/workspaces/position', body, write)
  }

  putWorkspacePostStatusesOrder({ id, post_status }: Workspace) {
    // Only the list of statuses is sent, under the name `postStatuses`, and nothing else of the
    // workspace.
    return Http.put(apiPath`/workspaces/${id}/post/statuses/order`, { postStatuses: post_status }, write)
  }

  /** Creates posts from the rows of a spreadsheet. A dry run only checks them. */
  postWorkspaceCustomPosts(workspace: WithId, importForm: object, dryRun = false) {
    // Inside this method the name stands for the path of the request and hides the `address` shape
    // above.
    const address = apiPath`/workspaces/${workspace.id}/customs/posts`
    return Http.post<{ total_imported_posts: number }>(
      address,
      { importForm, dryRun },
      { changes: dryRun ? [] : ['posts', 'feeds', 'tiles'], doubles: !dryRun },
    )
  }

  postWorkspaceUpdatePosts(workspace: WithId, updateForm: object, dryRun = false) {
    // The workspace is named in the body here, not in the path as for the import above.
    const body = { updateForm, dryRun, workspaceId: workspace.id }
    return Http.post<{ total_updated_posts: number }>('/workspaces/update/posts', body, {
      changes: dryRun ? [] : ['posts', 'tiles'],
      doubles: !dryRun,
    })
  }

  duplicateWorkspace(id: number) {
    return Http.post(apiPath`/workspaces/duplicate/${id}`, undefined, { ...allow, doubles: true })
  }

  archiveWorkspace(id: number) {
    // There is no body, and `doubles` is switched off here, whereas duplicating a workspace
    // switches it on.
    return Http.post(apiPath`/workspaces/archive/${id}`, undefined, { ...allow, doubles: false })
  }

  deleteWorkspace(id: number, seen?: string) {
    // `seen` is handed on as a request option and stays undefined if the caller leaves it out.
    return Http.delete(apiPath`/workspaces/${id}`, { ...allow, seen })
  }

  downloadWorkspaceData(format: 'xlsx' | 'json') {
    // The address is opened directly instead of being requested through `Http`, so it needs
    // `Config.apiUrl` in front, and no shape reads the answer.
    return Config.openUrl(`${Config.apiUrl}/workspaces/download/${format}`)
  }
}

export const WorkspaceAdministration = new WorkspaceAdministrationService()
