import { toMarkup } from '@/presentation/html/write'

/** Each shortcode stands alone in a paragraph. The browser closes columns that an author has left open. */
const shortcodes: [RegExp, (size: string) => string][] = [
  [/<[a-z][^<>]*>\[cols\]<\/p>/gi, () => '<div class="cols">'],
  [/<[a-z][^<>]*>\[\/cols\]<\/p>/gi, () => '</div>'],
  [/<[a-z][^<>]*>\[col-(\d+)\]<\/p>/gi, (size) => `<div class="col col-${size}">`],
  [/<[a-z][^<>]*>\[\/col\]<\/p>/gi, () => '</div>'],
]

const writeColumns = (content: string) =>
  shortcodes.reduce((text, [pattern, write]) => text.replace(pattern, (_found, size) => write(size)), content)

/** The text of an article as readers see it: with its columns, and its videos as wide as the page. `read` parses it. */
export function prepareContent(content = '', read: (html: string) => HTMLTemplateElement) {
  if (!/\[col|ql-video/.test(content)) return content
  const { content: tree } = read(writeColumns(content))
  for (const video of tree.querySelectorAll('.ql-video')) {
    const frame = document.createElement('div')
    frame.className = 'embed-responsive'
    video.replaceWith(frame)
    frame.append(video)
  }
  return toMarkup(tree)
}
