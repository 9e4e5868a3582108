/** Any CSS colour as the six-digit form that the browser's colour field understands; empty when it is none. */
export function toHexColor(color: string) {
  if (!CSS.supports('color', color)) return ''
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = 1
  const surface = canvas.getContext('2d')!
  surface.fillStyle = color
  surface.fillRect(0, 0, 1, 1)
  const [red, green, blue] = surface.getImageData(0, 0, 1, 1).data
  return `#${[red, green, blue].map((part) => part.toString(16).padStart(2, '0')).join('')}`
}
