/*
 * Manages the configurations from which groups arise, and reads the groups and their users. The
 * way down goes from a configuration's id to its groups, then from a group's id to its users.
 */
import { id, list, shape, text } from '@/core/answerShapes'
import { apiPath, Http } from '@/core/http'
import { groupConfigShape, groupShape, type Group, type GroupConfig, type GroupConfigForm } from './records'

/** Groups that the server creates from the values of a dimension. */
class GroupsService {
  getGroupConfigsDetails() {
    return Http.get('/group/configs/details', { reads: list(groupConfigShape) })
  }

  addGroupConfig(config: GroupConfigForm) {
    return Http.post<GroupConfig>('/group/config', config, { doubles: true })
  }

  /**
   * The id goes into the path and, as the form is sent whole, into the body too.
   */
  editGroupConfig(config: GroupConfigForm & Pick<GroupConfig, 'id'>) {
    return Http.put<GroupConfig>(apiPath`/group/config/${config.id}`, config)
  }

  deleteGroupConfig({ id }: Pick<GroupConfig, 'id'>, seen?: string) {
    return Http.delete(apiPath`/group/config/${id}`, { seen })
  }

  /**
   * Takes the id of a configuration, whereas `getUsersByGroup` takes that of a group. Both accept
   * any object with an id, so the compiler won't notice a mix-up.
   */
  getGroupsByGroupConfig({ id }: Pick<GroupConfig, 'id'>) {
    return Http.get(apiPath`/groups/${id}`, { reads: list(groupShape) })
  }

  getUsersByGroup(group: Pick<Group, 'id'>) {
    return Http.get<{ id: number; username: string }[]>(apiPath`/group/users/${group.id}`, {
      reads: list(shape({ id, username: text })),
    })
  }
}

export const Groups = new GroupsService()
