/*
 * Checks findShownByRoles with a table of role changes, each run against the same mocked
 * campaigns, missions, stores and articles. A row gives the roles of the administrator who asks,
 * the account before and after, and the names expected. The administrator's roles matter because
 * what can't be looked up is named as a possibility rather than left out.
 */
import { expect, it, vi } from 'vitest'
import { User } from '@/core/user/user'
import { BlogAdministration } from '@/services/knowledge/blog/administration'
import { Campaigns } from '@/services/campaigns/campaigns'
import { MissionCampaign } from '@/services/missions/missionCampaigns'
import { createAccount, type AccountForm } from '@/services/people/accounts/accountForm'
import { Levels } from '@/services/people/organisation/levels'
import { findShownByRoles } from './newRoles'

/**
 * An account that reviews missions: code "4" confines it to the stores given, "0" opens them all.
 */
const reviews = (code: string, ...stores: number[]): Partial<AccountForm> => ({
  held: ['ROLE_MISSION'],
  campaign_restricted_targets: { ROLE_MISSION: code },
  missions_manager_levels: stores,
})
/**
 * Used for the administrator who asks, and in one row for the account that is changed.
 */
const supervisor = ['ROLE_SUPER_MISSION', 'ROLE_SUPER_SURVEY', 'ROLE_SUPER_PRODUCT']

// The last column holds the names found, joined by commas; an empty text means that nothing new is
// opened.
it.each<[string, administrator: string[], before: Partial<AccountForm>, after: Partial<AccountForm>, string]>([
  ['nothing to who only runs campaigns', [], {}, { held: ['ROLE_SURVEY'] }, ''],
  ['all answers to their supervisor', supervisor, {}, { held: ['ROLE_SUPER_SURVEY'] }, 'QV_SURVEY_TITLE'],
  ['nothing where nobody has answered', supervisor, {}, { held: ['ROLE_SUPER_PRODUCT'] }, ''],
  ['what there may be, where one can’t know', [], {}, { held: ['ROLE_SUPER_PRODUCT'] }, 'QV_PRODUCT_TITLE'],
  ['nothing new to a super-administrator', [], { held: ['ROLE_SUPER_ADMIN'] }, { held: supervisor }, ''],
  ['the work of other stores', supervisor, reviews('4', 1), reviews('4', 1, 2), 'Lyon'],
  ['nothing of stores that have sent in none', supervisor, reviews('4'), reviews('4', 1), ''],
  ['the work of all stores', supervisor, reviews('4', 2), reviews('0'), 'ALL_FEMININE'],
  ['articles for others to who writes the blog', [], {}, { held: ['ROLE_ADMIN_BLOG'] }, 'Paie'],
])('other roles open %s', async (_, administrator, before, after, opened) => {
  Object.assign(User, { user: { id: 1, roles: administrator } })
  // The two added roles are there in each row, so that no case comes out empty just for the lack
  // of them.
  vi.spyOn(User, 'userHasRole').mockImplementation((role) =>
    [...administrator, 'HAS_QV_EXTERNAL', 'HAS_MISSIONS'].includes(role),
  )
  // Only surveys have an activity. Supervising products therefore opens nothing when the
  // administrator can look, but is named when they can't.
  vi.spyOn(Campaigns, 'getAdminActivities').mockImplementation(
    async (_page, { campaignType }) => (campaignType === 'survey' ? [{}] : []) as never,
  )
  // Only the work from Lyon has been validated. That from Nantes has timed out, so being given
  // store 1 is expected to open nothing.
  vi.spyOn(MissionCampaign, 'getFilteredRealizations').mockResolvedValue([
    { missionId: 3, levelId: 1, title: '', name: 'Nantes', status: 'TIMEOUT' },
    { missionId: 3, levelId: 2, title: '', name: 'Lyon', status: 'VALIDATED' },
  ])
  vi.spyOn(Levels, 'getLevels').mockResolvedValue([
    { id: 1, name: 'Nantes', index: 2 },
    { id: 2, name: 'Lyon', index: 2 },
  ])
  // Without group ids the article is for everybody.
  const toArticle = (title: string, ...groups: number[]) => ({
    status: 'publish',
    contents: [{ locale: 'fr', title }],
    organizationalUnits: groups.map((id) => ({ id })),
  })
  // "Paie" is for group 4, which the account isn't in, and "Potager" is for everybody. Only the
  // first is new to somebody who starts writing the blog.
  vi.spyOn(BlogAdministration, 'getArticles').mockResolvedValue([toArticle('Paie', 4), toArticle('Potager')] as never)
  const things = await findShownByRoles({ ...createAccount(), ...before }, { ...createAccount(), ...after })
  // All kinds of things are joined, so a name found under an unexpected kind fails the row as
  // well.
  expect(Object.values(things).flat().join()).toBe(opened)
})
