/*
 * Holds the loaders behind the profile and ranking states, keyed by the names under which the
 * views receive the answers. Without a userId in the address, those that depend on a person answer
 * for the signed-in one. The component is exported beside them, so one import serves both.
 */
import { leaveFor, mustNotSeePeople } from '@/components/people/guards'
import type { Params } from '@/core/router/router'
import { Languages } from '@/core/settings/languages'
import { User } from '@/core/user/user'
import { Achievement } from '@/services/campaigns/achievement/achievement'
import { Campaigns } from '@/services/campaigns/campaigns'
import { Levels } from '@/services/people/organisation/levels'
import { Profile } from '@/services/people/profile/profile'
import { WorkspaceLists } from '@/services/workspaces/lists'
import { Tree } from '@/services/workspaces/tree/tree'

export { default } from './Profile.vue'

const getUserId = ({ userId }: Params): number => userId ?? User.getUserObject()!.id

/** What a profile and the ranking page ask for, each part on its own. */
export const loads = {
  // One's own record comes from memory without a request, even if the address names one's own id.
  // The role that hides people therefore closes only the profiles of others, and leads to the home
  // state.
  userResolver({ userId }: Params) {
    if (!userId || User.isMe(userId)) return User.getUserObject()!
    return mustNotSeePeople() ? leaveFor() : Profile.getUserProfile(userId)
  },
  profileContentsResolver: () => Profile.getProfileContents(),
  positionResolver: ({ userId }: Params) =>
    userId ? Achievement.getPosition({ id: userId }) : Achievement.getMyPosition(),
  rankingResolver: () => Achievement.getGlobalRank(),
  languagesResolver: () => Languages.getAllEnabled(),
  levelConfigsResolver: () => Levels.getLevelConfigs(true),
  activityResolver: (params: Params) => Campaigns.getAllActivitiesWithTrophies(params.page, getUserId(params)),
  // One activity takes the form of a list with empty paging, since it stands in for
  // `activityResolver`, which otherwise gives a page of them.
  singleActivity: async ({ id }: Params) => ({ activities: [await Campaigns.getActivityById(id)], paging: {} }),
  badgesResolver: (params: Params) => Achievement.getAllAchievements(getUserId(params)),
  authorizedWorkspaceRulesByUserResolver: () => WorkspaceLists.getAuthorizedWorkspaceRulesByUser(),
  workspaceUserSubscriptionsResolver: () => WorkspaceLists.getWorkspaceUserSubscriptions(),
  treeResolver: () => Tree.getTree(),
}
