import { sendRequest } from '@/core/request'
import { SponsorshipClient } from '@/services/sponsorship/clients'

/** The recommendation, or why it could not be loaded. */
export async function loadClient(id: string) {
  const request = sendRequest(() => SponsorshipClient.getClient(id))
  await request.opening
  return request
}
