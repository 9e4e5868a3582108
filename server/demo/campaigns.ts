/*
 * Fills the demo server with campaigns and with what colleagues did in response to them. The
 * campaigns go in first, through add, because the submissions, shares, likes and comments that
 * follow refer to the ids they receive. Participations pass through submit, which also books the
 * points, while shares book theirs after asking campaigns.rewardOf. People and links are looked
 * up, not created, so they must be on the server before this runs. One seeded Chance makes the
 * random choices, so the order of the draws is part of the result.
 */
import type {
  ByPosition,
  CampaignFormInput,
  CampaignQuestion,
  NetworkName,
  QuestionKind,
} from '../../src/services/campaigns/records'
import { withFixedIds } from '../../src/services/campaigns/survey/sameQuestions'
import type { StoredCampaign } from '../records/campaigns'
import type { Entity, New } from '../store'
import { Chance } from './chance'
import { defineDemo } from './fill'
import { companySite } from './links'
import { countRegulars } from './people'
import { blankComment } from '../records/discussions'

/**
 * Wraps plain answer texts in the nested shape of a question. The extra members are spread last,
 * so they win over the ones built here.
 */
const question = (type: QuestionKind, title: string, answers: string[] = [], more: Partial<CampaignQuestion> = {}) => ({
  title,
  type: { type, label: '' },
  answers: answers.map((answer) => ({ title: answer })),
  ...more,
})
/**
 * The counterpart for form fields. Choices have no parameter of their own and come in through
 * more, as the options of the garden size do.
 */
const input = (type: CampaignFormInput['type']['type'], label: string, more: Partial<CampaignFormInput> = {}) => ({
  label,
  type: { type, label: '' },
  ...more,
})

/**
 * The lines are put into the markup without escaping, so they must already be valid HTML. Tokens
 * such as %R% stay in the stored text as written.
 */
const scale = (lines: string[]) => `<ul>${lines.map((line) => `<li>${line}</li>`).join('')}</ul>`
/**
 * Shared by recruiting and quiz, the two campaigns whose submissions carry another person's
 * details.
 */
const consent =
  'Les coordonnées transmises servent uniquement à répondre à cette demande. Elles sont effacées au bout de six mois, ou sur simple demande à donnees@orival.test.'

/**
 * Kept outside the callback because both the survey campaign and the colleagues' answers are built
 * from it. The condition refers to positions counted from zero: question 1 is the radio question
 * and value 2 is "En ville", so moving a question or an answer means adapting these indexes.
 */
const surveyQuestions: CampaignQuestion[] = withFixedIds([
  question('free_text', 'Quatre minutes suffisent. Vos réponses aident à préparer les travaux de janvier.'),
  question('radio', 'Où prenez-vous votre pause le plus souvent ?', ['En salle de pause', 'Dehors', 'En ville'], {
    required: true,
  }),
  question('text', 'Qu’est-ce qui vous ferait rester ?', [], {
    conditional: true,
    conditionQuestionIndex: 1,
    conditionValueIndex: 2,
  }),
  question(
    'checkbox',
    'Que manque-t-il dans la salle de pause ?',
    ['Des plantes', 'Un canapé', 'Un vrai café', 'Autre chose'],
    { otherIndex: 4, required: true },
  ),
  {
    ...question('range', 'Quelle note donnez-vous à la salle actuelle ?'),
    answers: [{ title: '', min: 1, max: 10, explanations: '1 : à refaire entièrement. 10 : ne touchez à rien.' }],
  },
  question('division', 'Répartissez le budget : dix points en tout.', ['Mobilier', 'Cuisine', 'Décoration'], {
    is_range: true,
    points: 10,
  }),
  question('long_text', 'Une idée à partager ?'),
  question('file', 'Une photo d’une salle de pause qui vous plaît ?', [], {
    selectedExtensions: ['.jpg', '.jpeg', '.png', '.webp'],
  }),
])

export default defineDemo(42, (server, { at, minutesAgo, person, attach }) => {
  const { campaigns, discussions, links, people, store } = server
  // Draws are consumed in the order in which they run. An extra draw in the middle changes every
  // random choice after it, though the result is still the same in each run.
  const chance = new Chance(42)
  const manager = person('manager')
  // Matches the whole address, not just its end. A slug without a link gives undefined, and the
  // campaign is then inserted without a usable linkId.
  const linkTo = (slug: string) => links.all.find(({ url }) => url === `${companySite}/demo/${slug}`)?.id
  // Attaches the files in the manager's name and returns their ids in a list. A campaign that
  // needs a single image takes the first element.
  const pictures = (names: string[], created_at: string) => attach(names, { personId: manager.id, created_at })

  // Inserts a campaign with defaults that its own members can override, since they are spread
  // later: it starts when it was created and ends in 45 days unless told otherwise. Questions and
  // form fields are replaced last by the result of withFixedIds, and only if the campaign has
  // them, so no empty member is added. The stored campaign is returned, because later steps need
  // its id.
  const add = (campaign: Omit<New<StoredCampaign>, 'ownerId' | 'status'> & Partial<StoredCampaign>) =>
    campaigns.all.insert({
      status: 2,
      ownerId: manager.id,
      target: 1,
      startDate: campaign.created_at,
      endDate: at(45, '18:00'),
      ...campaign,
      ...(campaign.questions && { questions: withFixedIds(campaign.questions) }),
      ...(campaign.form && { form: withFixedIds(campaign.form) }),
    })

  // The tokens %RBY% and [link_coupon] are stored unreplaced. Note that max_coupons is a string,
  // whereas the rewards are numbers.
  const mails = add({
    type: 'product',
    title: 'Un arbre offert à vos proches',
    text: '<p>La pépinière fête ses trente ans : chaque proche que vous invitez repart avec un jeune arbre. <b>Un bon par adresse.</b></p>',
    created_at: at(-20, '09:00'),
    imageId: pictures(['arbres'], at(-20, '09:00'))[0],
    email_opportunity: true,
    has_coupon: true,
    coupon_id: 'ARBRE30',
    max_coupons: '500',
    opportunity_button_label: 'Offrir un arbre',
    email_subject: 'Un arbre vous attend chez Orival',
    email_message:
      '<p>Bonjour,</p><p>Je travaille chez Orival, et notre pépinière vous offre un jeune arbre : [link_coupon].</p><p>À bientôt !</p>',
    reward: 10,
    reward_by_opportunity: 10,
    rule: { description: scale(['%RBY% points pour chaque bon envoyé.']) },
  })
  // The applications further down depend on this campaign: they answer custom_inputs by position,
  // 0 for the date and 1 for the licence, and their zones come from zones_list. Change these lists
  // together with the applications.
  const recruiting = add({
    type: 'recruiting',
    title: 'Chef de rayon jardin à Nantes',
    text: '<p>Le magasin de Nantes agrandit sa serre et cherche quelqu’un qui aime les plantes <b>et</b> les gens. Vous connaissez la bonne personne ?</p>',
    created_at: at(-12, '10:15'),
    documentIds: pictures(['serre', 'semis'], at(-12, '10:15')),
    assistantIds: [person('Julie Fontaine').id],
    contract: 'CDI',
    location: 'Nantes',
    experience: '2 ans',
    salary: '29 400',
    isVariable: true,
    jobDescription: 'La serre double de surface au printemps : un deuxième poste est créé.',
    jobSkills: 'Végétaux, conduite d’équipe, sens du service',
    zones_list: ['Nantes', 'Pays de la Loire', 'Toute la France'],
    custom_inputs: [
      { label: 'Disponible à partir du', type: 'text' },
      { label: 'Permis', type: 'select', options: ['Aucun', 'B', 'C'] },
    ],
    resume_required: false,
    networkNames: ['linkedin', 'facebook', 'twitter'],
    catchy_social_text: 'Orival Nantes cherche un chef de rayon jardin. Et si c’était vous ?',
    reward: 100,
    reward_share: 10,
    social_network_reward: 50,
    rgpdConfig: { mention_coopt: consent },
    rule: {
      description: scale(['%R% points pour une candidature.', '%SNR% points pour celle qui arrive par votre lien.']),
    },
  })
  // In each question, correct is the position of the right answer counted from zero: 1 in the
  // first question means "Quatre", which agrees with the four visits in the text. The first three
  // form fields carry the labels that the lead below fills in.
  const quiz = add({
    type: 'product',
    title: 'Connaissez-vous le contrat Jardin serein ?',
    text: '<p>Trois questions sur notre nouvelle formule d’entretien, puis une occasion d’en faire profiter un proche.</p><p>La formule comprend quatre passages par an, la taille des haies, l’évacuation des déchets verts et une ligne directe avec un conseiller. Elle se résilie à tout moment, sans frais, et le premier passage est offert jusqu’à la fin du mois. Nos paysagistes partenaires interviennent dans un rayon de quarante kilomètres autour de chaque magasin.</p>',
    created_at: at(-6, '11:00'),
    documentIds: pictures(['massif'], at(-6, '11:00')),
    questions: [
      {
        title: 'Combien de passages la formule comprend-elle par an ?',
        answers: [{ title: 'Deux' }, { title: 'Quatre' }, { title: 'Douze' }],
        correct: 1,
        explanation: 'Un passage par saison, à la date que choisit le client.',
      },
      {
        title: 'Que devient la tonte ?',
        answers: [{ title: 'Elle reste sur place' }, { title: 'Elle est emportée et compostée' }],
        correct: 1,
        explanation: 'Elle revient en magasin sous forme de compost, au printemps.',
      },
      {
        title: 'Comment arrêter le contrat ?',
        answers: [{ title: 'À tout moment, sans frais' }, { title: 'Au bout d’un an' }],
        correct: 0,
        explanation: 'Un simple message suffit.',
      },
    ],
    opportunity: true,
    form: [
      input('text', 'Prénom'),
      input('text', 'Nom'),
      input('email', 'Adresse e-mail'),
      input('phone_number', 'Téléphone'),
      input('postal_code', 'Code postal'),
      input('select', 'Surface du jardin', { options: ['Moins de 200 m²', 'De 200 à 500 m²', 'Plus de 500 m²'] }),
      input('hidden', 'Origine', { value: 'Collaborateurs' }),
    ],
    rgpdConfig: { mention_coopt: consent },
    reward: 30,
    reward_by_opportunity: 50,
    reward_message: 'un bon d’achat de 40 €',
    rule: {
      description: scale([
        '%R% points pour un quiz sans faute.',
        '%RBY% points pour un proche intéressé.',
        'S’il signe : %RM%.',
      ]),
    },
  })
  // Sets target to 0 over the default of 1. The share_limit of 3 goes with the test on clicks in
  // the loop over shares, which has its own number, so the two must be changed together.
  const social = add({
    type: 'social',
    title: 'Trois couleurs, et le salon change',
    text: '<p>Notre guide des couleurs est en ligne. Partagez-le : ce sont vos mots que vos amis lisent en premier.</p>',
    created_at: at(-3, '14:00'),
    target: 0,
    linkId: linkTo('couleurs'),
    pushed: true,
    networkNames: ['facebook', 'linkedin', 'twitter'],
    catchy_social_text: 'Associer trois couleurs sans se tromper : la méthode de mes collègues.',
    reward: 20,
    share_limit: 3,
    challengeLimit: 10,
    rule: { description: scale(['%R% points dès que trois personnes ont suivi votre lien.']) },
  })
  // The reward of 15 is repeated as a plain number where the colleagues' answers are submitted.
  // Change both, or the booked points will differ from those announced.
  const survey = add({
    type: 'survey',
    title: 'À quoi ressemblera notre salle de pause ?',
    text: '<p>Sept magasins, sept salles de pause, et des travaux en janvier. <b>Dites-nous ce qui compte.</b></p>',
    created_at: at(-1, '09:30'),
    imageId: pictures(['cafe'], at(-1, '09:30'))[0],
    documentIds: pictures(['cafe'], at(-1, '09:30')),
    pushed: true,
    questions: surveyQuestions,
    anonymous: true,
    allow_to_edit_answers: true,
    live_feedback: true,
    reward: 15,
    rule: { description: scale(['%R% points pour vos réponses, même anonymes.']) },
  })
  // Also of type survey, but marked as an event, with a duration on each question. For the range
  // question, answers is written after the spread so that it replaces the empty list from
  // question. No submissions are added for it below, only likes.
  const meeting = add({
    type: 'survey',
    title: 'Convention de printemps : votez en direct',
    text: '<p>Pendant la convention, les questions s’affichent sur votre téléphone. Le code est projeté dans la salle.</p>',
    created_at: minutesAgo(200),
    is_event: true,
    participation_code: 271828,
    questions: [
      question('radio', 'Quel rayon a le plus changé cette année ?', ['Jardin', 'Décoration', 'Atelier'], {
        duration: 30,
      }),
      question('text', 'Un mot pour décrire votre équipe ?', [], { duration: 30 }),
      { ...question('range', 'Votre énergie ce matin ?'), answers: [{ title: '', min: 1, max: 10 }], duration: 20 },
      question('checkbox', 'De quoi parlons-nous cet après-midi ?', ['Horaires', 'Formation', 'Outils'], {
        duration: 30,
      }),
    ],
    reward: 5,
  })
  // A finished campaign: it began 60 days ago, and its own endDate and status replace the
  // defaults. The result isn't kept, so no later step adds anything to it.
  add({
    type: 'survey',
    title: 'Le menu de la fête de l’été',
    text: '<p>Merci à toutes et tous : ce sera un buffet.</p>',
    created_at: at(-60, '10:00'),
    endDate: at(-40, '18:00'),
    status: 3,
    live_feedback: true,
    questions: [question('radio', 'Que préférez-vous ?', ['Un buffet', 'Un barbecue', 'Des crêpes'])],
    reward: 0,
  })
  // A campaign still to come: created two days ago, but starting in nine, so startDate must be
  // given instead of falling back to created_at. The default end in 45 days still applies.
  add({
    type: 'social',
    title: 'Les coulisses de la pépinière',
    text: '<p>Un film de trois minutes, à partager dès sa sortie.</p>',
    created_at: at(-2, '16:00'),
    startDate: at(9, '09:00'),
    status: 1,
    networkNames: ['facebook', 'linkedin'],
    linkId: linkTo('charte'),
    reward: 20,
    share_limit: 3,
  })

  // Contributions of colleagues. The demo accounts haven't taken part yet.
  const accounts = new Set(['employee', 'manager', 'admin'].map((name) => person(name).id))
  // The pool for all random participants. Named people, such as those who recommend a candidate,
  // are looked up directly and don't pass through this filter, so one of them may be drawn as
  // well.
  const colleagues = people.all.filter(
    ({ id, enabled, roles }) =>
      enabled && id <= countRegulars() && !accounts.has(id) && roles.includes('ROLE_INTERNAL'),
  )
  // The collection is reached by its name, so the shape of its rows is declared here. Both submit
  // and the loop over shares write to it.
  const rewards = store.collection<Entity & { userId: number; reward: number; created_at: string; campaignId: number }>(
    'rewards',
  )
  // Records one participation and books its points. The members come last in the spread, so they
  // can replace the kind, which is "survey" unless they name another. The reward is passed by the
  // caller and isn't read from the campaign.
  const submit = (campaign: StoredCampaign, personId: number, members: object, reward: number, created_at: string) => {
    const common = { campaignId: campaign.id, personId, created_at, status: 1, reward }
    campaigns.submits.insert({ kind: 'survey', ...common, ...members })
    // With a reward of 0, as for the lead and the three candidates from the list, the submission
    // is stored but no points are booked.
    if (reward) rewards.insert({ userId: personId, reward, created_at, campaignId: campaign.id })
  }

  // The shape of an answer depends on the type of question: a position for radio, a number for
  // range, and an object keyed by position for checkbox and division.
  const chooseAnswer = ({ type, answers = [], points = 0 }: CampaignQuestion): CampaignQuestion['answer'] => {
    const positions = answers.map((_answer, position) => position)
    // The two extra zeros favour the first answer. With three answers the pool is 0, 0, 0, 1, 2,
    // so the first is drawn three times out of five on average.
    if (type?.type === 'radio') return chance.pick([0, 0, ...positions])
    // below(6) gives 0 to 5, so the marks run from 2 to 7, inside the question's range of 1 to 10.
    if (type?.type === 'range') return 2 + chance.below(6)
    // Ticks one or two of the first three answers, for example { 0: true, 2: true }. The fourth,
    // "Autre chose", is never drawn, and at least one tick is certain because the question is
    // required.
    if (type?.type === 'checkbox')
      return Object.fromEntries(chance.some(positions.slice(0, 3), 1 + chance.below(2)).map((place) => [place, true]))
    // Texts and files stay unanswered, including the conditional question.
    if (type?.type !== 'division') return undefined
    // The + 1 lets the first share reach the full total. With 10 points, a draw of 7 gives 7, 3
    // and 0, so the shares add up to exactly the points available.
    const first = chance.below(points + 1)
    return { 0: first, 1: points - first, 2: 0 } as ByPosition<number>
  }
  for (const { id } of chance.some(colleagues, 24)) {
    // Each question is copied before it gets an answer, so the shared surveyQuestions stay
    // unanswered for the next colleague.
    const answers = surveyQuestions.map((one) => ({ ...one, answer: chooseAnswer(one) }))
    submit(survey, id, { answers, isAnonymous: chance.next() < 0.3 }, 15, minutesAgo(20 + chance.below(200)))
  }
  // A fresh draw, so someone who answered the survey can appear here too. The dates fall one to
  // four days back, after the quiz was created six days ago.
  for (const { id } of chance.some(colleagues, 9))
    submit(quiz, id, { kind: 'quiz', correct: true, isSettled: true }, 30, at(-1 - chance.below(4), '12:30'))
  // Pairs each label with the value at the same position. The address must stay third, because the
  // lead takes its emails from friend[2].
  const friend = ['Prénom', 'Nom', 'Adresse e-mail'].map((label, index) => ({
    label,
    value: ['Odile', 'Fabre', 'odile.fabre@exemple.test'][index],
  }))
  submit(quiz, person('Mehdi Haddad').id, { kind: 'lead', form: friend, emails: [friend[2].value] }, 0, at(-2, '17:10'))
  // This application comes directly from a colleague and earns the campaign's 100 points. Its
  // attachment has the same owner and time as the submission.
  submit(
    recruiting,
    person('Anaïs Morvan').id,
    {
      kind: 'application',
      application: {
        first_name: 'Gwenaël',
        last_name: 'Tanguy',
        email: 'gwenael.tanguy@exemple.test',
        phone: '0612345678',
        image: null,
        relation: 'work',
        zone: 'Nantes',
        linkedin: null,
        informations: 'Huit ans dans une pépinière voisine, très apprécié de ses clients.',
      },
      attachmentIds: attach(['guide-compost.docx'], {
        personId: person('Anaïs Morvan').id,
        created_at: at(-5, '15:00'),
      }),
    },
    100,
    at(-5, '15:00'),
  )

  // One candidate came through a colleague's link, and one hasn't given their consent yet.
  const candidates = [
    ['Ludivine', 'Cartier', 'Sophie Delmas', { isFromSocial: true }, at(-3, '19:40')],
    ['Youssef', 'Bennani', 'Mathilde Schneider', { isFromSocial: true, rating: 3 }, at(-2, '08:15')],
    ['Armelle', 'Le Bihan', 'David Klein', { isAwaited: true }, at(-1, '16:05')],
  ] as const
  for (const [first_name, last_name, referrer, members, created_at] of candidates) {
    // Makes one name for both the address and the profile: "Armelle" and "Le Bihan" become
    // "armelle.lebihan". The pattern is global so that each space goes, not just the first.
    const name = `${first_name}.${last_name}`.toLowerCase().replace(/ /g, '')
    const application = {
      first_name,
      last_name,
      email: `${name}@exemple.test`,
      phone: '0698765432',
      relation: 'other' as const,
      image: null,
      informations: null,
      zone: 'Pays de la Loire',
      linkedin: `www.linkedin.com/in/${name}`,
      custom_inputs: {
        0: { label: 'Disponible à partir du', value: '1er février' },
        1: { label: 'Permis', value: 'B' },
      },
    }
    // The members add what sets each candidate apart, such as isFromSocial or isAwaited.
    submit(recruiting, person(referrer).id, { kind: 'application', application, ...members }, 0, created_at)
  }

  const networks: NetworkName[] = ['facebook', 'linkedin', 'twitter', 'autre']
  for (const [campaign, sharers] of [
    [social, 12],
    [recruiting, 4],
  ] as const)
    for (const { id: personId } of chance.some(colleagues, sharers)) {
      // Two different networks out of four, each with 1 to 20 clicks.
      const clicks = Object.fromEntries(chance.some(networks, 2).map((name) => [name, 1 + chance.below(20)]))
      const created_at = at(-2, '18:30')
      // The id joins campaign and person, so there can be one share for each pair. That holds here
      // because chance.some never returns the same colleague twice. Recruiting shares always count
      // as rewarded; a social one needs a single network with at least 3 clicks, so 1 and 3 pass
      // but 2 and 2 don't.
      const share = campaigns.shares.insert({
        id: `${campaign.id}/${personId}`,
        campaignId: campaign.id,
        personId,
        created_at,
        clicks,
        isRewarded: campaign === recruiting || Object.values(clicks).some((count) => count > 2),
      })
      // The amount is worked out from the stored share, so isRewarded has to be set before this
      // call.
      const reward = campaigns.rewardOf(share, campaign)
      if (reward) rewards.insert({ userId: personId, reward, created_at, campaignId: campaign.id })
    }

  // below(14) gives 0 to 13 likes, so a campaign may have none. Several campaigns have the same
  // type, so kind alone doesn't identify one; subjectId does.
  for (const { id: subjectId, type: kind } of [mails, recruiting, quiz, social, survey, meeting])
    for (const { id: personId } of chance.some(colleagues, chance.below(14)))
      discussions.likes.insert({ kind, subjectId, personId, created_at: at(-2, '18:30') })
  // Campaign, author, text, and how many minutes ago it was written.
  const remarks: [StoredCampaign, string, string, number][] = [
    [survey, 'Louise Renaud', 'Des plantes, évidemment ! On vend les plus belles de la ville.', 180],
    [survey, 'David Klein', 'Et une prise près de la fenêtre, merci.', 95],
    [social, 'Chloé Barbier', 'Déjà partagé : mes cousines ont repeint leur entrée.', 140],
  ]
  // blankComment supplies the remaining members and must come first, or it would overwrite the
  // ones set here.
  for (const [{ id: subjectId, type: kind }, name, text, minutes] of remarks)
    discussions.comments.insert({
      ...blankComment,
      kind,
      subjectId,
      personId: person(name).id,
      content: `<p>${text}</p>`,
      created_at: minutesAgo(minutes),
      updated_at: minutesAgo(minutes),
      attachmentIds: [],
      reports: [],
    })
  // The address itself serves as the id.
  campaigns.refusals.insert({ id: 'sans.publicite@exemple.test' })

  // A single row with a fixed text id, holding the general rules as HTML.
  store.collection<{ id: string; description: string }>('rules').insert({
    id: 'general',
    description:
      '<p>Vos points s’échangent toute l’année.</p><ul><li><b>200 points</b> : un café avec l’équipe, offert.</li><li><b>500 points</b> : un bon d’achat de 20 €.</li><li><b>1 000 points</b> : une matinée dans le métier d’un collègue.</li></ul><p>Écrivez à recompenses@orival.test pour en profiter.</p>',
  })
})
