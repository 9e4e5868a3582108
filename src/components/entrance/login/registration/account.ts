/*
 * Registers a visitor from the form that LoginPage shares. verifyIdentity asks the register for
 * the employee and writes the answer into that form; registerAccount sends the form, then shows
 * the confirmation view or signs in. Both run through LoginPage.calls. The form that was sent is
 * compared with the current one before an answer changes the view, so a late answer doesn't move a
 * visitor who has begun something else.
 */
import { tell } from '@/core/alert/questions'
import { QVDevice } from '@/core/device/device'
import type { ErrorBody } from '@/core/http'
import { RoleStore } from '@/core/roles'
import { getReason, getSentWords } from '@/core/refusals'
import type { LoginFormRecord } from '@/core/user/records'
import { Registration } from '@/services/people/registration'
import { Config } from '@/core/config/config'
import { attempts, LoginPage } from '@/components/entrance/login/page'
import { findMissing, findMissingOfEmail, findMissingOfTerms } from '@/components/entrance/missing'
import { findMissingOfPassword } from '@/components/entrance/passwords/missing'
import { signIn } from '@/components/entrance/login/signIn'

/**
 * "as const" keeps the literal names, which the type of `proofs` asks for; a plain array of
 * strings would not fit it.
 */
const birthDate = ['birth_date_day', 'birth_date_month', 'birth_date_year'] as const
const staffNumber = ['first_name', 'last_name', 'registration_number'] as const

/** The fields by which an employee is recognised, by registration type; "matricule" for any other. */
const proofs: Record<string, readonly (keyof LoginFormRecord)[]> = {
  email_only: ['email'],
  mirad2: ['email', ...birthDate],
  birthdate: [...staffNumber, ...birthDate],
  matriculeconcat: [...staffNumber, 'registration_number_suffix'],
}

/** The register doesn't hold their e-mail address: it is typed twice. */
export const asksForEmail = () => ['matricule', 'matriculeconcat', 'birthdate'].includes(LoginPage.registrationType)

export function findMissingOfIdentity() {
  const { user, registrationType, userHasAcceptedTermsOfUse } = LoginPage
  const fields = proofs[registrationType] ?? staffNumber
  // An address must also be well formed, while the other fields only have to be filled.
  const find = (field: keyof LoginFormRecord) =>
    field === 'email' ? findMissingOfEmail(user.email) : findMissing(user[field])
  // For "mirad2" the result has the keys email, birth_date_day, birth_date_month, birth_date_year
  // and terms.
  return {
    ...Object.fromEntries(fields.map((field) => [field, find(field)])),
    ...findMissingOfTerms(userHasAcceptedTermsOfUse),
  }
}

export const verifyIdentity = () => LoginPage.calls.run(checkEmployee)

async function checkEmployee() {
  QVDevice.closeKeyboard()
  // Held in a local because a change of view replaces LoginPage.user; the comparison after the
  // request relies on it.
  const { user, registrationType } = LoginPage
  // createAccount reads the type from the form, not from the page, to see whether only an address
  // was shown.
  user.registration_type = registrationType
  try {
    const employee = await Registration.checkEmployee(user)
    if (!LoginPage.isCurrent(user)) return
    if (!employee?.id) {
      LoginPage.tell('LOGIN_SEEMS_YOU_ARE_NOT_AN_EMPLOYEE')
      return LoginPage.returnToConnection(user)
    }
    const { id, first_name, last_name } = employee
    Object.assign(user, { employee, employee_id: id })
    // Covers "matricule" and "matriculeconcat", where the typed names stay. Otherwise the
    // register's names win if it has them: "email_only" and "mirad2" don't ask for names in this
    // step.
    if (!registrationType.startsWith('matricule')) {
      user.first_name = first_name || user.first_name
      user.last_name = last_name || user.last_name
    }
    LoginPage.userVerified = true
  } catch (failure) {
    if (!LoginPage.isCurrent(user)) return
    const { status } = failure as ErrorBody
    // Only a 403 may speak in the server's own words. Without them, and for any other status but
    // 409, the general text is told and the form stays.
    const pause = status === 403 && getSentWords(failure as ErrorBody)
    if (status !== 409) return LoginPage.tell(pause || 'LOGIN_SEEMS_YOU_ARE_NOT_AN_EMPLOYEE')
    LoginPage.tell('LOGIN_ACCOUNT_ALREADY_CREATED')
    LoginPage.returnToConnection(user)
  }
}

export function findMissingOfAccount() {
  const { user, userRegistrationType, userHasAcceptedTermsOfUse } = LoginPage
  // Where the address is typed twice, an empty second field gives UI_FILL_IN and a different one
  // UI_ADDRESSES_DIFFER. If both are empty they are equal, and only the first is reported.
  const isTypedTwice = userRegistrationType === 'internal' && asksForEmail()
  return {
    first_name: findMissing(user.first_name),
    last_name: findMissing(user.last_name),
    email: findMissingOfEmail(user.email),
    email_check:
      isTypedTwice && user.email_check !== user.email && (findMissing(user.email_check) || 'UI_ADDRESSES_DIFFER'),
    ...findMissingOfPassword(user.password, user.password_check),
    ...findMissingOfTerms(userHasAcceptedTermsOfUse),
  }
}

export const registerAccount = () => LoginPage.calls.run(createAccount)

/** The platform may have been closed since the page was opened. */
const getRefusal = (failure: ErrorBody) =>
  getSentWords(failure) ??
  (failure.status === 403 ? 'UI_REGISTRATION_CLOSED' : (getReason(failure) ?? 'LOGIN_CREATE_ACCOUNT_FAIL'))

async function createAccount() {
  QVDevice.closeKeyboard()
  const { user } = LoginPage
  // Who has shown nothing but an address has to own it.
  const hasOnlyAddress = user.registration_type === 'email_only'
  const mustValidate = Config.email_validation_needed || RoleStore.has('NEED_EMAIL_VALIDATION') || hasOnlyAddress
  if (mustValidate) user.email_validation_needed = true
  try {
    await Registration.registerUser(user)
  } catch (failure) {
    // With a 409 the visitor goes back to sign in and keeps the address. After any other failure
    // the form stays as typed for another try.
    if ((failure as ErrorBody).status !== 409) return LoginPage.tell(getRefusal(failure as ErrorBody))
    LoginPage.tell('LOGIN_EMAIL_ALREADY_USED')
    return LoginPage.returnToConnection(user)
  }
  // It stays when the sign-in that follows succeeds.
  const about = [...attempts, 'account']
  if (!mustValidate) tell('LOGIN_CREATE_ACCOUNT_SUCCESS', 3500, about)
  // False once the visitor has left the form: they are then neither moved to another view nor
  // signed in.
  if (!(await LoginPage.waitForReader(user))) return
  // Keeps the form, which a change of view would otherwise empty, so the address is still there.
  if (mustValidate) return LoginPage.setCurrentView('confirmation', { reset: false })
  // Where the platform asks for terms, resetAll leaves those of the sign-in unaccepted, and signIn
  // would stop with LOGIN_MISSING_CREDENTIALS.
  if (LoginPage.isTermsOfUseApprovalNeeded()) LoginPage.acceptConnectionTerms(true)
  await signIn()
}
