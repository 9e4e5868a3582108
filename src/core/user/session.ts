import { Alert } from '@/core/alert/alert'
import { Config } from '@/core/config/config'
import { Connection } from '@/core/sending/connection'
import { Phone } from '@/core/device/phone'
import { Broadcast } from '@/core/dispatcher'
import { Http, type ErrorBody } from '@/core/http'
import { wait } from '@/core/later'
import { isUnheard } from '@/core/sending/outcomes'
import { loadPart } from '@/core/parts'
import { Sockets } from '@/core/sockets'
import { TabStore } from '@/core/storage'
import { t, Translate } from '@/core/translations/translate'
import { askForRenewal } from './renewal'
import { User, withToken } from './user'

/** Of this tab, within ten minutes: another start won't help sooner. */
const failedStarts = 'failedStarts'

/** Neither a start nor an end waits for the line to come back. */
const mayRepeat = true

/** Signs in and out. The session itself is a cookie of the server. */
class SessionService {
  private startFailure: Promise<never> | null = null

  async loginWithUserToken(token: string) {
    try {
      await User.getUser(true, token, false)
      User.setIsLoggedIn(true)
    } catch {
      User.setIsLoggedIn(false)
      throw undefined
    }
  }

  /** Succeeds only if the session is valid. */
  async saveLoginHistory(ignoreInterceptor = false, token: string | null = null) {
    const address = withToken('/users/login/history', token)
    return Http.post(address, await this.describeClient(), { ignoreInterceptor, trustsStatus: true, mayRepeat })
  }

  /** After a refusal: one renewal, and whatever the server says to that, the same question shows who is signed in. */
  async refreshTokenOrCheckConnectivity({ status, refreshToken }: { status?: number; refreshToken?: string | null }) {
    const stop = (failure: ErrorBody) => this.checkConnectivity(failure)
    if (status !== 401) return this.checkConnectivity({ status })
    await askForRenewal(Http, refreshToken).catch((failure: ErrorBody) => isUnheard(failure) && stop(failure))
    return this.saveLoginHistory(true).catch(stop)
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
    const { endSession } = await loadPart(() => import('./endSession'))
    await endSession()
    await this.softLogout()
  }

  /** Removes everything that the client knows of the person, without asking the server. */
  async softLogout() {
    User.forget()
    this.deleteAllCookies()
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

  private async describeClient() {
    if (!Config.isPhoneShell) return { is_mobile: false }
    const { version } = await Phone.getApplication()
    const { platform } = await Phone.getDevice()
    return { is_mobile: true, application_version: version, mobile_os: platform }
  }

  /**
   * A server that is there, but can't serve yet. All windows wait for it: each asks at a moment of its own, and later after
   * each start that has failed.
   */
  private async awaitService(failures: number) {
    const isBusy = ({ status }: ErrorBody) => !status || status >= 500
    for (let pause = 2000 * 2 ** failures; ; pause *= 2) {
      pause = Math.min(pause, 30_000)
      await wait(pause * (1 + Math.random()))
      // What a start asks first: after any other answer, it would fail again.
      const answers = [this.saveLoginHistory(true), Http.get('/configs', { ignoreInterceptor: true })]
      if (!(await Promise.all(answers).then(() => false, isBusy))) return
    }
  }

  private async tellStartFailure(): Promise<never> {
    await Translate.ready
    const isClosed = Alert.showConfirm({
      title: t('BOOTSTRAP_FAILED_TITLE'),
      text: t('BOOTSTRAP_FAILED_TEXT'),
      cancelButtonLabel: t('BOOTSTRAP_FAILED_ACTION'),
    })
    const isBack = new Promise((resolve) => Broadcast.addListener('connection:back', resolve))
    const earlier = (TabStore.get<number[]>(failedStarts) ?? []).filter((at) => at > Date.now() - 600_000)
    const isServed = Connection.check().then((isCut) => (isCut ? isBack : this.awaitService(earlier.length)))
    await Promise.race([isClosed.catch(() => {}), isServed])
    TabStore.set(failedStarts, [...earlier, Date.now()])
    location.reload()
    return new Promise(() => {})
  }
}

export const Session = new SessionService()
