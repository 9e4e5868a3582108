import { atWork, dateText, day, hour, minute } from '../dates'
import type { Post } from '../records/posts'
import { blankComment } from './responses'
import { fileGiver } from './files'
import { defineDemo } from './fill'
import { type DemoWorkspace, demoWorkspaces } from './workspaces'
import { toHtml } from './writing'

interface Moment {
  workspace: DemoWorkspace
  author: string
  /** Hours from now. */
  at: number
  words: string
  files?: string[]
  link?: string
  changes?: (date: (hours: number) => string, workday: (days: number, hours: number) => string) => Partial<Post>
  comments?: [author: string, words: string][]
}

/** Posts that show something of their own: under review, planned, past, suggested, asking for an answer. */
const moments: Moment[] = [
  {
    workspace: 'jobs',
    author: 'julie.fontaine@orival.test',
    at: -30 * 24,
    words:
      '**Stages d’été : les candidatures sont ouvertes**\nSix semaines en magasin, avec un tuteur ou une tutrice dès le premier jour.',
    files: ['equipe'],
    changes: (date) => ({ outdated_at: date(-6 * 24) }),
  },
  {
    workspace: 'life',
    author: 'louise.renaud@orival.test',
    at: -50,
    words:
      'Le sondage du café est clos : le torréfacteur du quartier l’emporte avec 31 voix sur 40. Merci à tous les goûteurs !',
    files: ['cafe'],
    changes: () => ({ locked: true }),
    comments: [['mehdi.haddad@orival.test', 'La démocratie a bon goût.']],
  },
  {
    workspace: 'garden',
    author: 'employee@demo.test',
    at: -27,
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
    at: -9,
    words:
      'Une minute pour votre dos : la vidéo des bons gestes est à revoir avant la réception des sapins et des gros pots.',
    files: ['video'],
  },
  {
    workspace: 'decor',
    author: 'fatou.diallo@orival.test',
    at: -6,
    words:
      'J’ai suivi cette astuce pour associer trois couleurs sans se tromper. Essayée ce matin sur la table témoin : les clients s’arrêtent.',
    link: 'couleurs',
    comments: [['aicha.traore@orival.test', 'La règle des 60, 30, 10 ! Elle marche à tous les coups.']],
  },
  {
    workspace: 'news',
    author: 'manager@demo.test',
    at: -3,
    words:
      '**Rencontre des équipes : réservez votre après-midi**\nAu programme : les projets de l’année, les prix des plus belles vitrines et un grand buffet. Dites-nous si vous venez, et ce que vous pensez du programme.',
    files: ['equipe', 'reunion'],
    changes: (_date, workday) => ({
      important: true,
      event: {
        title: 'Rencontre des équipes',
        dateStart: workday(12, 14),
        dateEnd: workday(12, 18),
        organizer: 'manager@demo.test',
        comment: 'Navettes au départ de chaque magasin.',
      },
      has_feedback: true,
      has_feedback_action: true,
      feedback_action_text: 'Je serai là',
      has_feedback_rating: true,
      feedback_reaction_text: 'Que pensez-vous du programme ?',
    }),
    comments: [['yann.legoff@orival.test', 'Nantes vient au complet. Qui fait le trajet en covoiturage ?']],
  },
  {
    workspace: 'voice',
    author: 'employee@demo.test',
    at: -5,
    words:
      'Et si chaque magasin avait sa grainothèque ? On prend des graines, on en rapporte à la fin de l’été. J’ai déjà trois bocaux et un vieux meuble à tiroirs.',
    files: ['semis'],
    changes: () => ({ waiting_for_review: true }),
  },
  {
    workspace: 'voice',
    author: 'lucas.delattre@orival.test',
    at: -20,
    words:
      'Une sonnette au quai de livraison, reliée à la caisse. Fini, les chauffeurs qui klaxonnent et les clients qui sursautent.',
    changes: () => ({ waiting_for_review: true }),
  },
  {
    workspace: 'voice',
    author: 'sarah.cohen@orival.test',
    at: -44,
    words:
      'Les tickets de caisse, on les imprime encore par défaut. Demandons d’abord : neuf clients sur dix n’en veulent pas.',
    changes: () => ({ waiting_for_review: true }),
  },
  {
    workspace: 'news',
    author: 'manager@demo.test',
    at: 44,
    words:
      '**Le prix de la plus belle vitrine**\nLe jury a fait son choix parmi cinquante-deux vitrines. Rendez-vous ici pour découvrir les trois gagnantes.',
    files: ['vitrine'],
    changes: (date) => ({ postdated_at: date(44), push_at_publish: true, announced: false }),
  },
  {
    workspace: 'garden',
    author: 'employee@demo.test',
    at: 70,
    words:
      'Liste des variétés anciennes disponibles cette saison, avec les conseils de semis. Imprimez-la pour le comptoir !',
    files: ['potager'],
    changes: (date) => ({ postdated_at: date(70), announced: false }),
  },
  {
    workspace: 'news',
    author: 'chloe.barbier@orival.test',
    at: -26,
    words:
      'Une cliente de Nantes a redécoré l’accueil d’une école avec nos invendus. Son message de remerciement mérite d’être lu par tout le monde.',
    files: ['salon'],
    changes: () => ({ suggest: true, suggested: true }),
  },
]

export default defineDemo(32, ({ posts, people, workspaces, files, links, discussions, clock }) => {
  const give = fileGiver(files)
  const idOf = (email: string) => people.byName(email)!.id
  const date = (hours: number) => dateText(new Date(clock() + hours * hour))
  const workday = (days: number, hours: number) => dateText(atWork(clock() + days * day, hours))

  for (const { workspace, author, at, words, changes, comments = [], ...more } of moments) {
    const created_at = date(at)
    const userId = idOf(author)
    const post = posts.add({ workspaceId: demoWorkspaces[workspace], userId, created_at, content: toHtml(words) })
    const attachmentIds = (more.files ?? []).flatMap((name) =>
      give(name, { postId: post.id, personId: userId, created_at }),
    )
    const linkId = links.all.find(({ url }) => Boolean(more.link) && url.endsWith(`/demo/${more.link}`))?.id ?? null
    posts.all.update(post.id, { attachmentIds, linkId, ...changes?.(date, workday) })
    comments.forEach(([writer, answer], index) => {
      const time = dateText(new Date(clock() + at * hour + (index + 1) * 25 * minute))
      const written = { created_at: time, updated_at: time, attachmentIds: [], reports: [] }
      const content = toHtml(answer)
      discussions.comments.insert({
        ...blankComment,
        ...written,
        kind: 'post',
        subjectId: post.id,
        personId: idOf(writer),
        content,
      })
      posts.all.update(post.id, { updated_at: time })
    })
  }

  // One comment that a word filter has held back.
  const busy = posts.all.find(
    ({ workspaceId, attachmentIds }) => workspaceId === demoWorkspaces.news && attachmentIds.length > 0,
  )
  if (busy) {
    const time = date(-4)
    const written = { created_at: time, updated_at: time, attachmentIds: [], reports: [], waiting_for_review: true }
    const content = toHtml('Encore une annonce, et toujours pas de chaises en salle de pause…')
    const personId = idOf('enzo.martinelli@orival.test')
    discussions.comments.insert({ ...blankComment, ...written, kind: 'post', subjectId: busy.id, personId, content })
  }

  // And a post that somebody has reported: its managers see it, everybody else reads on.
  const reported = posts.all.find(({ workspaceId, locked }) => workspaceId === demoWorkspaces.life && locked)
  if (reported) posts.all.update(reported.id, { reports: [{ id: 1, personId: idOf('enzo.martinelli@orival.test') }] })

  // The demo accounts were here yesterday: some posts are new to them.
  for (const email of ['employee@demo.test', 'manager@demo.test', 'admin@demo.test', 'external@demo.test']) {
    const person = people.byName(email)!
    for (const workspace of workspaces.all.all()) {
      workspaces.setRule(workspace, person, { read_until: dateText(new Date(clock() - 1.2 * day)) })
    }
  }
})
