import purifier from 'dompurify'
import { isAllowedImage, isAllowedLink, toFrameAddress } from './addresses'
import { addressAttributes, allowedClass, allowedTags, plainAttributes } from './allowed'
import { keepHarmlessStyles } from './styles'
import { remember } from './textCache'

purifier.setConfig({
  ALLOWED_TAGS: allowedTags,
  ALLOWED_ATTR: [...addressAttributes, ...plainAttributes],
  ADD_URI_SAFE_ATTR: plainAttributes,
  ALLOW_DATA_ATTR: false,
  // The exact rule for each address stands below.
  ALLOWED_URI_REGEXP: /^(?!\s*(java|vb)script:)/i,
})

/** The value that an attribute keeps; an empty one loses the attribute. */
const readers: Record<string, (value: string, element: Element) => string> = {
  style: keepHarmlessStyles,
  class: (value) =>
    value
      .split(/\s+/)
      .filter((name) => allowedClass.test(name))
      .join(' '),
  href: (value) => (isAllowedLink(value) ? value : ''),
  src: (value, { nodeName }) => (nodeName === 'IFRAME' ? toFrameAddress(value) : isAllowedImage(value) && value) || '',
  poster: (value) => (isAllowedImage(value) ? value : ''),
  target: (value) => (value === '_blank' ? value : ''),
  contenteditable: (value) => (value === 'false' ? value : ''),
}

// The hooks before each step, not those within it: for these the library copies all its lists at every call.
purifier.addHook('beforeSanitizeElements', (node) => {
  if (node.nodeName !== 'IFRAME') return
  const frame = node as Element
  if (!toFrameAddress(frame.getAttribute('src') || 'about:blank')) return frame.remove()
  frame.textContent = ''
})

purifier.addHook('beforeSanitizeAttributes', (element) => {
  // A form whose fields pose as its properties is on its way out already.
  if (!(element.attributes instanceof NamedNodeMap)) return
  for (const attribute of [...element.attributes]) {
    const read = Object.hasOwn(readers, attribute.name) && readers[attribute.name]
    if (!read) continue
    const value = read(attribute.value, element)
    if (!value) element.removeAttributeNode(attribute)
    else if (value !== attribute.value) attribute.value = value
  }
})

/** What another site may do within its frame. */
export function confine(frame: Element) {
  const { origin } = new URL(frame.getAttribute('src')!, document.baseURI)
  // With scripts and its own origin, a page of this platform could remove its sandbox.
  const rights = origin === location.origin ? '' : ' allow-same-origin'
  frame.setAttribute('sandbox', `allow-scripts allow-popups allow-forms allow-presentation${rights}`)
  frame.setAttribute('allow', 'fullscreen; encrypted-media; picture-in-picture')
  frame.removeAttribute('allowfullscreen') // said above, and browsers complain when both do
  frame.setAttribute('referrerpolicy', 'strict-origin-when-cross-origin')
  frame.setAttribute('loading', 'lazy')
}

purifier.addHook('afterSanitizeAttributes', (element) => {
  if (element.nodeName === 'IFRAME') confine(element)
  if (element.nodeName === 'IMG') element.setAttribute('loading', 'lazy')
  if (element.nodeName === 'A' && element.hasAttribute('target')) element.setAttribute('rel', 'noopener')
})

const clean = remember((html) => purifier.sanitize(html))

/** The one gate for HTML that wasn't written in this repository: formatting passes, whatever could act doesn't. */
export const sanitize = (html: string): string => (html?.includes('<') ? clean(html) : (html ?? ''))
