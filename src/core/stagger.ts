import { Broadcast } from './dispatcher'
import { later, runAll, whenIdle } from './later'

interface Options {
  /** The longest wait, in milliseconds. */
  within?: number
  /** How long it isn't asked for again, however much happens. */
  rest?: number
  /** What the person doesn't see waits until they do. */
  isInSight?: () => boolean
  /** It is large: whatever the person does, it waits for its turn. */
  isPatient?: boolean
}

/** Each window has its own place in the queue, from 0 to 1. */
const place = Math.random()
const waiting = new Set<StaggeredRequest>()

/**
 * A request for which every open window has the same reason in the same second: a new post, or a restart of the server.
 * Each waits for its turn, and a hidden window until somebody looks at it. When the person does something, it is sent at
 * once.
 */
class StaggeredRequest {
  private dueAt = Infinity
  private restsUntil = 0

  constructor(
    private readonly run: () => unknown,
    private readonly options: Options,
  ) {}

  ask({ within = this.options.within ?? 60_000 } = {}) {
    const now = performance.now()
    const dueAt = Math.max(now + place * within, this.restsUntil)
    this.dueAt = waiting.has(this) ? Math.min(dueAt, this.dueAt) : dueAt
    waiting.add(this)
    later(() => this.take(), this.dueAt - now + 5) // timers may run a moment early
  }

  take({ isWanted = false } = {}) {
    const now = performance.now() // unlike the clock, nobody sets it while a timer runs
    const { rest = 0, isInSight, isPatient } = this.options
    if (!waiting.has(this) || now < (isWanted && !isPatient ? this.restsUntil : this.dueAt)) return
    if (document.hidden || isInSight?.() === false) return
    waiting.delete(this)
    this.restsUntil = now + rest
    this.run()
  }

  drop() {
    waiting.delete(this)
  }
}

export const stagger = (run: () => unknown, options: Options = {}) => new StaggeredRequest(run, options)

/** The person looks at the page, or moves to what was out of sight. */
function takeWanted() {
  runAll([...waiting].map((turn) => () => turn.take({ isWanted: true })))
}
for (const act of ['focus', 'keydown', 'pointerdown', 'scroll', 'visibilitychange'])
  addEventListener(act, () => waiting.size && later(takeWanted), { capture: true, passive: true })

/** Only this window has missed something, as the browser notices when the device is offline: it needn't wait. */
let isOwnCut = false
export const noteOwnCut = () => void (isOwnCut = true)
addEventListener('offline', noteOwnCut)

/** Runs once the page's first connection is there, and the page has time. Returns its own undo. */
export const catchUpAtStart = (run: () => unknown) =>
  Broadcast.addListener('socket:opened', () => void whenIdle().then(() => run()))

/** Runs after live events were missed, in this window's turn. Returns its own undo. */
export function catchUp(run: () => unknown, options?: Options) {
  const turn = stagger(run, options)
  const stop = Broadcast.addListener('socket:reconnected', () => {
    turn.ask(isOwnCut ? { within: 0 } : {})
    later(() => (isOwnCut = false)) // after the others have heard of it
  })
  return () => {
    stop()
    turn.drop()
  }
}
