/** Red, green and blue of any colour that the browser can paint; null when it can't. */
export function readColor(color: string) {
  if (!CSS.supports('color', color)) return null
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = 1
  const surface = canvas.getContext('2d')
  if (!surface) return null
  surface.fillStyle = color
  surface.fillRect(0, 0, 1, 1)
  return [...surface.getImageData(0, 0, 1, 1).data].slice(0, 3)
}

/** Any CSS colour as the six-digit form that the browser's colour field understands; empty when it is none. */
export function toHexColor(color: string) {
  const channels = readColor(color)
  return channels ? `#${channels.map((part) => part.toString(16).padStart(2, '0')).join('')}` : ''
}
