import type { Mission, MissionStatus } from '../../src/services/missions/records'
import type { Entity, Store } from '../store'
import { audienceOf } from './audience'
import type { Campaigns, StoredCampaign, StoredStep } from './campaigns'
import type { Comment, Discussions } from './discussions'
import type { Files } from './files'
import type { Organisation } from './organisation'
import { type Level, type People, type Person, hasRole, isAmong } from './people'
import type { Settings } from './settings'
import type { Workspaces } from './workspaces'

export type StoredMission = StoredCampaign & { steps: StoredStep[] }

interface Moved {
  status: MissionStatus
  created_at: string
  personId: number
}

/** What a status is called in files. */
export const statusNames: Record<MissionStatus, string> = {
  WAITING_FOR_REVIEW: 'En attente de validation',
  UPDATED: 'Corrigée',
  TO_BE_IMPROVED: 'À améliorer',
  VALIDATED: 'Validée',
  TIMEOUT: 'Expirée',
}

/** The work of one store on a mission. */
interface Realization extends Entity {
  id: string
  missionId: number
  levelId: number
  /** Oldest first. Empty until the work is submitted for the first time. */
  history: Moved[]
}

/** A store's answer to a step. Comments refer to its id. */
export interface StepSubmit extends Entity {
  id: number
  missionId: number
  levelId: number
  stepIndex: number
  /** Null until somebody has answered. */
  personId: number | null
  answer: number | null
  comment: string
  attachmentIds: number[]
  status: MissionStatus | null
  updated_at: string
}

interface Needed {
  store: Store
  people: People
  campaigns: Campaigns
  discussions: Discussions
  files: Files
  settings: Settings
  organisation: Organisation
  workspaces: Workspaces
  now: () => string
}

const keyOf = (missionId: number, levelId: number) => `${missionId}/${levelId}`
export const asId = (value: unknown) => Number(value) || 0

/** Missions are campaigns that stores carry out step by step. */
export class Missions {
  private readonly submitsBy: (key: string) => StepSubmit[]
  /** By store, and those of all stores under "all". */
  private readonly reviewersBy: (levelId: number | 'all') => Person[]
  private readonly stores = new Map<number, Map<number, Level>>()
  private storesFor = ''

  constructor(private readonly server: Needed) {
    this.submitsBy = this.submits.groupedBy(({ missionId, levelId }) => keyOf(missionId, levelId))
    this.reviewersBy = server.people.all.indexedBy<number | 'all'>((person) => {
      if (!person.enabled) return []
      return this.reviewsAll(person) ? ['all'] : person.missions_manager_levels_ids
    })
    server.people.describe((person) => ({ missions_manager_levels_ids: this.reviewedBy(person) }))
    server.discussions.describeAuthors((kind, person) => (/^mission/.test(kind) ? this.reviewerMembers(person) : {}))
  }

  get realizations() {
    return this.server.store.collection<Realization>('mission_realizations')
  }
  get submits() {
    return this.server.store.collection<StepSubmit>('mission_submits')
  }
  get all() {
    return this.server.campaigns.all.filter(({ type }) => type === 'mission') as StoredMission[]
  }
  find(id: unknown) {
    const campaign = this.server.campaigns.all.get(asId(id))
    return campaign?.type === 'mission' ? (campaign as StoredMission) : undefined
  }

  /** The stores are the levels of one dimension, which the platform chooses. */
  get levels(): Level[] {
    const { dimension } = this
    return this.server.organisation.levels.filter(({ index }) => Number(index) === dimension)
  }
  private get dimension() {
    return Number(this.server.settings.text('MISSION_LEVEL_TEXT')) || 1
  }
  levelOf(person: Person, dimension = this.dimension) {
    return person.employee.levels.find(({ index }) => Number(index) === dimension)
  }
  /** The stores whose people belong to the mission's audience. They are found once, until something changes. */
  levelsOf(mission: StoredMission): Level[] {
    return [...this.storesOf(mission).values()]
  }
  isFor(mission: StoredMission, levelId: number) {
    return this.storesOf(mission).has(levelId)
  }
  private storesOf(mission: StoredMission) {
    const { people, organisation, workspaces, campaigns } = this.server
    const { dimension } = this
    const decisive = [people.all, organisation.levels, workspaces.all, workspaces.rules, campaigns.all]
    const version = [dimension, ...decisive.map((records) => records.version)].join()
    if (this.storesFor !== version) this.stores.clear()
    this.storesFor = version
    let stores = this.stores.get(mission.id)
    if (!stores) {
      const ids = new Set(audienceOf(people, mission).map((person) => this.levelOf(person, dimension)?.id))
      stores = new Map(this.levels.flatMap((level) => (ids.has(level.id) ? [[level.id, level]] : [])))
      this.stores.set(mission.id, stores)
    }
    return stores
  }
  peopleOf(levelId: number) {
    return this.server.organisation.peopleWithLevel([levelId])
  }

  /** Members by which the client recognises comments of reviewers. */
  private reviewerMembers(person: Person) {
    const targets = hasRole(person, 'ROLE_SUPER_MISSION') ? { ROLE_MISSION: '0' } : person.campaign_restricted_targets
    return {
      campaign_restricted_targets: targets,
      missions_manager_levels_ids: this.reviewedBy(person),
    }
  }
  private reviewsAll(person: Person) {
    const target = person.campaign_restricted_targets.ROLE_MISSION
    return hasRole(person, 'ROLE_SUPER_MISSION') || String(target ?? '') === '0'
  }
  reviewers(levelId: number) {
    const own = [...this.reviewersBy('all'), ...this.reviewersBy(levelId)]
    return this.server.people.deciders(own.map(({ id }) => id))
  }
  reviews(person: Person, levelId: number) {
    const isOwn = this.reviewsAll(person) || person.missions_manager_levels_ids.includes(levelId)
    return isOwn || (hasRole(person, 'ROLE_ADMIN') && isAmong(this.reviewers(levelId), person))
  }
  /** The stores that were given to somebody, and for administrators also those that nobody else reviews. */
  private reviewedBy(person: Person) {
    const own = person.missions_manager_levels_ids
    if (!hasRole(person, 'ROLE_ADMIN') || this.reviewersBy('all').length) return own
    return [...new Set([...own, ...this.levels.flatMap(({ id }) => (this.reviews(person, id) ? id : []))])]
  }
  isReviewer(person: Person) {
    return this.reviewsAll(person) || this.reviewedBy(person).length > 0
  }

  isStarted(mission: StoredMission) {
    return this.server.campaigns.statusOf(mission) > 1
  }
  /** After the end, nothing can be submitted for the first time. */
  isOver(mission: StoredMission) {
    return this.server.campaigns.statusOf(mission) === 3
  }
  /** Nothing can be corrected any more. */
  isClosed({ closingDate }: StoredMission) {
    return Boolean(closingDate) && closingDate! <= this.server.now()
  }

  /** Whether the mission is for the person's store. */
  concerns(mission: StoredMission, person: Person) {
    return this.isStarted(mission) && Boolean(this.levelOf(person)) && this.server.campaigns.isMeantFor(mission, person)
  }
  mayRead(mission: StoredMission, person: Person) {
    return this.concerns(mission, person) || this.server.campaigns.mayManage(mission, person) || this.isReviewer(person)
  }

  realizationOf(missionId: number, levelId: number): Realization {
    const id = keyOf(missionId, levelId)
    return this.realizations.get(id) ?? { id, missionId, levelId, history: [] }
  }
  /** The status also depends on the dates: work that wasn't submitted or corrected in time has expired. */
  statusOf(mission: StoredMission, levelId: number): MissionStatus | null {
    const status = this.realizationOf(mission.id, levelId).history.at(-1)?.status ?? null
    if (!status) return this.isOver(mission) ? 'TIMEOUT' : null
    if (!this.isClosed(mission)) return status
    if (status === 'TO_BE_IMPROVED') return 'TIMEOUT'
    return status === 'WAITING_FOR_REVIEW' && mission.autoValidationAfterExpiredDate ? 'VALIDATED' : status
  }
  move(mission: StoredMission, levelId: number, status: MissionStatus, person: Person) {
    const moved = { status, created_at: this.server.now(), personId: person.id }
    const realization = this.realizationOf(mission.id, levelId)
    this.realizations.insert({ ...realization, history: [...realization.history, moved] })
    return { status, created_at: moved.created_at }
  }

  /**
   * One for each step, in their order. They are created when they are first read, since comments refer to their ids.
   */
  stepsOf(mission: StoredMission, levelId: number): StepSubmit[] {
    const known = this.submitsBy(keyOf(mission.id, levelId))
    return mission.steps.map(
      (_, stepIndex) =>
        known.find((submit) => submit.stepIndex === stepIndex) ??
        this.submits.insert({
          missionId: mission.id,
          levelId,
          stepIndex,
          personId: null,
          answer: null,
          comment: '',
          attachmentIds: [],
          status: null,
          updated_at: '',
        }),
    )
  }

  commentsOf(submit: StepSubmit, reader: Person) {
    return this.server.discussions.commentRecords('mission_activity', submit.id, reader)
  }
  private definition({ attachmentIds, ...step }: StoredStep) {
    return { ...step, attachments: this.server.files.records(attachmentIds) }
  }

  /** The mission as in its form. */
  campaign(mission: StoredMission, reader: Person) {
    const steps = mission.steps.map((step, index) => ({ id: index + 1, ...this.definition(step) }))
    const begun = this.submits.filter(({ missionId, personId }) => missionId === mission.id && personId !== null)
    return {
      ...this.server.campaigns.record(mission, reader),
      steps,
      submits_count: new Set(begun.map(({ levelId }) => levelId)).size,
    }
  }

  /** The mission with the work of one store, or without a store, the mission alone. */
  record(mission: StoredMission, level: Level | undefined, reader: Person): Mission {
    const { id, title, text, documentIds, endDate, closingDate } = mission
    const { files, people, discussions } = this.server
    const shared = {
      id,
      title,
      text,
      end_at: endDate ?? null,
      closed_at: closingDate ?? null,
      documents: files.records(documentIds),
    }
    if (!level) return { ...shared, steps: this.campaign(mission, reader).steps, comments: [] }
    const status = this.statusOf(mission, level.id)
    const isHere = ({ id: commentId }: Pick<Comment, 'id'>) => discussions.comments.get(commentId)?.levelId === level.id
    return {
      ...shared,
      submit_level: { id: level.id, name: level.name },
      comments: discussions.commentRecords('mission', id, reader).filter(isHere),
      ...(status && { last_history: { status } }),
      steps: this.stepsOf(mission, level.id).map((submit, index) => ({
        ...this.definition(mission.steps[index]),
        id: submit.id,
        answer: submit.answer,
        answer_files: files.records(submit.attachmentIds),
        comment: null,
        comments: this.commentsOf(submit, reader),
        user: submit.personId ? people.ref(submit.personId) : null,
        ...(submit.status && { last_history: { status: submit.status } }),
      })),
    }
  }

  /** Ends the mission at once, both for submitting and for correcting. */
  expire(mission: StoredMission) {
    const now = this.server.now()
    const endDate = mission.endDate && mission.endDate < now ? mission.endDate : now
    this.server.campaigns.all.update(mission.id, { status: 3, endDate, closingDate: now })
  }
}
