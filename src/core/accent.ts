/** Red, green and blue. */
type Channels = number[]

const toLight = (channel: number) => (channel <= 0.04045 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4)

/** The amounts of red, green and blue light in a colour such as "#30CCD6". */
function readLight(color: string): Channels | undefined {
  const digits = /^#(?:([\da-f]{6})|([\da-f]{3}))$/i.exec(color)
  if (!digits) return
  const hex = digits[1] ?? [...digits[2]].map((digit) => digit + digit).join('')
  return [0, 2, 4].map((start) => toLight(parseInt(hex.slice(start, start + 2), 16) / 255))
}

const getBrightness = ([red, green, blue]: Channels) => 0.2126 * red + 0.7152 * green + 0.0722 * blue

/** Up to here white reads well on a colour (4.5 to 1), and from here on black does. */
const limit = 0.183

const toChannel = (light: number) => (light <= 0.0031308 ? light * 12.92 : 1.055 * light ** (1 / 2.4) - 0.055)

const writeLight = (light: Channels) =>
  `#${light
    .map((part) => Math.round(toChannel(Math.min(1, Math.max(0, part))) * 255))
    .map((part) => part.toString(16).padStart(2, '0'))
    .join('')}`

const multiply = (matrix: number[][], values: number[]) =>
  matrix.map((row) => row.reduce((sum, factor, index) => sum + factor * values[index], 0))

const eyes = [
  [0.4122214708, 0.5363325363, 0.0514459929],
  [0.2119034982, 0.6806995451, 0.1073969566],
  [0.0883024619, 0.2817188376, 0.6299787005],
]
const fromEyes = [
  [4.0767416621, -3.3077115913, 0.2309699292],
  [-1.2684380046, 2.6097574011, -0.3413193965],
  [-0.0041960863, -0.7034186147, 1.707614701],
]

/** As `color-mix(in oklab, …)` does with white, until it is as light as the tint of any other colour. */
function tint(light: Channels) {
  const [long, middle, short] = multiply(eyes, light).map(Math.cbrt)
  const lightness = 0.2104542553 * long + 0.793617785 * middle - 0.0040720468 * short
  const share = Math.min(1, 0.04827 / (1 - lightness))
  return multiply(
    fromEyes,
    [long, middle, short].map((part) => (1 - share + share * part) ** 3),
  )
}

/** The same colour, with less light where it has more than that. */
const dim = (light: Channels, most: number) => {
  const share = Math.min(1, most / (getBrightness(light) || 1))
  return light.map((part) => part * share)
}

/**
 * The customer's colour and its tones, as `tokens.css` describes them. All text has a contrast of 4.5 to 1, whatever the
 * colour: light ones bear black text, and get dark tones for what stands on white.
 */
export function getAccent(themeColor: string) {
  const own = readLight(themeColor)
  if (!own) throw new Error(`theme_color is "${themeColor}", not "#" and six digits`)
  // Nobody sees that it is a little darker, and everybody expects white on such a green or red.
  const accent = getBrightness(own) < 0.23 ? dim(own, limit - 0.008) : own
  const isLight = getBrightness(accent) > limit
  // As "color-mix(in oklab, …, black 18%)".
  const darker = accent.map((part) => part * 0.82 ** 3)
  const ink = 0.13
  const tones = {
    '--accent': accent,
    '--accent-pressed': isLight && getBrightness(darker) < limit ? dim(accent, limit + 0.003) : darker,
    '--accent-line': dim(accent, ink),
    '--accent-strong': dim(darker, ink),
    '--accent-soft': tint(accent),
  }
  return {
    '--on-accent': isLight ? '#000' : '#fff',
    '--accent-shade': isLight ? '#fff' : '#000',
    ...(Object.fromEntries(Object.entries(tones).map(([name, light]) => [name, writeLight(light)])) as Record<
      keyof typeof tones,
      string
    >),
  }
}
