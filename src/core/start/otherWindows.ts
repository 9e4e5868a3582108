import { LastingStore } from '@/core/storage'
import { User } from '@/core/user/user'

/** Whoever signs in in another window takes over the session of this one: it begins anew, in their name. */
export const followOtherWindows = () =>
  LastingStore.onChange('userId', () => {
    const userId = LastingStore.get('userId')
    if (userId && User.user && userId !== User.user.id) location.reload()
  })
