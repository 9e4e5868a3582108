/*
 * Fills the editor's campaigns, articles and missions, each only for users whose roles allow it.
 * The requests run side by side, and the caller waits for them at most about a second.
 */
import { quietly } from '@/core/http'
import { wait } from '@/core/later'
import { User } from '@/core/user/user'
import { Campaigns } from '@/services/campaigns/campaigns'
import { Blog } from '@/services/knowledge/blog/blog'
import { MissionCampaign } from '@/services/missions/missionCampaigns'
import type { Editor } from './editor'

/** Loads what the writer may attach to the post. What can't be loaded isn't offered. */
export async function loadAttachable(editor: Editor) {
  const { workspace, suggest, isReview, isPreview, form } = editor
  if (isReview || isPreview || suggest || form.suggest) return
  const take = async <Answer>(isOffered: boolean, ask: () => Promise<Answer>, put: (answer: Answer) => void) => {
    // `ask` runs only when the offer applies, so `workspace!.id` is never read without a
    // workspace. A failed request becomes null and leaves the editor's list as it was.
    const answer = isOffered && (await quietly(ask()).catch(() => null))
    if (answer) put(answer)
  }
  const isThere = [
    take(
      User.isAdminQV() && Boolean(workspace),
      () => Campaigns.getAllRunning(1, 'all', false, workspace!.id),
      ({ campaigns = [] }) => (editor.campaigns = campaigns),
    ),
    take(
      User.hasRole('HAS_BLOG') && User.isBlogAdmin(),
      () => Blog.getArticles(),
      ({ articles = [] }) => (editor.articles = articles),
    ),
    take(
      User.hasSuperMissionRole(),
      () => MissionCampaign.getAllDashboardMissionCampaign('running', 1),
      ({ campaigns = [] }) => (editor.missions = campaigns),
    ),
  ]
  editor.awaitsAttachable = true
  // Losing the race cancels nothing: an answer after 1000 ms is still put into the editor, when
  // `awaitsAttachable` is already false.
  await Promise.race([wait(1000), Promise.all(isThere)])
  editor.awaitsAttachable = false
}
