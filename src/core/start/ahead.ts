import build from '@build-config'
import { isPhoneShell } from '../config/browser'
import { encodeText } from '../encoders'
import { LastingStore } from '../storage'

const answers = new Map<string, Promise<Response>>()
const toKey = (method: string, address: string) => `${method} ${new URL(address, location.href).href}`

/** Whether somebody who was signed in is back. Elsewhere than in a browser, there is more to find out first. */
export const isReturn =
  LastingStore.get('isSignedIn') === true &&
  LastingStore.get('token') === null &&
  build.loginStateName !== 'welcome' &&
  !isPhoneShell()

function ask(path: string, body?: object) {
  const address = `${build.dynamic_url ? location.origin : build.serverUrl}/api${path}`
  const method = body ? 'POST' : 'GET'
  const content = body && {
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ obfuscated_data: encodeText(JSON.stringify(body)) }),
  }
  const answer = fetch(address, { method, credentials: 'include', ...content })
  answer.catch(() => {}) // whoever takes it deals with it
  answers.set(toKey(method, address), answer)
}

/** The last visit has found that the feed opens with posts of every place, and that no live campaign spares them. */
const isFeed = ['/', '/posts'].includes(location.pathname) && !location.search && LastingStore.get('startsWithPosts')

/** Sends the first requests of the start while the client's code still sets itself up. */
export function askAhead() {
  ask('/users/login/history', { is_mobile: false })
  ask('/user/information')
  ask('/languages/with/configs?allowToSwitch=false&ou=null')
  if (isFeed) ask('/posts/all?page=1')
}

/** The answer to a request that was sent ahead, for the first who would send it. */
export function takeAnswer(method: string, address: string) {
  if (performance.now() > 10_000) answers.clear() // the start is over, or was too slow for them
  if (!answers.size) return undefined
  const key = toKey(method, address)
  const answer = answers.get(key)
  answers.delete(key)
  return answer
}

/** They were refused: what comes next is asked anew. */
export const dropAnswers = () => answers.clear()
