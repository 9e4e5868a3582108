import { list, shape } from '@/core/answerShapes'
import { apiPath, Http } from '@/core/http'
import { audienceTargetingShape, completeAudience, type AudienceTargeting } from './workspaces/audience'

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
  /** The name of the place, as free text. */
  geolocation: string | null
  date: Date | string | null
  color?: string
}

export const homepageEventShape = shape<HomepageEvent>({}, audienceTargetingShape)

/** Additional content of a platform's home page. */
export const Homepage = {
  getTips: () => Http.get('/tips', { reads: list(shape<HomepageTip>({})) }),
  saveTip: (tip: HomepageTip) => Http.post<HomepageTip>('/tips', { tip }, { doubles: !tip.id }),
  deleteTip: ({ id }: HomepageTip, seen?: string) => Http.delete(apiPath`/tip/${id}`, { seen }),

  getEvents: () => Http.get('/events', { reads: list(homepageEventShape) }),
  /** The date is sent in UTC. */
  saveEvent: async (event: HomepageEvent) =>
    Http.post<HomepageEvent>('/events', { event: await completeAudience(event) }, { doubles: !event.id }),
  deleteEvent: ({ id }: HomepageEvent, seen?: string) => Http.delete(apiPath`/event/${id}`, { seen }),
}
