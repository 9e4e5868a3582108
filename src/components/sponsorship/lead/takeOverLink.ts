import { tell } from '@/core/alert/questions'
import { isRefused, quietly } from '@/core/http'
import { redirect } from '@/core/router/router'
import { mayTakeOver } from '@/components/sponsorship/leadActions'
import { SponsorshipClientLead } from '@/services/sponsorship/leads'

/** A link that asks to take over a lead may come too late. Some servers don't even show a lead that a colleague works on. */
export async function leaveTakenLead(id: number) {
  const lead = await quietly(SponsorshipClientLead.get(id), isRefused).catch((failure) => {
    if (isRefused(failure)) return null
    throw failure
  })
  if (lead && mayTakeOver(lead)) return undefined
  tell('UI_NOT_TAKE_OVER_LEAD')
  return redirect('auth.sponsorshipClient')
}
