import type { Params } from '@/core/router/router'
import { AppSettings } from '@/core/settings/settings'
import { User } from '@/core/user/user'
import { Posts } from '@/services/posts/posts'
import type { SlotList, SlotStatus } from '@/services/slots/records'
import { Slot } from '@/services/slots/slots'
import { Track } from '@/services/slots/tracks'

/** Servers leave out what is empty. */
const toList = ({ slots = [], ...more }: Partial<SlotList>): SlotList => ({ slots, ...more })

export const loadTracks = async () => (await Track.getAllActive()) ?? []

export const loadSlots = async ({ track, status, week, user, year, searchUserId }: Params) =>
  toList(await Slot.getAllByTrack({ track, status, week, user, year, searchUserId }))

/** The bookings that wait for this person's yes. */
export const loadAdminSlots = async ({ searchUserId }: Params) =>
  Track.isTrackAdmin() ? toList(await Slot.getSlotsForAdmin(searchUserId)).slots : []

export const loadPostsToModerate = async ({ searchUserId }: Params) =>
  Track.isTrackModerator() ? Posts.getPostsWaitingForReview(true, searchUserId) : []

/** What this person has booked and what isn't published yet, in any week. */
export const loadOwnSlots = async () =>
  toList(await Slot.getAllByTrack({ user: User.getUserObject()?.id, excludeStatus: 'posted' })).slots

/** Platforms leave out the statuses that they don't use. */
export async function loadHiddenStatuses(): Promise<SlotStatus[]> {
  const setting = await AppSettings.getTextConfig('TRACK_HIDE_STATUS')
  try {
    const hidden = JSON.parse(String(setting?.value || '[]'))
    return Array.isArray(hidden) ? hidden : []
  } catch {
    return [] // written by hand
  }
}

export const loadSlot = ({ slot }: Params) => Slot.getSlot({ id: slot })
