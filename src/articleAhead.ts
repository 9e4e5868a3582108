// Draws the text of a public article before the client is there. `src/ahead.ts` has asked for it, and loads this script
// for visitors who come to read one.
import { prepareContent } from './components/knowledge/blog/article/content'
import articleStyles from './components/knowledge/blog/article/article.css?inline'
import textStyles from './components/ui/display/storedHtml.css?inline'
import type { BlogArticle } from './services/knowledge/blog/records'

const { language, files } = document.currentScript!.dataset
/**
 * Keys are matched by a part because they hold more than the path. The value is a promise, or
 * undefined if there is no such request.
 */
const answer = [...(window.answersAhead ?? [])].find(([address]) => address.includes('/blog/public/articles/'))?.[1]

function create(tag: string, className: string, ...content: (Node | string)[]) {
  const element = document.createElement(tag)
  element.className = className
  element.append(...content)
  return element
}

/**
 * Names are in capitals because `tagName` is so for HTML elements.
 */
const plain = new Set('P H1 H2 H3 H4 H5 H6 UL OL LI BLOCKQUOTE STRONG B EM I U S BR DIV SPAN'.split(' '))

/** The client cleans what it shows. Until then there are only elements that can do nothing, made anew. */
function copy(source: Node): (Node | string)[] {
  // Each node may yield none, one or several results: `<p>a <a>b</a></p>` becomes a paragraph with
  // the texts "a " and "b", without the link.
  return [...source.childNodes].flatMap((node) => {
    if (node.nodeType === Node.TEXT_NODE) return [node.textContent ?? '']
    if (!(node instanceof HTMLElement)) return []
    if (node instanceof HTMLImageElement) return createPicture(node.getAttribute('src') ?? '', node.alt)
    if (node.tagName === 'A') return copy(node)
    // Unlike a link, an element outside the set is dropped with all it contains.
    if (!plain.has(node.tagName)) return []
    // The whole class name has to match: `col col-6` stays, while `ql-align-center ql-indent-1`
    // becomes empty because of the space. Other attributes are lost, apart from `data-list` below.
    const twin = create(node.tagName, /^(cols|col col-\d+|ql-[\w-]+)$/.test(node.className) ? node.className : '')
    if (node.dataset.list) twin.dataset.list = node.dataset.list
    twin.append(...copy(node))
    return [twin]
  })
}

/** The platform's own pictures only. */
function createPicture(address: string, alt = '') {
  // `files` may be a mere path such as `/api/`, which can't be parsed without the page's address
  // as its base.
  const home = new URL(files!, location.href)
  if (!URL.canParse(address, home) || new URL(address, home).origin !== home.origin) return []
  return [Object.assign(create('img', ''), { src: address, alt })]
}

function draw(place: HTMLElement, article: BlogArticle) {
  // Without a text in the page's language, the frame stays as it was.
  const content = article.contents.find(({ locale }) => locale === language)
  if (!content) return
  const { thumbnail } = content
  const cover = ['article', 'gallery'].includes(article.type) && thumbnail
  const media = cover ? createPicture(`${files}download/blog-article/attachments/${thumbnail.id}?isFull=false`) : []
  // What is parsed into a template stays inert: its scripts don't run and its pictures don't load.
  // `copy` then picks from it.
  const text = document.createElement('template')
  text.innerHTML = prepareContent(content.content)

  const story = create(
    'article',
    'story',
    create('h1', '', content.title),
    create('p', 'tags'),
    ...(media.length ? [create('div', 'media', ...media)] : []),
    create('div', 'text stored-html', ...copy(text.content)),
  )
  const hasTrail = Boolean(article.show_navigation)
  const main = create('div', 'main', ...(hasTrail ? [create('div', 'trail')] : []), story)
  const columns = create('div', hasTrail ? 'columns' : 'columns is-alone', main)
  place.replaceChildren(
    create('div', hasTrail ? 'bar has-menus' : 'bar'),
    create('main', 'blog-article', columns),
    create('style', '', textStyles, articleStyles, ownStyles),
  )
  place.classList.add('has-article')
  place.removeAttribute('aria-hidden')
}

const ownStyles = `
.first-frame.has-article { overflow-y: auto; background: var(--ground); pointer-events: auto }
.has-article .bar { height: 61px; border-bottom: 1px solid var(--line); background: var(--surface) }
.has-article .trail { height: 44px }
@media (width < 600px) { .has-article .has-menus { height: 113px } }`

/** Whoever has begun to read goes on from there once the client has drawn the same. */
function handOver(place: HTMLElement) {
  let position = 0
  // A hidden element has no height and reports 0 as its scroll position; the check keeps that from
  // overwriting the last real one.
  place.addEventListener('scroll', () => place.clientHeight && (position = place.scrollTop))
  const client = document.getElementById('app')!
  const observer = new MutationObserver(() => {
    // The observer goes on until the story stands inside a scrollable parent, as there is nothing
    // to scroll before that.
    const scroller = client.querySelector('.story')?.closest('.scrollable')
    if (!scroller) return
    observer.disconnect()
    scroller.scrollTop = position
    place.replaceChildren()
  })
  // `subtree` is needed because the story may appear at any depth below `app`.
  observer.observe(client, { childList: true, subtree: true })
}

async function start() {
  const given = await answer
  const place = document.querySelector<HTMLElement>('.first-frame')
  if (!given?.isOk || !place?.clientHeight) return // refused, or the client was quicker
  // Both calls run without a pause, so the observer can't report between them. If parsing throws,
  // neither takes effect.
  draw(place, JSON.parse(given.text))
  handOver(place)
}
start().catch(() => {}) // the client does all of it again
