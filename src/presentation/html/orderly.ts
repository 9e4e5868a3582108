const tag =
  /<(?:(\/?)([a-z]+\d?)(?: (?:(?!style|id|name)[\w-]+="[^"]*"|style="(?:(?:background-)?color: [^;"]*; ?)*")){0,20} ?\/?>|[a-z!?/])/gi
const isUsual = /^(div|p|h\d|li|[ou]l|blockquote|a|b|em|i|s|span|strong|u)$/
const isBlock = /^(div|p|h\d|li|[ou]l|blockquote)$/
const holdsBlocks = /^(div|li|[ou]l|blockquote)$/

/** Whether a text is as our own editor writes it: all that begins ends, and paragraphs hold lines alone. */
export function isOrderly(html: string) {
  const open: string[] = []
  for (const [whole, slash, name] of html.matchAll(tag)) {
    if (name === 'br' || (name === 'img' && !whole.includes('image/svg'))) continue
    const around = open.at(-1)
    if (slash) {
      if (open.pop() !== name) return false
    } else if (
      !isUsual.test(name) ||
      open.length > 20 ||
      (name === 'a' && open.includes(name)) ||
      (isBlock.test(name) && around && !holdsBlocks.test(around))
    )
      return false
    else open.push(name)
  }
  return !open.length
}
