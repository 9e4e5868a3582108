// Draws the words of the first post before the client is there, in the frame that the client has left at the last visit
// (`components/posts/feed/postFrame.ts`). `start.ts` has asked for the posts, and loads this script.
import { withoutHeaps } from '@/core/accents'
import { NotedStore } from '@/core/storage'
import { isOrderly } from '@/presentation/html/orderly'
import { frameKey, getFilled, marks, type PostFrame } from '@/services/posts/postFrame'
import { copyPlain, create, findAnswer } from './drawing'

const { files } = document.currentScript!.dataset
const answers = Promise.all(['/posts/all?page=1', '/user/information'].map(findAnswer))

type Entry = Record<string, unknown>
const find = (post: Entry, path: string) =>
  path.split('.').reduce<unknown>((value, name) => (value as Entry | null)?.[name], post)

function draw(element: HTMLElement, { html, texts }: PostFrame, post: Entry) {
  const frame = document.createElement('template')
  frame.innerHTML = html
  const places = document.createTreeWalker(frame.content, NodeFilter.SHOW_TEXT)
  const nodes: Text[] = []
  while (places.nextNode()) nodes.push(places.currentNode as Text)
  for (const node of nodes) {
    const words = document.createElement('template')
    node.data = node.data.replace(marks, (_, mark: string, isWhole: string) => {
      const text = String(find(post, texts[mark.charCodeAt(0) - 0xe000]) ?? '')
      if (text.startsWith('<')) {
        if (!isOrderly(text)) return '' // the client sets it in order
        words.innerHTML = text
      }
      return isWhole ? text : text.charAt(0)
    })
    node.data = withoutHeaps(node.data)
    if (!node.data) node.parentElement?.remove()
    else if (words.innerHTML) node.replaceWith(...copyPlain(words.content, files!))
  }
  if ((post.attachments as { thumbnail?: boolean }[] | undefined)?.some(({ thumbnail }) => !thumbnail))
    frame.content.querySelector('.post')?.append(create('div', 'picture'))
  // Apart from the client's styles, which may be newer.
  const host = create('section', 'first-post')
  host.attachShadow({ mode: 'open' }).append(frame.content)
  element.replaceChildren(host)
}

async function start() {
  const frame = NotedStore.get<PostFrame>(frameKey)
  const [posts, person] = await answers
  const element = document.querySelector<HTMLElement>('.first-frame')
  if (!frame || !posts?.isOk || !person?.isOk || !element?.clientHeight) return // refused, or the client was quicker
  const { id, users_reported: reported } = JSON.parse(person.text)
  const [entry] = Object.values<Entry>(JSON.parse(posts.text)) // a list with gaps is a record
  const post = { ...entry, ...(entry?.post as Entry) }
  const isPlain = getFilled(post).every((name) => name === 'post' || frame.members.includes(name))
  if (!post.content || !isPlain || reported?.length) return // the client knows what is to show
  if (frame.userId === Number(id) && frame.width === innerWidth) draw(element, frame, post)
}
start().catch(() => {}) // the client does all of it again
