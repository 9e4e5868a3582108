import { RejectType, type Rejection } from '@uirouter/core'
import { tell } from '@/core/alert/questions'
import { Config } from '@/core/config/config'
import { hasAction, runAction } from '@/core/navbar/actions'
import { go } from '@/core/router/router'
import { hasState } from '@/core/router/states'
import { findState } from '@/core/page/links'
import { User } from '@/core/user/user'
import type { Notification } from '@/services/notifications/records'
import { getDialog, getTarget, type Target } from './targets'

export const tellGone = () => tell('UI_NOTIFICATION_GONE')

/** Says so when the page is gone or closed to the reader. */
async function open({ state, params, options }: Target) {
  if (!hasState(state)) return tellGone()
  await go(state, params, options)?.catch(({ type }: Rejection) => {
    if (type === RejectType.ERROR || type === RejectType.INVALID) tellGone()
  })
}

function openMission({ campaignId, levelId }: Notification) {
  if (!campaignId || !hasAction('openRealization')) return tellGone()
  runAction('openRealization', campaignId, User.isReviewer() ? levelId : undefined)
}

/** Some parts of the platform, such as its back office, open in a window of their own. */
function openRoute(route: string) {
  const found = findState(route)
  if (found) return open(found)
  return URL.canParse(route, location.origin) ? Config.openUrl(new URL(route, location.origin).href) : tellGone()
}

/** Opens what a notification is about. */
export function openSubject(notice: Notification) {
  if (notice.route) return openRoute(notice.route)
  const dialog = getDialog(notice)
  if (dialog === 'achievement') return runAction('showAchievement', notice)
  return dialog ? openMission(notice) : open(getTarget(notice))
}
