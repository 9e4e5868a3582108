import { toMarkup } from '@/presentation/html/markup'
import { read } from '@/presentation/html/read'

/** A line that somebody has parted from another, or copied: as it is written anew, with the look of that one and no names. */
export function likeSource(source: string, anew: string) {
  const [from, to] = [source, anew].map((html) => read(html).content)
  const [like, line] = [from, to].map((content) => content.firstElementChild)
  if (!like || like.localName !== line?.localName || to.childElementCount > 1) return anew
  for (const element of from.querySelectorAll('*'))
    for (const name of ['id', 'name', 'value']) element.removeAttribute(name)
  for (const { name, value } of like.attributes) if (!line.hasAttribute(name)) line.setAttribute(name, value)
  line.replaceChildren(...like.childNodes)
  return toMarkup(to)
}
