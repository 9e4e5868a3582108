import { isConfirmed } from '@/core/alert/questions'
import { Config } from '@/core/config/config'
import { Http } from '@/core/http'
import { atGateway } from '@/core/sending/outcomes'
import { t } from '@/core/translations/translate'
import { startAgain } from './leaving'
import { isWriting } from './quiet'

const reason = 'UI_GATEWAY_SHUT'
let question: Promise<boolean> | null = null
let isOpen = false
let askedAt = 0

/** Such a gateway leads every request to its own sign-in, also the one for this page. */
async function isShut() {
  const request = { method: 'HEAD', redirect: 'manual', cache: 'no-store', signal: AbortSignal.timeout(5000) } as const
  const answer = await fetch(location.href, request).catch(() => null)
  return answer?.type === 'opaqueredirect'
}

/** Whoever has pressed something hears at once. What goes by itself interrupts nobody who is writing, and asks once a minute. */
async function offerNewPage(isByItself: boolean) {
  if (isOpen || (isByItself && (isWriting() || Date.now() < askedAt + 60_000))) return
  isOpen = true
  const button = { label: t('BOOTSTRAP_FAILED_ACTION'), classes: ['bold'] }
  if (await isConfirmed({ text: t(reason), button })) startAgain()
  isOpen = false
  askedAt = Date.now()
}

/** Finds out whether a request has only come as far as a gateway before the platform, and leads people to its sign-in. */
export function watchGateway() {
  Http.findReason = async (failed, address, isByItself = false) => {
    if (![0, 502].includes(failed.status) || !address.startsWith(Config.apiUrl)) return failed
    question ??= isShut().finally(() => (question = null))
    if (!(await question)) return failed
    void offerNewPage(isByItself)
    return { ...failed, status: atGateway, data: { message: reason } }
  }
}
