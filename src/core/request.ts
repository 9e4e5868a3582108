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

  constructor(private readonly load: () => Promise<Value>) {}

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
 * For requests of which only the latest counts, such as a search while somebody types: the answer or failure of an
 * earlier one never arrives, so nothing that follows it in the code runs.
 */
export function onlyLatest() {
  let latest: unknown
  return <Value>(request: Promise<Value>) => {
    latest = request
    const isLatest = () => latest === request
    quietly(request, () => !isLatest())
    return new Promise<Value>((resolve, reject) => {
      request.then(
        (value) => isLatest() && resolve(value),
        (failure) => isLatest() && reject(failure),
      )
    })
  }
}
