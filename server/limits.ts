import { unzipSync, type UnzipFileFilter } from 'fflate'
import { refuse } from './answers'

const deepest = 40
/** No honest name, title or address is that long, and each is sent along with many other records. */
export const longestLine = 10_000

/** For what stands on one line and comes in without saying so: bodies declare it as `Text`. */
export function checkLine(text: unknown) {
  if (String(text ?? '').length > longestLine) refuse(400, { error: 'REFUSED_TOO_LONG' })
}

/** For whatever clients send, also where nobody has declared what it may be. */
export function checkDepth<Content>(sent: Content, depth = 0): Content {
  if (depth > deepest) refuse(400)
  if (sent && typeof sent === 'object') for (const inner of Object.values(sent)) checkDepth(inner, depth + 1)
  return sent
}

export const largestUpload = 500 * 1024 * 1024

/** What an archive holds. A few bytes can stand for more than the server's memory: it says so, and then nothing is read. */
export function unzip(archive: Uint8Array, isWanted: UnzipFileFilter = () => true) {
  let size = 0
  const measure: UnzipFileFilter = (file) => {
    if (isWanted(file)) size += file.originalSize
    return false
  }
  unzipSync(archive, { filter: measure })
  if (size > largestUpload) refuse(422, { message: 'The document cannot be read' })
  return unzipSync(archive, { filter: isWanted })
}
