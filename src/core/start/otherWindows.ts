import { LastingStore } from '@/core/storage'
import { User } from '@/core/user/user'

/** Windows share one session: when somebody signs in in another window, this one starts again as that person. */
export const followOtherWindows = () =>
  LastingStore.onChange('userId', () => {
    const userId = LastingStore.get('userId')
    if (userId && User.user && userId !== User.user.id) location.reload()
  })
