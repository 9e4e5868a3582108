/** The colours that administrators can choose for statuses and reactions. */
export const colors = ['#66B5F8', '#6979F8', '#206156', '#00C48C', '#FDE61A', '#EF8338', '#F94B36', '#F46453']

/** The colours that everybody can choose for tags. */
export const tagColors = [
  ...['#30CCD6', '#FE6D03', '#FCBD1B', '#6C6C6F', '#FF25CF', '#4930FF'],
  ...['#30D38F', '#E084F1', '#28A0E3', '#F1E704', '#F6513B'],
]

/** The tag colours that widgets offer. */
export const widgetTagColors = tagColors.filter((color) => color !== '#E084F1')

const toLight = (channel: number) => (channel <= 0.04045 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4)

/** White or dark, whichever reads better on a colour such as "#30CCD6". */
export function getTextColor(color?: string | null) {
  const digits = /^#(?:([\da-f]{6})|([\da-f]{3}))$/i.exec(color ?? '')
  if (!digits) return '#fff'
  const hex = digits[1] ?? [...digits[2]].map((digit) => digit + digit).join('')
  const [red, green, blue] = [0, 2, 4].map((start) => toLight(parseInt(hex.slice(start, start + 2), 16) / 255))
  const light = 0.2126 * red + 0.7152 * green + 0.0722 * blue
  return 1.05 / (light + 0.05) >= 4.5 ? '#fff' : '#1c2333'
}
