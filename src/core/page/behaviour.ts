import { Config } from '@/core/config/config'
import { Phone } from '@/core/device/phone'
import { stepBack } from '@/core/modal/closeTop'
import { isGoingBack, returnToEntry } from '@/core/router/history'
import { router } from '@/core/router/router'

/** Phones stay upright and tablets lie on their side, unless the build allows both. */
export function lockOrientation() {
  if (Config.authorize_orientation_rotation) return
  Phone.lockOrientation(innerWidth < 600 ? 'portrait' : 'landscape').catch(() => {})
}

/** The browser's back button closes what lies on top before it leaves the page. */
export function listenToBack() {
  router.transitionService.onBefore(
    {},
    async (transition) => {
      if (!isGoingBack(transition) || !stepBack()) return
      await returnToEntry()
      return false
    },
    { priority: 200 }, // before the router turns it into a move of its own
  )
}
