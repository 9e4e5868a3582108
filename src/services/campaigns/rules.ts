import { list, shape } from '@/core/answerShapes'
import { getCache } from '@/core/cache'
import { apiPath, Http } from '@/core/http'
import type { CampaignRule } from './records'

const cache = getCache('rules')
cache.removeAll()

/** Texts that tell how points are earned and used. */
class RulesService {
  /** The id "general" stands for the rule of the whole platform. Returns nothing when there is none. */
  async getRule(id: number | string): Promise<CampaignRule | undefined> {
    return (await Http.get(apiPath`/rules/${id}`, { cache, reads: list(shape<CampaignRule>({})) }))[0]
  }
}

export const Rules = new RulesService()
