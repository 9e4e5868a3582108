import type { Server } from '../server'
import type { Entity, Store } from '../store'
import type { Person } from './people'
import { allAnswers } from './postAnswers'
import type { Post } from './posts'

/** Notifies chosen people of posts in a workspace with certain answers and statuses. */
export interface FollowRule extends Entity {
  id: number
  workspaceId: number
  /** The id of a field, and the answer that it must have. */
  query: { field: number; value: string | null }[]
  statusIds: number[]
  emails: string[]
  /** "0" by e-mail, "1" by notification, "2" both. */
  push_type: string
}

export const getFollowRules = (store: Store) => store.collection<FollowRule>('follow_rules')

/** If there are several values for one field, one of them is enough. */
function matches({ query, statusIds }: FollowRule, post: Post) {
  const asked = query.filter(({ value }) => value)
  const isAnswered = ({ field }: FollowRule['query'][number]) =>
    asked.some((other) =>
      allAnswers(post).some(({ inputId, text }) => inputId === field && other.field === field && text === other.value),
    )
  return asked.every(isAnswered) && (!statusIds.length || statusIds.includes(post.statusId ?? 0))
}

/** The people whom the rules notify of a post, if it is for them. */
export function findFollowers({ store, people, posts }: Server, post: Post) {
  const rules = getFollowRules(store).filter((rule) => rule.workspaceId === post.workspaceId && matches(rule, post))
  const find = (otherType: string) => {
    const emails = rules.filter(({ push_type }) => push_type !== otherType).flatMap((rule) => rule.emails)
    const found = new Set(emails.flatMap((email): Person | [] => people.byName(email) ?? []))
    return [...found].filter((person) => person.enabled && posts.isFor(post, person))
  }
  return { byMail: find('1'), byNotice: find('0') }
}
