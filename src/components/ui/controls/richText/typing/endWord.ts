import type Quill from 'quill/core'

/**
 * Android's keyboards put every word together, and the editor hears of it only once that has ended. So it ends before
 * anything comes beside the word, or in its place.
 */
export async function endWord({ composition, root }: Quill) {
  if (!composition.isComposing) return
  root.blur()
  root.focus({ preventScroll: true })
  await Promise.resolve() // the editor reads the word a moment later
}
