import { tell } from '@/core/alert/questions'
import { chooseFiles } from './chooseFiles'
import { cropSquare, readImage } from './images'

const largestImage = 20_000_000
const lowestImage = 10

/**
 * Asks for a picture and returns its middle square. Returns null when nothing was chosen, or after showing why it
 * failed.
 */
export async function chooseSquareImage(size: number): Promise<File | null> {
  const [file] = await chooseFiles({ accept: 'image/*' })
  if (!file) return null
  const image = await readImage(file).catch(() => null)
  const isTooLarge = file.size > largestImage
  if (isTooLarge || !image || image.naturalHeight < lowestImage) {
    tell(isTooLarge ? 'UPLOAD_TOO_LARGE' : 'UPLOAD_PATTERN_NOT_ALLOW', 3000)
    return null
  }
  const square = await cropSquare(file, size)
  // A picture that came as another type is stored as PNG, which every server takes.
  const name = square.type === file.type ? file.name : file.name.replace(/(\.\w+)?$/, '.png')
  return new File([square], name, { type: square.type })
}
