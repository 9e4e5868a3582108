/*
 * Checks what the shared LoginPage does when views change: a pending wait is given up, a new
 * message replaces the one before, and a new view starts with an empty form. Timers are faked
 * where a pause matters.
 */
import { describe, expect, it, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import { RoleStore } from '@/core/roles'
import { LoginPage } from './page'

describe('LoginPage', () => {
  it('does nothing more by itself once the visitor has gone to another view', async () => {
    vi.useFakeTimers()
    LoginPage.enter('reset')
    const sent = LoginPage.user
    const goesOn = LoginPage.waitForReader(sent)
    LoginPage.setCurrentView('registration')
    // No time has been advanced: the change of view itself cancels the wait.
    expect(await goesOn).toBe(false)
    expect(await LoginPage.waitForReader(sent)).toBe(false)

    const staysHere = LoginPage.waitForReader(LoginPage.user)
    vi.advanceTimersByTime(2000)
    expect(await staysHere).toBe(true)

    const beginsAgain = LoginPage.waitForReader(LoginPage.user)
    // This doesn't cancel the timer but puts a new form in place, so the comparison after 2000 ms
    // fails.
    LoginPage.resetAll()
    vi.advanceTimersByTime(2000)
    expect(await beginsAgain).toBe(false)
    vi.useRealTimers()
  })

  it('tells the answer to the latest press at once, whatever it was for', () => {
    vi.useFakeTimers()
    LoginPage.tell('Refused', 5000)
    Alert.showNext()
    LoginPage.tell('Sent')
    // Far less than the 5000 ms of the first message, which therefore was replaced and hasn't just
    // run out.
    vi.advanceTimersByTime(500)
    expect(Alert.toast?.text).toBe('Sent')
    vi.useRealTimers()
  })

  it('opens each view empty, with the terms to accept anew where the platform asks for it', () => {
    RoleStore.replace(['ASK_TERMS_ON_LOGIN'])
    LoginPage.enter()
    Object.assign(LoginPage.user, { email: 'ada@quorvel.test', password: 'secret' })
    LoginPage.acceptConnectionTerms(true)
    // The page is already on this view, so nothing is reset.
    LoginPage.setCurrentView('connection')
    expect(LoginPage.user.password).toBe('secret')
    LoginPage.setCurrentView('registration', { email: LoginPage.user.email })
    expect(LoginPage.user).toMatchObject({ email: 'ada@quorvel.test', password: '' })
    expect(LoginPage.userHasAcceptedConnectionTermsOfUse).toBe(false)
  })
})
