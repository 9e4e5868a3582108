import { Http } from '@/core/http'
import { uploadImage } from '@/core/uploadImage'
import type { Employee, LoginFormRecord, UserRecord, UserRef } from './records'
import { UserSession } from './session'

type Message = { message?: string }
type WithId = Pick<UserRecord, 'id'>

export const withoutAccents = (text: string) => text.normalize('NFD').replace(/[\u0300-\u036f]/g, '')
// These calls tell their own failures: each form has its words for them.
const options = { tellsFailure: true }
const beforeSignIn = { ignoreInterceptor: true }

/** One request each: the own account, registration, people search, and the administration of users. */
export class UserAccounts extends UserSession {
  async updateUser(user: UserRecord) {
    const answer = await Http.put(`/users/${user.id}`, { user_modify: user }, options)
    this.resetCache()
    return answer
  }

  async updatePassword(body: {
    new_password: string
    new_password_confirmation: string
    old_password?: string
    need_old_password?: boolean
  }) {
    const answer = await Http.put('/users/change/profile/password', body, options)
    this.resetCache()
    return answer
  }

  uploadAvatar(file: File) {
    return this.sendAvatar('/users/avatar', file)
  }

  uploadOtherUserAvatar(file: File, userId: number) {
    return this.sendAvatar(`/users/${userId}/avatar`, file)
  }

  validateEmployee(token: string) {
    return Http.put('/validate/employee', { token }, beforeSignIn)
  }

  async checkEmployee(user: LoginFormRecord) {
    return (await Http.post<Employee | null>('/checks/employees', { user }, beforeSignIn)).data
  }

  async registerUser(user: LoginFormRecord) {
    return (await Http.post('/users/registration', { user }, beforeSignIn)).data
  }

  /** Asks for a connection link by e-mail; the answer's message is a translation key. */
  async reInitPassword(body: { username: string }) {
    return (await Http.post<Message>('/magic/connection/mail', body, beforeSignIn)).data
  }

  async changePassword(body: LoginFormRecord) {
    return (await Http.post('/users/change/password', body, beforeSignIn)).data
  }

  async resetPassword(body: { new_password: string; new_password_confirmation: string; token: string }) {
    return (await Http.post('/users/reset/password', body, beforeSignIn)).data
  }

  async askAccountDeletion(user?: UserRecord) {
    return (await Http.post('/users/ask/delete', { user }, options)).data
  }

  async report(user_id: number) {
    const { data } = await Http.post<{ user_reported?: WithId; removed?: number }>(
      '/users/reports',
      { user_id },
      options,
    )
    return data
  }

  async sendNotification(notification: object) {
    return (await Http.post('/users/send/notifications', { notification }, options)).data
  }

  async findUsersByCriteria(criteria: string, excludedIds?: number[], onlyEnabledUsers = true) {
    const params = { criteria: withoutAccents(criteria), onlyEnabledUsers, 'excludedUserIds[]': excludedIds }
    return (await Http.get<UserRef[]>('/users/autocomplete', { params, ...options })).data
  }

  async findEmployeeByCriteria(criteria: string, availableOnly = true) {
    const params = { criteria, availableOnly }
    return (await Http.get<Employee[]>('/employees/autocomplete', { params, ...options })).data
  }

  async findEmployeeByCriteriaV2(criteria: string, availableOnly = true) {
    const params = { criteria, availableOnly }
    return (await Http.get<Employee[]>('/employees/autocomplete/v2', { params, ...options })).data
  }

  async createUser(user: object) {
    return (await Http.post('/users', { user }, options)).data
  }

  async updateUserByAdmin(user: WithId) {
    return (await Http.put(`/users/${user.id}/admin`, { user }, options)).data
  }

  async updateUserPassword(user: WithId, password: string) {
    return (await Http.put(`/users/${user.id}/password`, { password }, options)).data
  }

  async deleteUser(user: WithId) {
    return (await Http.delete(`/users/${user.id}`, options)).data
  }

  async anonymizeUser(user: WithId) {
    return (await Http.put(`/users/${user.id}/anonymize`, undefined, options)).data
  }

  async enableUser(user: WithId) {
    return (await Http.put(`/users/${user.id}/enable`, undefined, options)).data
  }

  async eraseUser(user: WithId) {
    return (await Http.put(`/users/${user.id}/erase/points`, undefined, options)).data
  }

  async importEmployee(file: object, dryRun: boolean, configId: number, onlyCreate = false) {
    const body = { file, dryRun, configId, onlyCreate }
    return (await Http.post<Record<string, number>>('/imports/employees', body, options)).data
  }

  async postUserRewardsImport(attachment: object, dryRun = false) {
    const body = { importUserRewardsAttachment: attachment, dryRun }
    return (await Http.post<Record<string, number>>('/dashboard/users/rewards/import', body, options)).data
  }

  async assignRoleHideListUsers(levels: object[], roles: string[], roleToApply: string) {
    return (await Http.put('/role/hide/list/users', { levels, roles, roleToApply }, options)).data
  }

  async resetRoleHideListUsers(ruleId?: number) {
    return (await Http.put('/reset/role/hide/list/users', { ruleId }, options)).data
  }

  async countUsersByRoles(role: string) {
    return (await Http.get<Record<string, { total_users: number }>>(`/users/${role}/by/role/count`, options)).data
  }

  async getBlacklistRules() {
    return (await Http.get<object[]>('/blacklist/rules', options)).data
  }

  async postSendAssistanceMail(user: WithId) {
    return (await Http.post(`/user/${user.id}/assistance/mail`, undefined, options)).data
  }

  async getLastXConnections(user: WithId, count: number) {
    return (await Http.get<object[]>(`/user/${user.id}/last/${count}/connections`, options)).data
  }

  private async sendAvatar(address: string, file: File) {
    const answer = await uploadImage(address, file)
    this.resetCache()
    return answer
  }
}
