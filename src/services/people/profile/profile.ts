import { Http } from '@/core/http'
import type { UserRecord } from '@/core/user/records'
import type { ProfileContent } from './records'

/** People's profiles, and the answers to the platform's own profile fields. */
class ProfileService {
  getProfileContents() {
    return Http.get<ProfileContent[]>('/profile/contents')
  }

  /** Sends the whole list, without encoding: the server can't decode it at this address. */
  updateProfileContents(profile_contents: ProfileContent[]) {
    return Http.put('/profile/contents', { profile_contents }, { isPlain: true })
  }

  getUserProfile(id: number) {
    return Http.get<UserRecord>('/user', { params: { id } })
  }
}

export const Profile = new ProfileService()
