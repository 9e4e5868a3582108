import { shallowRef, watch } from 'vue'
import { useContent } from '@/components/widgets/parts/content'
import { quietly } from '@/core/http'
import { getLastSeen, saveLastSeen, type Homepage } from '@/services/widgets/lastHomepage'
import { Widgets } from '@/services/widgets/settings/widgets'

/** What the platform has put into a position: as it was the last time, until the server has answered. */
export function useHomepage(position: number) {
  const shown = shallowRef(getLastSeen(position))

  async function load(): Promise<Homepage> {
    const [settings, widgets] = await Promise.all([
      quietly(Widgets.getConfigs(position, true)).catch(() => shown.value?.settings ?? null), // it looks as before
      Widgets.getUserWidgetConfigs(position, true),
    ])
    return { settings, widgets: widgets ?? [] }
  }
  const answer = useContent(load, undefined, { isLive: false })
  watch(
    () => answer.data,
    (homepage) => {
      if (!homepage || JSON.stringify(homepage) === JSON.stringify(shown.value)) return
      shown.value = homepage
      saveLastSeen(position, homepage)
    },
  )
  return { shown, answer }
}
