import { list } from '@/core/answerShapes'
import { reactive } from 'vue'
import { apiPath, Http } from '@/core/http'
import { User } from '@/core/user/user'
import { publicationTrackShape, type PublicationTrack } from './records'

type Run = Pick<PublicationTrack, 'onlyAdminsHandleTrack' | 'trackAdmins' | 'trackWorkspaceAdmins'>

const isAmong = (people: { id: number }[] = []) => people.some(({ id }) => User.isMe(id))

/** Publication tracks, and the person's rights on them. */
class TrackService {
  /** On a phone, the filters cover the page while this is true. */
  showFilters = false

  getAllActive() {
    return Http.get('/tracks', { reads: list(publicationTrackShape) })
  }

  getAll() {
    return Http.get('/admin/tracks', { reads: list(publicationTrackShape) })
  }

  get(track: Pick<PublicationTrack, 'id'>) {
    return Http.get(apiPath`/tracks/${track.id}`, { reads: publicationTrackShape })
  }

  add(track: Omit<PublicationTrack, 'id'>) {
    return Http.post<PublicationTrack>('/tracks', track, { doubles: true })
  }

  put(track: PublicationTrack) {
    return Http.put<PublicationTrack>(apiPath`/tracks/${track.id}`, track)
  }

  delete({ id }: Pick<PublicationTrack, 'id'>, seen?: string) {
    return Http.delete(apiPath`/tracks/${id}`, { seen })
  }

  getUser() {
    return User.getUserObject()
  }

  /** For this track, or without one, for any track. */
  isTrackAdmin(track?: Run | null) {
    if (!track) return Boolean(this.getUser()?.isTrackAdmin)
    return isAmong(track.onlyAdminsHandleTrack ? track.trackAdmins : track.trackWorkspaceAdmins)
  }

  isTrackModerator(track?: Run | null) {
    return track ? isAmong(track.trackWorkspaceAdmins) : Boolean(this.getUser()?.isTrackModerator)
  }

  isTrackContrib() {
    return Boolean(this.getUser()?.isTrackContrib)
  }

  /** In spite of its name, this is true when the codes may be shown. */
  hideTokenInfos(track?: Pick<PublicationTrack, 'hideTokens'> | null) {
    return Boolean(track) && !track!.hideTokens
  }
}

export const Track = reactive(new TrackService()) as TrackService
