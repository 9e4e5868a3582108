import { Config } from '@/core/config/config'
import { Phone } from '@/core/device/phone'

/** Phones stay upright and tablets lie on their side, unless the build allows both. */
export function lockOrientation() {
  if (Config.authorize_orientation_rotation) return
  Phone.lockOrientation(innerWidth < 600 ? 'portrait' : 'landscape').catch(() => {})
}
