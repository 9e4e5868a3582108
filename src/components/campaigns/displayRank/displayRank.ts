/*
 * Holds the ranking that its panel shows: the entries, the person's own place and the active
 * period. createPanel fills all three from the caller's data and asks for the panel; getRank then
 * replaces the entries with the server's for another period.
 */
import { list } from '@/core/answerShapes'
import { Http } from '@/core/http'
import { Panel } from '@/core/modal/panel'
import { User } from '@/core/user/user'
import {
  rankingEntryShape,
  type RankingEntry,
  type RankingPeriod,
  type UserPosition,
} from '@/services/campaigns/achievement/records'

/** Each period that the platform may offer, with its switch. */
export const periods: { name: RankingPeriod; role: string }[] = [
  { name: 'ALL', role: 'HAS_RANK_ALL' },
  { name: 'YEAR', role: 'HAS_RANK_CURRENT_YEAR' },
  { name: 'QUARTER', role: 'HAS_RANK_CURRENT_QUARTER' },
  { name: 'MONTH', role: 'HAS_RANK_CURRENT_MONTH' },
  { name: 'CUSTOM', role: 'HAS_RANK_CURRENT_CUSTOM' },
]

interface Ranking {
  users?: RankingEntry[]
  /** The person's own place in the platform's usual period. */
  me?: UserPosition['main'] | null
  active?: RankingPeriod | null
}

/** Who has earned the most points. */
class DisplayRankService extends Panel {
  users: RankingEntry[] = []
  me: UserPosition['main'] | null = null
  active: RankingPeriod = 'ALL'

  async createPanel({ users, me = null, active }: Ranking) {
    // An empty list passes. Since the method is async, a missing one rejects the promise instead
    // of throwing at the call.
    if (!users) throw new Error('No users')
    // The order of periods decides: somebody with the roles for YEAR and MONTH gets YEAR. A period
    // given by the caller goes first, and ALL is the last resort.
    const usual = periods.find(({ name, role }) => name !== 'CUSTOM' && User.hasRole(role))
    Object.assign(this, { users, me, active: active || (usual?.name ?? 'ALL') })
    return this.ask()
  }

  async getRank(filter: RankingPeriod) {
    // Changes neither me nor active; if the request fails, the former entries stay.
    this.users = await Http.get('/global/rank', { params: { filter }, reads: list(rankingEntryShape) })
    return this.users
  }
}

export const DisplayRank = new DisplayRankService('display_rank')
