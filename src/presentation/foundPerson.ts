import { Config } from '@/core/config/config'
import { picture } from '@/core/pictures'
import type { UserRef } from '@/core/user/records'

/** People as a search finds them. */

export const getFullName = ({ name, first_name, last_name }: Partial<UserRef>) =>
  name ?? `${first_name ?? ''} ${last_name ?? ''}`.trim()

/** Search results give the picture's address without the server. */
export const getFoundPicture = ({ image }: UserRef) =>
  image && picture.read(Config.staticUrl.replace(/\/api\/$/, '') + image)
