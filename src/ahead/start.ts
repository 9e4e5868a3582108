// This script stands in the page itself. For somebody who is signed in, it has the first answers and the news feed's
// code on their way while the client still loads.
import build from '@build-config'
import '@/core/start/oldBrowsers'
import { isPhoneShell } from '@/core/config/browser'
import { encodeText } from '@/core/encoders'
import { readWhole, toKey } from '@/core/start/answersAhead'
import { LastingStore, NotedStore } from '@/core/storage'
import { frameKey } from '@/services/posts/postFrame'
import { watchScripts } from './missingScripts'

watchScripts()

const answers: NonNullable<typeof window.answersAhead> = (window.answersAhead = new Map())

function ask(path: string, body?: object) {
  const address = `${build.dynamic_url ? location.origin : build.serverUrl}/api${path}`
  const method = body ? 'POST' : 'GET'
  const content = body && {
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ obfuscated_data: encodeText(JSON.stringify(body)) }),
  }
  const answer = fetch(address, { method, credentials: 'include', cache: 'no-store', ...content }).then(readWhole)
  answer.catch(() => {}) // whoever takes the answer deals with the failure
  answers.set(toKey(method, address), answer)
}

/** Only fetches them: each part of the client waits until its styles apply, and asks again for what has failed. */
function load(file: string) {
  const kind = file.endsWith('.css') ? { rel: 'preload', as: 'style' } : { rel: 'modulepreload' }
  const link = { ...kind, fetchPriority: 'low', crossOrigin: '', href: file } // after what the start itself needs
  document.head.append(Object.assign(document.createElement('link'), link))
}

// People who are signed in see the page's first frame at once: see index.html.
document.documentElement.classList.toggle('returns', LastingStore.get('isSignedIn') === true)

/** Visitors come to read: the text of their page shows while the client still loads. */
function draw(page: 'article' | 'landing' | 'posts', ...paths: string[]) {
  const src = document.currentScript!.dataset[page]
  if (!src) return
  for (const path of paths) ask(path)
  const script = Object.assign(document.createElement('script'), { src, fetchPriority: 'high' })
  Object.assign(script.dataset, { language: build.language, files: build.staticUrl ?? '/api/' })
  document.head.append(script)
}
const [, articleId, slug] = /^(?:\/public)?\/blog\/(\d+)\/([^/]+)\/?$/.exec(location.pathname) ?? []
if (articleId && !location.search && !LastingStore.get('isSignedIn') && !isPhoneShell())
  draw('article', `/blog/public/articles/${articleId}/${slug}?isPreview=false`)

const recommendation = new URLSearchParams(location.search).get('id')
if (recommendation && /^\/public\/landing\/?$/.test(location.pathname) && !isPhoneShell()) {
  const path = '/sponsorship/public/client'
  draw('landing', `${path}/${encodeURIComponent(recommendation)}`, `${path}/programs`)
}

// The phone application, and builds with an instance to choose, find out first where to ask.
const isReturn =
  LastingStore.get('isSignedIn') === true &&
  LastingStore.get('token') === null &&
  build.loginStateName !== 'welcome' &&
  !isPhoneShell()

/** Noted by the last visit: the home page is the feed of all posts, and they load at once. */
const isFeed = ['/', '/posts'].includes(location.pathname) && !location.search && LastingStore.get('startsWithPosts')

if (isReturn) {
  const files = document.currentScript?.dataset.files?.match(/\S+/g)
  if (isFeed) ask('/posts/all?page=1')
  ask('/user/information')
  if (isFeed && NotedStore.get(frameKey)) draw('posts')
  ask('/users/login/history', { is_mobile: false })
  ask('/languages/with/configs?allowToSwitch=false&ou=null')
  // Once the page has asked for its styles: on a slow line, nothing shows without them.
  setTimeout(() => {
    files?.forEach(load)
    ask('/custom_translations')
  })
}
