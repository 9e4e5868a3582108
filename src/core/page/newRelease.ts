import { ref } from 'vue'
import { Config } from '@/core/config/config'
import { Connection } from '@/core/sending/connection'

declare const __BUILD_ID__: string

/** Whether a newer release has taken the place of the one that this window runs. */
export const isReplaced = ref(false)

/** How long this rests before such an act makes it ask again, in ms. */
const rests = { focus: 600_000, visibilitychange: 600_000, pointerdown: 3_600_000, keydown: 3_600_000 }
let askedAt = Date.now()

/** No cache may answer. What isn't a build's own file tells nothing: a gateway's page, a failure. */
async function readBuildId(): Promise<unknown> {
  const options: RequestInit = { cache: 'no-store', signal: AbortSignal.timeout(10_000) }
  const answer = await fetch(`/version.json?t=${Date.now()}`, options)
  return answer.ok ? (await answer.json())?.build_id : undefined
}

async function look(rest: number) {
  if (document.hidden || Connection.isCut || Date.now() - askedAt < rest) return
  askedAt = Date.now()
  const current = await readBuildId().catch(() => undefined)
  if (typeof current === 'string') isReplaced.value = current !== __BUILD_ID__
}

/**
 * A window asks for the latest release when somebody comes back to it, and now and then while they use it. It never asks
 * by the clock: thousands are open. A phone application holds its files itself.
 */
export function watchReleases() {
  if (Config.isPhoneShell) return
  for (const [act, rest] of Object.entries(rests)) addEventListener(act, () => look(rest), { passive: true })
}
