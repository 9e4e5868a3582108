/*
 * Turns each task about people into one request to the server and hands back its promise, on top
 * of the session that it extends. Most methods keep no state; updateUser() queues its changes in
 * lastUpdate, and uploadAvatar() raises the session's picture version. Requests that serve people
 * before they are signed in share one set of options, and several that change a user share
 * another.
 */
import { apiPath, Http, type RequestOptions } from '@/core/http'
import { uploadImage } from '@/core/uploadImage'
import type { Employee, LoginFormRecord, UserRecord, UserRef } from './records'
import { UserSession } from './session'

type Message = { message?: string }
type WithId = Pick<UserRecord, 'id'>

/**
 * NFD splits "é" into "e" and a combining accent, which is then removed: "Éloïse" becomes
 * "Eloise". Letters that don't split, such as "ø", stay.
 */
export const withoutAccents = (text: string) => text.normalize('NFD').replace(/[\u0300-\u036f]/g, '')
const write = { changes: ['user'] } satisfies RequestOptions
const beforeSignIn = { ignoreInterceptor: true }

/** Requests about people: the own account, registration, people search, and the administration of users. */
export class UserAccounts extends UserSession {
  /**
   * The end of the queue of updateUser(). It never rejects, so the next change can simply be
   * chained to it.
   */
  private lastUpdate: Promise<unknown> = Promise.resolve()

  /** Asks the server: the record in this window may be days old. */
  readUser() {
    return Http.get<UserRecord>('/user/information')
  }

  /**
   * Changes these fields of the own record. The server only accepts whole records, so the latest one is read first, and
   * changes wait for each other: otherwise they would undo what another window or screen has stored.
   */
  updateUser(changes: Partial<UserRecord> & { achievement?: UserRecord['user_achievement'] }) {
    // The record is read when the change's turn comes, not when updateUser() is called. Of two
    // calls in a row, the second thus reads what the first has stored; reading earlier would send
    // the old values back.
    const update = async () => {
      const user = await this.readUser()
      // The changes are spread last, so they win over the fields just read.
      return Http.put(apiPath`/users/${user.id}`, { user_modify: { ...user, ...changes } }, write)
    }
    const answer = this.lastUpdate.then(update)
    // A failed change must not block those that wait, so the queue forgets the error. The caller
    // still gets it through the answer.
    this.lastUpdate = answer.catch(() => {})
    return answer
  }

  updatePassword(body: {
    new_password: string
    new_password_confirmation: string
    old_password?: string
    need_old_password?: boolean
  }) {
    return Http.put('/users/change/profile/password', body, write)
  }

  async uploadAvatar(file: File) {
    const answer = await uploadImage('/users/avatar', file, write)
    // Reached only after a successful upload; a refused file or a failed request leaves the
    // version as it was.
    this.pictureVersion++
    return answer
  }

  /**
   * A file whose type doesn't begin with "image/", such as "application/pdf", is rejected by
   * uploadImage() before a request is made.
   */
  uploadOtherUserAvatar(file: File, userId: number) {
    return uploadImage(apiPath`/users/${userId}/avatar`, file, write)
  }

  validateEmployee(token: string) {
    return Http.put('/validate/employee', { token }, beforeSignIn)
  }

  /**
   * The answer may be null, so callers have to check it before they read the employee.
   */
  checkEmployee(user: LoginFormRecord) {
    return Http.post<Employee | null>('/checks/employees', { user }, beforeSignIn)
  }

  registerUser(user: LoginFormRecord) {
    return Http.post('/users/registration', { user }, beforeSignIn)
  }

  /** Asks for a connection link by e-mail; the answer's message is a translation key. */
  reInitPassword(body: { username: string }) {
    return Http.post<Message | null>('/magic/connection/mail', body, beforeSignIn)
  }

  changePassword(body: LoginFormRecord) {
    return Http.post('/users/change/password', body, beforeSignIn)
  }

  resetPassword(body: { new_password: string; new_password_confirmation: string; token: string }) {
    return Http.post('/users/reset/password', body, beforeSignIn)
  }

  askAccountDeletion(user?: UserRecord) {
    return Http.post('/users/ask/delete', { user })
  }

  async report(user_id: number) {
    const data = await Http.post<{ user_reported?: WithId; removed?: number }>('/users/reports', { user_id })
    return data
  }

  sendNotification(notification: object) {
    return Http.post('/users/send/notifications', { notification })
  }

  findUsersByCriteria(criteria: string, excludedIds?: number[], onlyEnabledUsers = true) {
    // The accents are taken off here, unlike in the two searches for employees, which send the
    // words as typed. The brackets belong to the parameter's name.
    const params = { criteria: withoutAccents(criteria), onlyEnabledUsers, 'excludedUserIds[]': excludedIds }
    return Http.get<UserRef[]>('/users/autocomplete', { params })
  }

  findEmployeeByCriteria(criteria: string, availableOnly = true) {
    const params = { criteria, availableOnly }
    return Http.get<Employee[]>('/employees/autocomplete', { params })
  }

  findEmployeeByCriteriaV2(criteria: string, availableOnly = true) {
    const params = { criteria, availableOnly }
    return Http.get<Employee[]>('/employees/autocomplete/v2', { params })
  }

  createUser(user: object) {
    return Http.post('/users', { user })
  }

  /**
   * The type asks for an id alone, but the whole object is sent: the id chooses the address, and
   * whatever else the object holds travels in the body.
   */
  updateUserByAdmin(user: WithId) {
    return Http.put(apiPath`/users/${user.id}/admin`, { user }, write)
  }

  /**
   * Here the user only gives the id; the body holds nothing but the password.
   */
  updateUserPassword(user: WithId, password: string) {
    return Http.put(apiPath`/users/${user.id}/password`, { password })
  }

  deleteUser(user: WithId) {
    return Http.delete(apiPath`/users/${user.id}`)
  }

  anonymizeUser(user: WithId) {
    return Http.put(apiPath`/users/${user.id}/anonymize`)
  }

  enableUser(user: WithId) {
    return Http.put(apiPath`/users/${user.id}/enable`)
  }

  /**
   * The address is that of the user's points; the account itself is removed by deleteUser().
   */
  eraseUser(user: WithId) {
    return Http.put(apiPath`/users/${user.id}/erase/points`)
  }

  /**
   * `dryRun` has no default, so each caller has to decide on it.
   */
  importEmployee(file: object, dryRun: boolean, configId?: number, onlyCreate = false) {
    const body = { file, dryRun, configId, onlyCreate }
    return Http.post<Record<string, number>>('/imports/employees', body)
  }

  /**
   * Here `dryRun` is false unless given, so a caller who wants a trial has to ask for it.
   */
  postUserRewardsImport(attachment: object, dryRun = false) {
    const body = { importUserRewardsAttachment: attachment, dryRun }
    return Http.post<Record<string, number>>('/dashboard/users/rewards/import', body)
  }

  assignRoleHideListUsers(levels: object[], roles: string[], roleToApply: string) {
    return Http.put('/role/hide/list/users', { levels, roles, roleToApply })
  }

  resetRoleHideListUsers(ruleId?: number) {
    return Http.put('/reset/role/hide/list/users', { ruleId })
  }

  /**
   * The answer is a record of totals and not a plain number: callers read `total_users` within an
   * entry.
   */
  countUsersByRoles(role: string) {
    return Http.get<Record<string, { total_users: number }>>(apiPath`/users/${role}/by/role/count`)
  }

  getBlacklistRules() {
    return Http.get<object[]>('/blacklist/rules')
  }

  postSendAssistanceMail(user: WithId) {
    return Http.post(apiPath`/user/${user.id}/assistance/mail`)
  }

  /**
   * The count is part of the path: 5 for the user 12 asks for "/user/12/last/5/connections".
   */
  getLastXConnections(user: WithId, count: number) {
    return Http.get<object[]>(apiPath`/user/${user.id}/last/${count}/connections`)
  }
}
