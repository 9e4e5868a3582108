/*
 * Keeps a picture of the feed's first card, as HTML with its styles, in storage for the next
 * start. The card is drawn out of sight with marks for its texts, stripped, and put into a frame
 * of boxes measured on the page. Other posts are then drawn the same way to learn which members
 * leave the words at the same height. What was learned carries over only for the same user and
 * build.
 */
import { h, render } from 'vue'
import PostCard from '@/components/posts/post/PostCard.vue'
import type { CardProps } from '@/components/posts/post/card'
import { whenIdle } from '@/core/later'
import { NotedStore } from '@/core/storage'
import { User } from '@/core/user/user'
import { frameKey, getFilled, toTextMark, type PostFrame } from '@/services/posts/postFrame'
import { fillLists } from '@/services/posts/posts'
import type { Post } from '@/services/posts/records'
import { getScroller } from './scrolling'

declare const __BUILD_ID__: string

const texts = [
  'user.first_name',
  'user.last_name',
  'workspace.category.name',
  'workspace.name',
  'folder.name',
  'content',
]

/** A post with a mark in place of each text. */
function createMarkedPost({ workspace }: Post) {
  // The number in a mark is the place in texts, so both orders must agree: mark 3 stands for
  // workspace.name.
  const [firstName, lastName, category, name, folder, content] = texts.map((_, index) => toTextMark(index))
  return fillLists({
    id: 0,
    user: { id: 0, first_name: firstName, last_name: lastName },
    workspace: { ...workspace, name, category: { ...workspace.category, name: category } },
    folder: { id: 0, name: folder },
    content,
    created_at: new Date().toISOString(),
  } as unknown as Post)
}

const findWords = (card: Element) => card.querySelector('.stored-html')
const getWordsTop = (card: Element) =>
  Math.round((findWords(card)?.getBoundingClientRect().top ?? 0) - card.getBoundingClientRect().top)

/** Drawn where nobody sees it, by the card that draws all posts. */
function drawCard(props: CardProps, width: number) {
  const element = document.createElement('div')
  // Hidden this way it still has a layout to measure, which display: none would not give. The
  // width decides where lines wrap.
  element.style.cssText = `position: fixed; visibility: hidden; width: ${width}px`
  document.body.append(element)
  try {
    render(h(PostCard, props), element)
    const drawn = element.firstElementChild as HTMLElement
    drawn.style.contentVisibility = 'visible' // else it is as high as it was guessed to be
    // Measured on the drawn card, since a clone outside the document has no layout; cloned, since
    // unmounting takes the drawn one away.
    return { card: drawn.cloneNode(true) as Element, wordsTop: getWordsTop(drawn) }
  } finally {
    render(null, element)
    element.remove()
  }
}

/** Leaves the header and the words, folded as they are: no pictures, no colours, and no text besides the marks. */
function strip(card: Element) {
  const words = findWords(card)!
  // From the words up to the card, whatever follows goes at each level; what stands before them
  // stays.
  for (let part = words; part !== card; part = part.parentElement!) while (part.nextSibling) part.nextSibling.remove()
  for (const part of card.querySelectorAll('[style], i, img')) if (!part.contains(words)) part.remove()
  // A space that doesn't collapse keeps the line as high as with a date.
  for (const date of card.querySelectorAll('time')) date.textContent = '\u00a0'
  card.removeAttribute('style')
  // The list of attributes shrinks as they are removed, hence the copy. Classes and data-v marks
  // stay because selectors need them.
  for (const part of [card, ...card.querySelectorAll('*')])
    for (const { name } of [...part.attributes]) if (!/^(class|style|data-v-.*)$/.test(name)) part.removeAttribute(name)
}

/** The client's styles for these elements, and for whatever people may write. */
function findStyles(elements: Element) {
  const applies = (rule: CSSRule & { selectorText?: string; cssRules?: CSSRuleList }): boolean => {
    if (!rule.selectorText) return [...(rule.cssRules ?? [])].some(applies)
    // A query never finds pseudo-elements, so ".a::before" is tested as ".a" and ".a > ::before"
    // as ".a > *". ".stored-html ul li" counts as ".stored-html", whatever this post holds.
    const selector = rule.selectorText
      .replace(/(\.stored-html) .*/, '$1')
      .replace(/(^|[\s,>+~])?::[\w-]+/g, (_, before) => (before === undefined ? '' : `${before}*`))
    return elements.querySelector(selector) !== null
  }
  // Reading the rules of a sheet from another origin throws. Inline sheets have no href and are
  // left out too.
  const sheets = [...document.styleSheets].filter(({ href }) => href?.startsWith(location.origin))
  return sheets.flatMap(({ cssRules }) => [...cssRules].filter(applies).map(({ cssText }) => cssText)).join('')
}

/**
 * The last box carries the min-height, which reaches the card only by inheriting.
 */
const ownStyles = `
.post { min-height: inherit; align-content: start }
.picture { aspect-ratio: 3 / 2; border-radius: var(--radius); background: var(--placeholder) }`

/**
 * What posts may hold besides their words, without anything else standing there. The page draws no others: it knows no
 * rules.
 */
async function findMembers(posts: Post[], known: string[], isPlain: (post: Post) => boolean) {
  const members = new Set(known)
  for (const post of posts.slice(0, 10)) {
    // Nothing to learn here, so the costly drawing is spared.
    if (getFilled(post).every((name) => members.has(name))) continue
    await whenIdle(200)
    if (!document.hidden) break
    if (isPlain(post)) for (const name of getFilled(post)) members.add(name)
  }
  return [...members]
}

/** Leaves the frame of the feed's first card for the next start, with boxes for what stands above it. */
export async function keepPostFrame(posts: Post[]) {
  const first = document.querySelector<HTMLElement>('[data-post]')
  const scroller = getScroller(first)
  const userId = User.getUserObject()?.id
  if (!first || !scroller || !userId || User.isSwitched()) return

  const frame = document.createElement('div')
  const addBox = ({ left, top, width, height }: DOMRect, isLast = false) => {
    // Places are kept as if scrolled to the top: a card at -150 with 200 scrolled stands at 50.
    // The last box may grow with its text.
    const place = { left, top: top + scroller.scrollTop, width, [isLast ? 'min-height' : 'height']: height }
    const box = document.createElement('div')
    for (const [name, size] of Object.entries(place)) box.style.setProperty(name, `${size}px`)
    box.style.position = 'absolute'
    frame.append(box)
    return box
  }
  const firstPlace = first.getBoundingClientRect()
  // Climbs to the scroller and boxes what comes before at each level, except what is flat or
  // begins left of the card.
  for (let part: Element = first; part !== scroller; part = part.parentElement!)
    for (let next = part.previousElementSibling; next; next = next.previousElementSibling) {
      const box = next.getBoundingClientRect()
      if (box.height > 1 && box.left >= firstPlace.left) addBox(box).className = 'card'
    }
  const { card, wordsTop } = drawCard({ post: createMarkedPost(posts[0]) }, firstPlace.width)
  strip(card)
  addBox(firstPlace, true).append(card)

  const last = NotedStore.get<PostFrame>(frameKey)
  const isPlain = (post: Post) => drawCard({ post, isAhead: true }, firstPlace.width).wordsTop === wordsTop
  const known = last?.userId === userId && last.build === __BUILD_ID__ ? last.members : []
  // The styles are picked from the finished frame, before the wait for the members; nothing is
  // stored until that wait ends.
  NotedStore.set(frameKey, {
    userId,
    build: __BUILD_ID__,
    width: innerWidth,
    html: `<style>${findStyles(frame)}${ownStyles}</style>${frame.innerHTML}`,
    texts,
    members: await findMembers(posts, known, isPlain),
  } satisfies PostFrame)
}
