import { Http, type RequestOptions } from '@/core/http'
import { uploadImage } from '@/core/uploadImage'
import { changeOnce } from './changeOnce'
import { User } from './user'

// What somebody changes in their own account, beside their record.

const write = { changes: ['user'] } satisfies RequestOptions

export const updatePassword = (body: {
  new_password: string
  new_password_confirmation: string
  old_password?: string
  need_old_password?: boolean
}) => changeOnce(body.old_password, Http.put('/users/change/profile/password', body, write))

export async function uploadAvatar(file: File) {
  const answer = await uploadImage('/users/avatar', file, write)
  // Its address may be the same, and what stands behind "#" is sent to no server: so the browser reads it again first.
  await fetch(User.getAvatar(), { cache: 'reload', mode: 'no-cors', credentials: 'include' }).catch(() => {})
  User.pictureVersion++
  return answer
}

export const askAccountDeletion = () => Http.post('/users/ask/delete', {}, { doubles: true })
