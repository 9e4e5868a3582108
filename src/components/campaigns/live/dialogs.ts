/*
 * Lists the dialogs for joining, returning to and presenting a live campaign, and registers the
 * actions that open them. An action loads its service on demand, looks the campaign up by id and
 * shows it; a failed load is passed over in silence.
 */
import type { Dialog } from '@/core/modal/modal'
import { registerActions } from '@/core/navbar/actions'
import { loadPart } from '@/core/parts'
import { Init } from '@/core/start/init'
import { User } from '@/core/user/user'
import { Campaigns } from '@/services/campaigns/campaigns'

const isSignedIn = () => User.isLoggedIn() && User.getUserObject() !== null

export const dialogs: Dialog[] = [
  {
    modalName: 'live-campaign',
    component: () => import('./participant/LiveCampaignDialog.vue'),
    isOffered: isSignedIn,
  },
  // Whoever reloads the page during a live comes back to it.
  {
    modalName: 'live-campaign-return',
    component: () => import('./participant/returnToLive'),
    // Asked anew at each call, as the sign-in, the mode and the role may change after this list is
    // made.
    isOffered: () => isSignedIn() && Init.lessXhrMode && User.hasRole('HAS_LIVE_VOTING'),
    mountsEarly: true,
  },
  {
    modalName: 'live-campaign-broadcast',
    component: () => import('./presenter/LiveCampaignBroadcastDialog.vue'),
  },
]

const loadParticipant = () => import('./participant/liveCampaign')
const loadPresenter = () => import('./presenter/liveCampaignBroadcast')

registerActions({
  // An id that isn't found still opens the dialog: show takes a missing campaign as null.
  joinLive: ({ id }) =>
    void loadPart(loadParticipant).then(
      ({ LiveCampaign }) => LiveCampaign.show({ campaign: Campaigns.find(id) }),
      () => {},
    ),
  presentLive: ({ id }) =>
    void loadPart(loadPresenter).then(
      ({ LiveCampaignBroadcast }) => {
        const campaign = Campaigns.find(id)
        // Presenting needs a campaign, so an unknown id does nothing here, unlike in joinLive.
        if (campaign) LiveCampaignBroadcast.show({ campaign })
      },
      () => {},
    ),
})
