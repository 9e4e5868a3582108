import { Http } from '@/core/http'
import { changeOnce } from '@/core/user/changeOnce'
import type { Employee, LoginFormRecord } from '@/core/user/records'

const beforeSignIn = { ignoreInterceptor: true, doubles: false }

/** What somebody does who isn't signed in yet: register, and get a new password. */
class RegistrationService {
  /** Whatever has no id says that nobody matches. */
  checkEmployee(user: LoginFormRecord) {
    return Http.post<Employee | null>('/checks/employees', { user }, { ...beforeSignIn, trustsStatus: true })
  }

  registerUser(user: LoginFormRecord) {
    return Http.post('/users/registration', { user }, beforeSignIn)
  }

  validateEmployee(token: string) {
    return Http.put('/validate/employee', { token }, beforeSignIn)
  }

  /** Asks for a connection link by e-mail; the answer's message is a translation key. */
  reInitPassword(body: { username: string }) {
    return Http.post<{ message?: string } | null>('/magic/connection/mail', body, beforeSignIn)
  }

  changePassword(body: LoginFormRecord) {
    return changeOnce([body.email, body.password], Http.post('/users/change/password', body, beforeSignIn))
  }

  resetPassword(body: { new_password: string; new_password_confirmation: string; token: string }) {
    return changeOnce(body.token, Http.post('/users/reset/password', body, beforeSignIn))
  }
}

export const Registration = new RegistrationService()
