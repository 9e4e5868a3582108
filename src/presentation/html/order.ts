import { isBlockName } from './blocks'

const toTest = (names: string) => RegExp(`^(${names.replace(/\s/g, '')})$`, 'i')

/** Browsers open these anew in each paragraph until somebody ends them. */
const isMark = toTest('a|b|big|code|em|font|i|nobr|s|small|strike|strong|tt|u')
const isEndless = toTest('area|base|body|br|col|embed|head|hr|html|img|input|link|meta|param|source|track|wbr')
/** What these hold isn't read as tags. */
const isSealed = toTest('iframe|noembed|noframes|script|style|textarea|title|xmp')
const isHeading = toTest('h[1-6]')

/** The parts of a table, and what each of them lies in. */
const holders = new Map([
  ...['caption', 'colgroup', 'tbody', 'tfoot', 'thead'].map((name) => [name, toTest('table')] as const),
  ['tr', toTest('table|tbody|tfoot|thead')],
  ...['td', 'th'].map((name) => [name, toTest('table|tbody|tfoot|thead|tr')] as const),
])
/** Browsers add the rows that somebody has left out, so they count with their table. */
const weigh = (name: string) => (name === 'table' ? 3 : /^t(r|body|foot|head)$/.test(name) ? 0 : 1)
/** A tag within one of these ends nothing around it. */
const isBorder = toTest('applet|button|caption|marquee|object|table|td|template|th')

/** Drawings and formulas follow rules of their own. The second ones hold nothing but words. */
const isDrawing = toTest('svg|math')
const isDrawn = toTest(
  `a|animate.*|circle|clippath|defs|ellipse|fe.+|filter|g|image|line|lineargradient|marker|mask|metadata|mpath|path|
  pattern|polygon|polyline|radialgradient|rect|set|stop|switch|symbol|text|textpath|tspan|use|view|maction|menclose|
  merror|mfenced|mfrac|mmultiscripts|mover|mpadded|mphantom|mprescripts|mroot|mrow|mspace|msqrt|mstyle|msub|msubsup|
  msup|mtable|mtd|mtr|munder|munderover|none|semantics|[a-z]+:.+`,
)
const isLabel = toTest('annotation|desc|style|title|mi|mn|mo|ms|mtext')

/** No honest text has more elements within each other. Browsers fail at twice as many. */
const deepest = 150

/** Attributes without a value. None is a word that people type behind a "<". */
const isFlag = toTest(
  `|allowfullscreen|async|autoplay|border|checked|compact|controls|data-.+|defer|disabled|download|hidden|ismap|itemscope|
  loop|multiple|muted|noshade|nowrap|open|playsinline|readonly|required|reversed|selected|[a-z]+:[a-z]+`,
)
/** Elements of old that today's browsers don't know, and Word's own, which have a colon. */
const isForeign = toTest('bgsound|blink|layer|multicol|spacer|.+:.*')
const isElement = (name: string) =>
  isForeign.test(name) || !(document.createElement(name) instanceof HTMLUnknownElement || name.includes('-'))

/**
 * In "a <b", "x <y et z> w" or "Ana <ana@example.org>" browsers would read a tag, and the words would disappear. `known`
 * names elements that only another program has.
 */
const isMeant = (name: string, attributes: string, known: Set<string>) =>
  /\w(=\S|\s*=\s*["'])/.test(attributes) ||
  ((known.has(name) || isElement(name)) && attributes.split(/[\s/]+/).every((word) => isFlag.test(word)))

// From here on exactly as browsers read it, so that nothing is a tag for them alone. A hard blank isn't a blank.
const beginning = /<(?:(\/?)([a-z][\w:.-]*)(?=[ \t\n\f\r/>])|!--|[a-z!?/])/gi
const declaration = /<[!?][^<>]*>/y
const lineEnd = /[ \t]*\r?\n/y
/** The end of the tag, or its next attribute. */
const attribute =
  /[ \t\n\f\r/]*(?:(>)|[^ \t\n\f\r/<>=]+(?:[ \t\n\f\r]*=[ \t\n\f\r]*(?:"[^"]*"|'[^']*'|[^ \t\n\f\r"'<>][^ \t\n\f\r<>]*|(?=>)))?)/y

/** Where a tag ends. 0 if it never does, or has more attributes than anybody needs: cleaning them takes too long. */
function findEnd(html: string, nameEnd: number) {
  attribute.lastIndex = nameEnd
  for (let count = 0; count < 100; count++) {
    const found = attribute.exec(html)
    if (!found) return 0
    if (found[1]) return attribute.lastIndex
  }
  return 0
}

/**
 * Finds what comes next from a place on. Places only grow, and nothing is looked for twice, so that a whole text takes no
 * longer than its length, however often somebody asks.
 */
function seek(html: string, pattern: RegExp) {
  let found: RegExpExecArray | null | undefined
  return (index: number) => {
    pattern.lastIndex = index
    if (found === undefined || (found && found.index < index)) found = pattern.exec(html)
    return found
  }
}

export interface OpenElement {
  /** Empty once it has ended before what lies within it. */
  name: string
  /** Which tag of the text began it. */
  count: number
  /** How many elements are open, this one included. */
  depth: number
  /** The place of the innermost block. */
  block: number
  /** Has no box of its own. */
  isLost: boolean
}

/** What is open at one place of a text. */
class Nest {
  readonly open: OpenElement[] = [{ name: '', count: 0, depth: 0, block: 0, isLost: false }]
  private count = 0
  /** How many elements the browser may still set anew because their ends are in the wrong order. */
  private patience = 2000

  /** The place of the innermost such element, or 0 if there is none before the border. */
  private find(isSought: (name: string) => boolean, isEnd: (name: string) => boolean = () => false) {
    const last = Math.max(0, this.open.length - 500)
    for (let index = this.open.length - 1; index > last; index--) {
      const { name } = this.open[index]
      if (isSought(name)) return index
      if (isEnd(name)) return 0
    }
    return 0
  }

  /** Ends all from this place on, and returns the tags for it. */
  private endFrom(index: number) {
    const ended = this.open.splice(index).reverse()
    while (this.open.length > 1 && !this.open.at(-1)!.name) this.open.pop()
    return ended.map(({ name, isLost }) => (name && !isLost ? `</${name}>` : '')).join('')
  }

  /** Ends what can't hold such an element. */
  private makeRoom(name: string) {
    const isClosed = (each: string) => isBorder.test(each)
    const endInnermost = (...[isSought, isEnd]: Parameters<Nest['find']>) => {
      const index = this.find(isSought, isEnd)
      return index ? this.endFrom(index) : ''
    }
    if (name === 'a' || name === 'nobr')
      return this.find((each) => each === name, isClosed) ? this.end(name, `</${name}>`) : ''
    if (!isBlockName(name)) return ''
    const entry = [/^li$/, /^d[dt]$/].find((each) => each.test(name))
    const isOutside = (each: string) => isBlockName(each) && !/^(address|div|p)$/.test(each)
    let ends = entry ? endInnermost((each) => entry.test(each), isOutside) : ''
    ends += endInnermost((each) => each === 'p', isClosed)
    if (isHeading.test(name) && isHeading.test(this.open.at(-1)!.name)) ends += this.endFrom(this.open.length - 1)
    return ends
  }

  /** Returns the tag with the ends that are missing before it. */
  begin(name: string, tag: string) {
    this.count++
    this.patience += 5
    const holder = holders.get(name)
    const index = holder ? this.find((each) => holder.test(each)) : 0
    if (holder && !index) return tag // the browser overlooks it as well
    let ends = holder ? this.endFrom(index + 1) : this.makeRoom(name)
    if (isEndless.test(name)) return ends + tag

    const isBlock = isBlockName(name)
    const { depth, block } = this.open.at(-1)!
    // So many marks that nobody has ended.
    if (!isBlock && depth >= deepest && this.open.length > block + 10) ends += this.endFrom(block + 1)
    const around = this.open.at(-1)!
    const isLost = isBlock && around.depth >= deepest
    this.open.push({
      name,
      count: this.count,
      depth: around.depth + (isLost ? 0 : weigh(name)),
      block: isBlock && !isLost ? this.open.length : around.block,
      isLost,
    })
    return ends + (isLost ? ' ' : tag)
  }

  /** Returns the tag with the ends that are missing before it. */
  end(name: string, tag: string) {
    this.patience += 5
    const isPart = name === 'table' || holders.has(name)
    const isWide = isMark.test(name) || isBlockName(name)
    const index = this.find(
      (each) => each === name || (isHeading.test(name) && isHeading.test(each)),
      (each) => {
        if (isPart) return each === 'table'
        return isBorder.test(each) || (name === 'li' && /^[ou]l$/.test(each)) || (!isWide && isBlockName(each))
      },
    )
    if (!index) return isMark.test(name) ? '' : tag
    const element = this.open[index]
    const within = this.open.slice(index + 1)
    if (isMark.test(name) && within.length) {
      // The browser ends it all the same, and opens anew what lies between.
      const blocks = within.filter((each) => isBlockName(each.name)).length
      this.patience -= blocks ? this.count - element.count : within.length
      if (blocks < 6 && this.patience > 0) {
        element.name = ''
        return tag
      }
    }
    const ends = this.endFrom(index + 1)
    this.endFrom(index)
    return ends + (element.isLost ? ' ' : tag)
  }
}

/** Hears of each tag, and of the elements that are open after it. The first one stands for the whole text. */
type Follower = (
  tag: { name: string; isEnd: boolean; start: number; end: number },
  open: readonly OpenElement[],
) => void

/**
 * HTML as a browser can take it. Signs that somebody has typed stay signs, and the browser's work grows with the length
 * alone: what nobody has ended ends with the element around it, and blocks too deep within others lose their own box.
 * All else stays. In what a browser has written, such as a copied page, signs are escaped and each tag is one.
 */
export function order(html: string, isWrittenByBrowser = false, follow?: Follower) {
  const nest = new Nest()
  const findCommentEnd = seek(html, /--!?>/g)
  const findEndOf: Record<string, ReturnType<typeof seek>> = {}
  /** What has begun with attributes ends, too. Names with a hyphen are no words of a text that also ends them. */
  const known = new Set([...html.matchAll(/<\/([a-z][\w.]*-[\w.-]*)/gi)].map(([, name]) => name.toLowerCase()))
  let drawing = ''
  let result = ''
  let done = 0
  const write = (text: string, end: number) => {
    result += text
    done = beginning.lastIndex = end
  }

  const startsLine = (index: number) => !isWrittenByBrowser && (!index || html[index - 1] === '\n')
  /** With its line, if it stands alone there. */
  function leaveOut(start: number, end: number) {
    lineEnd.lastIndex = end
    write('', startsLine(start) && lineEnd.test(html) ? lineEnd.lastIndex : end)
  }

  beginning.lastIndex = 0
  for (let found = beginning.exec(html); found; found = beginning.exec(html)) {
    const [start, slash, written = ''] = found
    const at = found.index
    const nameEnd = beginning.lastIndex
    const name = written.toLowerCase()
    result += html.slice(done, at)

    if (/^<[!?]/.test(start)) {
      declaration.lastIndex = at
      const found = start === '<!--' ? findCommentEnd(at + 2) : declaration.exec(html)
      if (found) leaveOut(at, found.index + found[0].length)
      else write('&lt;', at + 1)
      continue
    }

    const end = name && name !== 'plaintext' ? findEnd(html, nameEnd) : 0
    const isWithinDrawing =
      drawing !== '' &&
      (slash
        ? name === drawing || isDrawn.test(name) || isLabel.test(name)
        : isDrawn.test(name) || (isLabel.test(name) && html.startsWith(`</${name}`, html.indexOf('<', end))))
    const isTag =
      end &&
      (isWrittenByBrowser ||
        isWithinDrawing ||
        isDrawing.test(name) ||
        isMeant(name, html.slice(nameEnd, end - 1), known))
    if (!isTag) {
      write('&lt;', at + 1)
      continue
    }
    const tag = html.slice(at, end)
    known.add(name)

    if (drawing && !isWithinDrawing) result += `</${drawing}>`
    if (!isWithinDrawing || name === drawing) drawing = !slash && isDrawing.test(name) ? name : ''
    if (isWithinDrawing || isDrawing.test(name)) write(tag, end)
    else if (slash) write(nest.end(name, tag), end)
    else if (isSealed.test(name)) {
      findEndOf[name] ??= seek(html, RegExp(`</${name}[ \\t\\n\\f\\r/>]`, 'gi'))
      const next = findEndOf[name](end)
      // A script may hold its own end. Nobody needs it.
      if (name === 'script') write('', next?.index ?? end)
      else if (name === 'style' && next && startsLine(at)) leaveOut(at, findEnd(html, next.index + 7) || next.index)
      else write(next ? html.slice(at, next.index) : `${tag}</${name}>`, next?.index ?? end)
    } else write(nest.begin(name, tag), end)
    follow?.({ name, isEnd: slash !== '', start: at, end }, nest.open)
  }
  return result + html.slice(done)
}
