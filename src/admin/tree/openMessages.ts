import { isConfirmed, warning } from '@/core/alert/questions'
import { t } from '@/core/translations/translate'
import type { Workspace } from '@/services/workspaces/records'

/** Each lets people in who read the older posts too. */
const openings = [
  'readable_by_default',
  'readable_by_default_for_internals',
  'readable_by_default_for_externals',
  'subscription_management_read_by_user',
] as const
type OpenableWorkspace = Partial<
  Pick<Workspace, 'name' | 'subscription_less' | 'is_secret' | (typeof openings)[number]>
>

const ask = (title: string, text: string, { name }: OpenableWorkspace) =>
  isConfirmed({ title: t(title), text: t(text, { name }), button: warning('SEARCH_CONFIRM') })

/** Asks before all readers of a workspace can read what was written to some people: in another one, or with other settings. */
export const isOpeningMeant = (before: OpenableWorkspace, after: OpenableWorkspace) =>
  !before.subscription_less || after.subscription_less ? true : ask('UI_OPEN_MESSAGES', 'UI_OPEN_MESSAGES_TEXT', after)

/** Asks before others can come to read a workspace: what was written there until now opens with it. */
export function areNewReadersMeant(before: OpenableWorkspace, after: OpenableWorkspace) {
  const isOpened = (before.is_secret && !after.is_secret) || openings.some((name) => after[name] && !before[name])
  return isOpened && !after.subscription_less ? ask('UI_OPEN_FEED', 'UI_OPEN_FEED_TEXT', after) : true
}
