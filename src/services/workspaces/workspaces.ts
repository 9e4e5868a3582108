import { getCache } from '@/core/cache'
import { Config } from '@/core/config/config'
import { apiPath, Http, type RequestOptions } from '@/core/http'
import { withLists } from '@/core/records'
import { withoutAccents } from '@/core/accents'
import type { UserRef, WorkspaceRule } from '@/core/user/records'
import { User } from '@/core/user/user'
import { setSwitch } from '@/services/actions'
import { isArchived } from './archived'
import type { Folder } from './folders/records'
import { presetForm } from '@/services/posts/form'
import type {
  AuthorizedWorkspaceRules,
  Workspace,
  WorkspaceForm,
  WorkspaceRuleToggle,
  WorkspaceSubscription,
  WorkspaceUsers,
} from './records'

type WithId = { id: number }
type Emails = { users: string[] }

const cache = getCache('workspaces')

/** Options of a request that changes workspaces, of one that changes who may do what in them, and of one's own choices. */
const write = { changes: ['workspaces', 'tree', 'posts'] } satisfies RequestOptions
const allow = { changes: [...write.changes, 'feeds', 'user', 'rights'] } satisfies RequestOptions
const follow = { changes: ['user'] } satisfies RequestOptions

const switched = ['is_readable', 'is_writable', 'is_half_readable'] as const
const findOwnRule = async (isMeant: (rule: WorkspaceRule) => boolean) =>
  (await User.readUser()).workspaces_rules?.find(isMeant)

/** Workspaces: their settings, and who may read, write and manage them. */
class WorkspacesService {
  getAllWorkspaces(excludedIds?: number[]) {
    return Http.get<Workspace[]>('/all/workspaces', { params: { 'excludedIds[]': excludedIds } })
  }

  /** The workspaces that can be chosen as an audience. */
  async getAllPublicWorkspaces(excludedIds?: number[]) {
    const params = { 'excludedIds[]': excludedIds }
    const workspaces = await Http.get<Workspace[]>('/all/public/workspaces', { params })
    return workspaces.filter((workspace) => !isArchived(workspace))
  }

  getWorkspace(id: number) {
    return Http.get<Workspace>(apiPath`/workspaces/${id}`)
  }

  /**
   * Everything about one workspace, with its form ready to be filled in. With `mayBeKnown`, an answer of the last
   * minutes can be used.
   */
  async getWorkspaceInfos(id: number, mayBeKnown = false) {
    const workspace = await Http.get<Workspace>(apiPath`/workspaces/${id}/infos`, { cache: mayBeKnown && cache })
    presetForm(workspace.workspace_form)
    return workspace
  }

  async getWorkspaceFolders(id: number): Promise<Workspace> {
    const { workspace, folders } = await Http.get<{ workspace: Workspace; folders: Folder[] }>(
      apiPath`/workspaces/${id}/folders`,
    )
    return { ...workspace, folders }
  }

  getWriters(id: number) {
    return withLists(Http.get<WorkspaceUsers>(apiPath`/workspaces/${id}/writers`), 'users', 'levelConfigs')
  }

  getFollowers(id: number) {
    return withLists(Http.get<WorkspaceUsers>(apiPath`/workspaces/${id}/followers`), 'users', 'levelConfigs')
  }

  getWriterEmails(id: number) {
    return withLists(Http.get<Emails>(apiPath`/workspaces/${id}/writers/email`), 'users')
  }

  getFollowerEmails(id: number) {
    return withLists(Http.get<Emails>(apiPath`/workspaces/${id}/followers/email`), 'users')
  }

  getAdmins(id: number) {
    return withLists(Http.get<Emails>(apiPath`/workspaces/${id}/admins`), 'users')
  }

  /** How many different people the workspaces reach together. `workspaces` is a JSON list of ids. */
  getWorkspacesDistinctContributorsCount(params: { workspaces: string }) {
    return Http.get<number>('/workspaces/distinct/contributors/count', { params })
  }

  getWorkspaceRulesByUser(userId: number) {
    return Http.get<(WorkspaceRule & { workspace: WithId })[]>('/all/workspace/rules/by/user', { params: { userId } })
  }

  getWorkspaceAdminRulesByUser(userId: number) {
    return Http.get<{ workspace: WithId }[]>('/all/workspace/admin/rules/by/user', { params: { userId } })
  }

  getAuthorizedWorkspaceRulesByUser() {
    return Http.get<AuthorizedWorkspaceRules>('/all/authorized/workspaces/rules/by/user')
  }

  getWorkspaceUserSubscriptions() {
    return Http.get<WorkspaceSubscription[]>('/all/workspaces/user/subscriptions')
  }

  getTopAmbassadorWorkspaces() {
    return Http.get<Workspace[]>('/workspaces/top/ambassador', { cache })
  }

  getAllWorkspaceForms() {
    return Http.get<WorkspaceForm[]>('/all/workspace/forms')
  }

  findUsersByCriteria(criteria: string, excludedIds?: number[], workspaceId?: number, campaignId?: number) {
    const params = { criteria: withoutAccents(criteria), 'excludedUserIds[]': excludedIds, workspaceId, campaignId }
    return Http.get<UserRef[]>('/users/autocomplete', { params })
  }

  postWorkspace(workspace: Partial<Workspace>) {
    return Http.post<Workspace>('/workspaces', workspace, allow)
  }

  putWorkspace(workspace: Workspace) {
    return Http.put<Workspace>(apiPath`/workspaces/${workspace.id}`, workspace, allow)
  }

  /** The settings that its owner may change. */
  putWorkspaceByOwner(workspace: Workspace) {
    return Http.put<Workspace>(apiPath`/workspaces/${workspace.id}/owner`, workspace, write)
  }

  /** If the server refuses, `content` lists the addresses that were left out. */
  putWorkspaceRules(rules: WithId & { writers?: string[]; followers?: string[]; admins?: string[] }) {
    return Http.put(apiPath`/workspaces/${rules.id}/rules`, rules, allow)
  }

  copyWorkspaceRules(source: Workspace, target: WithId) {
    return Http.put(apiPath`/workspaces/${source.id}/rules/${target.id}/copy`, source, allow)
  }

  deleteWorkspaceRulesUser(user: WithId) {
    return Http.delete(apiPath`/workspaces/rules/${user.id}`, allow)
  }

  /** Switches one of the person's own rights on or off. `ruleId` is the id of the rule, not of the workspace. */
  toggleUserWorkspaceRule(ruleId: number, type: WorkspaceRuleToggle, isOn: boolean) {
    const read = () => findOwnRule(({ id }) => Number(id) === Number(ruleId))
    return setSwitch(isOn, read, switched[type], () =>
      Http.put(apiPath`/workspaces/${ruleId}/rule/user`, { type }, allow),
    )
  }

  postWorkspaceUserSubscription(workspace: WithId, user: WithId) {
    return Http.post(apiPath`/workspaces/${workspace.id}/users/${user.id}/subscriptions`, undefined, follow)
  }

  deleteWorkspaceUserSubscription(workspace: WithId, user: WithId) {
    return Http.delete(apiPath`/workspaces/${workspace.id}/users/${user.id}/subscription`, follow)
  }

  toggleSilentMode(workspace: WithId, user: WithId, isSilenced: boolean) {
    const read = () => findOwnRule((rule) => Number(rule.workspace_id) === Number(workspace.id))
    return setSwitch(isSilenced, read, 'is_half_readable', () =>
      Http.put(apiPath`/workspaces/${workspace.id}/silents/${user.id}/mode`, undefined, allow),
    )
  }

  /** Marks the workspace's new posts as read. */
  putWorkspaceUser(id: number) {
    return Http.put(apiPath`/workspaces/${id}/user`, undefined, { changes: ['posts', 'user'] })
  }

  patchWorkspacesPosition(body: { workspacesData: { workspaceId: number; position: number }[] }) {
    return Http.patch('/workspaces/position', body, write)
  }

  putWorkspacePostStatusesOrder({ id, post_status }: Workspace) {
    return Http.put(apiPath`/workspaces/${id}/post/statuses/order`, { postStatuses: post_status }, write)
  }

  /** Creates posts from the rows of a spreadsheet. A dry run only checks them. */
  postWorkspaceCustomPosts(workspace: WithId, importForm: object, dryRun = false) {
    const address = apiPath`/workspaces/${workspace.id}/customs/posts`
    return Http.post<{ total_imported_posts: number }>(
      address,
      { importForm, dryRun },
      { changes: dryRun ? [] : ['posts', 'feeds', 'tiles'] },
    )
  }

  postWorkspaceUpdatePosts(workspace: WithId, updateForm: object, dryRun = false) {
    const body = { updateForm, dryRun, workspaceId: workspace.id }
    return Http.post<{ total_updated_posts: number }>('/workspaces/update/posts', body, {
      changes: dryRun ? [] : ['posts', 'tiles'],
    })
  }

  duplicateWorkspace(id: number) {
    return Http.post(apiPath`/workspaces/duplicate/${id}`, undefined, allow)
  }

  archiveWorkspace(id: number) {
    return Http.post(apiPath`/workspaces/archive/${id}`, undefined, allow)
  }

  deleteWorkspace(id: number) {
    return Http.delete(apiPath`/workspaces/${id}`, allow)
  }

  downloadWorkspaceData(format: 'xlsx' | 'json') {
    return Config.openUrl(`${Config.apiUrl}/workspaces/download/${format}`)
  }

  /** The address of a file with the people of a workspace. */
  downloadWorkspaceUsers(id: number) {
    return `${Config.apiUrl}/workspaces/users/download/${id}`
  }

  forgeIconUrl(iconName?: string) {
    return `${Config.staticUrl}download/workspace/icon/${iconName}`
  }

  resetCache() {
    cache.removeAll()
  }
}

export const Workspaces = new WorkspacesService()
