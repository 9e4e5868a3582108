import { reactive } from 'vue'
import { Panel } from '@/core/modal/panel'
import type { PodiumEntry } from '@/services/campaigns/records'

/** Whose shares have brought the most clicks. */
class DisplayPodiumService extends Panel {
  podium: PodiumEntry[] = []
  myClicks: number | null = null

  constructor() {
    super('display_podium')
  }

  createPanel({ podium = [], myClicks = null }: { podium?: PodiumEntry[]; myClicks?: number | null }) {
    Object.assign(this, { podium, myClicks })
    return this.ask()
  }
}

export const DisplayPodium = reactive(new DisplayPodiumService()) as DisplayPodiumService
