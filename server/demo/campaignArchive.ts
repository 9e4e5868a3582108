/*
 * Stores campaigns in every state but running, and a few missions for shops of other people. The
 * plans are grouped by state, and that group decides the status they are stored with. Finished
 * campaigns also get a past: colleagues take part and share, and then `pay` reads those records
 * back and credits the points. That order is needed, since `pay` sees only what has been stored
 * before it runs. Links and people must already exist.
 */
import type { CampaignQuestion, NetworkName } from '../../src/services/campaigns/records'
import { withFixedIds } from '../../src/services/campaigns/survey/sameQuestions'
import type { StoredCampaign } from '../records/campaigns'
import type { New } from '../store'
import { Chance } from './chance'
import { type Demo, defineDemo } from './fill'
import { companySite } from './links'
import { countRegulars } from './people'

/**
 * A campaign without its owner and status, which are added when it is stored.
 */
type Planned = Omit<New<StoredCampaign>, 'ownerId' | 'status'>

/**
 * A question with one possible answer, shown as radio buttons. Plain texts become answer records.
 */
const choice = (title: string, answers: string[]): CampaignQuestion => ({
  title,
  type: { type: 'radio', label: '' },
  answers: answers.map((answer) => ({ title: answer })),
})
/**
 * `correct` is the index of the right answer, counted from 0: with "Six", "Huit" and "Dix", 1
 * means "Huit".
 */
const quiz = (title: string, answers: string[], correct: number) => ({ ...choice(title, answers), correct })

/** Campaigns that aren't running: drafts, planned and finished ones. */
const getCampaigns = ({ at }: Demo, linkId?: number): Record<'draft' | 'coming' | 'closed', Planned[]> => {
  // The keys must be those of `statuses` below. Drafts have no period, coming campaigns start in
  // the future and closed ones have ended. The dates of participation further down are fixed, so
  // they have to stay within the periods of the closed campaigns.
  return {
    draft: [
      {
        type: 'product',
        title: 'La carte cadeau de fin d’année',
        text: '<p>Trois questions, puis une carte à offrir. <b>Reste à choisir le montant.</b></p>',
        created_at: at(-4, '16:20'),
        questions: [quiz('Où la carte est-elle valable ?', ['Dans tous nos magasins', 'À Lyon seulement'], 0)],
        reward: 20,
      },
      {
        type: 'recruiting',
        title: 'Pépiniériste à Rennes',
        text: '<p>Anaïs cherche un ou une collègue pour la saison.</p>',
        created_at: at(-2, '11:05'),
        contract: 'CDD ou mission ponctuelle',
        location: 'Rennes',
        jobDescription: '<p>La saison commence en mars.</p>',
        reward: 100,
        reward_share: 10,
        networkNames: ['linkedin'],
      },
      {
        type: 'survey',
        title: 'Vos idées pour la boutique en ligne',
        text: '<p>Cinq minutes pour dire ce qui manque.</p>',
        created_at: at(-3, '09:15'),
        questions: [choice('Y avez-vous déjà acheté ?', ['Oui', 'Non'])],
        reward: 10,
      },
      {
        type: 'social',
        title: 'Nos métiers en une minute',
        text: '<p>Un portrait par semaine, à partager avec vos mots.</p>',
        created_at: at(-5, '14:40'),
        linkId,
        networkNames: ['linkedin'],
        reward: 15,
        challengeLimit: 10,
      },
    ],
    coming: [
      {
        type: 'product',
        title: 'Le salon de jardin en avant-première',
        text: '<p>Découvrez la collection avant les clients, et faites-en profiter un proche.</p>',
        created_at: at(-1, '15:30'),
        startDate: at(5, '08:00'),
        endDate: at(26, '18:00'),
        questions: [quiz('Combien de places autour de la grande table ?', ['Six', 'Huit', 'Dix'], 1)],
        reward: 25,
      },
      {
        type: 'recruiting',
        title: 'Responsable logistique à Lyon',
        text: '<p>Thomas prépare l’ouverture du deuxième entrepôt.</p>',
        created_at: at(-1, '10:00'),
        startDate: at(4, '09:00'),
        endDate: at(40, '18:00'),
        contract: 'CDI',
        location: 'Lyon',
        jobDescription: '<p>Un entrepôt à ouvrir, une équipe à former.</p>',
        reward: 100,
        reward_share: 10,
        networkNames: ['linkedin', 'facebook'],
      },
      {
        type: 'survey',
        title: 'Que penser du nouvel intranet ?',
        text: '<p>Deux mois après : vos réponses guideront la suite.</p>',
        created_at: at(-1, '17:45'),
        startDate: at(7, '09:00'),
        endDate: at(21, '18:00'),
        questions: [choice('Le trouvez-vous plus simple ?', ['Oui', 'Pareil', 'Non'])],
        reward: 10,
      },
    ],
    closed: [
      {
        type: 'product',
        title: 'Les terreaux sans tourbe',
        text: '<p>Savoir en parler, c’est déjà les vendre.</p>',
        created_at: at(-75, '09:00'),
        startDate: at(-74, '09:00'),
        endDate: at(-45, '18:00'),
        questions: [quiz('Que contient le nôtre ?', ['Du compost et de l’écorce', 'De la tourbe'], 0)],
        reward: 20,
      },
      {
        type: 'recruiting',
        title: 'Conseiller décoration à Bordeaux',
        text: '<p>Samuel a trouvé sa collègue : merci à toutes et tous.</p>',
        created_at: at(-90, '10:30'),
        startDate: at(-89, '09:00'),
        endDate: at(-50, '18:00'),
        contract: 'CDI',
        location: 'Bordeaux',
        jobDescription: '<p>Le rayon a doublé.</p>',
        reward: 100,
        reward_share: 10,
        networkNames: ['linkedin', 'facebook'],
      },
      {
        type: 'social',
        title: 'Dix gestes pour un jardin sobre',
        text: '<p>Notre article le plus partagé de l’année.</p>',
        created_at: at(-65, '08:45'),
        startDate: at(-64, '09:00'),
        endDate: at(-35, '18:00'),
        linkId,
        networkNames: ['facebook', 'linkedin', 'twitter'],
        reward: 20,
        share_limit: 3,
        challengeLimit: 10,
      },
    ],
  }
}

export default defineDemo(45, (server, demo) => {
  const { campaigns: kept, badges, links, people } = server
  const { at, person } = demo
  const chance = new Chance(45)
  const manager = person('manager')
  // Stays undefined if no such link is stored, and the social campaigns then come without one.
  const linkId = links.all.find(({ url }) => url === `${companySite}/demo/couleurs`)?.id
  // Drafts and coming campaigns share a status. What tells them apart in these records is the
  // period, which drafts lack.
  const statuses = { draft: 1, coming: 1, closed: 3 } as const
  // The demo accounts are kept out of the draws below, so they have no answers, shares or points
  // from finished campaigns.
  const accounts = new Set(['employee', 'manager', 'admin'].map((name) => person(name).id))
  const colleagues = people.all.filter(
    ({ id, enabled, roles }) =>
      enabled && id <= countRegulars() && !accounts.has(id) && roles.includes('ROLE_INTERNAL'),
  )

  // How colleagues take part, by type of campaign. A type without an entry here, such as "social",
  // gets no submissions, only shares.
  const takePart: Partial<Record<StoredCampaign['type'], (campaign: StoredCampaign) => void>> = {
    product({ id: campaignId, reward }) {
      // Day -60 lies within the closed product campaign, which ran from day -74 to day -45.
      for (const { id: personId } of chance.some(colleagues, 21)) {
        // A wrong answer earns nothing and counts at least one fault. A right one may have faults
        // as well, from earlier tries.
        const correct = chance.next() < 0.8
        kept.submits.insert({
          campaignId,
          personId,
          kind: 'quiz',
          created_at: at(-60, '12:10'),
          status: 2,
          correct,
          isSettled: true,
          faults: chance.below(3) + (correct ? 0 : 1),
          reward: correct ? Number(reward) : 0,
        })
      }
    },
    recruiting({ id: campaignId }) {
      const candidates = [
        ['Solène', 'Picard'],
        ['Bastien', 'Arnaud'],
        ['Maëlle', 'Rivière'],
      ]
      // Pairs each drawn colleague with one candidate by index, so nobody recommends two people.
      // The applications arrive on days -70, -69 and -68, while the campaign was open.
      for (const [index, { id: personId }] of chance.some(colleagues, candidates.length).entries()) {
        const [first_name, last_name] = candidates[index]
        // NFD splits an accented letter into the plain letter and a combining mark, and the next
        // step removes the marks: "ë" becomes "e". The address is thus plain ASCII for these
        // names.
        const email = `${first_name}.${last_name}@exemple.test`
          .normalize('NFD')
          .replace(/[\u0300-\u036f]/g, '')
          .toLowerCase()
        // The first candidate is the one who was hired, and only that recommendation is rewarded.
        // The 100 repeats the `reward` of the closed recruiting campaign and has to change with
        // it. The second candidate came through a social network.
        kept.submits.insert({
          campaignId,
          personId,
          kind: 'application',
          created_at: at(-70 + index, '11:25'),
          status: 2,
          reward: index ? 0 : 100,
          isHired: !index,
          isFromSocial: index === 1,
          application: {
            first_name,
            last_name,
            email,
            phone: '0611223344',
            relation: 'other' as const,
            image: null,
            informations: null,
            zone: 'Bordeaux',
            linkedin: null,
          },
        })
      }
    },
  }
  // Day -55 falls within both closed campaigns that have networks. More people share a social
  // campaign, as sharing is its whole purpose.
  const share = ({ id: campaignId, type }: StoredCampaign) => {
    const networks: NetworkName[] = ['facebook', 'linkedin', 'twitter']
    for (const { id: personId } of chance.some(colleagues, type === 'social' ? 17 : 5)) {
      // Clicks by network, for two networks per person, with at least one click each.
      const clicks = Object.fromEntries(chance.some(networks, 2).map((name) => [name, 1 + chance.below(30)]))
      // The id joins campaign and person, "12/7" for person 7 in campaign 12, so a person has one
      // share record per campaign, whatever the number of networks.
      kept.shares.insert({
        id: `${campaignId}/${personId}`,
        campaignId,
        personId,
        created_at: at(-55, '18:00'),
        clicks,
        isRewarded: type === 'social',
      })
    }
  }

  /** What the campaign has brought to people stands in their own points as well. */
  const pay = (campaign: StoredCampaign) => {
    const isOwn = ({ campaignId }: { campaignId: number }) => campaignId === campaign.id
    // Shares don't store what they earned, so the reward is computed here. That gives them the
    // same shape as submissions, and one loop can pay both.
    const shared = kept.shares.filter(isOwn).map((each) => ({ ...each, reward: kept.rewardOf(each, campaign) }))
    for (const { personId, reward, created_at } of [...kept.submits.filter(isOwn), ...shared])
      if (reward) badges.credit({ id: personId }, reward, { campaignId: campaign.id, created_at })
  }

  // `Object.entries` widens the keys to plain strings, and the cast restores them for the lookup
  // in `statuses`.
  for (const [name, planned] of Object.entries(getCampaigns(demo, linkId)) as [keyof typeof statuses, Planned[]][])
    for (const each of planned) {
      // Recruiting and social campaigns have no questions, and theirs stay undefined.
      const questions = each.questions && withFixedIds(each.questions)
      const campaign = kept.all.insert({ ...each, questions, ownerId: manager.id, target: 1, status: statuses[name] })
      // Nobody can have taken part in a draft or a campaign that hasn't begun.
      if (name !== 'closed') continue
      takePart[campaign.type]?.(campaign)
      // Campaigns without networks, such as the product ones, can't be shared.
      if (campaign.networkNames) share(campaign)
      pay(campaign)
    }

  // These missions are for other shops than those of the demo accounts.
  const levels_target = server.missions.levels
    .filter(({ name }) => ['Orival Marseille', 'Orival Toulouse'].includes(name))
    .map(({ id, name }) => ({ id, name }))
  // `members` comes last, so a mission can replace the status and add its dates. Missions bypass
  // `pay`, and so bring no points here.
  const mission = (title: string, text: string, members: Partial<StoredCampaign>) =>
    kept.all.insert({
      type: 'mission',
      ownerId: manager.id,
      target: 4,
      levels_target,
      status: 1,
      created_at: at(-3, '10:10'),
      title,
      text,
      steps: [{ title: 'Photographier le résultat', canAddFileToStep: true, mandatoryFile: true }],
      ...members,
    })
  mission('Signalétique du parking', '<p>Deux panneaux à changer avant l’été.</p>', {})
  // Still to come: it starts in six days, and closes four days after its end.
  mission('Semaine du jardin', '<p>Un atelier par jour, à préparer avec l’équipe.</p>', {
    startDate: at(6, '08:00'),
    endDate: at(16, '19:00'),
    closingDate: at(20, '19:00'),
  })
  // The work ended two days ago, but the closing date is still eight days away, which shows the
  // time between the two.
  mission('Rangement de l’atelier', '<p>Chaque outil à sa place.</p>', {
    status: 3,
    startDate: at(-15, '08:00'),
    endDate: at(-2, '19:00'),
    closingDate: at(8, '19:00'),
  })
})
