const formatters = new Map<string, Intl.NumberFormat>()

/** Creating the first formatter of a page takes 20 ms. */
function getFormatter(style: 'decimal' | 'percent', decimals: number) {
  const { lang } = document.documentElement
  const key = `${lang} ${style} ${decimals}`
  let formatter = formatters.get(key)
  if (!formatter) {
    const options = { style, minimumFractionDigits: decimals, maximumFractionDigits: 2 }
    formatter = new Intl.NumberFormat(lang || undefined, options)
    formatters.set(key, formatter)
  }
  return formatter
}

/** Numbers below 1000 look the same in all languages. */
export const numberFormat = (value: number, decimals = 0) =>
  !decimals && Number.isInteger(value) && value >= 0 && value < 1000
    ? String(value)
    : getFormatter('decimal', decimals).format(value)

/** Some servers send numbers as texts; what is no number stays as it is. */
const write = (value: unknown, format: (number: number) => string) =>
  value == null || value === '' ? '' : isNaN(Number(value)) ? String(value) : format(Number(value))

/** A number as the reader's language writes it: "12 345", "53,42". With `decimals`, it has that many at least. */
export const figureFormat = (value: unknown, decimals = 0) => write(value, (number) => numberFormat(number, decimals))

/** The same for a rate: 53.42 gives "53,42 %". */
export const percentFormat = (value: unknown, decimals = 0) =>
  write(value, (percentage) => getFormatter('percent', decimals).format(percentage / 100))
