import { Phone } from '@/core/device/phone'
import { Http, type ErrorBody } from '@/core/http'
import { LastingStore } from '@/core/storage'
import { forgetDevice } from './ownDevice'

/** For servers that answer with a page, as a proxy does that had nobody to ask. */
async function proveEnd() {
  const { status } = await Http.ask('/user/information').catch((failure: Partial<ErrorBody>) => failure)
  if (status === 401) return
  const failure = { status: status ? 502 : 0, data: null }
  Http.onFailure(failure)
  throw failure
}

/** Ends the session on the server: `Session.logout` does the rest. */
export async function endSession() {
  await forgetDevice()
  const answer = await Http.post('/user/logout', undefined, { mayRepeat: true, isProven: true })
  if (answer === undefined) await proveEnd()
  LastingStore.remove('userId')
  await Phone.flushCookies().catch(() => {})
}
