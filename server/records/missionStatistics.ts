/*
 * Turns missions, the work that stores have sent and their visit reports into the figures that
 * reviewers see. What a reviewer gets is narrowed by `missions.reviews`, while `detailOf` takes a
 * store as given. Figures for a stretch of time begin with `periodOf`, whose result selects both
 * missions and reports; the figures of a store are then shares of those. Nothing is stored here:
 * each call reads the records anew. Dates are compared as text, so they need the year first and
 * the same format throughout.
 */
import type {
  MissionRealizationCounts,
  PhotoLibraryItem,
  ReviewerStatistics,
  StoreActivityItem,
  StoreLevelDetail,
  StoreStatistics,
} from '../../src/services/missions/records'
import type { Server } from '../server'
import type { StepSubmit, StoredMission } from './missions'
import type { Level, Person } from './people'
import { allAnswers } from './postAnswers'
import type { Post } from './posts'

/**
 * Without a whole there is no share, so 0 stands in for the NaN of 0 / 0. 2 of 3 gives 67.
 */
const percentOf = (part: number, whole: number) => (whole ? Math.round((100 * part) / whole) : 0)

/**
 * Both ends are included. An empty `start` sets no lower bound, since no text sorts before it;
 * `end` is compared with days, so it has to be a day without a time.
 */
interface Period {
  start: string
  end: string
}

/** Statistics for reviewers about their stores. */
export class MissionStatistics {
  constructor(private readonly server: Server) {}

  levelsFor(reviewer: Person): Level[] {
    const { missions } = this.server
    return missions.levels.filter(({ id }) => missions.reviews(reviewer, id))
  }

  /** The missions of their stores, newest first. */
  missionsFor(reviewer: Person) {
    const { missions } = this.server
    // One reviewed store is enough for a mission to count. `storesOf` later narrows its figures to
    // the reviewer's stores.
    const isConcerned = (mission: StoredMission) =>
      missions.isStarted(mission) && missions.levelsOf(mission).some(({ id }) => missions.reviews(reviewer, id))
    return missions.all.filter(isConcerned).sort((one, other) => other.created_at.localeCompare(one.created_at))
  }

  /**
   * `isTimeout` chooses between missions that are over and those that still run, but just for the
   * counts by mission. The two totals ignore it.
   */
  own(reviewer: Person, isTimeout: boolean): ReviewerStatistics {
    const { missions } = this.server
    const shown = this.missionsFor(reviewer)
    // Holds one entry for each pair of mission and store, so a store that waits in two missions
    // counts twice. `statusOf` is asked instead of the history, because after the closing date
    // waiting work may count as validated.
    const waiting = shown.flatMap((mission) =>
      this.storesOf(mission, reviewer).filter(({ id }) => missions.statusOf(mission, id) === 'WAITING_FOR_REVIEW'),
    )
    // Looks at who made a move, whichever store or mission it was for. A realization counts once,
    // however often the reviewer has decided on it.
    const reviewed = missions.realizations.filter(({ history }) =>
      history.some(({ personId, status }) => personId === reviewer.id && status !== 'WAITING_FOR_REVIEW'),
    )
    const counted = shown.filter((mission) => missions.isOver(mission) === isTimeout)
    return {
      count_reviewed_realizations: reviewed.length,
      count_waiting_for_review_realizations: waiting.length,
      realizations_counts_filtered_by_mission: Object.fromEntries(
        counted.map((mission) => [mission.id, this.countsOf(mission, reviewer)]),
      ),
    }
  }

  private storesOf(mission: StoredMission, reviewer: Person) {
    return this.server.missions.levelsOf(mission).filter(({ id }) => this.server.missions.reviews(reviewer, id))
  }

  private countsOf(mission: StoredMission, reviewer: Person): MissionRealizationCounts {
    const { missions } = this.server
    const stores = this.storesOf(mission, reviewer)
    // The history tells this, not the status: a store that sent nothing has the status TIMEOUT
    // once the mission is over.
    const hasSent = ({ id }: Level) => missions.realizationOf(mission.id, id).history.length > 0
    const sent = stores.filter(hasSent)
    // These groups can overlap. With 4 stores, of which 3 have sent, the fourth is in `empty` and,
    // after the end, in `timeout` too.
    const count = (status: string) => stores.filter(({ id }) => missions.statusOf(mission, id) === status).length
    const counts = {
      empty: stores.length - sent.length,
      total_sent: sent.length,
      waiting_for_review: count('WAITING_FOR_REVIEW'),
      to_be_improved: count('TO_BE_IMPROVED'),
      validated: count('VALIDATED'),
      timeout: count('TIMEOUT'),
    }
    // The keys of `counts` become part of the member names: `empty: 1` of 4 stores yields
    // `count_empty_realizations: 1` and `percent_empty_realizations: 25`. The cast below hides a
    // wrong name from the type checker, so rename keys together with `MissionRealizationCounts`.
    const members = Object.entries(counts).flatMap(([name, value]) => [
      [`count_${name}_realizations`, value],
      [`percent_${name}_realizations`, percentOf(value, stores.length)],
    ])
    return {
      ...(Object.fromEntries(members) as MissionRealizationCounts),
      id: mission.id,
      name: mission.title,
      count_total_realizations: stores.length,
      levels_who_not_sent_any_realization: stores.filter((store) => !hasSent(store)).map(({ name }) => name),
      levels_who_sent_realizations: sent.map(({ name }) => name),
    }
  }

  /**
   * An empty end counts like a missing one and becomes today.
   */
  private periodOf(startDate = '', endDate = ''): Period {
    return { start: startDate, end: endDate || this.server.now().slice(0, 10) }
  }

  /** Returns a function for the visit reports of a store: they contain its name. */
  private findVisits({ start, end }: Period) {
    const { posts, settings } = this.server
    const form = Number(settings.text('MISSIONS_CUSTOM_FORM'))
    // The end is compared by day, so that a report of 18:00 on the last day still counts. The
    // start needs no cut: "2026-01-05 09:00:00" sorts after "2026-01-05".
    const isReport = (post: Post) =>
      post.created_at >= start &&
      post.created_at.slice(0, 10) <= end &&
      !post.deleted_at &&
      posts.workspaceOf(post).formId === form &&
      posts.isPublished(post)
    // Groups reports by the text of their answers once, so that each store is a lookup instead of
    // another pass over the posts. The set keeps a report from being listed twice when two of its
    // answers have the same text. A store's name must match an answer exactly.
    const reports = new Map<unknown, Post[]>()
    for (const post of posts.all.filter(isReport))
      for (const text of new Set(allAnswers(post).map((answer) => answer.text)))
        reports.set(text, [...(reports.get(text) ?? []), post])
    return ({ name }: Level) => reports.get(name) ?? []
  }
  /**
   * A single answer with exactly this text is enough to fail the report, so the text has to stay
   * the same as in the form.
   */
  private isCompliant(post: Post) {
    return !allAnswers(post).some(({ text }) => text === 'À revoir')
  }

  /** The missions that any store could have done. */
  private possible({ start, end }: Period) {
    const { missions } = this.server
    return missions.all.filter((mission) => {
      // The mission's time has to overlap the period, not lie within it. For 10 to 20 January, a
      // mission that begins on the 20th at 08:00 counts, and one that ended on the 9th doesn't.
      // Without an end date it has no upper limit.
      const begins = mission.startDate || mission.created_at
      const isWithin = begins.slice(0, 10) <= end && (!mission.endDate || mission.endDate >= start)
      return missions.isStarted(mission) && isWithin
    })
  }

  /** The figures of each store, by its id. */
  storesFor(reviewer: Person, startDate?: string, endDate?: string): Record<number, StoreStatistics> {
    // Period, missions and reports are worked out once and shared by the stores.
    const period = this.periodOf(startDate, endDate)
    const all = this.possible(period)
    const visitsOf = this.findVisits(period)
    return Object.fromEntries(
      this.levelsFor(reviewer).map((level) => [level.id, this.storeOf(level, period, all, visitsOf(level))]),
    )
  }
  private storeOf(level: Level, period: Period, all: StoredMission[], visits: Post[]): StoreStatistics {
    const { missions } = this.server
    // Each list is drawn from the one before, and so are the shares: with 4 possible missions, 3
    // sent and 2 validated, participation is 75 and validation 67.
    const possible = all.filter((mission) => missions.isFor(mission, level.id))
    const sent = possible.filter(({ id }) => missions.realizationOf(id, level.id).history.length)
    const validated = sent.filter((mission) => missions.statusOf(mission, level.id) === 'VALIDATED')
    // Work that was sent, sent back and sent again counts twice. The dates of the moves aren't
    // compared with the period, just those of the mission.
    const sendings = sent.flatMap(({ id }) =>
      missions.realizationOf(id, level.id).history.filter(({ status }) => status === 'WAITING_FOR_REVIEW'),
    )
    const compliant = visits.filter((post) => this.isCompliant(post))
    return {
      level_id: level.id,
      level_name: level.name,
      start_date: period.start,
      end_date: period.end,
      total_missions: possible.length,
      participation_percent: percentOf(sent.length, possible.length),
      validation_percent: percentOf(validated.length, sent.length),
      sent_average: sendings.length,
      compliance_forms_count: visits.length,
      compliance_forms_ok_count: compliant.length,
      compliance_forms_percent: percentOf(compliant.length, visits.length),
    }
  }

  /** The latest activities of a store, newest first. */
  detailOf(level: Level, startDate?: string, endDate?: string): StoreLevelDetail {
    const { missions, people } = this.server
    const period = this.periodOf(startDate, endDate)
    // This order also makes `visits[0]` the latest visit, which is needed below.
    const visits = this.findVisits(period)(level).sort((one, other) => other.created_at.localeCompare(one.created_at))
    const reports = visits.map((post): StoreActivityItem => ({
      id: post.id,
      type: 'post',
      created_at: post.created_at,
      owner: people.ref(post.userId).full_name,
      status: this.isCompliant(post) ? 'CONFORME' : 'NON_CONFORME',
    }))
    const possible = this.possible(period).filter((mission) => missions.isFor(mission, level.id))
    const realizations = possible.flatMap((mission): StoreActivityItem[] => {
      const last = missions.realizationOf(mission.id, level.id).history.at(-1)
      if (!last) return []
      const subject = { campaign_mission_id: mission.id, campaign_mission_title: mission.title, level_id: level.id }
      // The date is that of the last move, but the status is today's: work sent back and not
      // corrected before closing shows as TIMEOUT. The fallback is there for the type, as a
      // history with a move always yields a status.
      const status = missions.statusOf(mission, level.id) ?? last.status
      return [{ id: mission.id, type: 'mission', created_at: last.created_at, status, ...subject }]
    })
    // Without visits `day` is undefined, and the member is left out of the result. Otherwise
    // "2026-03-09" becomes "09/03/2026".
    const [year, month, day] = visits[0]?.created_at.slice(0, 10).split('-') ?? []
    return {
      items: [...reports, ...realizations].sort((one, other) => other.created_at.localeCompare(one.created_at)),
      ...(day && { compliance_forms_last_one: `${day}/${month}/${year}` }),
    }
  }

  /** The photos that stores have attached to steps, the newest first. */
  photosFor(reviewer: Person, isMeant: (submit: StepSubmit) => boolean): PhotoLibraryItem[] {
    const { missions, files, people } = this.server
    const names = new Map(missions.levels.map(({ id, name }) => [id, name]))
    const submits = missions.submits.filter((one) => missions.reviews(reviewer, one.levelId) && isMeant(one))
    const photos = submits.flatMap((submit) => {
      // If the mission isn't found, no attachments are asked for; the `mission!` further down
      // relies on that.
      const mission = missions.find(submit.missionId)
      const { first_name, last_name } = people.ref(submit.personId ?? 0)
      return files
        .records(mission ? submit.attachmentIds : [])
        .filter(({ type }) => type.startsWith('image/'))
        .map((attachment) => ({
          attachment: {
            ...attachment,
            campaign_mission_submit: {
              level: { name: names.get(submit.levelId) ?? '' },
              user: { first_name, last_name },
            },
          },
          mission_name: mission!.title,
          step: { title: mission!.steps[submit.stepIndex]?.title ?? '' },
        }))
    })
    // Photos without a date come last. For equal dates, the higher id goes first.
    const dateOf = ({ attachment }: PhotoLibraryItem) => attachment.created_at ?? ''
    return photos.sort(
      (one, other) =>
        dateOf(other).localeCompare(dateOf(one)) || Number(other.attachment.id) - Number(one.attachment.id),
    )
  }
}
