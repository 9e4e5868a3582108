export interface WholeAnswer {
  status: number
  isOk: boolean
  isJson: boolean
  text: string
  /** Of a busy server (`../sending/busy`). */
  retryAfter?: string | null
  /** It was refused, and the line was cut before it could go out again: nothing has been done. */
  isUndone?: boolean
}

declare global {
  interface Window {
    /** Requests that the page sent before the client's code was loaded, by method and address. */
    answersAhead?: Map<string, Promise<WholeAnswer>>
  }
}

export const toKey = (method: string, address: string) => `${method} ${new URL(address, location.href).href}`

export async function readWhole(response: Response): Promise<WholeAnswer> {
  // Only asked for where that is an answer: see `isProven` (`core/http`).
  if (response.type === 'opaqueredirect') return { status: 303, isOk: true, isJson: false, text: '<html>' }
  const isJson = response.headers.get('content-type')?.includes('json') ?? false
  const retryAfter = response.headers.get('retry-after')
  return { status: response.status, isOk: response.ok, isJson, text: await response.text(), retryAfter }
}

/** The answer to a request that the page has already sent. Each answer is used once. */
export function takeAnswer(method: string, address: string) {
  const answers = window.answersAhead
  if (!answers?.size) return undefined
  if (performance.now() > 10_000) answers.clear() // too old by now
  const key = toKey(method, address)
  const answer = answers.get(key)
  answers.delete(key)
  return answer
}

/** Drops the answers that depend on who is signed in, after a refusal or a change of person. */
export function dropAnswers() {
  const answers = window.answersAhead
  for (const key of answers?.keys() ?? []) if (!key.includes('/public/')) answers!.delete(key)
}
