import { apiPath, Http } from '@/core/http'
import { colors } from '@/services/colors'
import type { WorkspaceReaction } from './records'

/** The kinds of reaction that a workspace offers. */
class ReactionService {
  readonly colors = colors

  /**
   * Creates a kind of reaction, or changes the one with its id. With `deleted_at` null, it switches that one on again.
   */
  postReaction(reaction: Partial<WorkspaceReaction> & { workspace: { id: number } }) {
    return Http.post<WorkspaceReaction>(apiPath`/reactions/${reaction.workspace.id}`, reaction, {
      doubles: !reaction.id,
    })
  }

  disableReaction(id: number) {
    return Http.delete(apiPath`/reactions/${id}`)
  }
}

export const Reaction = new ReactionService()
