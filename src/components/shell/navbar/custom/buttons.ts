/*
 * Turns the button widgets of a composed bar into navbar entries. A widget's action picks a row of
 * a table, which says what the button needs, where it leads or what it runs, and which badge it
 * carries. The springboard's button is built apart, because its icon, label and visibility follow
 * the springboard. Visibility and badges are worked out on each call, so they follow roles and
 * actions that change after the bar is built.
 */
import { quietly } from '@/core/http'
import { Modal } from '@/core/modal/modal'
import { hasAction, runAction, type Actions } from '@/core/navbar/actions'
import type { DotKind, NavbarEntry } from '@/core/navbar/records'
import { isSpringboardOffered } from '@/core/shell/springboard'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { startWriting } from '@/services/widgets/writing'
import { NavbarWidgets } from '@/services/widgets/settings/navbarWidgets'
import type { WidgetConfig } from '@/services/widgets/settings/records'
import { getDots, markSeen } from './missionDots'
import type { Bar } from './entries'

interface Button {
  /** The button shows once a feature offers this. */
  needs?: keyof Actions
  /** Where it leads, in place of an action. */
  state?: string
  dot?: DotKind
  /**
   * Who gets the button; without it, everybody does.
   */
  isOffered?: () => boolean
  run?: (widget: WidgetConfig, bar: Bar) => void
}

/** Opens the missions; what their badge told has been seen. */
const openMissions = (dot: DotKind) => (_widget: WidgetConfig, bar: Bar) => {
  // The badge is cleared locally without waiting for the server's answer, and through the bar's
  // entries, so the same badge elsewhere in the bar changes too.
  runAction('openMissions')
  quietly(NavbarWidgets.postCleanBadge({ fromRealizations: dot === 'realization' })).catch(() => {}) // the next visit sends it again
  markSeen(bar.getEntries(), dot)
}

/**
 * Also stands in for any action that the table below does not list.
 */
const composer: Button = {
  needs: 'openComposer',
  // Writing asks for the widget's fields by key, so the places to write in come from this widget.
  run: (widget) => void startWriting((key) => NavbarWidgets.getWidgetFieldValueForKey(widget, key)),
}

const buttons: Record<string, Button> = {
  openSearch: { needs: 'openSearch', run: () => runAction('openSearch') },
  openTree: { needs: 'openTree', run: () => runAction('openTree') },
  openMissions: {
    needs: 'openMissions',
    dot: 'mission',
    // The opposite of the condition for openRealizations: of these two buttons, a person is
    // offered one at most.
    isOffered: () => !User.isReviewer(),
    run: openMissions('mission'),
  },
  openRealizations: {
    needs: 'openMissions',
    dot: 'realization',
    isOffered: () => User.isReviewer(),
    run: openMissions('realization'),
  },
  openEssentials: { state: 'auth.essentials.feed', dot: 'essentials' },
}

/**
 * The base supplies whatever is not overridden here, and must have an isVisible. The parent is the
 * menu's widget when the button sits in a menu, and serves to find its dots.
 */
export function toButton(widget: WidgetConfig, base: NavbarEntry, bar: Bar, parent?: WidgetConfig): NavbarEntry {
  const action = NavbarWidgets.getWidgetFieldValueForKey<string>(widget, 'action')!
  if (action === 'openMobileAnchor') return toSpringboardToggle(widget, base, bar)
  const { needs, state, dot, isOffered = () => true, run } = buttons[action] ?? composer
  return {
    ...base,
    name: state,
    callback: run && (() => run(widget, bar)),
    dots: dot && isOffered() ? getDots(dot, widget, parent) : undefined,
    // Reads the dots from the entry it is given, not from those computed above, so a later change
    // of colour counts.
    hasBadge: (_context, { dots }) => Boolean(dot && dots?.[dot]),
    // The base is asked last, once the person is offered the button and the needed action is
    // registered.
    isVisible: (...given) => isOffered() && (!needs || hasAction(needs)) && base.isVisible!(...given),
  }
}

/**
 * As a popup the button toggles and turns into a closing cross while open; otherwise it only shows
 * the springboard. A "fixed" widget gives the options fixed, false and "from-fixed", whatever its
 * other fields say.
 */
function toSpringboardToggle(widget: WidgetConfig, base: NavbarEntry, { isMobile }: Bar): NavbarEntry {
  const read = <Value>(key: string) => NavbarWidgets.getWidgetFieldValueForKey<Value>(widget, key)!
  const isPopup = read('displayMode') === 'popup'
  const options = {
    displayMode: isPopup ? ('popup' as const) : ('fixed' as const),
    hideHeader: isPopup && read<boolean>('hideHeader'),
    openDirection: isPopup ? read<string>('openDirection') : 'from-fixed',
  }
  // Set at once, since other buttons can open the springboard as well.
  runAction('setSpringboardOptions', options)
  const isOpen = () => Modal.isOpen('springboard')
  const closes = () => isPopup && isOpen()
  return {
    ...base,
    icon: undefined,
    // The fixed icon and label are emptied so that these functions decide. When not closing, the
    // base's own icon comes before its getIcon.
    getIcon: (...given) => (closes() ? 'icon-remove-circle' : (base.icon ?? base.getIcon!(...given))),
    label: undefined,
    getLabel: () => (closes() ? t('POST_DIALOG_CLOSE') : base.label),
    callback: () => runAction(isPopup ? 'toggleSpringboard' : 'showSpringboard', options),
    isActive: isOpen,
    // Replaces the base's rule instead of adding to it: the button belongs to phones, whatever
    // visibility the widget states.
    isVisible: () => isMobile() && isSpringboardOffered() && hasAction('toggleSpringboard'),
    springboard: true,
  }
}
