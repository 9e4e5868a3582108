/*
 * Provides the form for a publication track: a blank track, the panel that loads and saves it, the
 * choices and the fields. `loadChoices` has to finish first, as `getFields` takes its result. An
 * id on the track decides whether saving puts or adds it. The check of the workspaces also reads
 * the shared `managers`, so its outcome depends on what is known there at that moment.
 */
import { EditPanel } from '@/components/ui/editing/editPanel'
import { color, number, picker, richText, text, toggle, field, type FormField } from '@/components/ui/form/fields'
import { t } from '@/core/translations/translate'
import { People } from '@/services/people/people'
import { User } from '@/core/user/user'
import type { UserRef } from '@/core/user/records'
import { tagColors } from '@/services/colors'
import { Tags } from '@/services/posts/tags/tags'
import { publicationTrackShape, type PublicationTrack } from '@/services/slots/records'
import { Track } from '@/services/slots/tracks'
import { WorkspaceLists } from '@/services/workspaces/lists'
import { managers } from './managers'
import TrackWorkspaces from './TrackWorkspaces.vue'

export type TrackForm = Omit<PublicationTrack, 'id'> & { id?: number }

export const createTrack = (): TrackForm => ({
  name: '',
  description: null,
  color: '',
  weeksInAdvance: 24,
  workspaces: [],
  trackAdmins: [],
})

export const trackPanel = new EditPanel<TrackForm, PublicationTrack>({
  name: 'add_track',
  load: ({ id }) => Track.get({ id: id! }),
  save: (track) => (track.id ? Track.put(track as PublicationTrack) : Track.add(track)),
  reads: publicationTrackShape,
})

/**
 * A workspace fails only if its entry in `managers` is exactly 0; without an entry it counts as
 * managed, so an unknown number doesn't block the form. One that passes is enough: 0 and 3 give
 * true, 0 and 0 give false. A single track workspace admin settles it without a look at the
 * workspaces.
 */
const hasManager = ({ workspaces = [], trackWorkspaceAdmins = [] }: TrackForm) =>
  trackWorkspaceAdmins.length > 0 || workspaces.some(({ id }) => managers.get(id) !== 0)

/**
 * Both requests run side by side, and if either fails there are no choices at all.
 */
export async function loadChoices() {
  const [workspaces, tags] = await Promise.all([WorkspaceLists.getAllPublicWorkspaces([]), Tags.getAllAdminTags()])
  return { workspaces, tags }
}
export type Choices = Awaited<ReturnType<typeof loadChoices>>

export const getFields = (_track: TrackForm, { workspaces, tags }: Choices): FormField<TrackForm>[] => [
  text('name', 'ADMIN_MENU_HELPDESK_COMMON_NAME_LABEL', { required: 'TRACK_NO_TITLE' }),
  richText('description', 'TRACK_INSTRUCTIONS', { props: { toolbar: [['bold', 'italic', 'underline']] } }),
  color('color', 'TRACK_COLOR', { required: 'TRACK_NO_COLOR', props: { palette: tagColors } }),
  number('weeksInAdvance', `${t('WEEKS_IN_ADVANCE')} (${t('WEEKS_IN_ADVANCE_EXPLANATION')})`, {
    required: 'TRACK_NO_WEEKS_IN_ADVANCE',
    props: { min: 0 },
  }),
  number('slotDeadline', `${t('DEADLINE')} (${t('IN_HOURS')})`, {
    required: 'TRACK_NO_SLOT_DEADLINE',
    props: { min: 0 },
  }),
  field('workspaces', 'TRACK_WORKSPACES_SELECT', TrackWorkspaces, {
    required: 'TRACK_NO_WS',
    hint: 'UI_ACCESS_TO_OLDER',
    props: { options: workspaces },
    // Looks at the whole track instead of the chosen value, because `trackWorkspaceAdmins` can
    // satisfy it too. False means that there is nothing to complain about.
    check: (_chosen, track) => !hasManager(track) && 'TRACK_NO_WS_ADMIN',
  }),
  picker('tag', 'TRACK_TAG', { props: { options: tags, placeholder: t('UI_CHOOSE_TAG') } }),
  toggle('isAutoBooking', 'IS_AUTO_BOOKING'),
  toggle('hideTokens', 'HIDE_TOKENS'),
  toggle('onlyAdminsHandleTrack', 'TRACK_ONLY_ADMINS_HANDLE_TRACK'),
  toggle('displayHourEmailPush', 'TRACK_DISPLAY_HOUR_EMAIL_PUSH'),
  picker('trackAdmins', 'TRACK_CHOOSE_TRACKADMIN', {
    hint: 'UI_ACCESS_TO_OLDER',
    props: {
      multiple: true,
      placeholder: t('TYPE_TO_SEARCH'),
      search: (typed: string) => People.findUsersByCriteria(typed),
      // First and last name step in only where `name` is null or undefined; an empty name stays
      // empty.
      textOf: (user: UserRef) => user.name ?? `${user.first_name} ${user.last_name}`,
      pictureOf: (user: UserRef) => User.getAvatar(user),
    },
  }),
]
