const hole = /\$\{(?:[^{}]|\{[^{}]*\})*\}/g
/** A template of letters and values alone, such as `SLOT_STATUS_LABEL_${slot.status.toUpperCase()}`. */
const template = /`((?:\w|\$\{(?:[^{}]|\{[^{}]*\})*\})+)`/g

/**
 * Tells which texts some code asks for: it names their keys, or puts them together. What fills a template stands beside
 * it, is a word of its own elsewhere, or is a value that other code writes in small letters.
 */
export function findAsked(files: string[]) {
  const code = files.join('\n')
  const readWords = (text: string) => new Set(text.match(/\w+/g))
  const [words, values] = [readWords(code), readWords(code.toLowerCase())]
  const quoted = new Set(Array.from(code.matchAll(/(?<=(['"`]))[^'"`\n]+(?=\1)/g), ([text]) => text))
  const templates = files.flatMap((file) => {
    const near = readWords(file)
    return Array.from(file.matchAll(template), ([, text]) => text)
      .filter((text) => /[A-Z]{2}/.test(text.replace(hole, '')) && text.includes('${'))
      .map((text) => ({
        pattern: new RegExp(`^${text.replace(hole, '(\\w+)')}$`),
        fits: (value: string) =>
          text.includes('toUpperCase') ? values.has(value.toLowerCase()) : near.has(value) || quoted.has(value),
      }))
  })
  return (key: string) => {
    if (/\W/.test(key)) return code.includes(key)
    // A single word may stand there for something else.
    if (key.includes('_') ? words.has(key) : quoted.has(key)) return true
    return templates.some(({ pattern, fits }) => pattern.exec(key)?.slice(1).every(fits))
  }
}
