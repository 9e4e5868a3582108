/*
 * Carries missions through their life in the stores: people of a store answer the steps and send
 * their work, reviewers judge it step by step and then as a whole, and managers list, expire and
 * export missions. The status belongs to a pair of mission and store, and answerable and
 * reviewable read it before a change to refuse work that is past that stage. Stores and reviewers
 * are told of changes by live messages and notices. The file also settles who may read or comment
 * on missions, steps and their files, and serves the statistics and photos of reviewers.
 */
import { toMissionState, toStepState } from '../../src/services/missions/comparedState'
import type { MissionRealization } from '../../src/services/missions/records'
import type { FastifyRequest } from 'fastify'
import { Each, Figure, List, LongText, Named, OneOf } from '../bodies'
import { sendTable } from '../exports'
import { File } from '../forms'
import { withPicture } from '../records/campaigns'
import { blankComment } from '../records/discussions'
import { MissionStatistics } from '../records/missionStatistics'
import { type StoredMission, asId, statusNames } from '../records/missions'
import type { Level, Person } from '../records/people'
import {
  checkSeen,
  defineRoutes,
  download,
  found,
  needs,
  only,
  pageOf,
  paging,
  queryNumbers,
  refuse,
  takes,
} from '../requests'

const perPage = 10
const photosPerPage = 500

/** Missions for the stores that carry them out, and for their reviewers. */
export default defineRoutes((server) => {
  const { api, missions, campaigns, discussions, files, posts, people, notices, live } = server
  const statistics = new MissionStatistics(server)

  // Stays undefined when the mission doesn't concern the person, for example a manager who only
  // looks at it. The routes that show a mission pass that on to the record, while answerable
  // refuses.
  const ownLevel = (mission: StoredMission, person: Person) =>
    missions.concerns(mission, person) ? missions.levelOf(person) : undefined

  /** The work of a store is for its people, and those who review it. */
  const mayReadWork = (levelId: number | undefined, person: Person) =>
    Boolean(levelId) && (missions.levelOf(person)?.id === levelId || missions.reviews(person, levelId!))
  // An unknown step has no store, which mayReadWork takes as a no.
  const mayReadStep = (id: number, person: Person) => mayReadWork(missions.submits.get(id)?.levelId, person)
  discussions.support('mission', {
    mayRead: (id, person) => Boolean(missions.find(id) && missions.mayRead(missions.find(id)!, person)),
    // On the mission as a whole, only reviewers of the store comment, and only until its work is
    // validated or timed out. Without a store nobody can.
    mayComment: (id, person, levelId) => {
      const mission = found(missions.find(id))
      const isOpen = !['VALIDATED', 'TIMEOUT'].includes(missions.statusOf(mission, levelId ?? 0) ?? '')
      return Boolean(levelId) && missions.reviews(person, levelId!) && isOpen
    },
    isFor: ({ levelId }, person) => mayReadWork(levelId, person),
    mayModerate: (id, person) => campaigns.mayManage(found(missions.find(id)), person),
  })
  discussions.support('mission_activity', {
    mayRead: mayReadStep,
    // The order of the checks sets the rules. Finished work takes no more comments, even from
    // reviewers. Before that, reviewers may comment at any time. Others need an answered step that
    // allows comments or already has one, that isn't validated, and whose mission isn't waiting
    // for review.
    mayComment: (id, person) => {
      const { missionId, levelId, stepIndex, personId, status: ofStep } = found(missions.submits.get(id))
      const mission = found(missions.find(missionId))
      const status = missions.statusOf(mission, levelId)
      if (status === 'VALIDATED' || status === 'TIMEOUT') return false
      if (missions.reviews(person, levelId)) return true
      const isOffered =
        mission.steps[stepIndex]?.allowCommentSystem || discussions.commentsOf('mission_activity', id)[0]
      return Boolean(personId && isOffered) && ofStep !== 'VALIDATED' && status !== 'WAITING_FOR_REVIEW'
    },
    mayModerate: (id, person) => missions.reviews(person, found(missions.submits.get(id)).levelId),
  })

  // A file of a mission or of its steps is open to whoever may read one such mission. Otherwise it
  // must belong to a store's answer, and then the rules for that store's work apply.
  files.allow(({ id }, person) => {
    if (!person) return false
    const carries = ({ documentIds = [], steps }: StoredMission) =>
      documentIds.includes(id) || steps.some(({ attachmentIds = [] }) => attachmentIds.includes(id))
    if (missions.all.some((mission) => carries(mission) && missions.mayRead(mission, person))) return true
    const submit = missions.submits.find(({ attachmentIds }) => attachmentIds.includes(id))
    return Boolean(submit && mayReadStep(submit.id, person))
  })
  posts.describe((post, person) => {
    const mission = missions.find(post.attached?.one_mission)
    // A post can name a mission that hasn't started or isn't meant for this reader. The field is
    // then null, so the post itself still appears.
    const isShown = mission && missions.isStarted(mission) && missions.mayRead(mission, person)
    return { one_mission: isShown ? missions.record(mission, ownLevel(mission, person), person) : null }
  })

  // For managers of missions

  api.get('/dashboard/missions/:id(\\d+)/campaign', needs({ id: 'read mission' }), ({ user, named }) =>
    missions.campaign(named.mission, user),
  )
  api.get<{ Querystring: { status?: string; page?: string } }>('/dashboard/all/missions', ({ user, query }) => {
    const { status = 'running', page } = query
    // Splits two of the stored states further. A mission in state 1 is coming if it has a start
    // date and a draft if not; one past state 2 is expired if its closing date has been reached
    // and closed if it ended without that.
    const kindOf = (mission: StoredMission) => {
      const state = campaigns.statusOf(mission)
      if (state === 1) return mission.startDate ? 'coming' : 'draft'
      if (state === 2) return 'running'
      return mission.closingDate && mission.closingDate <= server.now() ? 'expired' : 'closed'
    }
    const shown = missions.all.filter((mission) => campaigns.mayManage(mission, user) && kindOf(mission) === status)
    const listed = pageOf(shown.reverse(), page, perPage)
    return {
      campaigns: listed.map((one) => withPicture(missions.campaign(one, user))),
      paging: paging(shown.length, perPage),
    }
  })
  const expiring = needs({ id: 'manage mission' }, only('ROLE_SUPER_MISSION', 'ROLE_MISSION'))
  api.post('/dashboard/expire/mission/:id(\\d+)', expiring, ({ named, query }) => {
    // Compares with the status before expire changes it, so this must stay first.
    checkSeen(query, campaigns.statusOf(named.mission))
    missions.expire(named.mission)
  })
  const exporting = needs({ id: 'manage mission' }, download)
  api.get('/campaign/campaigns/:id(\\d+)/mission/export', exporting, ({ named: { mission } }, reply) => {
    // Gives one row per store and step, including steps without an answer, whose name and date
    // stay empty. The position of a submit in stepsOf is taken as the position of its step in the
    // mission.
    const rows = missions.levelsOf(mission).flatMap((level) =>
      missions.stepsOf(mission, level.id).map((submit, index) => {
        const { title, answers = [] } = mission.steps[index]
        const by = submit.personId ? (people.ref(submit.personId).full_name ?? '') : ''
        // Steps without choices are stored with answer 0, which finds no title and gives an empty
        // cell, like a missing answer.
        const answer = (submit.answer === null ? undefined : answers[submit.answer]?.title) ?? ''
        const sent = files.records(submit.attachmentIds).map(({ name }) => name)
        return [
          ...[level.name, statusNames[missions.statusOf(mission, level.id)!], title, answer, sent.join(', ')],
          ...[submit.comment, by, submit.personId ? submit.updated_at : ''],
        ]
      }),
    )
    return sendTable(reply, `${mission.title}`, [
      ['Magasin', 'Statut', 'Étape', 'Réponse', 'Fichiers', 'Commentaire', 'Par', 'Date'],
      ...rows,
    ])
  })

  // For stores

  api.get<{ Querystring: { status?: string } }>('/dashboard/all/rm/realizations', ({ user, query }) => {
    const isTimeout = query.status?.toLowerCase() === 'timeout'
    const shown = missions.all.filter((mission) => {
      const level = ownLevel(mission, user)
      if (!level) return false
      const status = missions.statusOf(mission, level.id)
      // Work is past only when the mission is over and the store's part is timed out or validated.
      // A validated mission that still runs stays in the current list, and so does one that is
      // over but waits for review.
      const isPast = missions.isOver(mission) && (status === 'TIMEOUT' || status === 'VALIDATED')
      return isPast === isTimeout
    })
    return shown
      .sort((one, other) => other.created_at.localeCompare(one.created_at))
      .map((mission) => missions.record(mission, ownLevel(mission, user), user))
  })
  api.get('/dashboard/mission/realization/rm/:id(\\d+)', needs({ id: 'know mission' }), ({ user, named }) => {
    const { mission } = named
    if (!missions.isStarted(mission)) refuse(404, { message: 'MISSION_NOT_LIVE' })
    if (!missions.mayRead(mission, user)) refuse(403, { message: 'MISSION_NOT_LIVE' })
    return missions.record(mission, ownLevel(mission, user), user)
  })

  /** Returns the person's store and its work on the mission, if it can still be changed. */
  function answerable(mission: StoredMission, person: Person) {
    // Work without a status or sent back for improvement gets through; the other states each have
    // their own message.
    const level = ownLevel(mission, person) ?? refuse(403)
    const status = missions.statusOf(mission, level.id)
    if (status === 'TIMEOUT') refuse(409, { error: 'MISSION_NO_MORE_DOABLE' })
    if (status === 'WAITING_FOR_REVIEW') refuse(409, { error: 'MISSION_IN_REVIEW' })
    if (status === 'VALIDATED') refuse(409, { error: 'MISSION_VALIDATED' })
    return { mission, level, status, steps: missions.stepsOf(mission, level.id) }
  }
  const missionId = Named('know mission')
  const answering = takes({
    missionId,
    ...Each(Figure, 'stepIndex', 'userLevelId', 'answer'),
    answer_files: List(File),
    removed_files: List(Figure),
    comment: LongText,
  })
  api.post('/dashboard/missions/campaigns/submits', answering, ({ user, named, body }) => {
    const { mission, level, steps } = answerable(named.mission, user)
    // The form names the store it was opened for. Someone whose store is now another one is
    // refused, instead of answering for the wrong store.
    if (body.userLevelId && body.userLevelId !== level.id) refuse(403)
    // A missing index becomes -1, which finds no step.
    const submit = found(steps[body.stepIndex ?? -1])
    const step = mission.steps[submit.stepIndex]
    // Steps that a reviewer has accepted stay fixed, even when the work as a whole was sent back.
    if (submit.status === 'VALIDATED') refuse(409, { error: 'REFUSED_ACCEPTED' })
    // A step with choices needs a valid one: with three choices, 2 is the last that passes, while
    // 3 or a missing answer is refused. A step without choices stores 0.
    const answer = step.answers?.length ? (body.answer ?? -1) : 0
    if (step.answers?.length && !step.answers[answer]) refuse(400)
    const kept = submit.attachmentIds
    const sent = files.take(body.answer_files, user, { kept })
    // A colleague may have added photos that the sender hasn't seen.
    const removed = body.removed_files
    // With stored files [1, 2, 3], sent [1, 4] and removed [2], file 3 stays and the result is [1,
    // 4, 3]. If the list of removed files is missing, the sent files replace the stored ones
    // entirely, which gives [1, 4].
    const stay = removed ? kept.filter((id) => !removed.includes(id) && !sent.includes(id)) : []
    const attachmentIds = [...sent, ...stay]
    // Stands before removeAll, so that a refused answer doesn't cost the store its earlier files.
    if (step.mandatoryFile && !attachmentIds.length) refuse(400)
    files.removeAll(kept.filter((id) => !attachmentIds.includes(id)))
    const comment = body.comment?.trim() ?? ''
    // A first answer has no status and keeps none. A step that was sent back becomes UPDATED,
    // which lets the work be sent for review again. An empty comment leaves the stored one in
    // place.
    const saved = missions.submits.update(submit.id, {
      answer,
      attachmentIds,
      personId: user.id,
      updated_at: server.now(),
      ...(comment && { comment }),
      status: submit.status && 'UPDATED',
    })!
    // The comment is kept twice: on the step, where the export reads the latest, and here in the
    // discussion, where earlier ones remain.
    if (comment) {
      discussions.comments.insert({
        ...blankComment,
        kind: 'mission_activity',
        subjectId: submit.id,
        personId: user.id,
        content: comment,
        created_at: server.now(),
        updated_at: server.now(),
        attachmentIds: [],
        reports: [],
      })
    }
    // Colleagues in the same store may have the mission open.
    const others = missions.peopleOf(level.id).flatMap(({ id }) => (id === user.id ? [] : [id]))
    live.notify(others, 'update_campaign', { type: 'mission' })
    return {
      mission_campaign_submit: {
        answer,
        attachment: null,
        comments: missions.commentsOf(saved, user),
        user: people.ref(user),
        attachments: files.records(attachmentIds),
      },
      last_history: saved.status ? { status: saved.status } : null,
    }
  })
  const toldOf = (mission: StoredMission, level: Level) => ({
    campaignId: mission.id,
    campaignType: 'mission',
    levelId: level.id,
  })
  api.post('/dashboard/missions/campaigns/histories/tos/reviews', takes({ missionId }), ({ user, named }) => {
    const { mission, level, steps } = answerable(named.mission, user)
    // A step that was sent back must be answered again first, which turns it into UPDATED, and no
    // step may be left without an answer.
    if (steps.some(({ status }) => status === 'TO_BE_IMPROVED')) refuse(409, { error: 'REFUSED_SENT_BACK' })
    if (steps.some(({ personId }) => !personId)) refuse(409, { error: 'REFUSED_DECIDED' })
    const moved = missions.move(mission, level.id, 'WAITING_FOR_REVIEW', user)
    // The work still passes through the review state and is then validated at once. Reviewers get
    // no notice in this case, as there is nothing left for them to decide.
    if (mission.autoValidationOnceRealizationDone) return missions.move(mission, level.id, 'VALIDATED', user)
    const reviewers = missions.reviewers(level.id).filter(({ id }) => id !== user.id)
    notices.give(
      reviewers.map(({ id }) => id),
      'add_mission_notification',
      { type: 'realization', title: `${level.name} a envoyé « ${mission.title} »`, ...toldOf(mission, level) },
      (notification) => ({ notification }),
    )
    return moved
  })

  // For reviewers

  interface InboxFilter {
    status?: string
    missionFilter?: string
    levelFilter?: string
  }
  api.get<{ Querystring: InboxFilter }>('/dashboard/mission/dr/realizations', ({ user, query }) => {
    const { status, missionFilter, levelFilter } = query
    const wanted = (status || 'ALL').toUpperCase()
    const rows = statistics.missionsFor(user).flatMap((mission) =>
      missions.levelsOf(mission).flatMap((level) => {
        const own = missions.statusOf(mission, level.id)
        const isMeant =
          missions.reviews(user, level.id) &&
          (!missionFilter || mission.id === asId(missionFilter)) &&
          (!levelFilter || level.id === asId(levelFilter)) &&
          (wanted === 'ALL' || own === wanted)
        // A store whose work has no status yet doesn't appear in the inbox.
        if (!own || !isMeant) return []
        // Dates the work by its last move, or by the end of the mission if it never moved. Work
        // with neither date sorts last. The date serves only the sorting and is taken off again at
        // the end.
        const date = missions.realizationOf(mission.id, level.id).history.at(-1)?.created_at ?? mission.endDate ?? ''
        const subject = { missionId: mission.id, levelId: level.id, title: mission.title, name: level.name }
        return [{ date, row: { ...subject, status: own } satisfies MissionRealization }]
      }),
    )
    return rows.sort((one, other) => other.date.localeCompare(one.date)).map(({ row }) => row)
  })
  api.get('/dashboard/mission/dr/missions', ({ user }) =>
    statistics.missionsFor(user).map(({ id, title }) => ({ id, title })),
  )
  api.get('/dashboard/mission/dr/levels', ({ user }) =>
    statistics.levelsFor(user).map(({ id, name }) => ({ id, name })),
  )
  const reviewed = needs({ id: 'know mission', 'query.level': 'review store' })
  api.get('/dashboard/mission/full/realization/:id(\\d+)', reviewed, ({ user, named: { mission, store } }) => {
    const level = levelIn(mission, store)
    return { realizations: { [mission.id]: { [level.id]: missions.record(mission, level, user) } } }
  })
  // Being allowed to review a store isn't enough: the store must also be one of those that the
  // mission is for.
  const levelIn = (mission: StoredMission, { id }: { id: number }) =>
    found(missions.levelsOf(mission).find((level) => level.id === id))

  /** Why the work of a store can't be reviewed any more. */
  const decided: Record<string, string> = {
    VALIDATED: 'REFUSED_ACCEPTED',
    TO_BE_IMPROVED: 'REFUSED_SENT_BACK',
    TIMEOUT: 'MISSION_NO_MORE_DOABLE',
  }
  /** Returns the work of a store, if it can be reviewed now. */
  function reviewable({ mission, store }: FastifyRequest['named'], verdict?: string | null) {
    const level = levelIn(mission, store)
    const status = missions.statusOf(mission, level.id)
    // Statuses that aren't in decided pass, as does work without any status, so steps can be
    // judged before the store has sent its work.
    if (status && decided[status]) refuse(409, { error: decided[status] })
    // Sent back now, the work would expire at once, and for good.
    if (verdict === 'TO_BE_IMPROVED' && missions.isClosed(mission)) refuse(409, { error: decided.TIMEOUT })
    return { mission, level, steps: missions.stepsOf(mission, level.id) }
  }
  const Verdict = OneOf('VALIDATED', 'TO_BE_IMPROVED')
  const store = Named('review store')
  const tellReviewers = (levelId: number) =>
    live.notify(
      missions.reviewers(levelId).map(({ id }) => id),
      'update_campaign',
      { type: 'mission' },
    )
  const judging = takes({ missionId, submitLevelId: store, stepIndex: Figure, status: Verdict })
  api.post('/dashboard/reviews/missions/campaigns/submits', judging, ({ user, named, body, query }) => {
    const { mission, level, steps } = reviewable(named, body.status)
    const index = body.stepIndex ?? -1
    const status = body.status ?? refuse(400)
    const { id, personId } = found(steps[index])
    // Sets the state that the reviewer had on screen against the present one, and so has to come
    // before the update.
    checkSeen(query, toStepState(missions.record(mission, level, user).steps![index]))
    // A step that is judged before its answer could never be answered.
    if (!personId) refuse(409, { error: 'UI_STEP_UNANSWERED' })
    // Changes this one step only. The work as a whole moves through the route for the final
    // verdict.
    missions.submits.update(id, { status })
    tellReviewers(level.id)
    return { last_history: { status } }
  })
  api.post(
    '/dashboard/missions/campaigns/histories/tos/improves/ors/validates',
    takes({ missionId, levelId: store, nextStatus: Verdict }),
    ({ user, named, body, query }) => {
      const { mission, level, steps } = reviewable(named, body.nextStatus)
      const nextStatus = body.nextStatus ?? refuse(400)
      checkSeen(query, toMissionState(missions.record(mission, level, user)))
      const isAllValid = steps.every(({ status }) => status === 'VALIDATED')
      // The verdict has to match the steps. With two steps validated and one sent back, only
      // TO_BE_IMPROVED is accepted; with three validated, only VALIDATED.
      if (isAllValid !== (nextStatus === 'VALIDATED')) refuse(409, { error: 'REFUSED_DECIDED' })
      const moved = missions.move(mission, level.id, nextStatus, user)
      const said = isAllValid ? 'est validée' : 'est à améliorer'
      notices.give(
        missions.peopleOf(level.id).flatMap((person) => (missions.concerns(mission, person) ? [person.id] : [])),
        'add_mission_notification',
        { type: 'realization', title: `Votre réalisation de « ${mission.title} » ${said}`, ...toldOf(mission, level) },
        (notification) => ({ notification }),
      )
      tellReviewers(level.id)
      return moved
    },
  )

  api.get<{ Querystring: { campaignsFilter?: string } }>('/dashboard/dr/own/stats', ({ user, query }) =>
    statistics.own(user, query.campaignsFilter === 'timeout'),
  )
  interface StorePeriod {
    levelId?: string
    startDate?: string
    endDate?: string
  }
  api.get<{ Querystring: StorePeriod }>('/dashboard/levels/statistics', ({ user, query }) =>
    statistics.storesFor(user, query.startDate, query.endDate),
  )
  api.get<{ Querystring: StorePeriod }>('/dashboard/deeply/level/stats', ({ user, query }) => {
    // Searches only the stores whose statistics this person may see, so the id of another store
    // finds nothing.
    const level = found(statistics.levelsFor(user).find(({ id }) => id === asId(query.levelId)))
    return statistics.detailOf(level, query.startDate, query.endDate)
  })

  // Photos

  api.get('/dashboard/missions/and/levels/filters', ({ user }) => ({
    missions: statistics.missionsFor(user).map(({ id, title, created_at, steps }) => {
      return { id, title, created_at, steps: steps.map((step) => ({ title: step.title })) }
    }),
    realizationsLevels: statistics.levelsFor(user).map(({ id, name }) => ({ id, name })),
  }))
  interface PhotoQuery {
    page?: string
    order?: string
    levelFilter?: string
    missionFilter?: string
    stepIndexFilter?: string
  }
  api.get<{ Querystring: PhotoQuery }>('/dashboard/photo/library', ({ user, query }) => {
    const { page, order, levelFilter, missionFilter, stepIndexFilter } = query
    // The filters are compared as text first, so "0" counts as given and selects the first step,
    // although the number 0 would be falsy.
    const photos = statistics.photosFor(
      user,
      ({ missionId, levelId, stepIndex }) =>
        (!levelFilter || levelId === asId(levelFilter)) &&
        (!missionFilter || missionId === asId(missionFilter)) &&
        (!stepIndexFilter || stepIndex === Number(stepIndexFilter)),
    )
    // The order has to be turned round before the page is cut, or only the photos within a page
    // would change places.
    if (order === 'ASC') photos.reverse()
    // Reports at least one page, even without photos; 501 photos make two.
    return {
      library: pageOf(photos, page, photosPerPage),
      total_pages: Math.max(1, Math.ceil(photos.length / photosPerPage)),
    }
  })
  api.get('/dashboard/download/all/photo/library.json', download, (request, reply) => {
    const wanted = queryNumbers(request, 'strAttachmentsIds')
    // Links each photo to the name of its store, which the last function below hands to the
    // archive for each file. A file that isn't among these photos gets no name.
    const stores = new Map(
      statistics
        .photosFor(request.user, () => true)
        .map(({ attachment }) => [attachment.id, attachment.campaign_mission_submit?.level?.name]),
    )
    return files.sendArchive(
      request,
      reply,
      'Photothèque',
      wanted.flatMap((id) => files.attachments.get(id) ?? []),
      ({ id }) => stores.get(id),
    )
  })
})
