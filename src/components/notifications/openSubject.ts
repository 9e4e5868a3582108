import { RejectType, type Rejection } from '@uirouter/core'
import { tell } from '@/core/alert/questions'
import { Config } from '@/core/config/config'
import { hasAction, runAction } from '@/core/navbar/actions'
import { go, Route } from '@/core/router/router'
import { hasState } from '@/core/router/states'
import { findState } from '@/core/page/links'
import { User } from '@/core/user/user'
import type { Notification } from '@/services/notifications/records'
import { isAboutComment, showComments } from './showComments'
import { getDialog, getTarget, type Target } from './targets'

export const tellGone = () => tell('UI_NOTIFICATION_GONE')

/** Says so when the page is gone or closed to the reader. Returns whether it is open. */
async function open({ state, params, options }: Target) {
  if (!hasState(state)) return void tellGone()
  try {
    await go(state, params, options)
    return Route.name === state
  } catch (failure) {
    const { type } = failure as Rejection
    if (type === RejectType.ERROR || type === RejectType.INVALID) tellGone()
  }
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
export async function openSubject(notice: Notification) {
  if (notice.route) return openRoute(notice.route)
  const dialog = getDialog(notice)
  if (dialog === 'achievement') return void runAction('showAchievement', notice)
  if (dialog) return openMission(notice)
  if ((await open(getTarget(notice))) && isAboutComment(notice)) void showComments(notice)
}
