import { onScopeDispose } from 'vue'
import { quietly } from '@/core/http'
import type { DotColor, DotKind, NavbarEntry } from '@/core/navbar/records'
import { User } from '@/core/user/user'
import { Dispatcher, type CampaignNotice } from '@/services/notifications/topics'
import { NavbarWidgets } from '@/services/widgets/settings/navbarWidgets'
import type { WidgetConfig } from '@/services/widgets/settings/records'

const memberOf = { mission: 'missions', realization: 'realizations', essentials: 'essentials' } as const

/** The colour that the server gives a badge: with the button, or with the menu that holds it. */
export function getDots(kind: DotKind, { extra_data }: WidgetConfig, parent?: WidgetConfig): NavbarEntry['dots'] {
  const color = parent ? parent.extra_data?.[memberOf[kind]]?.color : extra_data?.color
  return { [kind]: (color as DotColor | undefined) ?? null }
}

/** A menu shows the colours of the kinds that it holds. */
export function getMenuDots(widget: WidgetConfig): NavbarEntry['dots'] {
  const kinds = (Object.keys(memberOf) as DotKind[]).filter((kind) => widget.extra_data?.[memberOf[kind]])
  return Object.assign({}, ...kinds.map((kind) => getDots(kind, widget, widget)))
}

const withChildren = (entries: NavbarEntry[]) => entries.flatMap((entry) => [entry, ...(entry.children ?? [])])

/** Turns the badges of a kind grey, as they have been seen. */
export function markSeen(entries: NavbarEntry[], kind: DotKind) {
  for (const { dots } of withChildren(entries)) if (dots?.[kind] === 'tomato') dots[kind] = 'grey'
}

/** Lights the badges of a kind; answers whether the bar has any. */
function markNew(entries: NavbarEntry[], kind: DotKind) {
  const carriers = withChildren(entries).filter(({ dots }) => dots && kind in dots)
  for (const { dots } of carriers) dots![kind] = 'tomato'
  return carriers.length > 0
}

/** A new mission concerns those who carry it out; a realization also those who review it. */
export function receiveMissionNotification(entries: NavbarEntry[], { type, notification }: CampaignNotice) {
  const isRealization = notification?.type === 'realization'
  if (type !== 'mission' && !isRealization) return
  if (type !== 'mission' && User.isReviewer()) markNew(entries, 'realization')
  else if (markNew(entries, 'mission')) quietly(NavbarWidgets.postCleanBadge({ reset: true })).catch(() => {}) // the next visit sends it again
}

export function useMissionBadges(getEntries: () => NavbarEntry[]) {
  const receive = (notice: CampaignNotice) => receiveMissionNotification(getEntries(), notice)
  onScopeDispose(Dispatcher.addListener(['new_campaign', 'add_mission_notification'], receive))
}
