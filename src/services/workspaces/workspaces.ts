import { count, list, person, shape } from '@/core/answerShapes'
import { getCache } from '@/core/cache'
import { Config } from '@/core/config/config'
import { apiPath, Http, type RequestOptions } from '@/core/http'
import { forgePictureUrl } from '@/core/namedPictures'
import { withoutAccents } from '@/core/accents'
import type { UserRef, WorkspaceRule } from '@/core/user/records'
import { User } from '@/core/user/user'
import { orStored, setSwitch } from '@/services/actions'
import { folderShape, type Folder } from './folders/records'
import { presetForm } from '@/services/posts/form'
import { workspaceShape, type Workspace, type WorkspaceRuleToggle } from './records'

type WithId = { id: number }

const cache = getCache('workspaces')

/** Options of a request that changes workspaces, of one that changes who may do what in them, and of one's own choices. */
export const write = { changes: ['workspaces', 'tree', 'posts'] } satisfies RequestOptions
export const allow = { changes: [...write.changes, 'feeds', 'user', 'rights'] } satisfies RequestOptions
const follow = { changes: ['user'] } satisfies RequestOptions

const switched = ['is_readable', 'is_writable', 'is_half_readable'] as const
const findOwnRule = async (isMeant: (rule: WorkspaceRule) => boolean) =>
  (await User.readUser()).workspaces_rules?.find(isMeant)

/** Workspaces as people see them, and one's own choices. */
class WorkspacesService {
  /**
   * Everything about one workspace, with its form ready to be filled in. With `mayBeKnown`, an answer of the last
   * minutes can be used.
   */
  async getWorkspaceInfos(id: number, mayBeKnown = false) {
    const workspace = await Http.get(apiPath`/workspaces/${id}/infos`, {
      cache: mayBeKnown && cache,
      reads: workspaceShape,
    })
    presetForm(workspace.workspace_form)
    return workspace
  }

  async getWorkspaceFolders(id: number): Promise<Workspace> {
    const { workspace, folders } = await Http.get<{ workspace: Workspace; folders: Folder[] }>(
      apiPath`/workspaces/${id}/folders`,
      { reads: shape({ workspace: workspaceShape, folders: list(folderShape) }) },
    )
    return { ...workspace, folders }
  }

  /** How many different people the workspaces reach together. `workspaces` is a JSON list of ids. */
  getWorkspacesDistinctContributorsCount(params: { workspaces: string }) {
    return Http.get('/workspaces/distinct/contributors/count', { params, reads: count })
  }

  findUsersByCriteria(criteria: string, excludedIds?: number[], workspaceId?: number, campaignId?: number) {
    const params = { criteria: withoutAccents(criteria), 'excludedUserIds[]': excludedIds, workspaceId, campaignId }
    return Http.get<UserRef[]>('/users/autocomplete', { params, isTyped: true, reads: list(person) })
  }

  /** Switches one of the person's own rights on or off. `ruleId` is the id of the rule, not of the workspace. */
  toggleUserWorkspaceRule(ruleId: number, type: WorkspaceRuleToggle, isOn: boolean) {
    const read = () => findOwnRule(({ id }) => Number(id) === Number(ruleId))
    return setSwitch(isOn, read, switched[type], () =>
      Http.put(apiPath`/workspaces/${ruleId}/rule/user`, { type }, allow),
    )
  }

  /** Whether the person is told of its new posts. */
  setFollowed({ id }: WithId, user: WithId, isFollowed: boolean) {
    const answer = isFollowed
      ? Http.post(apiPath`/workspaces/${id}/users/${user.id}/subscriptions`, undefined, { ...follow, doubles: false })
      : Http.delete(apiPath`/workspaces/${id}/users/${user.id}/subscription`, follow)
    return orStored(answer, async () => Boolean((await this.getWorkspaceInfos(id)).user_is_subscribed) === isFollowed)
  }

  toggleSilentMode(workspace: WithId, user: WithId, isSilenced: boolean) {
    const read = () => findOwnRule((rule) => Number(rule.workspace_id) === Number(workspace.id))
    return setSwitch(isSilenced, read, 'is_half_readable', () =>
      Http.put(apiPath`/workspaces/${workspace.id}/silents/${user.id}/mode`, undefined, allow),
    )
  }

  /** Marks the workspace's new posts as read. */
  putWorkspaceUser(id: number) {
    return Http.put(apiPath`/workspaces/${id}/user`, undefined, { changes: ['posts', 'user'], mayRepeat: true })
  }

  /** The address of a file with the people of a workspace. */
  downloadWorkspaceUsers(id: number) {
    return `${Config.apiUrl}/workspaces/users/download/${id}`
  }

  forgeIconUrl(iconName?: string) {
    return forgePictureUrl('workspace/icon', iconName)
  }
}

export const Workspaces = new WorkspacesService()
