export interface WholeAnswer {
  status: number
  isOk: boolean
  isJson: boolean
  text: string
}

declare global {
  interface Window {
    /** What the page has asked for before the client was there, by method and address. */
    answersAhead?: Map<string, Promise<WholeAnswer>>
  }
}

export const toKey = (method: string, address: string) => `${method} ${new URL(address, location.href).href}`

export async function readWhole(response: Response): Promise<WholeAnswer> {
  const isJson = response.headers.get('content-type')?.includes('json') ?? false
  return { status: response.status, isOk: response.ok, isJson, text: await response.text() }
}

/** The answer to a request that was sent ahead, for the first who would send it. */
export function takeAnswer(method: string, address: string) {
  const answers = window.answersAhead
  if (!answers?.size) return undefined
  if (performance.now() > 10_000) answers.clear() // the start is over, or was too slow for them
  const key = toKey(method, address)
  const answer = answers.get(key)
  answers.delete(key)
  return answer
}

/** The answers were refusals, or meant for somebody else: the client asks again. Public ones hold for everybody. */
export function dropAnswers() {
  const answers = window.answersAhead
  for (const key of answers?.keys() ?? []) if (!key.includes('/public/')) answers!.delete(key)
}
