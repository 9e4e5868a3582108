import { Alert } from '@/core/alert/alert'
import { t } from '@/core/translations/translate'
import { cropSquare, readImage } from './images'

export interface FileChoice {
  /** Such as "image/*" or ".pdf,.docx". */
  accept?: string
  multiple?: boolean
  /** Opens the camera on phones. */
  capture?: 'user' | 'environment'
}

/** Opens the device's file dialog. Resolves with an empty list when somebody closes it. */
export function chooseFiles({ accept = '', multiple = false, capture }: FileChoice = {}) {
  return new Promise<File[]>((resolve) => {
    const input = document.createElement('input')
    Object.assign(input, { type: 'file', accept, multiple, hidden: true })
    if (capture) input.setAttribute('capture', capture)
    const finish = () => {
      input.remove()
      resolve([...(input.files ?? [])])
    }
    input.addEventListener('change', finish)
    input.addEventListener('cancel', finish)
    document.body.append(input) // some browsers ignore a field that is not on the page
    input.click()
  })
}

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
    Alert.showToast({ text: t(isTooLarge ? 'UPLOAD_TOO_LARGE' : 'UPLOAD_PATTERN_NOT_ALLOW') })
    return null
  }
  const square = await cropSquare(file, size)
  // A picture that came as another type is stored as PNG, which every server takes.
  const name = square.type === file.type ? file.name : file.name.replace(/(\.\w+)?$/, '.png')
  return new File([square], name, { type: square.type })
}
