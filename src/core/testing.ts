import { vi } from 'vitest'

export interface SentRequest {
  name: string
  url: URL
  body: unknown
  headers: Record<string, string>
}

type Answer = unknown | ((request: SentRequest) => unknown)

export const refuse = (status: number, data: unknown = null) =>
  new Response(JSON.stringify(data), { status, headers: { 'content-type': 'application/json' } })

/** Stands in for the server, with an answer for each "METHOD /path". Any other request fails, though the line holds. */
export function answerRequests(answers: Record<string, Answer>) {
  const requests: SentRequest[] = []
  vi.stubGlobal('fetch', async (address: string, { method = 'GET', body, headers }: RequestInit) => {
    const url = new URL(address, location.origin)
    const name = `${method} ${url.pathname.replace(/^\/api/, '')}`
    if (url.pathname.endsWith('/sso_configs') && !(name in answers)) return refuse(200)
    const request = { name, url, body, headers: headers as Record<string, string> }
    requests.push(request)
    if (!(name in answers)) throw new TypeError('Failed to fetch')
    const answer = answers[name]
    const data = await (typeof answer === 'function' ? answer(request) : answer)
    return data instanceof Response ? data.clone() : refuse(200, data)
  })
  return requests
}

/** A server that keeps its answers to writes, and has none to what got lost on its way there. */
export const withoutWrites = (answers: Record<string, Answer>) => {
  const isFate = (name: string | symbol) => String(name).startsWith('GET /writes/')
  return new Proxy(answers, {
    has: (known, name) => isFate(name) || name in known,
    get: (known, name) => (isFate(name) ? refuse(404, { found: null }) : known[String(name)]),
  })
}
