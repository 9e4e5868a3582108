import { reactive } from 'vue'
import { Config } from './config/config'
import { Broadcast } from './dispatcher'
import { wait } from './later'
import { checkLineWith } from './parts'

const firstPause = 2000
const longestPause = 15000

/** Any answer shows that the server is there, even a refusal. */
const isServerThere = () =>
  fetch(`${Config.apiUrl}/sso_configs`, {
    method: 'HEAD',
    mode: 'no-cors',
    cache: 'no-store',
    signal: AbortSignal.timeout(5000),
  }).then(
    () => true,
    () => false,
  )

/** Whether the server can be reached. "connection:back" tells that it can again. */
class ConnectionService {
  isCut = false
  /** How many things somebody has pressed that will go out once the line is back. */
  waiting = 0
  private checking: Promise<boolean> | null = null

  /**
   * Called after a request without an answer. Returns whether the server can't be reached, or only that request failed.
   */
  check() {
    this.checking ??= this.findOut()
    return this.checking
  }

  /** Settles when another try is worth it. */
  async untilBack(tries = 0) {
    if (!(await this.check())) return wait(Math.min(firstPause * 2 ** tries, longestPause))
    return this.untilThere()
  }

  /** For what is about to be sent, or decided: while the line is cut, it waits, unless it is `withdrawn`. */
  async untilThere(withdrawn?: Promise<unknown>) {
    if (!this.isCut) return
    this.waiting++
    Broadcast.dispatch('connection:awaited')
    await new Promise<unknown>((resolve) => {
      const stop = Broadcast.addListener('connection:back', () => {
        stop()
        resolve(true)
      })
      void withdrawn?.then(stop).then(resolve)
    })
    this.waiting--
  }

  private async findOut() {
    const isThere = await isServerThere()
    this.checking = null
    if (!isThere && !this.isCut) {
      this.isCut = true
      this.awaitReturn()
    }
    return this.isCut
  }

  private async awaitReturn() {
    for (let pause = firstPause; this.isCut; pause = Math.min(2 * pause, longestPause)) {
      const listening = new AbortController()
      const online = new Promise((resolve) => addEventListener('online', resolve, { signal: listening.signal }))
      await Promise.race([wait(pause), online])
      listening.abort()
      this.isCut = !(await isServerThere())
    }
    Broadcast.dispatch('connection:back')
  }
}

export const Connection = reactive(new ConnectionService()) as ConnectionService

/** Shows that the line is cut as soon as the browser notices or code doesn't come, not only after a failed request. */
export function watchConnection() {
  checkLineWith(() => Connection.check())
  addEventListener('offline', () => Connection.check())
}
