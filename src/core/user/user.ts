import { reactive } from 'vue'
import { clearCaches, getCache } from '@/core/cache'
import { Connection } from '@/core/sending/connection'
import { apiPath, Http, type RequestOptions } from '@/core/http'
import { closed } from '@/core/sending/outcomes'
import { readAnew } from '@/core/sending/readAnew'
import { RoleStore } from '@/core/roles'
import { Sockets } from '@/core/sockets'
import { dropAnswers } from '@/core/start/answersAhead'
import { forgetNoted, keepOwnFor, LastingStore, OwnStore } from '@/core/storage'
import { mustBeFresh, sendFresh } from '@/core/sending/writes'
import { UserPermissions } from './permissions'
import { setPerson, tellPersonChange, watchPerson } from './person'
import { userShape, type UserRecord } from './records'

const superCampaignRoles = [
  'ROLE_SUPER_RS',
  'ROLE_SUPER_SURVEY',
  'ROLE_SUPER_PRODUCT',
  'ROLE_SUPER_RECRUITING',
  'ROLE_SUPER_MISSION',
]

/** A super campaign manager has chosen to see only their own. */
const ownCampaigns = 'ownCampaigns'

/** Servers let keys run out like sessions, some within minutes. To ask for another one also renews the session. */
const keyLifetime = 60_000

const write = { changes: ['user'] } satisfies RequestOptions

export const withToken = (address: string, token?: string | null) =>
  token ? `${address}?token=${encodeURIComponent(token)}` : address

/** The signed-in person: their record, their rights, and the requests about their own account. */
class UserService extends UserPermissions {
  isLoggedInState = false
  /** The username of the person whom an administrator assists. */
  switch: string | null = null
  /** A super campaign manager sees every campaign, not only their own. */
  QVViewAll = false
  /** Increases whenever another person is signed in or assisted, so that answers for the one before can be dropped. */
  generation = 0
  private token: Promise<{ token: string | null }> | null = null
  private tokenAskedAt = 0
  private lastUpdate: Promise<unknown> = Promise.resolve()
  /** How often one has begun or ended: odd while it is on its way. */
  private updates = 0
  private cache = getCache('user')

  isLoggedIn() {
    return this.isLoggedInState
  }

  isStillHere() {
    const userId = LastingStore.get('userId')
    return !this.user || !userId || Number(userId) === Number(this.user.id)
  }

  setIsLoggedIn(value = false) {
    LastingStore.set('isSignedIn', value)
    if (value === this.isLoggedInState) return
    this.isLoggedInState = value
    this.beginAnew()
  }

  /**
   * Returns the same object until the cache is emptied, so that screens may change it in place. During assistance the
   * server answers for the assisted person, and the administrator's record stays. An answer from before one's own latest
   * change would take it back.
   */
  async getUser(ignoreInterceptor = false, token: string | null = null, useCache = true): Promise<UserRecord> {
    const isSame = watchPerson()
    const whose = this.isSwitched() ? 'switchedUser' : 'user'
    const { updates } = this
    const options = { ignoreInterceptor, cache: useCache && this.cache, reads: userShape }
    const { data, isCached } = await Http.getAnswer(withToken('/user/information', token), options)
    if (!isSame()) return data
    if (updates % 2 || updates !== this.updates) {
      if (Connection.isCut) return this[whose] ?? data // that change waits for the line
      await this.lastUpdate
      return this.getUser(ignoreInterceptor, token, useCache)
    }
    if (!isCached || this[whose]?.id !== data.id) this[whose] = data
    if (!isCached && this.user) {
      if (Number(LastingStore.get('userId')) !== Number(this.user.id)) forgetNoted() // of somebody else
      LastingStore.set('userId', this.user.id)
      keepOwnFor(this.user.id)
    }
    // From the answer: the role store may still hold those of another person.
    if (superCampaignRoles.some((name) => data.roles.includes(name))) this.QVViewAll = !OwnStore.get(ownCampaigns)
    return this[whose]!
  }

  /** The choice lasts until another person signs in. */
  setQVViewAll(showsAll: boolean) {
    this.QVViewAll = showsAll
    OwnStore.set(ownCampaigns, !showsAll)
  }

  getSwitchedUser(ignoreInterceptor = false) {
    return this.getUser(ignoreInterceptor)
  }

  resetCache() {
    this.cache.removeAll()
  }

  /** The key that opens the server's files. */
  getToken(): Promise<{ token: string | null }> {
    if (!this.hasToken()) {
      const request = Http.get<{ token: string }>('/user/token')
      request.catch(() => this.token === request && this.resetToken())
      this.takeToken(request)
    }
    return this.token!
  }

  hasToken() {
    return Boolean(this.token) && Date.now() - this.tokenAskedAt <= keyLifetime
  }

  takeToken(token: { token: string } | Promise<{ token: string }>) {
    this.tokenAskedAt = Date.now()
    this.token = Promise.resolve(token)
  }

  resetToken() {
    this.token = null
  }

  /** An administrator acts as somebody else until `exitSwitchUser`. */
  switchUser(user: Pick<UserRecord, 'username'>) {
    this.changePerson(user.username)
  }

  exitSwitchUser() {
    this.changePerson(null)
  }

  isSwitched() {
    return Boolean(this.switch)
  }

  /** Asks the server: the record in this window may be days old. */
  readUser() {
    return Http.get('/user/information', { reads: userShape })
  }

  /**
   * Changes these fields of the own record. The server only accepts whole records, so the latest one is read first, and
   * changes wait for each other: otherwise they would undo what another window or screen has stored. What the client
   * notes by itself `mayRepeat`: nobody is told that it hasn't left.
   */
  updateUser(
    changes: Partial<UserRecord> & { achievement?: UserRecord['user_achievement'] },
    { mayRepeat }: Pick<RequestOptions, 'mayRepeat'> = {},
  ) {
    const isSame = watchPerson()
    const update = async () => {
      await Connection.untilAnswered()
      if (!isSame()) throw closed // the changes before took their time
      this.updates++
      try {
        const user = await this.readUser()
        const body = { user_modify: { ...user, ...changes } }
        return await sendFresh(() => Http.put(apiPath`/users/${user.id}`, body, { ...write, mayRepeat }))
      } finally {
        this.updates++
      }
    }
    // These changes may have been joined themselves: then their sender reads anew.
    const send = mustBeFresh() ? update : () => readAnew(update)
    const answer = this.lastUpdate.then(send)
    this.lastUpdate = answer.catch(() => {})
    return answer
  }

  /** Removes everything that the client knows of the person. */
  forget() {
    this.resetToken()
    this.user = null
    this.switch = null
    this.switchedUser = null
    this.QVViewAll = false
    RoleStore.replace([])
    dropAnswers()
    forgetNoted()
    // Whoever signs out takes their id away, here or in another window; a session that ends leaves it.
    if (!LastingStore.get('userId')) keepOwnFor(null)
    this.setIsLoggedIn(false)
  }

  private changePerson(username: string | null) {
    this.switch = username
    this.switchedUser = null
    this.resetToken()
    this.QVViewAll = false
    keepOwnFor(null)
    dropAnswers()
    this.beginAnew()
    Sockets.destroy() // the next boot connects again, as the new person
  }

  /** Nothing that was loaded or kept until now holds for whoever comes next. */
  private beginAnew() {
    this.generation++
    clearCaches()
    tellPersonChange()
  }
}

export const User = reactive(new UserService()) as UserService
setPerson(User)
