import { tell } from '@/core/alert/questions'
import { go } from '@/core/router/router'
import { User } from '@/core/user/user'

/** Some platforms keep their staff's own records closed to them. */
export const canEditProfile = () => !User.hasRole('HAS_RESTRICTED_PROFILE_EDITING') || !User.isInternal()

/** Nobody sees somebody else's preferences or subscriptions: their address leads to that person's posts. */
export function leaveOthersProfile() {
  tell('NO_READ_ACCESS_TO_POST', 2500)
  go('auth.profile', {}, { inherit: true })
}
