import { list } from '@/core/answerShapes'
import { Http } from '@/core/http'
import { userShape } from '@/core/user/records'
import { profileContentShape, type ProfileContent } from './records'

/** People's profiles, and the answers to the platform's own profile fields. */
class ProfileService {
  getProfileContents() {
    return Http.get('/profile/contents', { reads: list(profileContentShape) })
  }

  /** Sends the whole list, without encoding: the server can't decode it at this address. */
  updateProfileContents(profile_contents: ProfileContent[]) {
    return Http.put('/profile/contents', { profile_contents }, { isPlain: true })
  }

  getUserProfile(id: number) {
    return Http.get('/user', { params: { id }, reads: userShape })
  }
}

export const Profile = new ProfileService()
