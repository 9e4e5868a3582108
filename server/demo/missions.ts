/*
 * Creates missions and plays through what each shop has done with them. For each mission, the fill
 * inserts the campaign, then goes through the shops: it answers as many steps as `progress` says,
 * adds a comment where a photo is sent back, and records a history if the shop has submitted.
 * `progress` and the list of shops are matched by index alone, so their order has to agree. It
 * runs at 44, after the people and workspaces that it refers to.
 */
import type { MissionStatus } from '../../src/services/missions/records'
import type { StoredStep } from '../records/campaigns'
import { Chance } from './chance'
import { defineDemo } from './fill'
import { blankComment } from '../records/discussions'
import { demoWorkspaces } from './workspaces'

/** What a store has done: a status, or the number of answered steps if it hasn't submitted them. */
type Progress = MissionStatus | number

interface DemoMission {
  title: string
  /**
   * HTML, unlike the title.
   */
  text: string
  /** Days from today: the start, the end for submitting, and the end for correcting. */
  days: [begins: number, ends: number, closes: number]
  /**
   * Attached to the mission as a whole, not to a step.
   */
  documents?: string[]
  /**
   * `files` belong to the step and come from the manager; `photos` are what the shops hand in.
   * Neither is stored under its own name.
   */
  steps: (StoredStep & { files?: string[]; photos?: string[] })[]
  /** In the order of the shops, Nantes first. */
  progress: Progress[]
}

/**
 * `as const` keeps the exact words as types, so that they fit `MissionStatus`.
 */
const [sent, back, valid] = ['WAITING_FOR_REVIEW', 'TO_BE_IMPROVED', 'VALIDATED'] as const
/**
 * `choices('Oui', 'Non')` gives `[{ title: 'Oui' }, { title: 'Non' }]`. An answer is later stored
 * as an index into this list.
 */
const choices = (...titles: string[]) => titles.map((title) => ({ title }))
/**
 * Spread into the steps that ask for a photo.
 */
const photo = { canAddFileToStep: true, mandatoryFile: true, selectedExtensions: ['.jpg', '.jpeg', '.png', '.webp'] }

/** The oldest first. */
const missions: DemoMission[] = [
  {
    title: 'Sapins et décorations de fin d’année',
    text: '<p>Le coin des sapins est prêt dans tous les magasins : montrez-le.</p>',
    days: [-60, -30, -25],
    steps: [{ title: 'Photographier le coin des sapins', ...photo, photos: ['noel', 'bougies'] }],
    progress: [0, valid, valid, 0, valid, valid, valid],
  },
  {
    title: 'Nouveaux prix au rayon décoration',
    text: '<p>Les étiquettes des lampes et des bougies changent.</p>',
    days: [-16, 6, 12],
    documents: ['budget.xlsx'],
    steps: [
      { title: 'Remplacer les étiquettes', answers: choices('C’est fait', 'Il en manque') },
      { title: 'Photographier le rayon', ...photo, photos: ['rayon', 'lampes'] },
    ],
    progress: [valid, valid, sent, valid, sent, back, valid],
  },
  {
    title: 'Contrôle des réserves avant l’inventaire',
    text: '<p>Une réserve rangée se compte deux fois plus vite.</p>',
    days: [-12, 8, 14],
    steps: [
      { title: 'Libérer les allées', answers: choices('Oui', 'Non') },
      { title: 'Photographier la réserve', ...photo, photos: ['entrepot', 'chariot'] },
    ],
    progress: [sent, valid, 1, sent, valid, 0, sent],
  },
  {
    title: 'Mise en avant du mobilier d’extérieur',
    text: '<p>Une terrasse complète à l’entrée, comme si l’on pouvait s’y asseoir. <b>Deux mètres de passage</b> au moins.</p>',
    days: [-9, 10, 16],
    steps: [
      {
        title: 'Monter la terrasse',
        description: 'Une table, quatre chaises, un parasol et trois plantes hautes.',
        files: ['balcon', 'plantes', 'procedure-caisse.pdf'],
        answers: choices('Tout est en place', 'Il manque des meubles'),
        allowCommentSystem: true,
      },
      { title: 'La photographier depuis l’entrée', ...photo, allowCommentSystem: true, photos: ['balcon', 'salon'] },
    ],
    progress: [back, sent, valid, sent, back, sent, 1],
  },
  {
    title: 'Vitrine de saison',
    text: '<p>Toutes les vitrines changent la même semaine. Le guide de montage est joint ; le thème, lui, est à vous.</p>',
    days: [-5, 9, 15],
    documents: ['guide-compost.docx'],
    steps: [
      { title: 'Recevoir le matériel', answers: choices('Tout est arrivé', 'Il manque quelque chose') },
      {
        title: 'Monter la vitrine',
        description: 'Trois hauteurs, deux couleurs, et de l’air entre les objets.',
        files: ['vitrine', 'fleurs'],
        ...photo,
        allowCommentSystem: true,
        photos: ['vitrine', 'boutique'],
      },
      { title: 'Choisir la soirée d’inauguration', answers: choices('Jeudi', 'Vendredi', 'Samedi') },
    ],
    progress: [1, sent, sent, 2, valid, 0, sent],
  },
  {
    title: 'Vérification des extincteurs',
    text: '<p>Cinq minutes, une fois par trimestre.</p>',
    days: [-1, 12, 18],
    steps: [
      { title: 'Relever la date du dernier contrôle', answers: choices('Moins d’un an', 'Plus d’un an') },
      { title: 'Dégager l’accès à chaque extincteur', answers: choices('Tous sont accessibles', 'Un accès est gêné') },
    ],
    progress: [0, 0, 1, 0, 0, sent, 0],
  },
]

export default defineDemo(44, (server, { at, later, minutesAgo, person, attach }) => {
  const { campaigns, discussions, people, posts } = server
  const chance = new Chance(44)
  const manager = person('manager')
  // Each `progress` needs an entry for every shop in this list. A missing one isn't a number, so
  // that shop would be treated as having submitted.
  const shops = server.missions.levels.filter(({ name }) => name.startsWith('Orival '))

  // The sales director reviews two of the stores.
  people.all.update(person('Karim Benali').id, {
    roles: [...person('Karim Benali').roles, 'ROLE_MISSION'],
    campaign_restricted_targets: { ROLE_MISSION: '4' },
    missions_manager_levels_ids: shops.slice(0, 2).map(({ id }) => id),
  })

  for (const { title, text, days, documents = [], steps, progress } of missions) {
    // The first day begins at 08:00, the other two end at 19:00. With `[-5, 9, 15]`, the mission
    // began five days ago in the morning, and closes in fifteen days in the evening.
    const [startDate, endDate, closingDate] = days.map((day, index) => at(day, index ? '19:00' : '08:00'))
    const owner = { personId: manager.id, created_at: startDate }
    // `photos` is taken out of each step under the name `_` only to keep it from being stored, and
    // `files` is replaced by the ids of its attachments.
    const { id } = campaigns.all.insert({
      type: 'mission',
      status: 2,
      ownerId: manager.id,
      title,
      text,
      created_at: startDate,
      startDate,
      endDate,
      closingDate,
      documentIds: attach(documents, owner),
      target: 4,
      levels_target: shops.map((shop) => ({ id: shop.id, name: shop.name })),
      steps: steps.map(({ files = [], photos: _, ...step }) => ({ ...step, attachmentIds: attach(files, owner) })),
    })
    const mission = server.missions.find(id)!

    for (const [index, shop] of shops.entries()) {
      const state = progress[index]
      // A number means that only so many steps are answered; a status means all of them. For
      // “Vitrine de saison”, the first shop has answered one step of three, the second all three,
      // and the sixth none.
      const count = typeof state === 'number' ? state : steps.length
      // The day after the start is today for a mission that began yesterday, so a fixed hour could
      // still lie ahead; those answers count back from now. Otherwise the first shop answers at
      // 08:30 the next day, and each further shop 40 minutes later.
      const staff = server.missions.peopleOf(shop.id)
      // During the working hours of the day after the start.
      const answered =
        startDate.slice(0, 10) === at(-1, '08:00').slice(0, 10)
          ? minutesAgo(200 - index)
          : later(startDate, 24 * 60 + 30 + 40 * index)
      // The records for the steps are there already, so they are updated and not inserted.
      for (const submit of server.missions.stepsOf(mission, shop.id).slice(0, count)) {
        const { answers = [], photos = [] } = steps[submit.stepIndex]
        const author = chance.pick(staff)
        // Only the last step is sent back; the earlier ones of that shop are accepted.
        const isBack = state === back && submit.stepIndex === steps.length - 1
        // `answer` is the index of a choice, and 0 where the step has none. `status` stays null
        // until somebody has reviewed the step, which covers both unfinished and freshly submitted
        // missions.
        server.missions.submits.update(submit.id, {
          answer: answers.length ? chance.below(answers.length) : 0,
          personId: author.id,
          updated_at: answered,
          attachmentIds: attach(photos, { personId: author.id, created_at: answered }),
          status: isBack ? back : state === valid || state === back ? valid : null,
        })
        if (!isBack) continue
        // Five minutes before the status changes in the history below, so the reason comes before
        // the decision.
        const date = later(answered, 90)
        discussions.comments.insert({
          ...blankComment,
          kind: 'mission_activity',
          subjectId: submit.id,
          personId: manager.id,
          attachmentIds: [],
          reports: [],
          content: 'On ne voit pas l’ensemble : pouvez-vous reculer de trois pas et reprendre la photo ?',
          created_at: date,
          updated_at: date,
        })
      }
      // Without a submission there is no realization, even if some steps are answered.
      if (typeof state === 'number') continue
      // The cast widens the type of the list, which would otherwise accept nothing but `sent` in
      // the next line.
      const history = [{ status: sent as MissionStatus, created_at: answered, personId: chance.pick(staff).id }]
      if (state !== sent) history.push({ status: state, created_at: later(answered, 95), personId: manager.id })
      // The id joins mission and shop, so there is one record for each pair.
      server.missions.realizations.insert({ id: `${id}/${shop.id}`, missionId: id, levelId: shop.id, history })
    }
    // Found by its title, so both places have to change together. The post appears an hour after
    // the start, at 09:00.
    if (title === 'Vitrine de saison') {
      posts.add({
        workspaceId: demoWorkspaces.windows,
        userId: manager.id,
        created_at: later(startDate, 60),
        content: '<p>La vitrine de saison commence : le guide et les étapes sont dans la mission.</p>',
        attached: { one_mission: id },
      })
    }
  }
})
