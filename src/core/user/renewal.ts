import type { Http } from '@/core/http'

/** In ms: a window that hears nothing holds up the others for no longer. */
const longestTurn = 5000

/**
 * Asks the server to renew the session, which all windows share. They find at the same moment that it has run out, and some
 * servers refuse the second of two renewals at a time: its window would lead to the sign-in. So one asks after the other.
 */
export async function askForRenewal(server: typeof Http, refresh_token: string | null = null) {
  let answer: Promise<unknown> | undefined
  const ask = () =>
    (answer ??= server.post(
      '/token/refresh',
      { refresh_token },
      { ignoreInterceptor: true, mayRepeat: true, isProven: true },
    ))
  const signal = AbortSignal.timeout(longestTurn)
  await navigator.locks?.request('session.renewal', { signal }, ask).catch(() => {})
  return ask()
}
