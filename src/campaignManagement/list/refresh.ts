import { isWithin, reloadState } from '@/core/router/router'

/** Answers may come when the manager has gone on to something else, which is to stay. */
export async function refresh() {
  if (isWithin('auth.dashboard.campaigns.feed')) await reloadState()
}
