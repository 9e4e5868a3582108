import { quietly, type ErrorBody } from '@/core/http'
import { act } from '@/services/actions'
import type { Campaign } from '@/services/campaigns/records'
import type { Duplicate } from '@/services/campaigns/submits'

/** Why a person can't be referred: somebody has done so already, or they want no mail. */
export type Finding = 'already_exists' | 'blacklisted' | null

const isRefusal = ({ status }: ErrorBody) => status >= 400 && status < 500 && status !== 401

/** Returns "none" when nothing stands in the way, and null when that couldn't be found out. */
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
