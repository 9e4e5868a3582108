import { apiPath, Http } from '@/core/http'
import type { Group, GroupConfig, GroupConfigForm } from './records'

/** Groups that the server creates from the values of a dimension. */
class GroupsService {
  getGroupConfigsDetails() {
    return Http.get<GroupConfig[]>('/group/configs/details')
  }

  addGroupConfig(config: GroupConfigForm) {
    return Http.post<GroupConfig>('/group/config', config)
  }

  editGroupConfig(config: GroupConfigForm & Pick<GroupConfig, 'id'>) {
    return Http.put<GroupConfig>(apiPath`/group/config/${config.id}`, config)
  }

  deleteGroupConfig({ id }: Pick<GroupConfig, 'id'>) {
    return Http.delete(apiPath`/group/config/${id}`)
  }

  getGroupsByGroupConfig({ id }: Pick<GroupConfig, 'id'>) {
    return Http.get<Group[]>(apiPath`/groups/${id}`)
  }

  getUsersByGroup({ id }: Pick<Group, 'id'>) {
    return Http.get<{ id: number; username: string }[]>(apiPath`/group/users/${id}`)
  }
}

export const Groups = new GroupsService()
