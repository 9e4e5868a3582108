/*
 * Lets people choose a square picture, uploads it as their avatar and reloads the state once that
 * has succeeded. Without a picture, nothing is sent.
 */
import { whileHere } from '@/core/router/currentPage'
import { reloadState } from '@/core/router/router'
import { uploadAvatar } from '@/core/user/ownAccount'
import { User } from '@/core/user/user'
import { chooseSquareImage } from '@/presentation/images/chooseSquareImage'
import { act, isActing } from '@/services/actions'

/**
 * It must name the same target and action as the `act` call below.
 */
export const isSendingAvatar = () => isActing(User, 'avatar')

/** A picture of the device becomes the own one, everywhere. */
export async function editAvatar() {
  const picture = await chooseSquareImage(500)
  const reload = whileHere(reloadState)
  if (picture && (await act(User, 'avatar', { send: () => uploadAvatar(picture) }))) reload()
}
