import { warning } from '@/core/alert/questions'
import { getSentMessage, type ErrorBody } from '@/core/http'
import { getReason } from '@/core/refusals'
import { User } from '@/core/user/user'
import { t } from '@/core/translations/translate'
import { act } from '@/services/actions'
import { see } from '@/services/decisions'
import { SponsorshipClient } from '@/services/sponsorship/clients'
import { getLeadName, SponsorshipClientLead } from '@/services/sponsorship/leads'
import type { SponsorshipLead } from '@/services/sponsorship/records'
import { toLeadState } from '@/services/sponsorship/comparedState'

/** The signed-in person works on it. */
export const isMine = ({ owner }: SponsorshipLead) => Number(owner?.id) === Number(User.getUserObject()?.id)

/** Whoever has noted the recommendation still works on it. */
export const isWithRecommender = ({ owner, sponsorship_client }: SponsorshipLead) =>
  Number(owner?.id) === Number(sponsorship_client?.owner?.id)

/** While nobody has begun, a colleague may take it over. */
export const mayTakeOver = (lead: SponsorshipLead) => !isMine(lead) && [1, 3].includes(Number(lead.status))

/** The server words some refusals itself, such as that a colleague is away. */
export const tellsReason = {
  failed: (failure: ErrorBody) => getReason(failure) ?? getSentMessage(failure) ?? 'ERROR_UNEXPECTED_CAUGHT',
  duration: 3000,
}

/** The lead as it stands on the page: a colleague may take it over at the same time. */
export const seeLead = (lead: SponsorshipLead, isDone?: (now: SponsorshipLead) => boolean) =>
  see(lead, toLeadState, { load: () => SponsorshipClientLead.get(lead.id), isDone })

/** Returns whether it is gone. */
export const deleteLead = (lead: SponsorshipLead) =>
  act(lead, 'delete', {
    question: {
      title: t('DELETE_PALVOREN_LEAD'),
      subject: getLeadName(lead),
      text: t('DELETE_PALVOREN_LEAD_CONFIRM'),
      button: warning('TAG_VALIDATE'),
    },
    seen: seeLead(lead),
    send: (state) => SponsorshipClient.delete(lead.id, state),
  })
