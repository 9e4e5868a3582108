const formatters = new Map<string, Intl.NumberFormat>()

/** Some servers send numbers as texts; what is no number stays as it is. */
function write(style: 'decimal' | 'percent', value: unknown, decimals: number) {
  const number = Number(value)
  if (value == null || value === '' || isNaN(number)) return String(value ?? '')
  // Such numbers look the same in all languages, and the first other one takes 20 ms.
  if (style === 'decimal' && !decimals && Number.isInteger(number) && number >= 0 && number < 1000)
    return String(number)
  const { lang } = document.documentElement
  const key = `${lang} ${style} ${decimals}`
  let formatter = formatters.get(key)
  if (!formatter) {
    const options = { style, minimumFractionDigits: decimals, maximumFractionDigits: 2 }
    formatter = new Intl.NumberFormat(lang || undefined, options)
    formatters.set(key, formatter)
  }
  return formatter.format(style === 'percent' ? number / 100 : number)
}

/** A number as the reader's language writes it: "12 345", "53,42". With `decimals`, it has that many at least. */
export const figureFormat = (value: unknown, decimals = 0) => write('decimal', value, decimals)

/** The same for a rate: 53.42 gives "53,42 %". */
export const percentFormat = (value: unknown, decimals = 0) => write('percent', value, decimals)

/** What somebody has typed: with all its decimals, and in one piece, as it may be a year or a reference. */
export function typedFormat(value: unknown) {
  const text = String(value ?? '')
  const [, whole = text, written = ''] = /^(-?\d+)(?:\.(\d*))?$/.exec(text) ?? []
  const decimals = written.slice(0, 1 + written.search(/[1-9](?!.*[1-9])/))
  return decimals ? whole + figureFormat(0.5)[1] + decimals : whole
}
