// Runs in every measured page before anything else, and notes what happens there.
const marks = (window.marks = { firstCard: 0, events: {}, changedAt: 0, changedCards: [] })

/**
 * A frame callback runs before the browser paints. The message sent from it arrives as a task of
 * its own, so `run` notes a time after that frame's layout and paint.
 */
const afterFrame = (run) =>
  requestAnimationFrame(() => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = run
    port2.postMessage(null)
  })

/**
 * 0 until the first words are found, 1 while their frame is awaited, then the time itself; the 1
 * keeps later changes from starting the wait again.
 */
let wordsAt = 0
function tellFirstCard() {
  marks.firstCard = performance.now()
  const firstPaint = performance.getEntriesByType('paint')[0]?.startTime ?? marks.firstCard
  navigator.sendBeacon(`/bench/first-card?${firstPaint}&${wordsAt || marks.firstCard}&${marks.firstCard}`)
}

let isShown = false
function noteCards(records) {
  if (!wordsAt && document.querySelector('.first-post')) {
    wordsAt = 1
    afterFrame(() => (wordsAt = performance.now()))
  }
  if (!isShown && document.querySelector('[data-post] a, .story .text p, .landing-head h1:not(:empty)')) {
    isShown = true
    afterFrame(tellFirstCard)
  }
  // Text nodes have no `closest`, so their parent is asked. Changes outside a card give undefined
  // and are dropped below.
  const cards = records.map(({ target }) => (target.closest ? target : target.parentElement)?.closest('[data-post]'))
  const ids = cards.filter(Boolean).map(({ dataset }) => Number(dataset.post))
  if (!ids.length) return
  marks.changedCards = [...new Set([...marks.changedCards, ...ids])]
  afterFrame(() => (marks.changedAt = performance.now()))
}
new MutationObserver(noteCards).observe(document, {
  childList: true,
  subtree: true,
  characterData: true,
  attributes: true,
})

// Live events, as they arrive: '42["add_like_7",{…}]'.
window.WebSocket = class extends WebSocket {
  constructor(...options) {
    super(...options)
    this.addEventListener('message', ({ data }) => {
      const name = /^42\["(\w+)"/.exec(data)?.[1]
      if (name) marks.events[name] = performance.now()
    })
  }
}
