import { Alert, isCancelled } from '@/core/alert/alert'
import { ask, tell } from '@/core/alert/questions'
import { Http, quietly, type ErrorBody } from '@/core/http'
import { getSentWords } from '@/core/refusals'
import { whileHere } from '@/core/router/currentPage'
import { reloadState } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { Session } from '@/core/user/session'
import { User } from '@/core/user/user'

const refusals: Record<number, string> = {
  403: 'SPONSORSHIP_FAIL_YOURSELF',
  404: 'SPONSORSHIP_FAIL_SPONSOR_NOT_FOUND',
  409: 'SPONSORSHIP_FAIL_ALREADY_SPONSORED',
}

/** Asks new people which colleague recommended the platform to them. */
class SponsorshipService {
  /**
   * Asks for the colleague's e-mail address until one is found or the question is closed. A refused address stays in
   * the field to be corrected.
   */
  async showPrompt(refused: string | null = null, error: string | null = null): Promise<void> {
    const email = await ask(
      Alert.showPrompt({
        title: t('PANEL_SPONSORSHIP_TITLE'),
        text: t('PANEL_SPONSORSHIP_TEXT'),
        placeholder: t('PANEL_SPONSORSHIP_PLACEHOLDER'),
        inputmode: 'email',
        defaultValue: refused,
        error,
        button: { label: t('FOLDER_CREATE_OK_DIALOG'), classes: ['green', 'bold'] },
        clickOutsideToDismiss: false,
      }),
    )
    if (email === undefined) return
    const reload = whileHere(reloadState)
    try {
      await quietly(this.postSponsorship(email))
    } catch (failure) {
      if (isCancelled(failure)) return // somebody else is signed in by now
      const body = failure as ErrorBody
      return this.showPrompt(email, t(getSentWords(body) ?? refusals[body.status] ?? 'SPONSORSHIP_FAIL'))
    }
    tell('SPONSORSHIP_SUCCESS')
    await Session.saveLoginHistory()
    User.resetCache()
    reload()
  }

  postSponsorship(email: string) {
    return Http.post('/sponsorship', { email }, { doubles: false })
  }
}

export const Sponsorship = new SponsorshipService()
