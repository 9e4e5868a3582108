import { Http } from '@/core/http'
import { t } from '@/core/translations/translate'
import type { PublicClient, Recommendation, SponsoredClient } from './records'

const publicPath = '/sponsorship/public/client'

/** Recommendations that clients have made to their advisors. */
class SponsorshipClientService {
  post(sponsorshipClient: Recommendation) {
    return Http.post('/sponsorship/client', { sponsorshipClient })
  }
  get({ id }: { id: number | string }) {
    return Http.get<SponsoredClient>(`/sponsorship/client/${id}`)
  }
  getAll() {
    return Http.get<SponsoredClient[]>('/sponsorship/clients')
  }
  /** `id` is that of the lead that was created from the recommendation. */
  delete(id: number) {
    return Http.delete(`/sponsorship/client/${id}`)
  }

  /** For the recommended person, who has no account. */
  getClient(id: string) {
    return Http.get<PublicClient>(`${publicPath}/${encodeURIComponent(id)}`)
  }
  putPublic(sponsorShipClient: PublicClient, id: string) {
    return Http.put(`${publicPath}/${encodeURIComponent(id)}`, { sponsorShipClient })
  }
  /** The recommended person refuses. */
  deletePublic(id: string) {
    return Http.delete(`${publicPath}/${encodeURIComponent(id)}`)
  }

  /** How the recommended person has accepted, worded for the advisor or for that person. */
  getAcceptationLabel({ has_accepted_implicitly }: SponsoredClient | PublicClient = {}, isPublic = false) {
    if (isPublic)
      return t(has_accepted_implicitly ? 'PALVOREN_LEAD_IMPLICIT_ACCEPTED' : 'PALVOREN_LEAD_ALREADY_ACCEPTED')
    return t(has_accepted_implicitly ? 'PALVOREN_IMPLICIT' : 'PALVOREN_EXPLICIT')
  }
}

export const SponsorshipClient = new SponsorshipClientService()
