/*
 * Requests the users' ranking, and turns the same kind of parameters into download addresses for
 * the exports, without requesting anything for these.
 */
import { getCache } from '@/core/cache'
import { Config } from '@/core/config/config'
import { Http } from '@/core/http'
import { getStamp } from './links'
import { usersRankingShape } from './records'

type Query = Record<string, unknown>

/** What each person has done and earned. */
class StatsService {
  private cache = getCache('stats')

  getUsersRanking(params: Query) {
    return Http.get('/stats/users/ranking', { params, cache: this.cache, reads: usersRankingShape })
  }

  exportUsersRanking(params: Query, isLight = false) {
    return `${this.forge('stats/users/ranking/download', params)}&light=${isLight}`
  }

  exportLoginHistory(params: Query) {
    return this.forge('stats/login/history/download', params)
  }

  exportSocketHistory(params: Query) {
    return this.forge('stats/socket/connections', params)
  }

  private forge(path: string, params: Query) {
    // Null, undefined and empty texts drop out, but 0 and false stay: { page: 0, name: '' }
    // becomes page=0.
    const given = Object.entries(params).filter(([, value]) => value != null && value !== '')
    const query = given.map(([name, value]) => `${name}=${encodeURIComponent(String(value))}`)
    // The stamp is added last and unconditionally, so something follows the question mark even
    // without parameters, and exportUsersRanking can append &light= to the result.
    return `${Config.staticUrl}${path}?${[...query, `nocache=${getStamp()}`].join('&')}`
  }
}

export const Stats = new StatsService()
