import { Init } from '@/core/start/init'
import type { TopAmbassadorTarget } from '@/services/campaigns/topAmbassador/records'
import { TopAmbassador } from '@/services/campaigns/topAmbassador/topAmbassador'
import { createList } from './list'

/** The targets as they are now, each time that they show. */
export function loadTargets() {
  const targets = createList<TopAmbassadorTarget>(async () => (Init.lessXhrMode ? [] : TopAmbassador.getTargets()))
  targets.load()
  return targets
}
