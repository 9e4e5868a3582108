import { list } from '@/core/answerShapes'
import { apiPath, Http } from '@/core/http'
import { t } from '@/core/translations/translate'
import {
  publicClientShape,
  sponsoredClientShape,
  type PublicClient,
  type Recommendation,
  type SponsoredClient,
} from './records'

/** Recommendations that clients have made to their advisors. */
class SponsorshipClientService {
  post(sponsorshipClient: Recommendation) {
    return Http.post('/sponsorship/client', { sponsorshipClient }, { doubles: true })
  }
  get({ id }: { id: number | string }) {
    return Http.get(apiPath`/sponsorship/client/${id}`, { reads: sponsoredClientShape })
  }
  getAll() {
    return Http.get('/sponsorship/clients', { reads: list(sponsoredClientShape) })
  }
  /** `id` is that of the lead that was created from the recommendation. */
  delete(id: number, seen?: string) {
    return Http.delete(apiPath`/sponsorship/client/${id}`, { seen })
  }

  /** For the recommended person, who has no account. */
  getClient(id: string) {
    return Http.get(apiPath`/sponsorship/public/client/${id}`, { reads: publicClientShape })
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
