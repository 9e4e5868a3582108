// Draws the text of a public article before the client is there. `start.ts` has asked for it, and loads this script
// for visitors who come to read one.
import { prepareContent } from '@/components/knowledge/blog/article/content'
import articleStyles from '@/components/knowledge/blog/article/article.css?inline'
import { withoutHeaps } from '@/core/accents'
import { flag } from '@/core/answerShapes'
import textStyles from '@/components/ui/display/storedHtml.css?inline'
import { read } from '@/presentation/html/read'
import type { BlogArticle } from '@/services/knowledge/blog/records'
import { copyPlain, create, createPicture, findAnswer, handOver } from './drawing'

/**
 * The browser sets `currentScript` only during the script's first synchronous run, so both values
 * are read here and not after the `await` in `start`.
 */
const { language, files } = document.currentScript!.dataset
const answer = findAnswer('/blog/public/articles/')

function draw(element: HTMLElement, article: BlogArticle) {
  const content = Object.values(article.contents).find(({ locale }) => locale === language)
  if (!content) return
  const { thumbnail } = content
  // A `gallery` whose thumbnail has id 7, with `files` as `/api/`, leads to
  // `/api/download/blog-article/attachments/7?isFull=false`. Another type, or no thumbnail, gives
  // an empty list, and `story` then has no media box at all.
  const cover = ['article', 'gallery'].includes(article.type) && thumbnail
  const media = cover
    ? createPicture(`${files}download/blog-article/attachments/${thumbnail.id}?isFull=false`, files!)
    : []
  const text = read(prepareContent(content.content, read))

  const story = create(
    'article',
    'story',
    create('h1', '', withoutHeaps(content.title)),
    create('p', 'tags'),
    ...(media.length ? [create('div', 'media', ...media)] : []),
    create('div', 'text stored-html', ...copyPlain(text.content, files!)),
  )
  const hasTrail = flag.read(article.show_navigation)
  const main = create('div', 'main', ...(hasTrail ? [create('div', 'trail')] : []), story)
  const columns = create('div', hasTrail ? 'columns' : 'columns is-alone', main)
  // The styles sit inside the element, so the call that empties it in `handOver` takes them away
  // together with the text.
  element.replaceChildren(
    create('div', hasTrail ? 'bar has-menus' : 'bar'),
    create('main', 'blog-article', columns),
    create('style', '', textStyles, articleStyles, ownStyles),
  )
  element.classList.add('has-article')
  element.removeAttribute('aria-hidden')
}

const ownStyles = `
.first-frame.has-article { overflow-y: auto; background: var(--ground); pointer-events: auto }
.has-article .bar { height: 61px; border-bottom: 1px solid var(--line); background: var(--surface) }
.has-article .trail { height: 44px }
@media (width < 600px) { .has-article .has-menus { height: 113px } }`

async function start() {
  // `findAnswer` gives undefined when nothing was asked for; awaiting that is harmless, and the
  // check below ends the run.
  const given = await answer
  const element = document.querySelector<HTMLElement>('.first-frame')
  if (!given?.isOk || !element?.clientHeight) return // refused, or the client was quicker
  // Text that doesn't parse throws before the frame is touched. Drawing comes first, so `handOver`
  // starts with the article already in place.
  draw(element, JSON.parse(given.text))
  handOver(element, '.story')
}
start().catch(() => {}) // the client does all of it again
