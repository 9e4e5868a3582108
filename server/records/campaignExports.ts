/*
 * Turns the stored submissions of a campaign into tables: a row of titles, then a row for each
 * submission. A column pairs its title with a function that reads one cell, so both stay in step
 * when columns are added or moved. The public methods choose the submissions they need, place
 * fixed columns beside those derived from questions, and hand everything to the same builder.
 * Nothing is written back to the server.
 */
import type { Relation } from '../../src/services/campaigns/submits'
import type { Cell } from '../exports'
import type { Server } from '../server'
import type { StoredCampaign, Submit } from './campaigns'

type Column = [title: string, read: (submit: Submit) => Cell]
type Answer = { label: string; value?: string }

const relations: Record<Relation, string> = { family: 'Famille', friend: 'Ami(e)', work: 'Travail', other: 'Autre' }
const details = [
  ['Prénom', 'first_name'],
  ['Nom', 'last_name'],
  ['E-mail', 'email'],
  ['Téléphone', 'phone'],
  ['LinkedIn', 'linkedin'],
  ['Région', 'region'],
  ['Ville', 'city'],
  ['Métier(s)', 'jobs'],
  ['Informations', 'informations'],
] as const

/** A column for each question of a form, also for those that were asked before it changed. */
function toColumns(submits: Submit[], asked: { label: string }[], read: (submit: Submit) => Answer[]) {
  // A Set keeps the order of insertion, so the questions of the present form come first, followed
  // by those found only in answers. Questions with the same label share a column: answers 'a' and
  // 'b' become 'a, b', and a submission without any gets an empty cell.
  const labels = new Set([...asked, ...submits.flatMap(read)].map(({ label }) => label))
  return [...labels].map((wanted): Column => {
    const find = (submit: Submit) => read(submit).filter(({ label }) => label === wanted)
    return [
      wanted,
      (submit) =>
        find(submit)
          .map(({ value }) => value)
          .join(', '),
    ]
  })
}

const toTable = (submits: Submit[], columns: Column[]): Cell[][] => [
  columns.map(([title]) => title),
  ...submits.map((submit) => columns.map(([, read]) => read(submit))),
]

/** What managers export of a campaign: a line for each submission. */
export class CampaignExports {
  constructor(private readonly server: Pick<Server, 'campaigns' | 'files' | 'people'>) {}

  private readonly date: Column = ['Date', ({ created_at }) => created_at]
  private readonly points: Column = ['Points', ({ reward }) => reward]
  private nameAs(title: string): Column[] {
    const { people } = this.server
    return [
      [title, ({ personId }) => people.ref(personId).full_name],
      [`E-mail du ${title.toLowerCase()}`, ({ personId }) => people.all.get(personId)?.email],
    ]
  }

  /** Acquaintances to whom people have recommended a product, with what was asked about them. */
  leads({ id, form = [] }: StoredCampaign) {
    const leads = this.server.campaigns.submitsOf(id).filter(({ kind }) => kind !== 'quiz')
    // Columns depend on the kinds present: recipients need an 'emails' submission and the form's
    // questions a 'lead'. Answers already stored bring their columns either way.
    const has = (wanted: Submit['kind']) => leads.some(({ kind }) => kind === wanted)
    const recipients: Column = ['Destinataires', ({ kind, emails }) => (kind === 'emails' ? emails?.join(', ') : '')]
    return toTable(leads, [
      ...[this.date, ...this.nameAs('Participant'), this.points],
      ...(has('emails') ? [recipients] : []),
      ...toColumns(leads, has('lead') ? form : [], (lead) => lead.form ?? []),
    ])
  }

  /** Who has answered the quiz. */
  participants({ id }: StoredCampaign) {
    const quizzes = this.server.campaigns.submitsOf(id).filter(({ kind }) => kind === 'quiz')
    // The default counts only where the number of faults is missing: 0 after a right answer, 1
    // after a wrong one.
    return toTable(quizzes, [
      ...[this.date, ...this.nameAs('Participant')],
      ['Réussi', ({ correct }) => (correct ? 'oui' : 'non')],
      ['Erreurs', ({ correct, faults = correct ? 0 : 1 }) => faults],
      this.points,
    ])
  }

  /** Those who haven't agreed yet are counted, not shown. */
  candidates({ id, custom_inputs = [] }: StoredCampaign) {
    const { campaigns, files } = this.server
    const submits = campaigns.submitsOf(id)
    // Columns about the candidate have to read through this function, which yields nothing while
    // consent is awaited. Otherwise even a custom question could add a column for somebody who is
    // only to be counted.
    const candidateOf = ({ isAwaited, application }: Submit) => (isAwaited ? undefined : application)
    return toTable(submits, [
      this.date,
      [
        'Statut',
        ({ isAwaited, isForgotten, status, isHired }) => {
          // The order matters: a forgotten submission says so even if it is still awaited. After
          // that, status 2 gives 'Retenue' with isHired and 'Refusée' without it, and status 1
          // gives 'Nouvelle'.
          if (isForgotten) return 'Effacée'
          if (isAwaited) return 'En attente'
          return status > 1 ? (isHired ? 'Retenue' : 'Refusée') : 'Nouvelle'
        },
      ],
      ...details.map(([title, member]): Column => [title, (submit) => candidateOf(submit)?.[member]]),
      ['Mobilité', (submit) => candidateOf(submit)?.zone?.replace('-1', '')],
      ...toColumns(submits, custom_inputs, (submit) => Object.values(candidateOf(submit)?.custom_inputs ?? {})),
      [
        'Fichiers',
        ({ isAwaited, attachmentIds }) =>
          isAwaited
            ? ''
            : files
                .records(attachmentIds)
                .map(({ name }) => name)
                .join(', '),
      ],
      ...this.nameAs('Coopteur'),
      ['Relation', (submit) => relations[candidateOf(submit)?.relation as Relation]],
      ['Par un lien partagé', ({ isFromSocial }) => (isFromSocial ? 'oui' : 'non')],
      this.points,
    ])
  }
}
