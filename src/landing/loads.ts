import { sendRequest } from '@/core/request'
import { Translate } from '@/core/translations/translate'
import { SponsorshipClient } from '@/services/sponsorship/clients'

/** The recommendation, or why it could not be loaded. */
export async function loadClient(id: string) {
  const request = sendRequest(() => SponsorshipClient.getClient(id))
  await Promise.all([request.opening, Translate.complete()])
  return request
}
