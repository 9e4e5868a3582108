import { toRaw } from 'vue'
import { Alert, isCancelled } from '@/core/alert/alert'
import { isConfirmed } from '@/core/alert/questions'
import { limitConcurrency } from '@/core/concurrency'
import { Broadcast } from '@/core/dispatcher'
import { toJson, type ErrorBody } from '@/core/http'
import { Connection } from '@/core/sending/connection'
import { isUnclear } from '@/core/sending/outcomes'
import { sendWith } from '@/core/sending/writes'
import { t } from '@/core/translations/translate'
import { watchPerson } from '@/core/user/person'
import { begin, carryOut, type Action } from './actions'
import { isSecondClick } from '@/core/page/doubleClicks'
import { ignoreOlderAnswers, renewRecord, usualLag } from './registry'

export interface Choice<Value, Answer> extends Pick<Action, 'question' | 'failed' | 'refused' | 'duration'> {
  /** What the screen shows so far. */
  from: Value
  to: Value
  /** What was pressed, if the same again takes it back. A switch needs none. */
  pressed?: unknown
  /** What tells two of them apart, where their details may differ. */
  by?: (value: Value) => unknown
  /** `isStored` for what the server has: once it is sent, or put back. */
  show: (value: Value, isStored?: boolean) => unknown
  /** `from` is what is stored by then. */
  send: (to: Value, from: Value) => Promise<Answer>
  /** Returns what is stored, if the answer tells more of it. */
  settle?: (answer: Answer, to: Value) => NoInfer<Value> | void
  /** The message once the last choice is stored: of several with the same one, the first tells it. */
  done?: string | ((to: Value) => string)
  /** Follows once nothing else is chosen, and only for the press that has stored what holds by then: a comment on it. */
  complete?: () => unknown
  /** The record of the server that holds it, among other choices: they go out one after the other. */
  within?: object
}

interface Wish<Value, Answer> {
  choice: Choice<Value, Answer>
  stored: Value
  /** When this page has stored that, and by which press. */
  storedAt?: number
  storedBy?: Choice<Value, Answer>
  /** Settles with the last failure, or with nothing. */
  ended: Promise<unknown>
  isOver: boolean
  isSame: () => boolean
  /** Ends the wait for the line. */
  withdraw: () => void
}

const isAlike = <Value>({ by = (value) => value }: { by?: (value: Value) => unknown }, one: Value, other: Value) =>
  toJson(by(one) ?? null) === toJson(by(other) ?? null)
const isStored = <Value, Answer>({ choice, stored }: Wish<Value, Answer>) => isAlike(choice, choice.to, stored)

const turns = new WeakMap<object, ReturnType<typeof limitConcurrency>>()
/** Runs it once all else is over that the server keeps in the same record. */
export function inTurn<Value>(holder: object, run: () => Promise<Value>) {
  const key = toRaw(holder)
  const own = turns.get(key) ?? limitConcurrency(1)
  turns.set(key, own)
  return own(run)
}

/** Sends one choice after the other. An answer ends each of them, whatever it says: only another press sends again. */
async function fulfil<Value, Answer>(record: object, name: string, wish: Wish<Value, Answer>) {
  let sent = wish.choice
  let failure: unknown
  const isReplaced = () => !isAlike(sent, wish.choice.to, sent.to)
  /** Nobody knows whether the last one has arrived. */
  let isUnsure = false
  const isOpen = () => isUnsure || !isStored(wish)

  async function send(course: ReturnType<typeof begin>) {
    while (Connection.isCut && isOpen())
      await Connection.untilThere(new Promise<void>((resolve) => (wish.withdraw = resolve)))
    if (!isOpen()) return
    sent = wish.choice
    const { to, show, settle, done } = sent
    const isKnown = performance.now() - (wish.storedAt ?? -Infinity) < usualLag
    await carryOut<Answer>(
      record,
      name,
      {
        ...sent,
        send: () => sendWith({ isKnown }, () => sent.send(to, wish.stored)),
        settle(answer) {
          Object.assign(wish, { stored: to, storedAt: performance.now(), storedBy: sent })
          const told = settle?.(answer, to)
          if (told !== undefined) wish.stored = told as Value
          if (isReplaced()) wish.choice.show(wish.choice.to)
          else show(wish.stored, true)
        },
        done() {
          const words = typeof done === 'function' ? done(to) : done
          return words && !Alert.isTold(t(words)) && words
        },
      },
      {
        ...course,
        isReplaced,
        fail(reason) {
          failure = reason
          wish.storedAt = undefined
          if (!isReplaced()) show(wish.stored, true)
        },
      },
    )
  }

  try {
    do {
      failure = undefined
      ignoreOlderAnswers(record, true)
      const course = begin(record, name)
      const run = () => send(course)
      const { within } = wish.choice
      await (within ? inTurn(within, run) : run()).finally(course.end)
      isUnsure = Boolean(failure) && !isCancelled(failure) && isUnclear(failure as ErrorBody)
    } while (wish.isSame() && isReplaced() && isOpen())
    if (isUnsure) void renewRecord(record)
    return failure
  } finally {
    wish.isOver = true
  }
}

const wishes = new WeakMap<object, Record<string, Wish<never, never>>>()

/**
 * For what people may choose anew at any time: a switch, a reaction, an order. Each press shows at once, requests go out
 * one after the other, and only the last choice counts: nothing is sent if that is what is stored by then. What the server
 * refuses is put back. A double click on a switch counts once. Returns false if this choice isn't done, and not if a later
 * one has taken its place.
 */
export async function choose<Value, Answer>(record: object, name: string, choice: Choice<Value, Answer>) {
  const { by = (value: Value): unknown => value, to, pressed = typeof by(to) === 'boolean' || undefined } = choice
  if (pressed !== undefined && isSecondClick(record, `${name} ${pressed}`)) return false
  if (choice.question && !(await isConfirmed(choice.question))) return false
  const key = toRaw(record)
  const own = (wishes.get(key) ?? {}) as unknown as Record<string, Wish<Value, Answer>>
  wishes.set(key, own as never)
  choice.show(choice.to)
  let wish = own[name]
  if (wish && !wish.isOver && wish.isSame()) {
    wish.choice = choice
    if (isStored(wish)) wish.withdraw()
  } else {
    wish = own[name] = {
      choice,
      stored: choice.from,
      storedAt: wish?.storedAt,
      ended: Promise.resolve(),
      isOver: false,
      isSame: watchPerson(),
      withdraw() {},
    }
    wish.ended = fulfil(record, name, wish)
  }
  Broadcast.dispatch('press:begun', { ended: wish.ended.catch((error) => error) })
  await wish.ended
  if (wish.storedBy === choice) await choice.complete?.()
  return wish.choice !== choice || wish.storedBy === choice || isStored(wish)
}
