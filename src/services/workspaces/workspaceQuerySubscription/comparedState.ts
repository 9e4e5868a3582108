import { idsOf } from '@/services/comparedState'
import type { QuerySubscriptionRule } from './records'

type Rule = Pick<QuerySubscriptionRule, 'query' | 'post_statuses' | 'users'>

/** What the deletion of a rule rests on: its conditions. One without any is known by its people. */
export const toFollowRuleState = ({ query = [], post_statuses, users = [] }: Rule) => [
  query.map(({ field, value }) => [idsOf([field]), value || '']),
  idsOf(post_statuses),
  query.length ? [] : [users].flat(),
]
