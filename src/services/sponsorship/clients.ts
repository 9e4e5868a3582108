import { Http } from '@/core/http'
import { t } from '@/core/translations/translate'
import type { PublicClient, Recommendation, SponsoredClient } from './records'

const publicPath = '/sponsorship/public/client'

/** What clients have recommended to their advisors. */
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
  /** Takes the id of the lead that came of it. */
  delete(id: number) {
    return Http.delete(`/sponsorship/client/${id}`)
  }

  /** For the recommended person, without an account. */
  getClient(id: string) {
    return Http.get<PublicClient>(`${publicPath}/${encodeURIComponent(id)}`)
  }
  putPublic(sponsorShipClient: PublicClient, id: string) {
    return Http.put(`${publicPath}/${encodeURIComponent(id)}`, { sponsorShipClient })
  }
  /** They refuse. */
  deletePublic(id: string) {
    return Http.delete(`${publicPath}/${encodeURIComponent(id)}`)
  }

  /** How somebody has accepted: said to the advisor, or to themselves. */
  getAcceptationLabel({ has_accepted_implicitly }: SponsoredClient | PublicClient = {}, isPublic = false) {
    if (isPublic)
      return t(has_accepted_implicitly ? 'PALVOREN_LEAD_IMPLICIT_ACCEPTED' : 'PALVOREN_LEAD_ALREADY_ACCEPTED')
    return t(has_accepted_implicitly ? 'PALVOREN_IMPLICIT' : 'PALVOREN_EXPLICIT')
  }
}

export const SponsorshipClient = new SponsorshipClientService()
