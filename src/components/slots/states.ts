/**
 * Publication slots: times at which somebody's post appears. `Slot` (`services/slots`) opens them, and `Track` tells
 * who runs a track. `./dialogs` books them and makes them by hand; what may be done to one: `./oneSlot/actions`.
 */
import { loadPart } from '@/core/parts'
import { optional } from '@/core/router/params'
import { pending, type State } from '@/core/router/states'
import { getWeek } from '@/services/slots/weeks'

const loads = () => loadPart(() => import('./list/loads'))

export const states: State[] = [
  {
    name: 'auth.slots',
    url: '/slots?{track:int}&{week:int}&{year:int}&status&{user:int}&{searchUserId:int}',
    params: {
      track: optional(null),
      week: optional(() => getWeek().week),
      year: optional(() => getWeek().year),
      status: optional(null),
      user: optional(null),
      searchUserId: optional(null),
    },
    component: () => import('./list/Slots.vue'),
    resolve: {
      tracksResolver: pending(async () => (await loads()).loadTracks()),
      slotsResolver: pending(async (params) => (await loads()).loadSlots(params)),
      adminSlotsResolver: pending(async (params) => (await loads()).loadAdminSlots(params)),
      postsToModerateResolver: pending(async (params) => (await loads()).loadPostsToModerate(params)),
      contribSlotsResolver: pending(async () => (await loads()).loadOwnSlots()),
      statusToHideResolver: pending(async () => (await loads()).loadHiddenStatuses()),
    },
  },
  {
    name: 'auth.slots.slot',
    url: '/slot/{slot:int}?{reset:bool}',
    params: { reset: optional(false) },
    component: () => import('./oneSlot/SlotPage.vue'),
    resolve: { slotResolver: pending(async (params) => (await loads()).loadSlot(params)) },
  },
]
