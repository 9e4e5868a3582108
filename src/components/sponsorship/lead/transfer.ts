/*
 * Keeps a lead and the chosen colleague for a dialog, and sends the handover on confirmation.
 * `transfer` has to come first, as it sets the lead and opens the dialog; `confirm` does nothing
 * until a colleague is set too.
 */
import { Panel } from '@/core/modal/panel'
import type { UserRef } from '@/core/user/records'
import { act } from '@/services/actions'
import { SponsorshipClientLead } from '@/services/sponsorship/leads'
import type { SponsorshipLead } from '@/services/sponsorship/records'
import { tellsReason } from '@/components/sponsorship/leadActions'

/** Hands a lead to a colleague; resolves with the lead as it is then. */
class TransferService extends Panel<SponsorshipLead> {
  lead: SponsorshipLead | null = null
  user: UserRef | null = null

  transfer(lead: SponsorshipLead) {
    // The one exported instance serves each transfer, so the colleague chosen for the lead before
    // must be cleared.
    Object.assign(this, { lead, user: null })
    return this.ask()
  }

  async confirm() {
    const { lead, user } = this
    if (!lead || !user) return
    const dialog = this.hold()
    await act(lead, 'transfer', {
      send: () => SponsorshipClientLead.putOwner(lead, user),
      settle: dialog.send,
      ...tellsReason,
      refused: dialog.cancel,
    })
  }
}

export const Transfer = new TransferService('transfer_lead')
