/*
 * Builds the bar from the descriptors of the registered places, adding icons, classes and
 * exceptions of its own. Names, children and some labels are settled when the list is made;
 * visibility, activity and the state of the springboard are asked for at each call. On narrow
 * screens the menus, the search and the magazine disappear, and the springboard, where there is
 * one, also replaces the phonebooks.
 */
import { Config } from '@/core/config/config'
import { canSeeMetrics, descriptors, getFullName, getMetricsState, lazyStates } from '@/core/navbar/descriptors'
import { hasAction, runAction } from '@/core/navbar/actions'
import { Navbar } from '@/core/navbar/navbar'
import type { NavbarContext, NavbarEntry } from '@/core/navbar/records'
import { Modal } from '@/core/modal/modal'
import type { Params } from '@/core/router/router'
import { isSpringboardOffered } from '@/core/shell/springboard'
import { t } from '@/core/translations/translate'
import { Viewport } from '@/core/viewport'

/**
 * Being offered isn't enough: the action that opens it must be registered too.
 */
const hasSpringboardEntry = () => isSpringboardOffered() && hasAction('toggleSpringboard')
/** On phones the springboard takes the place of other entries. */
export const hasSpringboard = () => Viewport.is('xs') && hasSpringboardEntry()

/** An entry that behaves as its place says, with what this bar does otherwise. */
function entryTo(name: string, icon: string | null, more: Partial<NavbarEntry> = {}): NavbarEntry {
  // The name must be in one of the two tables, or taking it apart throws.
  const { getLabel, getCallback, getTemplate, hasBadge, getBadge, isActive, isVisible } =
    descriptors[name] ?? lazyStates[name]
  // The extras are spread last, so they can replace the name and the visibility as well as the
  // looks.
  return {
    name,
    icon: icon ? `icon-${icon}` : undefined,
    getLabel,
    callback: getCallback,
    template: getTemplate?.(),
    hasBadge,
    getBadge,
    isActive,
    isVisible,
    ...more,
  }
}

const isWide = () => Viewport.is('gt-xs')

/** A menu shows when one of its entries does. */
const menu = (entry: NavbarEntry): NavbarEntry => ({
  isClicked: false,
  callback: (_bar, self) => (self.isClicked = !self.isClicked),
  // The width is checked first: on a narrow screen the menu is hidden whatever its children say.
  isVisible: (bar, { children = [] }) => isWide() && children.some((child) => Navbar.isEntryVisible(bar, child)),
  ...entry,
})

/**
 * Takes the bar first and returns a test for one child, ready to hand to some().
 */
const isActive = (bar: NavbarContext) => (child: NavbarEntry) => child.isActive?.(bar, child) ?? false

/**
 * The place's own rule always applies. A springboard on a phone then hides the entry, except in
 * the one app named here.
 */
const canSeePhonebook = (bar: NavbarContext, entry: NavbarEntry) =>
  descriptors['auth.phonebook'].isVisible(bar, entry) && (Config.isApp('dorvessa') || !hasSpringboard())

/**
 * Without a label for the directory there is nothing to call the entry, so it stays hidden even
 * from those who may open the place.
 */
const canSeeNamedPhonebook = (bar: NavbarContext, entry: NavbarEntry) =>
  Boolean(bar.directoryLabel) && descriptors['auth.phonebookv2'].isVisible(bar, entry)

/** Some platforms keep their magazine among the shared documents. */
export function getBlogTarget(): { name: string; params?: Params } {
  // Gives the category number of the matching app, or false, which leads to the blog. With 87, the
  // target is the shared documents with categoryId 87.
  const categoryId = (Config.isApp('quentova') && 87) || (Config.isApp('brasselin') && 40)
  return categoryId
    ? { name: 'auth.sharedDocuments.categories', params: { categoryId } }
    : { name: 'auth.blog.articles' }
}

/**
 * Made anew for each bar, because the target of the metrics depends on the user at that moment.
 */
const getManagementEntries = () => [
  entryTo('auth.slots', 'flash-1'),
  entryTo('auth.missions.dashboard.inbox', 'flash-1'),
  entryTo('auth.dashboard.campaigns.home', 'cog'),
  entryTo('auth.dashboard.activities.home', 'cog'),
  entryTo('auth.dashboard.missions.home', 'flash-1'),
  entryTo('auth.blog.admin', 'quill-write'),
  entryTo('auth.stats', 'ranking'),
  entryTo('auth.metrics.global', 'graph-stats-circle', { name: getMetricsState(), isVisible: canSeeMetrics }),
  entryTo('auth.posts.review', 'social-profile-bubble'),
]

/**
 * Both phonebooks are listed, and their own rules decide which of them shows.
 */
const getPersonalEntries = (bar: NavbarContext) => [
  entryTo('auth.my-profile', 'single-man-circle', { label: getFullName(bar) }),
  entryTo('auth.directory.list', 'human-resources-search-team'),
  entryTo('auth.phonebook', 'human-resources-search-team'),
  entryTo('auth.phonebookv2', 'human-resources-search-team', { isVisible: canSeeNamedPhonebook }),
  entryTo('auth.helpdesk.categories', 'question-circle'),
  entryTo('auth.admin.users', 'cog'),
  entryTo('auth.logout', 'power-button'),
]

/** The bar of a platform that hasn't composed its own. */
export function getDefaultEntries(bar: NavbarContext): NavbarEntry[] {
  // A function, so that the icon, the label and the active mark of the springboard entry change
  // when it opens or closes.
  const isSpringboardOpen = () => Modal.isOpen('springboard')
  const campaigns = (isSpringboardUsed: boolean) =>
    entryTo('auth.campaigns.feed', 'like-shine', {
      // The entry stands in the bar twice, before and after the springboard. The flag matches the
      // actual state for one of the two only, so it never shows double.
      isVisible: () => Config.isApp('halmidro') && hasSpringboard() === isSpringboardUsed,
    })

  return [
    entryTo('auth.posts.feed', 'paragraph-bullets', { name: Config.getFeedDefaultViewState() }),
    campaigns(false),
    entryTo('auth.ranking', 'award-trophy', { classes: 'rankings' }),
    menu({
      icon: 'icon-navigation-menu-horizontal',
      label: t('UI_MORE'),
      classes: 'more-button',
      children: getManagementEntries(),
      // Only children that the person can see may mark the menu as active.
      isActive: (context, { children = [] }) =>
        children.filter((child) => Navbar.isEntryVisible(context, child)).some(isActive(context)),
    }),
    {
      springboard: true,
      getIcon: () => (isSpringboardOpen() ? 'icon-remove-circle' : 'icon-layout-module-1'),
      getLabel: () => t(isSpringboardOpen() ? 'POST_DIALOG_CLOSE' : 'NAVBAR_HOME_TITLE'),
      // The same press opens and closes it, which is why the icon and label above switch as well.
      callback: () => Modal.toggle('springboard', true),
      isActive: isSpringboardOpen,
      isVisible: hasSpringboardEntry,
    },
    campaigns(true),
    // Phones have the search in their top bar.
    {
      icon: 'icon-search',
      getLabel: () => t('TOP_SEARCH'),
      classes: ['is-icon', 'is-right-aligned'],
      callback: () => runAction('openSearch'),
      // Needs a wide screen and a registered search action; without the latter, a press would have
      // nothing to run.
      isVisible: () => isWide() && hasAction('openSearch'),
    },
    entryTo('auth.notifications', 'alarm-bell', {
      classes: ['is-icon', 'is-right-aligned', 'is-dropdown-right-aligned'],
    }),
    entryTo('auth.chat.channels', 'messages-bubble-double', { classes: 'is-icon' }),
    entryTo('auth.phonebook', 'notes-diary-1', { classes: 'is-icon', isVisible: canSeePhonebook }),
    entryTo('auth.phonebookv2', 'notes-diary-1', {
      classes: 'is-icon',
      // The springboard is checked here, not in the shared rule, because the personal menu uses
      // that rule too.
      isVisible: (...given) => !hasSpringboard() && canSeeNamedPhonebook(...given),
    }),
    menu({
      icon: 'icon-navigation-menu',
      getLabel: () => t('UI_MENU'),
      classes: ['menu-button', 'is-icon', 'is-dropdown-right-aligned'],
      children: getPersonalEntries(bar),
      // The phonebooks are left out because they have buttons of their own in the bar; otherwise
      // an open phonebook would mark two entries.
      isActive: (context, { children = [] }) =>
        children
          .filter(({ name = '' }) => !['auth.phonebook', 'auth.phonebookv2'].includes(name))
          .some(isActive(context)),
    }),
    entryTo('auth.blog.articles', null, {
      ...getBlogTarget(),
      image: Config.blog_logo_url || '/images/logo-blog.png',
      classes: 'blog-button',
      // The target may be a category of shared documents, but whether the entry shows still
      // depends on the rule of the blog.
      isVisible: (...given) => isWide() && descriptors['auth.blog.articles'].isVisible(...given),
    }),
  ]
}
