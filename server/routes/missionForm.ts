import type { Campaign } from '../../src/services/campaigns/records'
import { CampaignNews } from '../records/campaignNews'
import { type StoredCampaign, isManager, type StoredStep } from '../records/campaigns'
import type { SentFile } from '../records/files'
import type { StoredMission } from '../records/missions'
import { type Person, plainText } from '../records/people'
import { defineRoutes, needs, refuse } from '../requests'

interface StepForm extends Omit<StoredStep, 'attachmentIds'> {
  attachments?: SentFile[]
}
/** A mission as its form sends it, with stored files and new uploads. */
interface MissionForm extends Partial<Omit<Campaign, 'documents' | 'steps'>> {
  documents?: SentFile[]
  attachments?: SentFile[]
  steps?: StepForm[]
}

/** Members that are stored as the form sends them. */
const plain = [
  ...(['text', 'status', 'startDate', 'endDate', 'closingDate', 'notificationText', 'push', 'push_at_launch'] as const),
  ...(['target', 'workspaces_target', 'levels_target', 'levels_target_index', 'levelsWritten'] as const),
  ...(['user_organizational_units_target'] as const),
  ...(['autoValidationOnceRealizationDone', 'autoValidationAfterExpiredDate'] as const),
]
const ofStep = [
  ...(['title', 'description', 'answers', 'selectedExtensions'] as const),
  ...(['canAddFileToStep', 'mandatoryFile', 'allowCommentSystem'] as const),
]

const pick = <Form extends object, Name extends keyof Form>(form: Form, names: readonly Name[]) =>
  Object.fromEntries(names.flatMap((name) => (form[name] === undefined ? [] : [[name, form[name]]]))) as Pick<
    Form,
    Name
  >

/** Creating and changing missions. */
export default defineRoutes((server) => {
  const { api, campaigns, missions, files, now } = server
  const news = new CampaignNews(server)

  function toStep(step: StepForm, person: Person, kept: number[]): StoredStep {
    if (!step.title?.trim()) refuse(400)
    return { ...pick(step, ofStep), attachmentIds: files.take(step.attachments, person, { kept }) }
  }

  const saving = needs({ 'body.id?': 'manage mission' })
  api.post<{ Body: MissionForm }>('/dashboard/missions/campaigns', saving, ({ user, body, named }) => {
    const mission = body.id ? named.mission : undefined
    if (!mission && !isManager(user, 'mission')) refuse(403)
    const title = body.title?.trim()
    const { steps = [] } = body
    if (!title || !steps.length) refuse(400)
    // The answers of stores refer to steps by their position.
    const isBegun = missions.submits.find(({ missionId, personId }) => missionId === mission?.id && personId !== null)
    if (mission) campaigns.checkFixed(mission, body, Boolean(isBegun))

    const names = (body.levelsWritten ?? []).map(plainText).filter(Boolean)
    const kept = mission?.steps.flatMap(({ attachmentIds = [] }) => attachmentIds) ?? []
    const sent = [...(body.documents ?? []), ...(body.attachments ?? [])]
    const content = {
      ...pick(body, plain),
      ...(names.length && { levels_target: missions.levels.filter(({ name }) => names.includes(plainText(name))) }),
      title: title!,
      documentIds: files.take(sent, user, { kept: mission?.documentIds }),
      steps: steps.map((step) => toStep(step, user, kept)),
    } satisfies Partial<StoredCampaign>
    if (mission) {
      const wasRunning = campaigns.isRunning(mission)
      campaigns.all.update(mission.id, content)
      return !wasRunning && campaigns.isRunning(mission) ? news.started(mission) : news.changed(mission)
    }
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
