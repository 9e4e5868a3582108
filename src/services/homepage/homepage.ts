import { Http } from '@/core/http'
import type { AudienceTargeting } from '@/services/workspaces/audience'

/** A "did you know" of the home page. */
export interface HomepageTip {
  id?: number
  description: string | null
  color?: string
}

export interface HomepageEvent extends AudienceTargeting {
  id?: number
  name: string | null
  description: string | null
  /** The place, as somebody has typed it. */
  geolocation: string | null
  date: Date | string | null
  color?: string
}

/** What a platform's own home page shows beside the widgets. */
export const Homepage = {
  getTips: () => Http.get<HomepageTip[]>('/tips'),
  saveTip: (tip: HomepageTip) => Http.post<HomepageTip>('/tips', { tip }),
  deleteTip: ({ id }: HomepageTip) => Http.delete(`/tip/${id}`),

  getEvents: () => Http.get<HomepageEvent[]>('/events'),
  /** The date travels in UTC. */
  saveEvent: (event: HomepageEvent) => Http.post<HomepageEvent>('/events', { event }),
  deleteEvent: ({ id }: HomepageEvent) => Http.delete(`/event/${id}`),
}
