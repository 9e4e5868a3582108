import type { Transition } from '@uirouter/core'
import { Config } from '@/core/config/config'
import { tell } from '@/core/alert/questions'
import { go } from '@/core/router/router'
import { User } from '@/core/user/user'

const never = () => new Promise<never>(() => {})

/** Leads elsewhere those who may not see a screen's people. Never settles, so that the screen doesn't open. */
export function leaveFor(state = Config.getHomeStateName()) {
  go(state)
  return never()
}

export const mustNotSeePeople = () => User.hasRole('ROLE_HIDE_LIST_USERS')

/** The screen with all that opens within it, such as "auth.phonebook" of "auth.phonebook.details". */
const getScreen = ({ name = '' }) => name.split('.', 2).join('.')

/** A filter or a page that can't be loaded leaves the list as it is. On the way from another screen, it throws. */
export async function stayIfFailed<Answer>(transition: Transition, load: () => Promise<Answer>) {
  try {
    return await load()
  } catch (failure) {
    if (getScreen(transition.from()) !== getScreen(transition.to())) throw failure
    tell('UI_LOAD_FAILED')
    transition.abort()
    return undefined as never // never read: the move is aborted
  }
}
