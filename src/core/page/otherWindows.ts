import { LastingStore } from '@/core/storage'
import { User } from '@/core/user/user'
import { startAgain } from './leaving'

/**
 * Windows share one session: when somebody signs out or in in another window, this one starts again, as that person or
 * with the sign-in page. What is typed here stays with its author, as a draft.
 */
export const followOtherWindows = () =>
  LastingStore.onChange('userId', () => {
    if (User.user && Number(LastingStore.get('userId')) !== Number(User.user.id)) startAgain()
  })
