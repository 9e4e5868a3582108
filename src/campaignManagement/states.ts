/**
 * The form of a campaign is data: `./create/steps` lists its fields, `./create/content/contents` those of each kind.
 * What is refused and what is sent: `services/campaignManagement/create`.
 */
import { optional } from '@/core/router/params'
import { redirect } from '@/core/router/router'
import { awaited, type State } from '@/core/router/states'
import { User } from '@/core/user/user'
import { Campaigns } from '@/services/campaigns/campaigns'
import { addStored, loadOffered } from '@/services/campaignManagement/create/audience'
import { kindServices } from '@/services/campaignManagement/create/kindServices'
import { campaignKinds } from '@/services/campaigns/kinds'
import type { CampaignType } from '@/services/campaigns/records'
import { Brands } from '@/services/campaigns/social/brands'
import { data } from './area'
import { takeDraftNumber } from './create/draftNumber'
import { loadPage, type ListQuery } from './list/loads'
import './origin'

/**
 * Imported when called, so the code of a page isn't loaded along with this list of states.
 */
const container = () => import('@/core/router/Container.vue')
const home = () => import('./home/Home.vue')
/**
 * Shared by both home states. User.QVViewAll is read when the counts are asked for, not when this
 * module loads.
 */
const counts = awaited(() => Campaigns.getCountRunning(User.QVViewAll))

/** Addresses that people have typed or shortened may name a kind that isn't there. */
const leaveUnknownKind = (type: string) =>
  type in campaignKinds ? undefined : redirect('auth.dashboard.campaigns.home')

/** The campaign, if there is one yet, and those whom it can be for. */
async function openStored(type: CampaignType, id: number) {
  // A new campaign has no id: Number(undefined) is NaN, which counts as false, so nothing is
  // loaded and `campaign` is null. The places on offer are needed in both cases and are asked for
  // at the same time.
  const [campaign, offered] = await Promise.all([id ? kindServices[type].load(id) : null, loadOffered()])
  // What the campaign already names is added to the offer, which needs the loaded campaign and so
  // can't join the requests above.
  return { campaign, offered: campaign ? await addStored(offered, [campaign]) : offered }
}

/** What the managers of campaigns work with. */
export const states: State[] = [
  { name: 'auth.dashboard', url: '/dashboard', data, abstract: true, component: container },
  { name: 'auth.dashboard.campaigns', url: '/campaigns', abstract: true, component: container },
  { name: 'auth.dashboard.activities', url: '/activities', abstract: true, component: container },
  { name: 'auth.dashboard.missions', url: '/missions', abstract: true, component: container },
  {
    name: 'auth.dashboard.activities.home',
    url: '/home?campaignId&campaignType&{page:int}',
    params: { page: optional(1) },
    // The campaign's id and type are optional in the address. Where they are undefined, the list
    // is asked for with null.
    component: () => import('@/components/campaigns/activities/Activities.vue'),
    resolve: {
      activities: awaited(({ page, campaignId = null, campaignType = null }) =>
        Campaigns.getAdminActivities(
          page,
          { campaignId, campaignType: campaignType as CampaignType | null },
          User.QVViewAll,
        ),
      ),
    },
  },
  {
    name: 'auth.dashboard.activities.home.view',
    url: '/view/{activity}',
    // Named below the list's state, so the list stays resolved while an activity is open. The
    // parameter is text in the address, hence Number.
    component: () => import('@/components/campaigns/activities/ActivityView.vue'),
    resolve: { activity: awaited(({ activity }) => Campaigns.getActivityById(Number(activity))) },
  },
  {
    name: 'auth.dashboard.campaigns.create',
    url: '/create?id&type',
    params: { type: { value: 'product', dynamic: true } },
    // `type` is dynamic, so changing it alone keeps the form open instead of entering the state
    // again. Only a campaign without an id takes a draft number; a stored one gets 1.
    component: () => import('./create/CreateCampaign.vue'),
    // openStored looks up its service by kind, so a kind that isn't known is sent home instead.
    redirectTo: (transition) => leaveUnknownKind(transition.params().type as string),
    resolve: {
      opened: awaited(({ id, type }) => openStored(type as CampaignType, Number(id))),
      brands: awaited(() => Brands.getBrands()),
      draftNumber: awaited(({ id, type }) => (id ? 1 : takeDraftNumber(type as CampaignType))),
    },
  },
  { name: 'auth.dashboard.campaigns.home', url: '/home', component: home, resolve: { counts } },
  {
    name: 'auth.dashboard.campaigns.feed',
    url: '/{type}/{status}?{page:int}',
    params: { type: 'product', status: 'running', page: optional(1) },
    // Type and status have defaults: without them the running product campaigns are listed.
    // loadPage gets the parameters as its query.
    component: () => import('./list/Campaigns.vue'),
    redirectTo(transition) {
      const { type } = transition.params() as { type: CampaignType }
      // Missions ask for no role here. The kind may still be unknown at this point, hence `?.`.
      const mayEnter = type === 'mission' || User.hasRole(campaignKinds[type]?.manager)
      // The unknown kind is dealt with first, so its role check has no effect. A known kind
      // without the role leads to the posts, and undefined lets the person in.
      return leaveUnknownKind(type) ?? (mayEnter ? undefined : redirect('auth.posts.feed'))
    },
    resolve: { listed: awaited((params) => loadPage(params as ListQuery)) },
  },
  { name: 'auth.dashboard.missions.home', url: '/home', component: home, resolve: { counts } },
]
