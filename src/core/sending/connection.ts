import { reactive } from 'vue'
import { Config } from '@/core/config/config'
import { Broadcast } from '@/core/dispatcher'
import { wait } from '@/core/later'
import { checkLineWith } from '@/core/parts'
import { ofPerson } from '@/core/user/person'

const firstPause = 2000
const longestPause = 15000

/** After this long without an answer, the page says that the line is cut. */
const longestSilence = 5000
/** A busy server may need longer, and its answer counts all the same. */
const longestListening = 60_000

/** Nothing goes out for somebody who has left. */
const waiting = ofPerson(reactive(new Set<Promise<unknown>>()))

/** Whether the server can be reached. "connection:back" tells that it can again. */
class ConnectionService {
  isCut = false
  /** How often the browser has lost its network. What left before that may still be answered, and shows nothing. */
  losses = 0
  private checking: Promise<boolean> | null = null
  private answers = 0

  /** How many things somebody has pressed that will go out once the line is back. */
  get waiting() {
    return waiting.size
  }

  /**
   * Any answer to any request shows that the server is there: a refusal, too, and however late it comes. `losses`: how
   * many there were when it left.
   */
  noteAnswer(losses: number) {
    if (losses < this.losses) return
    this.answers++
    if (!this.isCut) return
    this.isCut = false
    Broadcast.dispatch('connection:back')
  }

  /**
   * Called after a request without an answer. Returns whether the server can't be reached, or only that request failed.
   */
  check() {
    this.checking ??= this.findOut()
    return this.checking
  }

  noteLoss() {
    this.losses++
    this.checking = this.findOut()
  }

  /** Settles when another try to ask is worth it. `isPressed`: what has become of something that somebody has pressed. */
  async untilBack(tries = 0, isPressed = false) {
    if (!(await this.check())) return wait(Math.min(firstPause * 2 ** tries, longestPause))
    return isPressed ? this.untilThere(undefined, true) : this.untilAnswered()
  }

  /** For what somebody wants to be sent, or decided: while the line is cut, it waits, unless it is `withdrawn`. */
  async untilThere(withdrawn?: Promise<unknown>, hasLeft = false) {
    if (!this.isCut) return
    const ended = this.untilAnswered(withdrawn)
    if (!hasLeft) Broadcast.dispatch('connection:awaited', { text: 'UI_SENT_WHEN_BACK' })
    waiting.add(ended)
    await ended
    waiting.delete(ended)
  }

  /** The same for what goes by itself: nobody reads that it waits. */
  async untilAnswered(withdrawn?: Promise<unknown>) {
    if (!this.isCut) return
    await new Promise<unknown>((resolve) => {
      const stop = Broadcast.addListener('connection:back', () => {
        stop()
        resolve(true)
      })
      void withdrawn?.then(stop).then(resolve)
    })
  }

  /** For what has left without an answer: it is looked for, and doesn't go out again by itself. */
  async untilSearchable() {
    if (!(await this.check())) return
    Broadcast.dispatch('connection:awaited', { text: 'NETWORK_DISCONNECTED' })
    await this.untilAnswered()
  }

  private async findOut() {
    const isThere = await this.hearsAnswer()
    this.checking = null
    if (!isThere && !this.isCut) {
      this.isCut = true
      this.awaitReturn()
    }
    return this.isCut
  }

  private async hearsAnswer() {
    const { answers, losses } = this
    const signal = AbortSignal.timeout(longestListening)
    const answer = fetch(`${Config.apiUrl}/sso_configs`, { method: 'HEAD', mode: 'no-cors', cache: 'no-store', signal })
    const isSettled = answer.then(
      () => this.noteAnswer(losses),
      () => {},
    )
    await Promise.race([isSettled, wait(longestSilence)])
    return answers !== this.answers
  }

  private async awaitReturn() {
    const { answers } = this
    for (let pause = firstPause; answers === this.answers; pause = Math.min(2 * pause, longestPause)) {
      const listening = new AbortController()
      const online = new Promise((resolve) => addEventListener('online', resolve, { signal: listening.signal }))
      await Promise.race([wait(pause), online])
      listening.abort()
      if (answers === this.answers) await this.hearsAnswer()
    }
  }
}

export const Connection = reactive(new ConnectionService()) as ConnectionService

/** Shows that the line is cut as soon as the browser notices or code doesn't come, not only after a failed request. */
export function watchConnection() {
  checkLineWith(() => Connection.check())
  addEventListener('offline', () => Connection.noteLoss())
}
