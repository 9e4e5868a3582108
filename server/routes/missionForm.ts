/*
 * Takes the form for a mission and either creates the mission or changes the one whose id is sent.
 * Rights, content and reach are checked first, then one content object is built for both cases,
 * and the news about the mission follows once it is stored. Files pass through files.take on the
 * way, which turns them into the ids that the mission and its steps hold.
 */
import { simplify } from '../../src/core/simplify'
import { isReopened } from '../../src/services/campaigns/begun'
import { Each, Fields, Flag, Html, Known, List, LongText, OneOf, type Sent, Text } from '../bodies'
import { File, audience } from '../forms'
import { CampaignNews } from '../records/campaignNews'
import { checkChosen } from '../records/chosenAudience'
import { type StoredCampaign, isManager, type StoredStep } from '../records/campaigns'
import type { StoredMission } from '../records/missions'
import type { Person } from '../records/people'
import { defineRoutes, refuse, takes } from '../requests'

const step = {
  title: Text,
  description: LongText,
  answers: List(Fields({ title: Text })),
  selectedExtensions: List(Text),
  ...Each(Flag, 'canAddFileToStep', 'mandatoryFile', 'allowCommentSystem'),
  attachments: List(File),
}
const form = {
  ...audience,
  id: Known('manage mission'),
  title: Text,
  text: Html,
  status: OneOf(1, 2, 3),
  ...Each(Text, 'startDate', 'endDate', 'closingDate'),
  notificationText: Text,
  ...Each(Flag, 'push', 'push_at_launch', 'autoValidationOnceRealizationDone', 'autoValidationAfterExpiredDate'),
  levelsWritten: List(Text),
  ...Each(List(File), 'documents', 'attachments'),
  steps: List(Fields(step)),
}

/** Creating and changing missions. */
export default defineRoutes((server) => {
  const { api, campaigns, missions, files, now } = server
  const news = new CampaignNews(server)

  // Replaces the files of a step by their ids. A title of spaces alone is refused.
  function toStep({ attachments, ...fields }: Sent<typeof step>, person: Person, kept: number[]) {
    if (!fields.title?.trim()) refuse(400)
    return { ...fields, attachmentIds: files.take(attachments, person, { kept }) } as StoredStep
  }

  api.post('/dashboard/missions/campaigns', takes(form), ({ user, body, named }) => {
    const { id, steps = [], documents = [], attachments = [], ...fields } = body
    const mission = id ? named.mission : undefined
    if (!mission && !isManager(user, 'mission')) refuse(403)
    const title = body.title?.trim()
    if (!title || !steps.length) refuse(400)
    // Judged on the stored mission with the sent fields laid over it, so that fields left out of
    // the form keep their stored values in the check.
    if (!campaigns.mayReach(user, 'mission', { ...mission, ...fields } as StoredCampaign, mission)) refuse(403)
    // The answers of stores refer to steps by their position.
    const isBegun = missions.submits.find(({ missionId, personId }) => missionId === mission?.id && personId !== null)
    if (mission) campaigns.checkFixed(mission, body as Partial<StoredCampaign>, Boolean(isBegun))

    // Names are simplified on both sides before they are compared. A name that matches no level is
    // passed over; without any names, the audience chosen in the form is checked instead.
    const names = (body.levelsWritten ?? []).map(simplify).filter(Boolean)
    if (!names.length) checkChosen(server, { ...mission, ...fields }, true)
    // Gathers the files of all steps together, so that a file may move from one step to another.
    const kept = mission?.steps.flatMap(({ attachmentIds = [] }) => attachmentIds) ?? []
    const content = {
      ...(fields as Partial<StoredCampaign>),
      ...(names.length && { levels_target: missions.levels.filter(({ name }) => names.includes(simplify(name))) }),
      // The form sends back the status that it has read.
      ...(mission && isReopened(mission, fields, now()) && { status: 2 as const }),
      title,
      documentIds: files.take([...documents, ...attachments], user, { kept: mission?.documentIds }),
      steps: steps.map((each) => toStep(each, user, kept)),
    }
    if (mission) {
      // Has to be read before the update. Afterwards a mission that this very change has started
      // would look as if it had been running before, and its start wouldn't be announced.
      const wasStarted = missions.isStarted(mission)
      campaigns.all.update(mission.id, content)
      return !wasStarted && campaigns.isRunning(mission) ? news.started(mission) : news.changed(mission)
    }
    // The order matters: a status from the form replaces the 1, while type, owner and date come
    // last and can't be set by the form.
    const created = campaigns.all.insert({
      status: 1 as const,
      ...content,
      type: 'mission' as const,
      ownerId: user.id,
      created_at: now(),
    }) as StoredMission
    if (campaigns.isRunning(created)) news.started(created)
  })
})
