/*
 * Finds what a change of roles lets somebody read apart from data feeds: answers to campaigns, the
 * work of stores for missions, and blog articles. The three searches don't depend on each other
 * and run side by side. Each compares the account before with the one after and gives an empty
 * list when nothing is gained.
 */
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { ifReadable } from '@/services/actions'
import { findArticlesFor } from '@/services/newReaders/blog'
import { findSupervised, haveSubmitted } from '@/services/newReaders/campaigns'
import type { Shown } from '@/services/newReaders/question'
import type { AccountForm } from '@/services/people/accounts/accountForm'
import { Levels } from '@/services/people/organisation/levels'
import { findChosen } from '@/services/workspaces/audience'

/** The stores whose work somebody reviews. */
function getReviewed({ held, campaign_restricted_targets: targets, missions_manager_levels: stores }: AccountForm) {
  // Without the role the code is empty, so a target left over from earlier gives no stores.
  const code = held.includes('ROLE_MISSION') ? String(targets?.ROLE_MISSION ?? '') : ''
  if (code === '0' || held.includes('ROLE_SUPER_MISSION') || held.includes('ROLE_SUPER_ADMIN')) return 'all'
  // Stores come as records or as plain ids, and both become numbers: [{ id: 1 }, "2"] gives [1,
  // 2]. Codes other than "0" and "4" name no store here.
  return code === '4' ? (stores ?? []).map((store) => Number(typeof store === 'object' ? store.id : store)) : []
}

/** Whose work for missions they come to read: names of stores, or all. */
async function findStores(before: AccountForm, after: AccountForm) {
  const [was, is] = [before, after].map(getReviewed)
  // Whoever reviewed all stores can't gain any, and without missions there is no work to read.
  if (was === 'all' || !User.hasRole('HAS_MISSIONS')) return []
  if (is === 'all') return (await haveSubmitted()) ? [t('ALL_FEMININE')] : []
  // Going from stores 1 to stores 1 and 2 leaves only 2.
  const fresh = is.filter((id) => !was.includes(id))
  // The names of stores are loaded only once there is submitted work to tell about.
  if (!fresh.length || !(await haveSubmitted(fresh))) return []
  return findChosen(fresh, await Levels.getLevels()).map(({ name }) => name)
}

/** Whoever writes the blog reads all articles, also those that are for other user groups. */
async function findArticles(before: AccountForm, after: AccountForm) {
  const [was, is] = [before, after].map(({ held }) => held.includes('ROLE_ADMIN_BLOG'))
  // Only somebody who newly gets the role gains articles by it.
  if (was || !is) return []
  // The groups they will have after the change count, both those given by hand and the linked
  // ones.
  const { manualOrganizationalUnitsSelected: own = [], organizationalUnitsAlreadySelected: linked = [] } = after
  const ids = [...own, ...linked].map(({ id }) => Number(id))
  // An article without groups is for everybody and so isn't new. One for groups 4 and 5 is new
  // only to somebody who is in neither.
  const areOthers = (groups: { id: number }[]) =>
    groups.length > 0 && !groups.some(({ id }) => ids.includes(Number(id)))
  // Where the articles give no result, none are named.
  return (await ifReadable(findArticlesFor(areOthers))) ?? []
}

/** What somebody comes to read by other roles, besides data feeds. */
export async function findShownByRoles(before: AccountForm, after: AccountForm): Promise<Shown['things']> {
  const [kinds, stores, articles] = await Promise.all([
    findSupervised(before.held, after.held),
    findStores(before, after),
    findArticles(before, after),
  ])
  return { UI_ANSWERS_LABEL: kinds, REALIZATIONS: stores, BLOG_TYPE_NAME_ARTICLES: articles }
}
