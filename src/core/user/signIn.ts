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
      const data = await Http.post<Data>(path, body, { ignoreInterceptor: true, mayRepeat: true })
      User.setIsLoggedIn(true)
      User.resetCache()
      // The session is a cookie: without it, the password was right all the same.
      await User.getUser(true).catch((failure: ErrorBody) => {
        throw failure.status === 401 ? refuseAs('UI_COOKIES_REFUSED') : failure
      })
      return data
    } catch (failure) {
      User.setIsLoggedIn(false)
      throw failure as ErrorBody
    }
  }
}

export const SignIn = new SignInService()
