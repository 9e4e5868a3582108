import { tell } from '@/core/alert/questions'
import { whileHere } from '@/core/router/place'
import { reloadState } from '@/core/router/router'
import { User } from '@/core/user/user'
import { cropSquare } from '@/filters/images/images'
import { JoinDocument } from '@/components/files/joinDocument/joinDocument'

/** A picture of the device becomes the own one, everywhere. */
export async function editAvatar() {
  const chosen = await JoinDocument.createPanel({ accept: 'image/*', invisible: true }).catch(() => null)
  if (!chosen) return // whoever changes their mind keeps the picture
  const [file] = chosen.files
  if (!file) return tell('ERROR_UNEXPECTED_CAUGHT')
  const picture = await cropSquare(file.native, 500).catch(() => null)
  if (!picture) return tell('ERROR_UNEXPECTED_CAUGHT')
  const name = file.custom_name || file.name
  const reload = whileHere(reloadState)
  await User.uploadAvatar(new File([picture], name, { type: picture.type }))
  reload()
}
