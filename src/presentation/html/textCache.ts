/** Longer texts are rare and take much memory, so they aren't cached. */
const longestKept = 20_000

/** Caches the function's results for the latest texts, and drops the least recently used one. */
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
