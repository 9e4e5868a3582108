import { Http } from '@/core/http'
import { colors } from '@/services/colors'
import type { WorkspaceReaction } from './records'

/** The kinds of reaction that a workspace offers. */
class ReactionService {
  readonly colors = colors

  /** Creates it, changes the one with its id, or switches one on again that comes with `deleted_at` null. */
  async postReaction(reaction: Partial<WorkspaceReaction> & { workspace: { id: number } }) {
    return (await Http.post<WorkspaceReaction>(`/reactions/${reaction.workspace.id}`, reaction)).data
  }

  async disableReaction(id: number) {
    return (await Http.delete(`/reactions/${id}`)).data
  }
}

export const Reaction = new ReactionService()
