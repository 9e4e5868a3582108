/*
 * Sends what administrators do to other people's accounts, one request per method, and returns the
 * answer without keeping any state. The id goes into the address through `apiPath`. The POST
 * requests also set `doubles`, since sending one twice could create, reward or mail twice.
 */
import { list, shape } from '@/core/answerShapes'
import { apiPath, Http, type RequestOptions } from '@/core/http'
import { uploadImage } from '@/core/uploadImage'
import type { UserRecord } from '@/core/user/records'

type WithId = Pick<UserRecord, 'id'>
const write = { changes: ['user'] } satisfies RequestOptions

/** What administrators do to the accounts of others. */
class AccountsService {
  createUser(user: object) {
    return Http.post('/users', { user }, { doubles: true })
  }

  updateUserByAdmin(user: WithId) {
    return Http.put(apiPath`/users/${user.id}/admin`, { user }, write)
  }

  uploadOtherUserAvatar(file: File, userId: number) {
    return uploadImage(apiPath`/users/${userId}/avatar`, file, write)
  }

  /**
   * Only the id is taken from `user`; the new password travels alone in the body.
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
   * Concerns the person's points, as the address says; the account itself is removed by
   * `deleteUser`.
   */
  eraseUser(user: WithId) {
    return Http.put(apiPath`/users/${user.id}/erase/points`)
  }

  /**
   * Without a second argument this is a real import, so a trial run has to pass `dryRun` as true.
   */
  postUserRewardsImport(attachment: object, dryRun = false) {
    const body = { importUserRewardsAttachment: attachment, dryRun }
    return Http.post<Record<string, number>>('/dashboard/users/rewards/import', body, { doubles: 'UI_MAY_BE_REWARDED' })
  }

  postSendAssistanceMail(user: WithId) {
    return Http.post(apiPath`/user/${user.id}/assistance/mail`, undefined, { doubles: true })
  }

  getLastXConnections(user: WithId, count: number) {
    return Http.get(apiPath`/user/${user.id}/last/${count}/connections`, { reads: list(shape<object>({})) })
  }
}

export const Accounts = new AccountsService()
