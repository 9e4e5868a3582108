/** Red, green and blue. */
export type Channels = number[]

const toLight = (channel: number) => (channel <= 0.04045 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4)

/** The amounts of red, green and blue light in a colour such as "#30CCD6". */
export function readLight(color?: string | null): Channels | undefined {
  const digits = /^#(?:([\da-f]{6})|([\da-f]{3}))$/i.exec(color ?? '')
  if (!digits) return
  const hex = digits[1] ?? [...digits[2]].map((digit) => digit + digit).join('')
  return [0, 2, 4].map((start) => toLight(parseInt(hex.slice(start, start + 2), 16) / 255))
}

export const getBrightness = ([red, green, blue]: Channels) => 0.2126 * red + 0.7152 * green + 0.0722 * blue

/** Up to here white reads well on a colour (4.5 to 1), and from here on black does. */
export const limit = 0.183

/** White or black, whichever reads better on a colour such as "#30CCD6". */
export function getTextColor(color?: string | null) {
  const light = readLight(color)
  return light && getBrightness(light) > limit ? '#000' : '#fff'
}
