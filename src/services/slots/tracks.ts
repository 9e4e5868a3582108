import { reactive } from 'vue'
import { Http } from '@/core/http'
import { User } from '@/core/user/user'
import type { PublicationTrack } from './records'

type Run = Pick<PublicationTrack, 'onlyAdminsHandleTrack' | 'trackAdmins' | 'trackWorkspaceAdmins'>

const isAmong = (people: { id: number }[] = []) => people.some(({ id }) => User.isMe(id))

/** The lines of planned publications, and what the person may do there. */
class TrackService {
  /** On a phone: the filters lie over the page. */
  showFilters = false

  getAllActive() {
    return Http.get<PublicationTrack[]>('/tracks')
  }

  getAll() {
    return Http.get<PublicationTrack[]>('/admin/tracks')
  }

  get(track: Pick<PublicationTrack, 'id'>) {
    return Http.get<PublicationTrack>(`/tracks/${track.id}`)
  }

  add(track: Omit<PublicationTrack, 'id'>) {
    return Http.post<PublicationTrack>('/tracks', track)
  }

  put(track: PublicationTrack) {
    return Http.put<PublicationTrack>(`/tracks/${track.id}`, track)
  }

  delete({ id }: Pick<PublicationTrack, 'id'>) {
    return Http.delete(`/tracks/${id}`)
  }

  getUser() {
    return User.getUserObject()
  }

  /** Of this track, or else of any. */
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

  isOnlyTrackContrib() {
    return this.isTrackContrib() && !this.isTrackAdmin()
  }

  /** True when tokens may be shown, despite the name. */
  hideTokenInfos(track?: Pick<PublicationTrack, 'hideTokens'> | null) {
    return Boolean(track) && !track!.hideTokens
  }
}

export const Track = reactive(new TrackService()) as TrackService
