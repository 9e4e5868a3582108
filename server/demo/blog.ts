/*
 * Fills the blog with categories and articles, then with the traces of an audience: readings,
 * likes and comments. The plan in `issues` says who publishes what and when, while the words come
 * from the magazine texts, which are joined to it by name. Categories go in first because articles
 * need their ids, and each article goes in before its readers because they refer to it. People and
 * uploaded files must already exist, as authors and pictures are looked up among them. A post that
 * links to one of the articles closes the work.
 */
import { extname } from 'node:path'
import type { Article } from '../records/blog'
import { Chance } from './chance'
import { type Demo, defineDemo } from './fill'
import { readMagazine, toArticle, toSlug } from './magazine'
import { headOffice } from './organisation'
import { countRegulars } from './people'
import { blankComment } from '../records/discussions'
import { demoWorkspaces } from './workspaces'
import { toHtml } from './writing'

/**
 * Issues refer to a category by its French name, at either level. These names must therefore be
 * unique across the whole tree, or the later one would replace the earlier one in `categoryIds`.
 */
const categories: [french: string, english: string, color: string, children: [string, string][]][] = [
  [
    ...(['Au jardin', 'In the garden', '#30D38F'] as const),
    [
      ['Potager', 'Kitchen garden'],
      ['Plantes', 'Plants'],
    ],
  ],
  [
    ...(['Chez soi', 'At home', '#FE6D03'] as const),
    [
      ['Décoration', 'Decoration'],
      ['Travaux', 'Renovation'],
    ],
  ],
  [
    ...(['La vie d’Orival', 'Life at Orival', '#4930FF'] as const),
    [
      ['Rencontres', 'People'],
      ['Planète', 'Planet'],
    ],
  ],
]

interface Issue {
  /** The name of its text in texts/magazine.txt. */
  name: string
  /**
   * The French name of a category or subcategory from the list above.
   */
  category: string
  /**
   * A full name or the name of a demo account such as "manager", as `demo.person` resolves both.
   */
  author: string
  /**
   * Publication date, from which the dates of attachments, readings, likes and comments are
   * derived.
   */
  at: string
  cover: string
  minutes: number
  /**
   * Fields that replace the defaults of the article. They are applied last, so they win over
   * everything computed before them.
   */
  changes?: Partial<Article>
  /**
   * A gallery shows all of these files. Other types use just the first one as their attachment.
   * Names without an extension mean ".webp" pictures.
   */
  media?: string[]
  document?: string
  comments?: [author: string, words: string][]
}

/**
 * Runs from the oldest issue to the one planned six days ahead. This is a function because the
 * dates are counted from the present. An issue that isn't out yet needs a matching `status` and
 * `published_at: null` in its changes, since the defaults describe a published article.
 */
const issues = ({ at, minutesAgo }: Demo): Issue[] => [
  {
    name: 'velo',
    category: 'Planète',
    author: 'Paul Guérin',
    at: at(-64, '09:00'),
    cover: 'velo-2',
    minutes: 2,
    changes: { unitIds: [headOffice.id] },
  },
  {
    name: 'interieur',
    category: 'Plantes',
    author: 'Pauline Soulié',
    at: at(-57, '10:00'),
    cover: 'plantes-3',
    minutes: 3,
    comments: [['Louise Renaud', 'Mon pothos fait exactement ça. Je le croyais vexé.']],
  },
  {
    name: 'lumiere',
    category: 'Décoration',
    author: 'Samuel Etcheverry',
    at: at(-49, '09:30'),
    cover: 'lampes-1',
    minutes: 2,
  },
  {
    name: 'soleil',
    category: 'Planète',
    author: 'Bérénice Lafargue',
    at: at(-41, '11:00'),
    cover: 'panneaux-1',
    minutes: 3,
    changes: { isPublic: true, show_navigation: true },
    comments: [['Rachid Amrani', 'Toulouse note : l’écran d’abord.']],
  },
  {
    name: 'atelier',
    category: 'Rencontres',
    author: 'Émilie Vandamme',
    at: at(-33, '14:00'),
    cover: 'atelier-1',
    minutes: 3,
    comments: [
      ['Erwan Kervella', 'Rennes commence le mois prochain. Le carnet d’erreurs nous intéresse beaucoup !'],
      ['Émilie Vandamme', 'Il part au courrier demain, avec les miettes.'],
    ],
  },
  {
    name: 'compost',
    category: 'Potager',
    author: 'Adrien Castéra',
    at: at(-27, '09:15'),
    cover: 'compost-1',
    minutes: 3,
    changes: { isPublic: true, show_navigation: true },
  },
  {
    name: 'ecoute',
    category: 'Plantes',
    author: 'Jonas Weber',
    at: at(-22, '08:00'),
    cover: 'serre-3',
    minutes: 1,
    media: ['averse.wav'],
    changes: { type: 'podcast' },
    comments: [['Clara Muller', 'Le merle du parking, c’est le chef.']],
  },
  {
    name: 'gestes',
    category: 'La vie d’Orival',
    author: 'Maud Perrin',
    at: at(-18, '10:45'),
    cover: 'gestes-1',
    minutes: 1,
    media: ['gestes.mp4'],
    changes: { type: 'video' },
  },
  {
    name: 'vitrines',
    category: 'Décoration',
    author: 'Inès Carvalho',
    at: at(-13, '16:00'),
    cover: 'vitrine-1',
    minutes: 1,
    changes: { type: 'gallery' },
    media: ['vitrine-2', 'vitrine-3', 'lampes-2', 'bougies-1', 'boutique-3', 'balcon-1', 'fleurs-2'],
    comments: [
      ['Fatou Diallo', 'Lille n’a dormi que d’un œil, mais quelle fierté.'],
      ['Aïcha Traoré', 'Les cactus de Marseille vous remercient.'],
    ],
  },
  {
    name: 'pluie',
    category: 'Travaux',
    author: 'Vincent Garnier',
    at: at(-9, '09:00'),
    cover: 'pluie-1',
    minutes: 4,
    document: 'rapport.pdf',
    changes: { isPublic: true, show_navigation: false },
  },
  {
    name: 'couleurs',
    category: 'Décoration',
    author: 'manager',
    at: at(-6, '11:30'),
    cover: 'peinture-1',
    minutes: 3,
    comments: [['Vincent Garnier', 'Le carton peint, je le conseille dix fois par semaine.']],
  },
  {
    name: 'serre',
    category: 'Rencontres',
    author: 'Louise Renaud',
    at: at(-3, '08:45'),
    cover: 'serre-1',
    minutes: 3,
    comments: [
      ['Yann Le Goff', 'Onze kilomètres… Nous te devons des semelles, Camille.'],
      ['employee', 'Je prends aussi un deuxième ficus.'],
    ],
  },
  {
    name: 'potager',
    category: 'Potager',
    author: 'Anaïs Morvan',
    at: at(-1, '09:00'),
    cover: 'potager-1',
    minutes: 4,
    changes: { isFrontPage: true, isPublic: true, show_navigation: true },
    comments: [
      ['Mehdi Haddad', 'Trois courgettes chez nous. Les voisins ne répondent plus.'],
      ['Anaïs Morvan', 'Je vous avais prévenus !'],
    ],
  },
  {
    name: 'hiver',
    category: 'Au jardin',
    author: 'admin',
    at: minutesAgo(200),
    cover: 'arbres-2',
    minutes: 1,
    changes: { status: 'draft', published_at: null },
  },
  {
    name: 'semis',
    category: 'Potager',
    author: 'Anaïs Morvan',
    at: at(6, '09:00'),
    cover: 'semis-1',
    minutes: 2,
    changes: { status: 'postdated', published_at: null, programmed_at: at(6, '09:00') },
  },
]

export default defineDemo(34, (server, demo) => {
  const { blog, files, discussions, people, posts } = server

  const categoryIds = new Map<string, number>()
  // Returns the new id so that children can name their parent, and remembers it by French name for
  // the articles.
  function addCategory([fr, en]: [string, string], color: string, position: number, parentId: number | null = null) {
    const { id } = blog.categories.insert({ name: { fr, en }, parentId, color, position, unitIds: [] })
    categoryIds.set(fr, id)
    return id
  }
  categories.forEach(([french, english, color, children], position) => {
    // The parent has to be stored first, because its children need its id. They also take its
    // colour, and their positions start again from 0.
    const parentId = addCategory([french, english], color, position)
    children.forEach((names, index) => addCategory(names, color, index, parentId))
  })

  const texts = readMagazine()
  const chance = new Chance(31)
  // Only these people read and like articles. Comments are by the authors named in the plan
  // instead.
  const regulars = people.all.filter(({ id, enabled }) => enabled && id <= countRegulars())

  for (const { name, category, author, at, cover, minutes, changes, media = [], document, comments = [] } of issues(
    demo,
  )) {
    const { id: personId } = demo.person(author)
    const attach = (file: string, title = file) => {
      // A name with an extension is taken as it is, any other is a picture: "velo-2" becomes
      // "velo-2.webp". The upload must exist. Each call makes a new attachment that belongs to the
      // author, even for a file used before.
      const upload = files.uploads.get(/\.\w+$/.test(file) ? file : `${file}.webp`)!
      return files.attach(upload, { personId, created_at: at, name: title, custom_name: title }).id
    }
    // Read before the article is built, since the type decides where the media go.
    const type = changes?.type ?? 'article'
    const { title } = texts.find((text) => text.name === name)!
    // Sound and film files are shown under the title of the article plus their extension, so
    // "averse.wav" gets the title followed by ".wav". Pictures keep their own name.
    const mediaIds = media.map((file) => attach(file, extname(file) ? title + extname(file) : file))
    const thumbnailId = attach(cover)
    const article = blog.articles.insert({
      type,
      status: 'publish',
      published_at: at,
      programmed_at: null,
      isFrontPage: false,
      isPublic: false,
      show_navigation: true,
      unitIds: [],
      userId: personId,
      categoryId: categoryIds.get(category)!,
      attachmentId: type === 'gallery' ? null : (mediaIds[0] ?? null),
      galleryIds: type === 'gallery' ? mediaIds : [],
      contents: texts
        .filter((text) => text.name === name)
        .map(({ locale, title, blocks }) => {
          // Collects the pictures inside the text. `toArticle` asks `toAddress` for the address of
          // each subject, which attaches the second picture of that subject and notes its id here:
          // "serre" leads to "serre-2.webp".
          const attachmentIds: number[] = []
          const toAddress = (subject: string) => {
            const id = attach(`${subject}-2`)
            attachmentIds.push(id)
            return `/api/download/blog-article/attachments/${id}?isFull=true`
          }
          // One entry per language. The cover is shared by all of them, but pictures in the text
          // and the PDF are attached anew for each.
          return {
            locale,
            title,
            slug: toSlug(title),
            excerpt: null,
            timeToRead: minutes,
            thumbnailId,
            content: toArticle(blocks, toAddress),
            backgroundId: null,
            attachmentIds,
            pdfIds: document ? [attach(document, 'Fiche pratique.pdf')] : [],
          }
        }),
      ...changes,
    })
    // Drafts and postdated articles have no audience yet.
    if (article.status !== 'publish') continue

    // The filter comes before the draw, so an article that is limited to some units, such as
    // "velo", is read only by people who have access to it.
    const readers = chance.some(
      regulars.filter((person) => blog.mayRead(article, person)),
      12 + chance.below(24),
    )
    // The first reading comes 20 minutes after publication and the next ones 11 minutes apart: 20,
    // 31, 42.
    const date = (index: number) => demo.later(at, 20 + index * 11)
    readers.forEach(({ id }, index) => blog.readings.insert({ articleId: article.id, personId: id, at: date(index) }))
    // Visitors without an account can only see public articles. Their readings carry no person.
    const visitors = article.isPublic ? 20 + chance.below(40) : 0
    for (let index = 0; index < visitors; index++)
      blog.readings.insert({ articleId: article.id, personId: null, at: date(index) })
    // Likes are drawn from the readers, so nobody likes an article without having a reading of it.
    // An author who is drawn is passed over, which leaves one like fewer.
    for (const { id } of chance.some(readers, 3 + chance.below(12)))
      if (id !== personId)
        discussions.likes.insert({ kind: 'blog_article', subjectId: article.id, personId: id, created_at: date(0) })
    comments.forEach(([writer, words], index) => {
      // Comments follow in the order of the plan, at 45, 95 and 145 minutes, so that a reply comes
      // after the words it answers.
      const created_at = demo.later(at, 45 + index * 50)
      discussions.comments.insert({
        ...blankComment,
        kind: 'blog_article',
        subjectId: article.id,
        personId: demo.person(writer).id,
        content: toHtml(words),
        created_at,
        updated_at: created_at,
        attachmentIds: [],
        reports: [],
      })
    })
  }

  // A post of the decoration workspace links to the article on colours.
  const announced = blog.articles.find(({ contents }) => contents[0].title.startsWith('Trois couleurs'))!
  // Dated the morning after the "couleurs" issue came out, so the two dates have to move together.
  // The article is found by the start of its first title, and a change of that title in the
  // magazine would break the lookup.
  posts.add({
    workspaceId: demoWorkspaces.decor,
    userId: demo.person('Chloé Barbier').id,
    created_at: demo.at(-5, '09:10'),
    content: toHtml(
      'Ma règle pour les tables témoins, avec les erreurs que j’ai faites avant vous. À lire dans le blog !',
    ),
    attached: { blog_article: announced.id },
  })
})
