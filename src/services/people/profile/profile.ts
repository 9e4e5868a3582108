import { Http } from '@/core/http'
import type { UserRecord } from '@/core/user/records'
import type { ProfileContent } from './records'

/** People's profiles, and what one tells of oneself in the platform's own fields. */
class ProfileService {
  getProfileContents() {
    return Http.get<ProfileContent[]>('/profile/contents')
  }

  /** The whole list at once; this address can't unwrap a body. */
  updateProfileContents(profile_contents: ProfileContent[]) {
    return Http.put('/profile/contents', { profile_contents }, { isPlain: true })
  }

  getUserProfile(id: number) {
    return Http.get<UserRecord>('/user', { params: { id } })
  }
}

export const Profile = new ProfileService()
