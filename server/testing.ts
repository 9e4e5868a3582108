/*
 * Starts a server for tests and talks to it over HTTP, much as browsers would. `startServer` hands
 * out visitors that share the server but not their cookie. `Visitor.request` sends that cookie and
 * takes over a new one from the answer, so the order of a visitor's calls matters. Whoever starts
 * a server also closes it.
 */
import { type RunningServer, type ServerOptions, createServer } from './app'
import { demoPassword } from './demo/people'
import { cookieName } from './session'
import { readSpreadsheet } from './spreadsheets'

// Tests read answers of every kind.
// eslint-disable-next-line @typescript-eslint/no-explicit-any
type AnyBody = any

/** A visitor with their own cookie, like a browser. */
export class Visitor {
  cookie = ''

  constructor(private readonly server: RunningServer) {}

  /**
   * A text goes out unchanged, so that tests can send invalid JSON. A form gets no content type
   * here, because fetch has to add the boundary itself. `headers` come last and win over the
   * others.
   */
  async request(method: string, path: string, body?: unknown, headers: Record<string, string> = {}) {
    const isForm = body instanceof FormData
    const response = await fetch(this.server.url + path, {
      method,
      redirect: 'manual',
      headers: {
        ...(this.cookie && { cookie: this.cookie }),
        ...(body !== undefined && !isForm && { 'content-type': 'application/json' }),
        ...headers,
      },
      body: isForm || typeof body === 'string' ? body : JSON.stringify(body),
    })
    const [given] = response.headers.getSetCookie()
    // `name=abc; Path=/` is kept as `name=abc`, and an emptied session cookie as no cookie at all.
    // An answer that sets none leaves the old one in place.
    if (given) this.cookie = given.startsWith('quorvel_session=;') ? '' : given.split(';')[0]
    const text = await response.text()
    const isJson = response.headers.get('content-type')?.includes('json')
    return {
      status: response.status,
      headers: response.headers,
      body: (isJson && text ? JSON.parse(text) : text) as AnyBody,
    }
  }

  get = (path: string, headers?: Record<string, string>) => this.request('GET', `/api${path}`, undefined, headers)
  /** The cells of a workbook, as texts. */
  async getTable(path: string, headers: Record<string, string> = {}) {
    // Goes around `request`, which reads answers as text and would spoil the bytes of a workbook.
    const response = await fetch(`${this.server.url}/api${path}`, { headers: { cookie: this.cookie, ...headers } })
    return readSpreadsheet(new Uint8Array(await response.arrayBuffer()))
  }
  post = (path: string, body?: unknown) => this.request('POST', `/api${path}`, body)
  put = (path: string, body?: unknown) => this.request('PUT', `/api${path}`, body)

  signIn = (email: string, password = demoPassword) =>
    this.post('/login_check', { _username: email, _password: password })
}

export async function startServer(options: ServerOptions = {}) {
  const server = await createServer(options)
  return {
    server,
    // With an e-mail, the session is opened directly in the server, so the address must belong to
    // somebody it knows. Use `signIn` to go through the login route.
    async visitor(email?: string) {
      const visitor = new Visitor(server)
      // Checking a password is slow on purpose.
      if (email) visitor.cookie = `${cookieName}=${server.sessions.open(server.people.byName(email)!).key}`
      return visitor
    },
    /** The address of a link in the latest e-mail to somebody. */
    mailedLink(email: string, label: string) {
      const mail = server.mails.all.filter(({ to }) => to === email).at(-1)
      return mail?.links.find((link) => link.label === label)?.address ?? ''
    },
  }
}
