/*
 * Checks the tones that `getAccent` makes of a customer's colour. The first test sends a grid of
 * colours through it and measures the contrast of text and ground with its own formula; the second
 * pins the tones of three colours. The contrast is that of the written hex values, so rounding
 * counts too.
 */
import { expect, test } from 'vitest'
import { getAccent } from './accent'

const steps = [0, 24, 51, 77, 102, 128, 153, 179, 204, 230, 255]
const toHex = (channels: number[]) => `#${channels.map((part) => part.toString(16).padStart(2, '0')).join('')}`
/**
 * Eleven steps in each of three channels make 11 × 11 × 11 = 1331 colours.
 */
const everyColor = steps.flatMap((red) => steps.flatMap((green) => steps.map((blue) => toHex([red, green, blue]))))
const customers = ['#2f5bd7', '#ffcd00', '#ff7900', '#00a3e0', '#0f8a5f', '#e2001a']

function getBrightness(color: string) {
  // `--on-accent` comes as "#000" or "#fff". Only the digits are word characters, so "#fff"
  // becomes "#ffffff".
  const hex = color.length === 4 ? color.replace(/\w/g, '$&$&') : color
  const [red, green, blue] = [1, 3, 5].map((start) => {
    const channel = parseInt(hex.slice(start, start + 2), 16) / 255
    return channel <= 0.04045 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4
  })
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue
}

function getContrast(...pair: [string, string]) {
  const [dark, light] = pair.map(getBrightness).sort((one, other) => one - other)
  return (light + 0.05) / (dark + 0.05)
}

test('text reads well in and on every colour that a customer may have', () => {
  const unreadable = [...customers, ...everyColor].flatMap((color) => {
    const tones = getAccent(color)
    const grounds = ['#ffffff', '#f3f5f9', tones['--accent-soft']]
    const pairs: [string, string][] = [
      [tones['--on-accent'], tones['--accent']],
      [tones['--on-accent'], tones['--accent-pressed']],
      ...grounds.map((ground): [string, string] => [tones['--accent-line'], ground]),
      ...grounds.map((ground): [string, string] => [tones['--accent-strong'], ground]),
      ['#566074', tones['--accent-soft']], // dates and hints
    ]
    return pairs.filter((pair) => getContrast(...pair) < 4.5).map((pair) => [color, ...pair].join(' '))
  })
  expect(unreadable).toEqual([])
})

test('a colour stays the customer’s own', () => {
  expect(getAccent('#ffcd00')).toMatchObject({ '--accent': '#ffcd00', '--on-accent': '#000' })
  // This blue has a brightness of about 0.1299, just under the 0.13 that `--accent-line` may have,
  // so the line keeps the colour as it is. The pressed tone is darker still, which makes
  // `--accent-strong` equal to it.
  expect(getAccent('#2f5bd7')).toEqual({
    '--accent': '#2f5bd7',
    '--on-accent': '#fff',
    '--accent-shade': '#000',
    '--accent-pressed': '#2244a5',
    '--accent-line': '#2f5bd7',
    '--accent-strong': '#2244a5',
    '--accent-soft': '#e9effd',
  })
  // Everybody expects white here, so the ground is a trace darker.
  expect(getAccent('#0f8a5f')).toMatchObject({ '--accent': '#0e855b', '--on-accent': '#fff' })
})
