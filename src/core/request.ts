import { reactive } from 'vue'
import { isRefused, quietly, type ErrorBody } from './http'

/** A request whose state a part of the screen shows: under way, answered, or failed and ready to be sent again. */
class Request<Value> {
  value: Value | null = null
  failure: ErrorBody | null = null
  isPending = false
  /** Settles after the first answer or failure. */
  opening = Promise.resolve()

  private isAskedAgain = false

  constructor(readonly load: () => Promise<Value>) {}

  async send() {
    // The answer to a running request may be older than the change to be shown: another one follows it.
    this.isAskedAgain = this.isPending
    if (this.isPending) return
    this.isPending = true
    do {
      this.isAskedAgain = false
      this.failure = null
      try {
        const answer = await quietly(this.load())
        if (!this.isAskedAgain || this.value === null) this.value = answer
      } catch (failure) {
        this.failure = failure as ErrorBody
        if (isRefused(this.failure)) this.value = null
      }
    } while (this.isAskedAgain)
    this.isPending = false
  }
}

export type { Request }

export function sendRequest<Value>(load: () => Promise<Value>) {
  const request = reactive(new Request(load)) as Request<Value>
  request.opening = request.send()
  return request
}

/**
 * For requests of which only the latest counts, such as a search while somebody types: `show` gets its answer, and `fail`
 * its failure. The promise settles for each request, with what `show` returns if that has run. `drop` forgets the one
 * under way.
 */
export function onlyLatest() {
  let latest: unknown
  function ask<Value, Shown>(
    request: Promise<Value>,
    show: (value: Value) => Shown,
    fail?: (failure: ErrorBody) => unknown,
  ) {
    latest = request
    const isLatest = () => latest === request
    quietly(request, () => Boolean(fail) || !isLatest())
    return request.then(
      (value) => (isLatest() ? show(value) : undefined),
      (failure) => {
        if (!isLatest()) return undefined
        fail?.(failure)
        if (!fail || failure instanceof Error) throw failure // a fault of the client, not of the call
      },
    ) as Promise<Awaited<Shown> | undefined>
  }
  return Object.assign(ask, { drop: () => void (latest = null) })
}
