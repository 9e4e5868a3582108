import { quietly, type ErrorBody } from '@/core/http'
import { act } from '@/services/actions'
import type { Campaign } from '@/services/campaigns/records'
import type { Duplicate } from '@/services/campaigns/submits'

/** Why somebody can't be told of: others have done so, or they want no mail. */
export type Finding = 'already_exists' | 'blacklisted' | null

const isRefusal = ({ status }: ErrorBody) => status >= 400 && status < 500 && status !== 401

/** "none" lets the person go on. A call that fails otherwise is told as every other, and answers nothing. */
export async function findDuplicate(campaign: Campaign, find: () => Promise<Duplicate[]>) {
  let finding: Finding | 'none' = null
  await act(campaign, 'check', {
    send: () =>
      quietly(find(), isRefusal).catch((failure) => {
        if (!isRefusal(failure)) throw failure
        return null
      }),
    settle: (known) => (finding = !known ? 'blacklisted' : known.length ? 'already_exists' : 'none'),
  })
  return finding as Finding | 'none'
}
