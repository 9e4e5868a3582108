import { getCache } from '@/core/cache'
import { Config } from '@/core/config/config'
import { Http } from '@/core/http'
import { withoutAccents } from '@/core/user/accounts'
import type { UserRef, WorkspaceRule } from '@/core/user/records'
import type { Folder } from './folders/records'
import { load } from '@/services/load'
import { presetForm } from '@/services/posts/form'
import { uploadImage } from '@/core/uploadImage'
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
/** For calls whose screens say themselves what did not work. */
const quiet = { tellsFailure: true }

/** Workspaces: their settings, and who may read, write and manage them. */
class WorkspacesService {
  getAllWorkspaces(excludedIds?: number[]) {
    return load<Workspace[]>('/all/workspaces', { params: { 'excludedIds[]': excludedIds } })
  }

  /** Those that campaigns and notifications may be meant for. */
  getAllPublicWorkspaces(excludedIds?: number[]) {
    return load<Workspace[]>('/all/public/workspaces', { params: { 'excludedIds[]': excludedIds } })
  }

  getWorkspace(id: number) {
    return load<Workspace>(`/workspaces/${id}`)
  }

  /** Everything about one workspace; its form is ready to be filled in. */
  async getWorkspaceInfos(id: number) {
    const workspace = await load<Workspace>(`/workspaces/${id}/infos`)
    presetForm(workspace.workspace_form)
    return workspace
  }

  async getWorkspaceFolders(id: number): Promise<Workspace> {
    const { workspace, folders } = await load<{ workspace: Workspace; folders: Folder[] }>(`/workspaces/${id}/folders`)
    return { ...workspace, folders }
  }

  getWriters(id: number) {
    return load<WorkspaceUsers>(`/workspaces/${id}/writers`)
  }

  getFollowers(id: number) {
    return load<WorkspaceUsers>(`/workspaces/${id}/followers`)
  }

  getWriterEmails(id: number) {
    return load<Emails>(`/workspaces/${id}/writers/email`)
  }

  getFollowerEmails(id: number) {
    return load<Emails>(`/workspaces/${id}/followers/email`)
  }

  getAdmins(id: number) {
    return load<Emails>(`/workspaces/${id}/admins`)
  }

  /** How many people the workspaces reach together; `workspaces` is the JSON text of their ids. */
  getWorkspacesDistinctContributorsCount(params: { workspaces: string }) {
    return load<number>('/workspaces/distinct/contributors/count', { params })
  }

  getWorkspaceRulesByUser(userId: number) {
    return load<(WorkspaceRule & { workspace: WithId })[]>('/all/workspace/rules/by/user', { params: { userId } })
  }

  getWorkspaceAdminRulesByUser(userId: number) {
    return load<{ workspace: WithId }[]>('/all/workspace/admin/rules/by/user', { params: { userId } })
  }

  getAuthorizedWorkspaceRulesByUser() {
    return load<AuthorizedWorkspaceRules>('/all/authorized/workspaces/rules/by/user')
  }

  getWorkspaceUserSubscriptions() {
    return load<WorkspaceSubscription[]>('/all/workspaces/user/subscriptions')
  }

  getTopAmbassadorWorkspaces() {
    return load<Workspace[]>('/workspaces/top/ambassador', { cache })
  }

  getAllWorkspaceForms() {
    return load<WorkspaceForm[]>('/all/workspace/forms')
  }

  findUsersByCriteria(criteria: string, excludedIds?: number[], workspaceId?: number, campaignId?: number) {
    const params = { criteria: withoutAccents(criteria), 'excludedUserIds[]': excludedIds, workspaceId, campaignId }
    return load<UserRef[]>('/users/autocomplete', { params })
  }

  async postWorkspace(workspace: Partial<Workspace>) {
    return (await Http.post<Workspace>('/workspaces', workspace)).data
  }

  async putWorkspace(workspace: Workspace) {
    return (await Http.put<Workspace>(`/workspaces/${workspace.id}`, workspace)).data
  }

  /** The settings that its owner may change. */
  async putWorkspaceByOwner(workspace: Workspace) {
    return (await Http.put<Workspace>(`/workspaces/${workspace.id}/owner`, workspace)).data
  }

  /** A refusal's `content` holds the addresses that were left out. */
  async putWorkspaceRules(rules: WithId & { writers?: string[]; followers?: string[]; admins?: string[] }) {
    return (await Http.put(`/workspaces/${rules.id}/rules`, rules, quiet)).data
  }

  async copyWorkspaceRules(source: Workspace, target: WithId) {
    return (await Http.put(`/workspaces/${source.id}/rules/${target.id}/copy`, source)).data
  }

  async deleteWorkspaceRulesUser(user: WithId) {
    return (await Http.delete(`/workspaces/rules/${user.id}`)).data
  }

  /** Gives a right of one's own or takes it back. The address wants the rule's id, not the workspace's. */
  async toggleUserWorkspaceRule(ruleId: number, type: WorkspaceRuleToggle) {
    return (await Http.put(`/workspaces/${ruleId}/rule/user`, { type })).data
  }

  async postWorkspaceUserSubscription(workspace: WithId, user: WithId) {
    return (await Http.post(`/workspaces/${workspace.id}/users/${user.id}/subscriptions`)).data
  }

  async deleteWorkspaceUserSubscription(workspace: WithId, user: WithId) {
    return (await Http.delete(`/workspaces/${workspace.id}/users/${user.id}/subscription`)).data
  }

  async toggleSilentMode(workspace: WithId, user: WithId) {
    return (await Http.put(`/workspaces/${workspace.id}/silents/${user.id}/mode`)).data
  }

  /** The reader has seen its new posts. */
  async putWorkspaceUser(id: number) {
    return (await Http.put(`/workspaces/${id}/user`, undefined, quiet)).data
  }

  async patchWorkspacesPosition(body: { workspacesData: { workspaceId: number; position: number }[] }) {
    return (await Http.patch('/workspaces/position', body)).data
  }

  async putWorkspacePostStatusesOrder({ id, post_status }: Workspace) {
    return (await Http.put(`/workspaces/${id}/post/statuses/order`, { postStatuses: post_status })).data
  }

  async postCustomForm(workspace: Workspace) {
    return (await Http.post(`/workspaces/${workspace.id}/forms`, workspace)).data
  }

  async linkExistingFormToWorkspace(workspace: WithId, form: WithId) {
    return (await Http.post(`/workspaces/${workspace.id}/forms/${form.id}/tos/workspaces`)).data
  }

  async deleteField(field: WithId) {
    return (await Http.delete(`/fields/${field.id}`)).data
  }

  /** Makes posts of a spreadsheet's rows; a dry run only checks them. */
  async postWorkspaceCustomPosts(workspace: WithId, importForm: object, dryRun = false) {
    const address = `/workspaces/${workspace.id}/customs/posts`
    return (await Http.post<{ total_imported_posts: number }>(address, { importForm, dryRun }, quiet)).data
  }

  async postWorkspaceUpdatePosts(workspace: WithId, updateForm: object, dryRun = false) {
    const body = { updateForm, dryRun, workspaceId: workspace.id }
    return (await Http.post<{ total_updated_posts: number }>('/workspaces/update/posts', body, quiet)).data
  }

  async duplicateWorkspace(id: number) {
    return (await Http.post(`/workspaces/duplicate/${id}`)).data
  }

  async archiveWorkspace(id: number) {
    return (await Http.post(`/workspaces/archive/${id}`)).data
  }

  async deleteWorkspace(id: number) {
    return (await Http.delete(`/workspaces/${id}`)).data
  }

  postIcon(file: File) {
    return uploadImage('/attachments', file)
  }

  downloadWorkspaceData(format: 'xlsx' | 'json') {
    return Config.openUrl(`${Config.apiUrl}/workspaces/download/${format}`)
  }

  /** The address of the list of its people. */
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
