import { reactive } from 'vue'
import { tell } from '@/core/alert/questions'
import type { Words } from '@/core/alert/records'
import { Config } from '@/core/config/config'
import { createExclusive } from '@/core/exclusive'
import { later } from '@/core/later'
import { RoleStore } from '@/core/roles'
import { LastingStore } from '@/core/storage'
import type { LoginFormRecord } from '@/core/user/records'

/** What is told here of one's attempts. */
export const attempts = ['entrance']

const connectionViews = ['connection', 'reset', 'reset-password', 'change-password']
const registrationViews = ['registration', 'confirmation']

const createForm = (email = ''): LoginFormRecord => ({
  email,
  password: '',
  password_new: '',
  password_check: '',
  email_check: '',
  first_name: '',
  last_name: '',
  registration_number: '',
  registration_number_suffix: '',
  birth_date_day: '',
  birth_date_month: '',
  birth_date_year: '',
})

/** What the views of the sign-in page share: which of them shows, and what the visitor has typed. */
class LoginPageService {
  currentView = 'connection'
  connectionType = 'login'
  registrationType = 'matricule'
  user = createForm()
  userKeepSessionOpened = true
  userHasAcceptedConnectionTermsOfUse = true
  userHasAcceptedConnectionSSOTermsOfUse = true
  userHasAcceptedTermsOfUse = false
  userHasAcceptedSSOTermsOfUse = false
  /** "internal" for an employee, "external" for anybody else, null before the choice. */
  userRegistrationType: 'internal' | 'external' | null = null
  /** The company's register knows this employee. */
  userVerified = false
  /** Why the password was refused; it stands at the field until somebody types. */
  refusal = ''
  /** The password form shows below the company's portal. */
  showRegularLoginForm = true
  maximumConnectionAttempts = 5
  /** Refused attempts so far, and the end of the pause that follows too many. They outlive the page. */
  connectionAttempts = 0
  timeLeftBeforeLogin = 0
  /** One call at a time for what stands on the page. */
  calls = createExclusive()
  private cancelNextStep = () => {}

  enter(view?: string) {
    this.resetAll()
    this.showRegularLoginForm = true
    this.currentView = view || 'connection'
    this.connectionType = Config.first_login_view || 'login'
    this.registrationType = Config.employee_account_type || 'matricule'
    const ownMaximum = RoleStore.has('MAX_CONNEXION_ATTEMPTS_ACTIVE') && Config.max_connexion_attempts
    this.maximumConnectionAttempts = ownMaximum || Config.maximum_connection_attempts || 5
    this.setConnectionAttempts(LastingStore.get<number>('connectionAttempts') || 0)
    this.timeLeftBeforeLogin = LastingStore.get<number>('timeLeftBeforeLogin') || 0
  }

  leave() {
    this.cancelNextStep()
    this.resetAll()
  }

  /** The answer to the latest press takes the place of the one before. */
  tell(words: Words, duration = 3500) {
    tell(words, duration, attempts)
  }

  /** A view opens empty, except for an e-mail address that is worth keeping. */
  setCurrentView(view: string, { reset = true, email = '' } = {}) {
    if (view === this.currentView) return
    this.cancelNextStep()
    this.currentView = view
    if (!reset) return
    this.resetAll()
    this.user.email = email
  }

  /** After an answer, back to signing in; whoever has begun something else meanwhile stays there. */
  returnToConnection(sent: LoginFormRecord) {
    if (this.isCurrent(sent)) this.setCurrentView('connection', { email: sent.email })
  }

  /** Whether the page still stands as it was when this was sent: every change of view begins a new form. */
  isCurrent(sent: LoginFormRecord) {
    return sent === this.user
  }

  /** Leaves time to read a message. Answers false when the visitor has gone elsewhere since the form was sent. */
  waitForReader(sent: LoginFormRecord) {
    return new Promise<boolean>((resolve) => {
      if (!this.isCurrent(sent)) return resolve(false)
      const cancel = later(() => resolve(this.isCurrent(sent)), 2000)
      this.cancelNextStep = () => {
        cancel()
        resolve(false)
      }
    })
  }

  isConnectionTab() {
    return connectionViews.includes(this.currentView)
  }

  isRegistrationTab() {
    return registrationViews.includes(this.currentView)
  }

  isTermsOfUseApprovalNeeded() {
    return RoleStore.has('ASK_TERMS_ON_LOGIN')
  }

  setConnectionAttempts(count: number) {
    this.connectionAttempts = count
    LastingStore.set('connectionAttempts', count)
  }

  setTimeLeftBeforeLogin(time: number) {
    this.timeLeftBeforeLogin = time
    LastingStore.set('timeLeftBeforeLogin', time)
  }

  acceptConnectionTerms(accepted: boolean) {
    this.userHasAcceptedConnectionTermsOfUse = accepted
    this.userHasAcceptedConnectionSSOTermsOfUse = accepted
  }

  resetAll() {
    this.refusal = ''
    this.user = createForm()
    this.calls = createExclusive()
    this.acceptConnectionTerms(!this.isTermsOfUseApprovalNeeded())
    this.userHasAcceptedTermsOfUse = false
    this.userHasAcceptedSSOTermsOfUse = false
    this.userKeepSessionOpened = true
    this.userRegistrationType = null
    this.userVerified = false
  }
}

export const LoginPage = reactive(new LoginPageService()) as LoginPageService
