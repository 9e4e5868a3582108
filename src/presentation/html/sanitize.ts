import purifier from 'dompurify'
import { withoutHeaps } from '@/core/accents'
import { isAllowedImage, isAllowedLink, toFrameAddress } from './addresses'
import { addressAttributes, allowedClass, allowedTags, plainAttributes } from './allowed'
import { remember } from './textCache'
import { getRest, untangle } from './untangle'

purifier.setConfig({
  ALLOWED_TAGS: allowedTags,
  ALLOWED_ATTR: [...addressAttributes, ...plainAttributes],
  ADD_URI_SAFE_ATTR: plainAttributes,
  ALLOW_DATA_ATTR: false,
  // This only replaces the library's own check; each address is checked below.
  ALLOWED_URI_REGEXP: /^(?!\s*(java|vb)script:)/i,
})

const isColor = /^(?:(?:background-)?color:[^;]*(?:; ?|$))*$/i

/** By attribute: returns the value to keep. An attribute whose value becomes empty is removed. */
const readers: Record<string, (value: string, element: Element) => string> = {
  // Without the rest, only texts as our own editor writes them come so far.
  style: (value, element) => getRest()?.keepHarmlessStyles(value, element) ?? (isColor.test(value) ? value : ''),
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

// These hooks run before each step. With hooks within the steps, the library would copy all its lists at every call.
purifier.addHook('beforeSanitizeElements', (node) => {
  if (node.nodeName !== 'IFRAME') return
  const frame = node as Element
  if (!toFrameAddress(frame.getAttribute('src') || 'about:blank')) return frame.remove()
  frame.textContent = ''
})

purifier.addHook('beforeSanitizeAttributes', (element) => {
  // A form can hide its real properties behind fields of the same name. The library removes such a form itself.
  if (!(element.attributes instanceof NamedNodeMap)) return
  for (const attribute of [...element.attributes]) {
    const read = Object.hasOwn(readers, attribute.name) && readers[attribute.name]
    if (!read) continue
    const value = read(attribute.value, element)
    if (!value) element.removeAttributeNode(attribute)
    else if (value !== attribute.value) attribute.value = value
  }
  getRest()?.prepare(element)
})

purifier.addHook('afterSanitizeAttributes', (element) => {
  if (element.nodeName === 'IFRAME') getRest()!.confine(element)
  if (element.nodeName === 'IMG') element.setAttribute('loading', 'lazy')
  if (element.nodeName === 'A' && element.hasAttribute('target')) element.setAttribute('rel', 'noopener')
})

const clean = remember((html) => purifier.sanitize(html))

/**
 * All HTML that wasn't written in this repository must pass here: it keeps its formatting and loses everything that
 * could run, or pile up on a letter.
 */
export const sanitize = (html: string): string =>
  withoutHeaps(html?.includes('<') ? clean(untangle(html)) : (html ?? ''))
