/*
 * Builds a bare feed page from one that the client has drawn: the frame around the list, the links
 * to the style sheets, and the markup of cards by the id of their post. copyClient scrolls the
 * drawn page until it has collected enough cards, then returns a function that writes the page for
 * a given count. The script in that page fills the list first and then follows likes over a
 * socket.
 */
import { pause, turns } from './measures'
import type { MeasuredPage } from './pages'

/**
 * Writes "<" as an escape, since a closing script tag within a card would end the script early.
 * Backslashes in the regular expression are doubled because this template takes one away. With a
 * count of 500 and 60 cards, the middle is 250: places 250 to 309 keep their ids, and place 3 gets
 * 1,000,003.
 */
const script = (cards: [number, string][], count: number) => `
const cards = new Map(${JSON.stringify(cards).replaceAll('<', '\\u003c')})
const list = document.getElementById('list')

async function showPosts() {
  const answer = await fetch('/api/posts/all?page=1')
  const items = await answer.json()
  list.innerHTML = items.map(({ post }) => cards.get(post.id) ?? '').join('')
}

// Only the cards in the middle keep the ids of their posts: the benchmark likes a post there.
function repeatCards(count) {
  const markup = [...cards]
  const middle = Math.floor(count / 2)
  list.innerHTML = Array.from({ length: count }, (_, index) => {
    const [id, card] = markup[index % markup.length]
    const isPost = index >= middle && index < middle + markup.length
    return isPost ? card : card.replace('data-post="' + id + '"', 'data-post="' + (1e6 + index) + '"')
  }).join('')
}

function followLikes() {
  const socket = new WebSocket(location.origin.replace('http', 'ws') + '/socket/?EIO=4&transport=websocket')
  socket.onmessage = ({ data }) => {
    if (data[0] === '0') socket.send('40')
    if (data === '2') socket.send('3')
    const [, change, id] = /^42\\["(add|delete)_like_(\\d+)"/.exec(data) ?? []
    const count = id && list.querySelector('[data-post="' + id + '"] .counter')?.childNodes[1]
    if (count) count.data = ' ' + (Number(count.data) + (change === 'add' ? 1 : -1)) + ' '
  }
}

${count ? `repeatCards(${count})` : 'showPosts()'}
followLikes()`

/**
 * The least that a browser can do to show the feed: the frame is part of the page, the posts come from the server, and
 * the markup of each card is written at once. The markup is copied from a page that the client has drawn. With a count,
 * the page has that many cards.
 */
export async function copyClient({ page }: MeasuredPage) {
  await pause(1000)
  const { styles, frame, cards, first } = await page.evaluate(async (wanted) => {
    const drawn = '[data-post]:has(a)'
    const frame = document.querySelector('#app')!.cloneNode(true) as HTMLElement
    const list = frame.querySelector('[data-post]')!.parentElement!
    for (const card of frame.querySelectorAll('[data-post]')) card.remove()
    for (const column of frame.querySelectorAll('aside')) column.innerHTML = '' // comes after the posts
    list.id = 'list'
    const first = document.querySelectorAll(drawn).length
    const cards = new Map<number, string>()
    const scroller = document.querySelector('.scrollable')!
    while (cards.size < wanted) {
      // Keyed by post, so a card that is still there after the next scroll replaces itself and the
      // size counts different posts. The order stays that of the first sight.
      for (const card of document.querySelectorAll<HTMLElement>(drawn))
        cards.set(Number(card.dataset.post), card.outerHTML)
      scroller.scrollTop += 400
      await new Promise((resolve) => setTimeout(resolve, 50))
    }
    const styles = [...document.querySelectorAll('link[rel=stylesheet]')].map((link) => link.outerHTML)
    return { styles: styles.join(''), frame: frame.outerHTML, cards: [...cards], first }
  }, turns(60))
  // With a count of 0, only the cards that stood there before scrolling go along, so the page
  // doesn't carry markup of later posts; showPosts writes nothing for a post it has no card for.
  return (count: number) => `<!doctype html>
<html lang="fr" style="--accent: #2f5bd7"><head><meta charset="utf-8"><base href="/">${styles}</head>
<body>${frame}<script type="module">${script(count ? cards : cards.slice(0, first), count)}</script></body></html>`
}
