/*
 * Writes posts in unusual states, with their files, links and comments. `moments` is a function
 * because its dates depend on the calendar of the demo. The fill adds each post first, as its
 * files and comments need the id, and then updates it with the rest. After the loop, it picks two
 * of the stored posts for a comment under review and a report, and sets how far the demo accounts
 * have read. It runs at 32, when the people, workspaces and link previews exist.
 */
import type { Post } from '../records/posts'
import { blankComment } from '../records/discussions'
import { type Demo, defineDemo } from './fill'
import { type DemoWorkspace, demoWorkspaces } from './workspaces'
import { toHtml } from './writing'

/**
 * One post and what happens to it. Only the workspace, author, date and words are given when the
 * post is added; the other fields are applied afterwards.
 */
interface Moment {
  /**
   * A key of `demoWorkspaces`, which gives the id.
   */
  workspace: DemoWorkspace
  /**
   * Anything that `person` can look up; an unknown name stops the fill with an error.
   */
  author: string
  /**
   * The date of creation, from which the dates of the comments are counted.
   */
  at: string
  /**
   * Not HTML yet: `toHtml` converts it, here and for the comments.
   */
  words: string
  files?: string[]
  /**
   * The slug of a page in links.ts.
   */
  link?: string
  /**
   * Fields of the post that put it into its special state. A scheduled post has the same date
   * here, in `postdated_at`, as in `at`.
   */
  changes?: Partial<Post>
  /**
   * The oldest first, as their dates follow from their order.
   */
  comments?: [author: string, words: string][]
}

/** Posts in special states: under review, scheduled, expired, suggested, or asking for feedback. */
const moments = ({ at, minutesAgo, workday }: Demo): Moment[] => [
  {
    workspace: 'jobs',
    author: 'julie.fontaine@orival.test',
    at: at(-30, '09:40'),
    words:
      '**Stages d’été : les candidatures sont ouvertes**\nSix semaines en magasin, avec un tuteur ou une tutrice dès le premier jour.',
    files: ['equipe'],
    changes: { outdated_at: at(-6, '18:00') },
  },
  {
    workspace: 'life',
    author: 'louise.renaud@orival.test',
    at: at(-2, '10:15'),
    words:
      'Le sondage du café est clos : le torréfacteur du quartier l’emporte avec 31 voix sur 40. Merci à tous les goûteurs !',
    files: ['cafe'],
    changes: { locked: true },
    comments: [['mehdi.haddad@orival.test', 'La démocratie a bon goût.']],
  },
  {
    workspace: 'garden',
    author: 'employee@demo.test',
    at: at(-1, '10:30'),
    words:
      'Trois semaines d’essai pour le nouveau terreau sans tourbe : reprise aussi bonne, un peu plus d’arrosage au début. Je le conseille sans hésiter pour les bacs.',
    files: ['plantes', 'serre'],
    comments: [
      ['pauline.soulie@orival.test', 'Même constat à Toulouse, surtout avec les aromatiques.'],
      ['external@demo.test', 'Mes clients me le demandent déjà. Vous le vendez en grand sac ?'],
      ['employee@demo.test', 'Oui, en 70 litres, à partir de lundi.'],
    ],
  },
  {
    workspace: 'training',
    author: 'maud.perrin@orival.test',
    at: at(-1, '17:10'),
    words:
      'Une minute pour votre dos : la vidéo des bons gestes est à revoir avant la réception des sapins et des gros pots.',
    files: ['video'],
  },
  {
    workspace: 'decor',
    author: 'fatou.diallo@orival.test',
    at: minutesAgo(290),
    words:
      'J’ai suivi cette astuce pour associer trois couleurs sans se tromper. Essayée ce matin sur la table témoin : les clients s’arrêtent.',
    link: 'couleurs',
    comments: [['aicha.traore@orival.test', 'La règle des 60, 30, 10 ! Elle marche à tous les coups.']],
  },
  {
    workspace: 'news',
    author: 'manager@demo.test',
    at: minutesAgo(170),
    words:
      '**Rencontre des équipes : réservez votre après-midi**\nAu programme : les projets de l’année, les prix des plus belles vitrines et un grand buffet. Dites-nous si vous venez, et ce que vous pensez du programme.',
    files: ['equipe', 'reunion'],
    changes: {
      important: true,
      event: {
        title: 'Rencontre des équipes',
        dateStart: workday(12, '14:00'),
        dateEnd: workday(12, '18:00'),
        organizer: 'manager@demo.test',
        comment: 'Navettes au départ de chaque magasin.',
      },
      has_feedback: true,
      has_feedback_action: true,
      feedback_action_text: 'Je serai là',
      has_feedback_rating: true,
      feedback_reaction_text: 'Que pensez-vous du programme ?',
    },
    comments: [['yann.legoff@orival.test', 'Nantes vient au complet. Qui fait le trajet en covoiturage ?']],
  },
  {
    workspace: 'voice',
    author: 'employee@demo.test',
    at: minutesAgo(240),
    words:
      'Et si chaque magasin avait sa grainothèque ? On prend des graines, on en rapporte à la fin de l’été. J’ai déjà trois bocaux et un vieux meuble à tiroirs.',
    files: ['semis'],
    changes: { waiting_for_review: true },
  },
  {
    workspace: 'voice',
    author: 'lucas.delattre@orival.test',
    at: at(-1, '15:20'),
    words:
      'Une sonnette au quai de livraison, reliée à la caisse. Fini, les chauffeurs qui klaxonnent et les clients qui sursautent.',
    changes: { waiting_for_review: true },
  },
  {
    workspace: 'voice',
    author: 'sarah.cohen@orival.test',
    at: at(-2, '14:50'),
    words:
      'Les tickets de caisse, on les imprime encore par défaut. Demandons d’abord : neuf clients sur dix n’en veulent pas.',
    changes: { waiting_for_review: true },
  },
  {
    workspace: 'news',
    author: 'manager@demo.test',
    at: at(2, '09:00'),
    words:
      '**Le prix de la plus belle vitrine**\nLe jury a fait son choix parmi cinquante-deux vitrines. Rendez-vous ici pour découvrir les trois gagnantes.',
    files: ['vitrine'],
    changes: { postdated_at: at(2, '09:00'), push_at_publish: true, announced: false },
  },
  {
    workspace: 'garden',
    author: 'employee@demo.test',
    at: at(3, '08:30'),
    words:
      'Liste des variétés anciennes disponibles cette saison, avec les conseils de semis. Imprimez-la pour le comptoir !',
    files: ['potager'],
    changes: { postdated_at: at(3, '08:30'), announced: false },
  },
  {
    workspace: 'news',
    author: 'chloe.barbier@orival.test',
    at: at(-1, '11:20'),
    words:
      'Une cliente de Nantes a redécoré l’accueil d’une école avec nos invendus. Son message de remerciement mérite d’être lu par tout le monde.',
    files: ['salon'],
    changes: { suggest: true, suggested: true },
  },
  {
    workspace: 'decor',
    author: 'admin@demo.test',
    at: at(-3, '09:20'),
    words: 'Le guide des tableaux partagés est en ligne : de quoi préparer vos vitrines à plusieurs, sans rien perdre.',
    changes: { suggest: true, suggested: true, expired_at: at(12, '18:00') },
  },
  {
    workspace: 'garden',
    author: 'admin@demo.test',
    at: at(-21, '14:10'),
    words: 'Les fiches d’arrosage se lisent maintenant hors connexion, même au fond de la serre.',
    changes: { suggested: true, updated_at: at(-20, '08:45') },
  },
  {
    workspace: 'training',
    author: 'admin@demo.test',
    at: at(-11, '16:00'),
    words: 'Un atelier d’une heure pour apprendre à classer ses documents, chaque premier mardi du mois.',
    changes: { suggest: true, suggested: true, deleted_at: at(-10, '09:30') },
  },
]

export default defineDemo(32, (server, demo) => {
  const { posts, workspaces, links, discussions } = server
  // Stores a comment on a post and returns it. `changes` is spread last, so it can replace any
  // field set here, such as those that come from `blankComment`.
  const comment = (subjectId: number, writer: string, words: string, date: string, changes = {}) =>
    discussions.comments.insert({
      ...blankComment,
      kind: 'post',
      subjectId,
      personId: demo.person(writer).id,
      content: toHtml(words),
      created_at: date,
      updated_at: date,
      attachmentIds: [],
      reports: [],
      ...changes,
    })

  for (const { workspace, author, at, words, files = [], link, changes, comments = [] } of moments(demo)) {
    const userId = demo.person(author).id
    // This has to come before the files, which are attached under the id of the new post.
    const post = posts.add({ workspaceId: demoWorkspaces[workspace], userId, created_at: at, content: toHtml(words) })
    const attachmentIds = demo.attach(files, { postId: post.id, personId: userId, created_at: at })
    // For 'couleurs', this finds the preview whose address ends in `/demo/couleurs`. A moment
    // without a link, or with a slug that nobody has stored, gets null.
    const linkId = links.all.find(({ url }) => Boolean(link) && url.endsWith(`/demo/${link}`))?.id ?? null
    // `changes` comes last and wins over the files and the link.
    posts.all.update(post.id, { attachmentIds, linkId, ...changes })
    // The comments follow at intervals of 25 minutes. The garden post of 10:30 gets its three at
    // 10:55, 11:20 and 11:45.
    comments.forEach(([writer, answer], index) => {
      const { created_at } = comment(post.id, writer, answer, demo.later(at, (index + 1) * 25))
      // Each comment moves the date of the post, so the last one decides: 11:45 in that example.
      // This would also replace an `updated_at` from `changes`, so a moment shouldn't have both
      // that and comments.
      posts.all.update(post.id, { updated_at: created_at })
    })
  }

  // A comment that waits for review because of a forbidden word.
  const busy = posts.all.find(
    ({ workspaceId, attachmentIds }) => workspaceId === demoWorkspaces.news && attachmentIds.length > 0,
  )
  // The search depends on what is stored, so nothing happens if no post in the news has a file.
  if (busy) {
    const words = 'Encore une annonce, et toujours pas de chaises en salle de pause…'
    // The writer is given by full name here, which `person` tries after the demo accounts. The
    // last argument puts the comment under review.
    comment(busy.id, 'Enzo Martinelli', words, demo.minutesAgo(240), { waiting_for_review: true })
  }

  // A post that somebody has reported: only its managers see that.
  const reported = posts.all.find(({ workspaceId, locked }) => workspaceId === demoWorkspaces.life && locked)
  // A locked post in this workspace is enough to be chosen; the closed poll above is one, through
  // its `changes`. Without any, the report is left out.
  if (reported) posts.all.update(reported.id, { reports: [{ id: 1, personId: demo.person('Enzo Martinelli').id }] })

  // The demo accounts were last here two days ago, so some posts are new to them.
  for (const name of ['employee', 'manager', 'admin', 'external']) {
    // This goes through all workspaces for each of the four accounts, so a workspace needs no
    // mention here to get its date.
    for (const workspace of workspaces.all.all()) {
      // The limit lies between posts of the same day: the garden post of 10:30 and its comments
      // come before 12:00, while the training post of 17:10 comes after it. Moving those dates
      // changes what counts as new.
      workspaces.setRule(workspace, demo.person(name), { read_until: demo.at(-1, '12:00') })
    }
  }
})
