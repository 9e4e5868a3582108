interface Part {
  name: string
  inner: Part[]
  /** Ids of what is drawn with it, or in its place. */
  others: string[]
  /** What is drawn with each part in it. */
  handedOn: string[]
  weight?: number
}

/** So many shapes take a slow computer some seconds. */
const most = 10_000

/** Letters written as numbers, and names for whole texts, could hide anything. The usual formats have names, too. */
const isHiding = (svg: string) =>
  /<!(?:ATTLIST|ELEMENT)|encoding=["'](?!utf-8)/i.test(svg) ||
  /&#(?!(?:3[489]|45|6[02]|x2[267d]|x3[ce]);)0*(?:x0*[2-7][\da-f]|3[3-9]|[4-9]\d|1[01]\d|12[0-6]);/i.test(svg) ||
  /data:(?:image\/svg|text)/i.test(svg.replace(/\s|&#(?:x[9ad]|9|1[03]);/gi, '')) ||
  svg.split('<!ENTITY').some((entity, index) => index && !/^\s+\w+\s+(["'])[a-z]+:[\w:/.-]+\1\s*>/i.test(entity))

/** One that is written in another way could be any, so it counts as the whole. */
const findOthers = (text: string) =>
  /\\[\da-f]/i.test(text)
    ? ['']
    : Array.from(text.matchAll(/#([^\s"'(),;<>]+)/g), ([, id]) => (/[%&\\]/.test(id) ? '' : id))

/** What style sheets lead to, by what their rules are for; "*" is for all. */
function readRules(svg: string) {
  const rules = new Map<string, string[]>()
  const pieces = svg.split('{')
  for (const [index, piece] of pieces.entries()) {
    const [rule, rest] = piece.split('}', 2)
    const others = index && rest !== undefined ? findOthers(rule) : []
    if (!others.length) continue
    const selector = pieces[index - 1].split(/[}[>]/).at(-1)!
    const names = /^[\w\s.,#-]+$/.test(selector) ? selector.match(/[.#]?[\w-]+/g) : null
    for (const name of names ?? ['*']) {
      const known = rules.get(name)
      if (known) known.push(...others)
      else rules.set(name, [...others])
    }
  }
  return rules
}

const comment = /<!--[^]*?-->|<!\[CDATA\[[^]*?\]\]>|<\?[^]*?\?>/y
const declaration = /<!ENTITY[^>]*>|<!DOCTYPE(?:[^<>[\]"']|"[^"<>]*"|'[^'<>]*')*[[>]/y
const attribute = /\s([^\s=]+)\s*=\s*(?:"([^"]*)"|'([^']*)')/g
const tag = /<(\/?)(?:[^\s:/<>="']+:)?([^\s:/<>="']+)((?:\s+[^\s/<>="']+\s*=\s*(?:"[^"]*"|'[^']*')){0,500})\s*(\/?)>/y

/** The parts by their ids, and all of them under "". Nothing for what isn't in order, or leads to very much. */
function readParts(svg: string) {
  const rules = readRules(svg)
  const whole: Part = { name: '', inner: [], others: [], handedOn: [] }
  const parts = new Map([['', whole]])
  const open = [whole]
  let room = 10 * most
  for (let at = svg.indexOf('<'); at >= 0; at = svg.indexOf('<', at)) {
    const read = (pattern: RegExp) => {
      pattern.lastIndex = at
      const found = pattern.exec(svg)
      at += found?.[0].length ?? 0
      return found
    }
    if (read(comment) || read(declaration)) continue
    const [found, isEnd, name, attributes, isEmpty] = read(tag) ?? []
    if (!found || (isEnd && open.pop()?.name !== name)) return undefined
    if (isEnd) continue
    const given = Array.from(attributes.matchAll(attribute), ([, each, one, other]) => [each, one ?? other])
    const { id = '', class: classes = '' } = Object.fromEntries(given)
    const names = ['*', name, `#${id}`, ...classes.split(/\s+/).map((each: string) => `.${each}`)]
    const others = names.flatMap((each) => rules.get(each) ?? [])
    // Programs add members of their own, such as the paths of files.
    for (const [each, value] of given) {
      const isLink = /(?:^|:)href$/.test(each)
      if (isLink ? name !== 'a' : !each.includes(':')) others.push(...findOthers(value))
    }
    if (classes.includes('&')) return undefined
    // Nobody refers to "Group (1)".
    if (/[\s"'(),;<>&]/.test(id) && ((room -= svg.length / 10_000) < 0 || svg.includes(`#${id}`))) return undefined
    if ((room -= 1 + others.length) < 0) return undefined
    const part: Part = { name, inner: [], others, handedOn: [] }
    if (id && !parts.has(id)) parts.set(id, part)
    open.at(-1)?.inner.push(part)
    if (!isEmpty) open.push(part)
  }
  return parts
}

/** Patterns and arrows count for all parts within the one that has them, and anything else where a part asks for it. */
function handOn(parts: Map<string, Part>, asks: boolean) {
  let room = 10 * most
  const queue = [parts.get('')!]
  for (const part of queue) {
    const own = part.others.filter((id) => asks || /^(?:pattern|marker)$/.test(parts.get(id)?.name ?? ''))
    for (const inner of part.inner) {
      inner.handedOn = own.length ? [...part.handedOn, ...own] : part.handedOn
      if ((room -= inner.handedOn.length) < 0) return false
      queue.push(inner)
    }
  }
  return true
}

/**
 * Whether a browser draws an SVG picture at once. Parts of it can stand for others, and these for others again: two
 * kilobytes are then a billion shapes, and hold up the page of whoever sees them for good.
 */
export function isDrawnAtOnce(svg: string) {
  // A line can have an arrow at each of its corners.
  const length = svg.length / (/[<:]marker[\s/>]/.test(svg) ? 20 : 1000)
  const parts = length > most || isHiding(svg) ? undefined : readParts(svg)
  if (!parts || !handOn(parts, /inherit|var\(/i.test(svg))) return false
  function weigh(part: Part | undefined, depth = 0): number {
    if (!part || part.name.endsWith('Gradient')) return 0
    if (part.weight !== undefined) return part.weight
    part.weight = Infinity // if it stands for itself
    if (depth > 500) return Infinity
    const all = [...part.inner, ...[...part.others, ...part.handedOn].map((id) => parts!.get(id))]
    const own = part.name.startsWith('fe') ? 100 : 1
    const weight = all.reduce((sum, each) => sum + weigh(each, depth + 1), own)
    return (part.weight = part.name === 'marker' && weight > 5 ? Infinity : weight)
  }
  return length + weigh(parts.get('')) < most
}
