import { clearCaches, getCache } from '@/core/cache'
import { Config } from '@/core/config/config'
import { Phone } from '@/core/device/phone'
import { Broadcast } from '@/core/dispatcher'
import { apiPath, Http, type ErrorBody } from '@/core/http'
import { Alert } from '@/core/alert/alert'
import { Connection } from '@/core/connection'
import { addLists } from '@/core/records'
import { RoleStore } from '@/core/roles'
import { Sockets } from '@/core/sockets'
import { dropAnswers } from '@/core/start/answersAhead'
import { LastingStore, LocalStore, TabStore } from '@/core/storage'
import { t, Translate } from '@/core/translations/translate'
import { UserPermissions } from './permissions'
import type { UserRecord } from './records'

const superCampaignRoles = [
  'ROLE_SUPER_RS',
  'ROLE_SUPER_SURVEY',
  'ROLE_SUPER_PRODUCT',
  'ROLE_SUPER_RECRUITING',
  'ROLE_SUPER_MISSION',
]

/** Of this tab: a super campaign manager has chosen to see only their own. */
const ownCampaigns = 'ownCampaigns'

const withToken = (address: string, token?: string | null) =>
  token ? `${address}?token=${encodeURIComponent(token)}` : address

/** Who is signed in. The session itself is a cookie of the server. */
export class UserSession extends UserPermissions {
  isLoggedInState = false
  /** The username of the person whom an administrator assists. */
  switch: string | null = null
  /** A super campaign manager sees every campaign, not only their own. */
  QVViewAll = false
  /** Increases whenever another person is signed in or assisted, so that answers for the one before can be dropped. */
  generation = 0
  private token: Promise<{ token: string | null }> | null = null
  private startFailure: Promise<never> | null = null
  private personListeners: (() => void)[] = []
  protected cache = getCache('user')

  isLoggedIn() {
    return this.isLoggedInState
  }

  setIsLoggedIn(value = false) {
    if (value !== this.isLoggedInState) this.generation++
    this.isLoggedInState = value
    LastingStore.set('isSignedIn', value)
  }

  /**
   * Returns the same object until the cache is emptied, so that screens may change it in place. During assistance the
   * server answers for the assisted person, and the administrator's record stays.
   */
  async getUser(ignoreInterceptor = false, token: string | null = null, useCache = true): Promise<UserRecord> {
    const { generation } = this
    const whose = this.isSwitched() ? 'switchedUser' : 'user'
    const options = { ignoreInterceptor, cache: useCache && this.cache }
    const { data, isCached } = await Http.getAnswer<UserRecord>(withToken('/user/information', token), options)
    if (!data?.id) throw { status: 0, data: null } satisfies ErrorBody
    addLists(data, 'roles', 'notificationsData', 'unread_comments')
    if (generation !== this.generation) return data
    if (!isCached || this[whose]?.id !== data.id) this[whose] = data
    if (!isCached && this.user) LastingStore.set('userId', this.user.id)
    // From the answer: the role store may still hold those of another person.
    const roles = [...data.roles, ...(this.user?.roles ?? [])]
    if (superCampaignRoles.some((name) => roles.includes(name))) this.QVViewAll = !TabStore.get(ownCampaigns)
    return this[whose]!
  }

  /** The choice lasts until another person signs in. */
  setQVViewAll(showsAll: boolean) {
    this.QVViewAll = showsAll
    TabStore.set(ownCampaigns, !showsAll)
  }

  getSwitchedUser(ignoreInterceptor = false) {
    return this.getUser(ignoreInterceptor)
  }

  resetCache() {
    this.cache.removeAll()
  }

  login(username: string, password: string) {
    const path = `/${Config.login_url || 'login_check'}`
    return this.signIn(path, { _username: username, _password: password })
  }

  loginWithSSOToken(
    access_token?: string | null,
    code?: string | null,
    clientId?: string | null,
    redirectUri?: string | null,
    state?: string,
  ) {
    return this.signIn<{ token?: string }>('/login/sso/token', { access_token, code, clientId, redirectUri, state })
  }

  async loginWithUserToken(token: string) {
    try {
      await this.getUser(true, token, false)
      this.setIsLoggedIn(true)
    } catch {
      this.setIsLoggedIn(false)
      throw undefined
    }
  }

  /** Succeeds only if the session is valid. */
  async saveLoginHistory(ignoreInterceptor = false, token: string | null = null) {
    const address = withToken('/users/login/history', token)
    return Http.post(address, await this.describeClient(), { ignoreInterceptor })
  }

  async refreshToken(ignoreInterceptor = false, refreshToken: string | null = null) {
    try {
      const data = await Http.post('/token/refresh', { refresh_token: refreshToken }, { ignoreInterceptor })
      this.setIsLoggedIn(true)
      return data
    } catch (failure) {
      this.setIsLoggedIn(false)
      throw failure
    }
  }

  async refreshTokenOrCheckConnectivity(failure: { status?: number; refreshToken?: string | null }) {
    if (failure.status !== 401) return this.checkConnectivity(failure)
    await this.refreshToken(true, failure.refreshToken)
    return this.saveLoginHistory(false)
  }

  /**
   * Rejects if nobody is signed in. Any other failure is shown and the page starts again, so the promise never settles.
   */
  async checkConnectivity({ status }: { status?: number } = {}): Promise<never> {
    if (status === 401 || status === 418) throw { status }
    this.startFailure ??= this.tellStartFailure()
    return this.startFailure
  }

  async logout() {
    await Http.post('/user/logout', undefined)
    LastingStore.remove('userId')
    await Phone.flushCookies().catch(() => {})
    await this.softLogout()
  }

  /** Removes everything that the client knows of the person, without asking the server. */
  async softLogout() {
    this.setIsLoggedIn(false)
    this.resetToken()
    this.deleteAllCookies()
    this.user = null
    this.switch = null
    this.switchedUser = null
    RoleStore.replace([])
    LocalStore.remove('navbar')
    LocalStore.remove('homepage')
    this.forgetPerson()
    await Sockets.destroy()
  }

  deleteAllCookies() {
    for (const cookie of document.cookie.split(';')) {
      const name = cookie.split('=')[0].trim()
      for (const path of ['', ';path=/'])
        if (name) document.cookie = `${name}=;expires=Thu, 01 Jan 1970 00:00:00 GMT${path}`
    }
    Phone.clearCookies(Config.serverUrl).catch(() => {})
  }

  /** The key that opens the server's files; loaded once for each sign-in. */
  getToken(): Promise<{ token: string | null }> {
    if (!this.token) {
      const request = Http.get<{ token: string }>('/user/token')
      request.catch(() => this.token === request && this.resetToken())
      this.token = request
    }
    return this.token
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

  /**
   * For services that cache what one person may see: called when the person changes. Returns the function that stops
   * it.
   */
  onPersonChange(forget: () => void) {
    this.personListeners.push(forget)
    return () => {
      this.personListeners = this.personListeners.filter((listener) => listener !== forget)
    }
  }

  setSSOState(value: string) {
    LastingStore.set('sso_state', value)
  }

  getSSOState() {
    return LastingStore.get<string>('sso_state')
  }

  removeSSOState() {
    LastingStore.remove('sso_state')
  }

  async registerDevice(token: string | null, player: string | null, wonderpush = false) {
    const details = Config.isPhoneShell && token && player ? await Phone.getDetails() : null
    const device = { token, player, wonderpush, ...(details ?? { uuid: player, platform: 'web' }) }
    await Http.put('/user/devices', { device })
  }

  removeUserDevice(user: Pick<UserRecord, 'id' | 'playerId'>) {
    return Http.delete(apiPath`/users/${user.id}/devices/${user.playerId}`)
  }

  private async signIn<Data>(path: string, body: object): Promise<Data> {
    try {
      const data = await Http.post<Data>(path, body, { ignoreInterceptor: true })
      this.setIsLoggedIn(true)
      this.resetCache()
      await this.getUser(true)
      return data
    } catch (failure) {
      this.setIsLoggedIn(false)
      throw failure as ErrorBody
    }
  }

  private async describeClient() {
    if (!Config.isPhoneShell) return { is_mobile: false }
    const { version } = await Phone.getApplication()
    const { platform } = await Phone.getDevice()
    return { is_mobile: true, application_version: version, mobile_os: platform }
  }

  private async tellStartFailure(): Promise<never> {
    await Translate.ready
    const isClosed = Alert.showConfirm({
      title: t('BOOTSTRAP_FAILED_TITLE'),
      text: t('BOOTSTRAP_FAILED_TEXT'),
      cancelButtonLabel: t('BOOTSTRAP_FAILED_ACTION'),
    })
    const isBack = new Promise((resolve) => Broadcast.addListener('connection:back', resolve))
    Connection.check()
    await Promise.race([isClosed.catch(() => {}), isBack])
    location.reload()
    return new Promise(() => {})
  }

  private changePerson(username: string | null) {
    this.switch = username
    this.switchedUser = null
    this.generation++
    this.resetToken()
    this.forgetPerson()
    Sockets.destroy() // the next boot connects again, as the new person
  }

  private forgetPerson() {
    this.QVViewAll = false
    TabStore.remove(ownCampaigns)
    dropAnswers()
    clearCaches()
    for (const forget of this.personListeners) forget()
  }
}
