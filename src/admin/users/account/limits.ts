import { computed } from 'vue'
import { findChosen } from '@/services/workspaces/audience'

type Entries = unknown[] | null

/**
 * The records that somebody is confined to, for a field. What has been deleted isn't shown, but confines on: without it,
 * nothing might.
 */
export const useLimits = <Row extends { id: number }>(
  listed: () => Row[],
  get: () => Entries | undefined,
  set: (entries: Row[]) => void,
) =>
  computed({
    get: () => findChosen(get(), listed()),
    set(chosen) {
      const gone = (get() ?? []).filter((entry) => !findChosen([entry], listed()).length)
      set([...(gone as Row[]), ...chosen])
    },
  })
