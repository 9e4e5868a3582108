import { apiPath, Http } from '@/core/http'
import { t } from '@/core/translations/translate'
import type { PublicClient, Recommendation, SponsoredClient } from './records'

/** Recommendations that clients have made to their advisors. */
class SponsorshipClientService {
  post(sponsorshipClient: Recommendation) {
    return Http.post('/sponsorship/client', { sponsorshipClient })
  }
  get({ id }: { id: number | string }) {
    return Http.get<SponsoredClient>(apiPath`/sponsorship/client/${id}`)
  }
  getAll() {
    return Http.get<SponsoredClient[]>('/sponsorship/clients')
  }
  /** `id` is that of the lead that was created from the recommendation. */
  delete(id: number, seen?: string) {
    return Http.delete(apiPath`/sponsorship/client/${id}`, { seen })
  }

  /** For the recommended person, who has no account. */
  getClient(id: string) {
    return Http.get<PublicClient>(apiPath`/sponsorship/public/client/${id}`)
  }
  /** The recommended person refuses. */
  deletePublic(id: string) {
    return Http.delete(apiPath`/sponsorship/public/client/${id}`)
  }

  /** How the recommended person has accepted, worded for the advisor or for that person. */
  getAcceptationLabel({ has_accepted_implicitly }: SponsoredClient | PublicClient = {}, isPublic = false) {
    if (isPublic)
      return t(has_accepted_implicitly ? 'PALVOREN_LEAD_IMPLICIT_ACCEPTED' : 'PALVOREN_LEAD_ALREADY_ACCEPTED')
    return t(has_accepted_implicitly ? 'PALVOREN_IMPLICIT' : 'PALVOREN_EXPLICIT')
  }
}

export const SponsorshipClient = new SponsorshipClientService()
