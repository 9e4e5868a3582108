import { Config } from '@/core/config/config'
import { Http, type ErrorBody } from '@/core/http'
import { refuseAs } from '@/core/refusals'
import { LastingStore } from '@/core/storage'
import { User } from './user'

/** What the sign-in page asks of the server. `Session` keeps the session from then on. */
class SignInService {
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

  setSSOState(value: string) {
    LastingStore.set('sso_state', value)
  }

  getSSOState() {
    return LastingStore.get<string>('sso_state')
  }

  removeSSOState() {
    LastingStore.remove('sso_state')
  }

  private async signIn<Data>(path: string, body: object): Promise<Data> {
    try {
      const options = { ignoreInterceptor: true, mayRepeat: true, isProven: true } as const
      const data = await Http.post<Data | undefined>(path, body, options)
      User.setIsLoggedIn(true)
      User.resetCache()
      // The session is a cookie: without it, the password was right all the same. A server that leads to a page does so
      // after a wrong one, too.
      await User.getUser(true).catch((failure: ErrorBody) => {
        throw failure.status === 401 && data !== undefined ? refuseAs('UI_COOKIES_REFUSED') : failure
      })
      return data ?? ({} as Data)
    } catch (failure) {
      User.setIsLoggedIn(false)
      throw failure as ErrorBody
    }
  }
}

export const SignIn = new SignInService()
