/*
 * Opens the panel of a message's reactions before they have arrived: the previous content is
 * cleared, the promise is handed to `latest`, and the rows with their counts per emoji are filled
 * in once it resolves.
 */
import { Panel } from '@/core/modal/panel'
import { onlyLatest } from '@/core/request'
import type { MessageReactorEntry } from '@/services/chat/records'

interface ReactionType {
  emoji: string
  count: number
}

/** How often each emoji was chosen, in the order in which they first occur. */
function countReactions(rows: MessageReactorEntry[]): ReactionType[] {
  const counts = new Map<string, number>()
  // Setting a known key keeps its place in the map: a, b, a gives a with 2, then b with 1.
  for (const { emoji } of rows) counts.set(emoji, (counts.get(emoji) ?? 0) + 1)
  return [...counts].map(([emoji, count]) => ({ emoji, count }))
}

const latest = onlyLatest()

/** Who has reacted to a message. */
class ReactionMessageService extends Panel {
  data: MessageReactorEntry[] = []
  reactionTypes: ReactionType[] = []
  loaded = false
  hasFailed = false

  createPanel({ reactionsResolver }: { reactionsResolver: Promise<MessageReactorEntry[]> }) {
    Object.assign(this, { data: [], reactionTypes: [], loaded: false, hasFailed: false })
    // A failure leaves `loaded` false, so waiting and failed differ only by `hasFailed`.
    latest(
      reactionsResolver,
      (data) => Object.assign(this, { data, reactionTypes: countReactions(data), loaded: true }),
      () => (this.hasFailed = true),
    )
    return this.ask()
  }
}

export const ReactionMessage = new ReactionMessageService('reaction_message')
