import { copyText } from '@/services/clipboard'
import { Alert, isCancelled } from '@/core/alert/alert'
import { ask, choice, tell, tellFailure } from '@/core/alert/questions'
import { quietly, type ErrorBody } from '@/core/http'
import { t } from '@/core/translations/translate'
import { onPersonChange } from '@/core/user/person'
import { Slot } from '@/services/slots/slots'

/** What the server says when a token can't be used. */
const tokenErrors: Record<string, string> = {
  'No slot': 'NO_SLOT_TOKEN_ERROR',
  'Slot can not be taken': 'SLOT_TOKEN_STATUS_ERROR',
  'Slot is expired': 'SLOT_TOKEN_EXPIRED_ERROR',
  'Already your slot': 'ALREADY_YOUR_SLOT_TOKEN_ERROR',
  'User is not track contrib': 'NOT_TRACK_CONTRIB_TOKEN_ERROR',
}

/** The last token that was refused, to be mended. */
let refusedToken = ''
onPersonChange(() => (refusedToken = ''))

/** Somebody types the token that they were given, and gets its slot. */
export async function useSlotToken() {
  const token = await ask(
    Alert.showPrompt({
      title: t('TAKE_TOKEN'),
      text: t('INSERT_TOKEN'),
      placeholder: t('SLOT_TOKEN'),
      defaultValue: refusedToken,
      clickOutsideToDismiss: false,
      button: choice('TAG_VALIDATE'),
    }),
  )
  if (!token) return
  refusedToken = token
  try {
    const slot = await quietly(Slot.putSlotToken(token))
    refusedToken = ''
    if (!slot.id) tell('UI_SAVED')
    await Slot.showChange(slot)
  } catch (failure) {
    if (failure instanceof Error) throw failure
    if (isCancelled(failure)) return // somebody else is signed in by now
    const { status, data } = failure as ErrorBody
    if (status === 403) tell(tokenErrors[`${data}`] ?? 'SLOT_TOKEN_ERROR', 2500)
    else tellFailure(failure as ErrorBody, 'UI_TOKEN_FAILED')
  }
}

export const copyToken = (token: string) => copyText(token, 'SLOT_TOKEN_COPIED')
