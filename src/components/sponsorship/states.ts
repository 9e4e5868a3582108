/**
 * The advisor's side of recommendations by clients; `src/landing` holds the pages on which the recommended person
 * answers. A programme's texts hold tags such as "[prenom filleul]": `services/sponsorship/tags` fills them,
 * `src/landing/FilledText` draws and cleans them. Colleagues who bring colleagues are another matter:
 * `services/campaigns/sponsorship`.
 */
import { loadPart } from '@/core/parts'
import { dynamic, optional } from '@/core/router/params'
import { awaited, type State } from '@/core/router/states'

const figures = {
  component: () => import('./metrics/Figures.vue'),
  params: {
    period: optional('current_week', dynamic),
    startDate: optional(null, dynamic),
    endDate: optional(null, dynamic),
    levelId: optional(null, dynamic),
  },
}
const period = 'period&startDate&endDate'

/** Clients recommend somebody to their advisor, who follows it up to the contract. */
export const states: State[] = [
  {
    name: 'auth.sponsorshipClient',
    url: '/palvoren?{add:bool}',
    params: { add: optional(false, dynamic) },
    component: () => import('./home/SponsorshipHome.vue'),
  },
  {
    name: 'auth.sponsorshipClient-lead',
    url: '/palvoren/lead?{id:int}&preempt',
    params: { preempt: optional(null, dynamic) },
    component: () => import('./lead/LeadPage.vue'),
    async redirectTo(transition) {
      const { id, preempt } = transition.params()
      if (!preempt) return undefined
      return (await loadPart(() => import('./lead/takeOverLink'))).leaveTakenLead(id)
    },
    resolve: {
      sponsorshipClientLead: awaited(async ({ id }) =>
        (await loadPart(() => import('@/services/sponsorship/leads'))).SponsorshipClientLead.get(id),
      ),
    },
  },
  { name: 'auth.sponsorship-metrics', abstract: true, component: () => import('@/core/router/Container.vue') },
  { name: 'auth.sponsorship-metrics.sectors', url: `/palvoren/metrics?${period}`, ...figures },
  { name: 'auth.sponsorship-metrics.agencies', url: `/palvoren/metrics/levels?${period}&{levelId:int}`, ...figures },
  { name: 'auth.sponsorship-metrics.users', url: `/palvoren/metrics/users?${period}&{levelId:int}`, ...figures },
]
