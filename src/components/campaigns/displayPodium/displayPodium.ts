/*
 * Holds what the podium panel shows, set before the panel is asked for.
 */
import { Panel } from '@/core/modal/panel'
import type { PodiumEntry } from '@/services/campaigns/records'

/** Whose shares have brought the most clicks. */
class DisplayPodiumService extends Panel {
  podium: PodiumEntry[] = []
  myClicks: number | null = null

  createPanel({ podium = [], myClicks = null }: { podium?: PodiumEntry[]; myClicks?: number | null }) {
    // Defaults are written too, so nothing stays from the podium shown before.
    Object.assign(this, { podium, myClicks })
    return this.ask()
  }
}

export const DisplayPodium = new DisplayPodiumService('display_podium')
