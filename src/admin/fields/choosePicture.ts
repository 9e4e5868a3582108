import { tell } from '@/core/alert/questions'
import { chooseFiles } from '@/presentation/images/chooseFiles'
import { toDataUrl } from '@/presentation/images/images'

/** In bytes. Whoever loads the record loads the picture with it. */
const longest = 5_000_000

/** A picture of the device as an address that holds the picture itself. Nothing when none was chosen, or one too large. */
export async function choosePicture() {
  const [file] = await chooseFiles({ accept: 'image/*' })
  if (!file) return
  const text = file.size < longest ? await toDataUrl(file) : ''
  if (text && text.length <= longest) return text
  tell('UPLOAD_TOO_LARGE', 3000)
}
