import { keepParameters } from '@/core/html'
import { order } from './order'

/** Like `parse`, for code that can't wait until what sets a text in order is loaded: it brings it along. */
export function read(html: string) {
  const template = document.createElement('template')
  template.innerHTML = order(keepParameters(html))
  return template
}
