import { Config } from '@/core/config/config'
import { Http } from '@/core/http'
import { User } from '@/core/user/user'

/**
 * Safari opens windows during a press only: once an answer has been awaited, it silently doesn't. So the page stands still
 * there until it has the key for a file, once a minute at most.
 */
export function askForKeysInPress() {
  if (!Config.isSafari) return
  Config.beforeOpening = () => {
    if (User.hasToken()) return
    const address = `${Config.apiUrl}/user/token`
    const question = new XMLHttpRequest()
    question.open('GET', address, false)
    question.withCredentials = true
    for (const [name, value] of Object.entries(Http.getSenderHeaders(address))) question.setRequestHeader(name, value)
    try {
      question.send()
      if (question.status === 200) User.takeToken(JSON.parse(question.responseText))
    } catch {
      // Then it is asked for as elsewhere, which also tells why it doesn't come.
    }
  }
}
