/** Texts longer than this are rare and heavy: they are worked out each time. */
const longestKept = 20_000

/** Remembers what a function made of its latest texts; the one unused for longest goes first. */
export function remember(work: (text: string) => string, limit = 500) {
  const results = new Map<string, string>()
  return (text: string) => {
    const known = results.get(text)
    if (known !== undefined) results.delete(text)
    const result = known ?? work(text)
    if (text.length <= longestKept) results.set(text, result)
    if (results.size > limit) results.delete(results.keys().next().value!)
    return result
  }
}
