/*
 * Builds the demo's shared document space out of one nested literal. The callback walks `folders`
 * from the top: `addFolder` stores a category, then calls itself for the subfolders and
 * `addBinder` for the binders, which stores an article followed by its resources. Parents come
 * before children because a child needs its parent's id. Unit ids travel down the same path as an
 * argument until a folder, binder or resource names its own. `toContent` turns the short notation
 * of a source into stored columns. A notice about one binder is added last, once that binder's ids
 * exist.
 */
import { extname } from 'node:path'
import type { Files } from '../records/files'
import type { StoredResource } from '../records/resources'
import { defineDemo } from './fill'
import { companySite } from './links'
import { headOffice, partners, shops } from './organisation'
import { type DemoWorkspace, demoWorkspaces } from './workspaces'

/** The name of a demo file, a web address, or the place in which the composer opens. */
type Source = string | { workspace: DemoWorkspace } | { category: number }
/**
 * `more` is spread last when the resource is stored, so it wins over what `addBinder` works out,
 * including `unitIds`, `security_level` and the dates. It uses the stored names: `unitIds` with
 * plain ids, where a binder has `units` with objects.
 */
type Resource = [label: string, source: Source, more?: Partial<StoredResource>]

/**
 * Becomes one article with its resources. Positions come from the place in the array, so moving a
 * binder changes its order in the folder, and moving a resource changes both its order and its
 * dates.
 */
interface Binder {
  title: string
  content?: string
  media?: string
  /**
   * Anything `demo.person` can resolve, be it a role such as 'manager' or a full name. The same
   * goes for `owners`.
   */
  contact?: string
  owners?: string[]
  /**
   * Replaces the units of the folder and doesn't add to them. Without it, the binder takes over
   * those of its folder.
   */
  units?: { id: number }[]
  /**
   * Without it, 'position_asc' is stored and the resources keep the order of the literal.
   */
  order?: 'alpha_asc'
  /** How many days ago its first resource was added. */
  days: number
  resources: Resource[]
}

/**
 * Becomes one category. Subfolders can nest to any depth, and a folder may hold subfolders and
 * binders side by side, as 'Marque et communication' does.
 */
interface Folder {
  name: string
  description?: string
  icon?: string
  cover?: string
  contact?: string
  admins?: string[]
  /**
   * Applies to everything below too, until a deeper folder or binder gives its own. 'Caisse' has
   * none, for example, and gets the head office and the shops from 'Vendre et accueillir'.
   */
  units?: { id: number }[]
  isForClients?: boolean
  folders?: Folder[]
  binders?: Binder[]
}

/** The binder from which pictures for posts are chosen. */
const visuals = 'Collection de visuels'

/**
 * `everybody` is also the starting value for top-level folders without `units`, such as 'Santé et
 * sécurité'. `staff` is the same list without the partners.
 */
const [everybody, staff] = [
  [headOffice, shops, partners],
  [headOffice, shops],
]
/**
 * Goes into a resource through `more` and takes the place of the default level 0. `as const` keeps
 * the type at the literal 3, which would otherwise widen to `number`.
 */
const viewOnly = { security_level: 3 } as const

/**
 * Two entries are found again by their text: the folder named `visuals`, whose id goes into a
 * setting, and the binder 'Les nouveautés du printemps', which the notice points to. Renaming that
 * binder means changing the lookup at the end as well. File names must be among the demo uploads.
 */
const folders: Folder[] = [
  {
    name: 'Marque et communication',
    description:
      'Tout ce qu’il faut pour parler d’Orival d’une même voix.\nUne question sur un usage ? Écrivez à Inès, elle répond dans la journée.',
    icon: 'palette',
    cover: 'vitrine-2.webp',
    contact: 'Inès Carvalho',
    admins: ['manager', 'Inès Carvalho'],
    folders: [
      {
        name: visuals,
        description: 'Des photos libres d’usage pour vos actualités, vos affiches et vos écrans.',
        icon: 'picture',
        cover: 'paysage-1.webp',
        folders: [
          {
            name: 'Jardin et extérieur',
            icon: 'leaf',
            cover: 'potager-1.webp',
            binders: [
              {
                title: 'Fleurs et plantes',
                owners: ['Anaïs Morvan'],
                days: 41,
                resources: [
                  ['Massif de printemps', 'massif-1.webp'],
                  ['Plantes d’intérieur, lumière douce', 'plantes-1.webp'],
                  ['Plantes vertes en rayon', 'plantes-2.webp'],
                  ['Bouquet du comptoir', 'fleurs-1.webp'],
                  ['La serre au petit matin', 'serre-1.webp'],
                  ['Entretien des plantes, en deux pages', 'guide.docx'],
                ],
              },
              {
                title: 'Potager et récoltes',
                days: 33,
                resources: [
                  ['Potager en carrés', 'potager-2.webp'],
                  ['Semis en godets', 'semis-1.webp'],
                  ['Arrosage du soir', 'arrosage-1.webp'],
                  ['Compost, première année', 'compost-1.webp'],
                ],
              },
            ],
          },
          {
            name: 'Maison et décoration',
            icon: 'lightbulb',
            cover: 'salon-2.webp',
            binders: [
              {
                title: 'Salon et chambre',
                days: 27,
                resources: [
                  ['Salon clair, matières naturelles', 'salon-1.webp'],
                  ['Salon du soir', 'salon-3.webp'],
                  ['Chambre aux tons sourds', 'chambre-1.webp'],
                ],
              },
              {
                title: 'Lumières d’ambiance',
                days: 19,
                resources: [
                  ['Suspensions en fibres', 'lampes-1.webp'],
                  ['Bougies sur la table', 'bougies-1.webp'],
                ],
              },
            ],
          },
          {
            name: 'Magasins et équipes',
            icon: 'store',
            cover: 'equipe-2.webp',
            binders: [
              {
                title: 'Vitrines de saison',
                days: 12,
                resources: [
                  ['Vitrine de printemps, Nantes', 'vitrine-1.webp'],
                  ['Vitrine d’automne, Lille', 'vitrine-3.webp'],
                  ['Façade de Bordeaux', 'boutique-2.webp'],
                ],
              },
            ],
          },
        ],
      },
      {
        name: 'Charte graphique',
        icon: 'brush',
        cover: 'peinture-1.webp',
        binders: [
          {
            title: 'Logo et couleurs',
            media: 'peinture-2.webp',
            content: `<h2>Le logo se tient à l’écart</h2>
<p>Laissez autour de lui l’espace d’une lettre. Il vit <strong>en vert sur fond clair</strong>, ou en blanc sur une photo calme. Jamais étiré, jamais ombré, jamais dans une phrase.</p>
<h2>Trois couleurs suffisent</h2>
<ul><li>le vert Orival, pour ce que l’on doit voir en premier ;</li><li>le sable, pour les fonds et les respirations ;</li><li>la terre cuite, par petites touches, pour un prix ou une date.</li></ul>
<p>Sur une affiche, comptez soixante, trente et dix. Si vous hésitez, retirez une couleur : c’est presque toujours la bonne réponse.</p>
<blockquote>Une affiche se lit à trois mètres, en trois secondes. Le reste va au dos.</blockquote>`,
            days: 64,
            resources: [
              ['Charte graphique complète', 'rapport.pdf'],
              ['Les associations de couleurs', `${companySite}/demo/couleurs`],
              ['Nuancier des peintures', 'tableau.xlsx'],
            ],
          },
          {
            title: 'Modèles de documents',
            order: 'alpha_asc',
            days: 58,
            resources: [
              ['Présentation aux couleurs d’Orival', 'nouveautes.odp'],
              ['Lettre à en-tête', 'guide.docx'],
              ['Tableau de suivi', 'tableau.xlsx'],
              ['Incidents à reprendre', 'incidents.xlsx'],
            ],
          },
        ],
      },
    ],
    binders: [
      {
        title: 'Prendre la parole en ligne',
        content:
          '<p>Vous pouvez parler de votre métier sur vos réseaux, et nous en sommes fiers. Trois repères : ce qui est affiché en magasin se partage, un client se photographie avec son accord, un doute se pose à la communication.</p>',
        contact: 'manager',
        days: 9,
        resources: [
          ['Notre charte de l’accueil', `${companySite}/demo/charte`],
          ['Proposer une photo de mon magasin', { workspace: 'windows' }],
        ],
      },
    ],
  },
  {
    name: 'Vendre et accueillir',
    description: 'Les procédures et les argumentaires des magasins, tenus à jour par la direction des ventes.',
    icon: 'shopping-cart',
    cover: 'caisse-1.webp',
    contact: 'Karim Benali',
    admins: ['Karim Benali'],
    units: staff,
    folders: [
      {
        name: 'Caisse',
        icon: 'receipt',
        cover: 'caisse-2.webp',
        binders: [
          {
            title: 'Ouvrir et fermer la caisse',
            media: 'gestes.mp4',
            content: '<p>Le film dure une minute. La procédure écrite reste à côté de chaque caisse.</p>',
            days: 22,
            resources: [
              ['Procédure de caisse', 'rapport.pdf'],
              ['Feuille de comptage', 'tableau.xlsx'],
              ['Signaler une erreur de caisse', { workspace: 'voice' }],
            ],
          },
          {
            title: 'Retours et échanges',
            days: 15,
            resources: [['Les cas de retour, un par un', 'guide.docx']],
          },
        ],
      },
      {
        name: 'Rayons',
        icon: 'package',
        cover: 'rayon-1.webp',
        folders: [
          {
            name: 'Rayon jardin',
            icon: 'flower',
            cover: 'serre-2.webp',
            binders: [
              {
                title: 'Les nouveautés du printemps',
                days: 6,
                resources: [
                  ['Présentation des produits', 'nouveautes.odp'],
                  ['Le terreau sans tourbe en vidéo', 'gestes.mp4'],
                  ['Stocks par magasin', 'tableau.xlsx'],
                  ['Poser une question aux autres rayons jardin', { workspace: 'garden' }],
                ],
              },
            ],
          },
          {
            name: 'Rayon décoration',
            icon: 'palette',
            cover: 'chambre-2.webp',
            binders: [
              {
                title: 'Conseiller une couleur',
                days: 17,
                resources: [
                  ['Associer trois couleurs', `${companySite}/demo/couleurs`],
                  ['Mur témoin', 'peinture-1.webp'],
                ],
              },
            ],
          },
        ],
      },
    ],
  },
  {
    name: 'Santé et sécurité',
    description: 'À lire avant de porter, de percer ou de conduire.',
    icon: 'hard-hat',
    cover: 'chantier-1.webp',
    contact: 'Thomas Lemoine',
    binders: [
      {
        title: 'Gestes et postures',
        content: '<p>Pieds écartés, genoux pliés, dos droit. Au-delà de quinze kilos, on est deux.</p>',
        days: 37,
        resources: [
          ['Les bons gestes en une minute', 'gestes.mp4'],
          ['Fiche à afficher en réserve', 'guide.docx'],
        ],
      },
      {
        title: 'En cas d’accident',
        days: 80,
        resources: [
          ['Conduite à tenir', 'rapport.pdf'],
          ['Prévenir la direction', { workspace: 'direct' }],
        ],
      },
    ],
  },
  {
    name: 'Ressources humaines',
    description: 'Congés, paie, formation : les réponses aux questions que tout le monde pose.',
    icon: 'multiple-users',
    cover: 'reunion-1.webp',
    contact: 'Hélène Vasseur',
    admins: ['Hélène Vasseur'],
    units: staff,
    folders: [
      {
        name: 'Bienvenue chez Orival',
        icon: 'hand-wave',
        cover: 'formation-1.webp',
        binders: [
          {
            title: 'Ma première semaine',
            days: 30,
            resources: [
              ['Livret d’accueil', 'guide.docx'],
              ['Me présenter à l’équipe', { workspace: 'life' }],
              ['Les postes et les métiers', `${companySite}/demo/emploi`],
            ],
          },
        ],
      },
    ],
    binders: [
      {
        title: 'Congés et paie',
        contact: 'Julie Fontaine',
        days: 4,
        resources: [
          ['Calendrier des congés', 'tableau.xlsx'],
          ['Grille des salaires', 'rapport.pdf', { ...viewOnly, unitIds: [headOffice.id] }],
          ['Comprendre ma fiche de paie', 'rapport.pdf', viewOnly],
        ],
      },
    ],
  },
  {
    name: 'Achats et tarifs',
    description: 'Réservé au siège. Ces documents se lisent ici et ne se transmettent pas.',
    icon: 'scales',
    contact: 'Paul Guérin',
    units: [headOffice],
    binders: [
      {
        title: 'Conditions des fournisseurs',
        days: 11,
        resources: [
          ['Tarifs de l’année', 'rapport.pdf', viewOnly],
          ['Contrat cadre', 'rapport.pdf', { security_level: 2 }],
          ['Budget des achats', 'tableau.xlsx', { security_level: 1 }],
        ],
      },
    ],
  },
  {
    name: 'Nos partenaires et nos clients',
    description: 'Ce que nous partageons avec celles et ceux qui travaillent avec nous.',
    icon: 'handshake',
    cover: 'marche-1.webp',
    contact: 'manager',
    units: everybody,
    isForClients: true,
    binders: [
      {
        title: 'Parrainer un client',
        days: 25,
        resources: [
          ['Le parrainage en trois étapes', 'guide.docx'],
          ['L’affiche du comptoir', 'boutique-3.webp'],
        ],
      },
    ],
  },
]

export default defineDemo(25, (server, demo) => {
  const { sharedDocuments: space, settings, notices } = server
  const author = demo.person('admin')
  const idOf = (name: string) => demo.person(name).id
  // `createFile` is a `const` declared further down, so this callback can't run before the whole
  // module has been evaluated. All files made here belong to the admin.
  const file = createFile(server.files, author.id)

  // Stores the article first, since its resources refer to `article.id`. The picture or film in
  // `media` is dated half an hour before the first resource, at 09:00 on the same day.
  const addBinder = (binder: Binder, categoryId: number, position: number, unitIds: number[]) => {
    const { title, content = null, media, contact, owners = [], units, order, days, resources } = binder
    // `??` falls back only when `units` is absent: an empty list would be kept and stored as no
    // units at all.
    const own = units?.map(({ id }) => id) ?? unitIds
    const article = space.articles.insert({
      title,
      content,
      categoryId,
      position,
      unitIds: own,
      ownerIds: owners.map(idOf),
      mediaId: media ? file(media, title, demo.at(-days, '09:00')) : null,
      contactId: contact ? idOf(contact) : null,
      resource_order: order ?? 'position_asc',
    })
    for (const [index, [label, source, more]] of resources.entries()) {
      // Resources are added one day apart, starting `days` ago. With `days: 6` the four resources
      // date from 6, 5, 4 and 3 days ago. `Math.min` holds the date at yesterday at the latest,
      // should a binder get more resources than it has days.
      const created_at = demo.at(Math.min(-1, index - days), '09:30')
      // Picks the second resource, the fifth and so on, and only in binders older than ten days,
      // since the change is dated six days after the addition. With `days: 11`, the second
      // resource is added 10 days ago and changed 4 days ago. If both dates were held at
      // yesterday, 15:10 would still come after 09:30.
      const isChanged = index % 3 === 1 && days > 10
      // The order of the spreads matters: `toContent` fills in the type and the three content
      // columns, and `more` comes last to override the defaults above it. That is how 'Grille des
      // salaires' is stored for the head office alone although its binder also has the shops.
      space.resources.insert({
        articleId: article.id,
        label,
        position: index + 1,
        unitIds: own,
        security_level: 0,
        ...toContent(source, (name) => file(name, label, created_at)),
        created_at,
        updated_at: isChanged ? demo.at(Math.min(-1, index + 6 - days), '15:10') : null,
        ...more,
      })
    }
  }

  // Calls itself for subfolders, depth first. `parentId` is null for a top-level folder, and
  // `inherited` holds the unit ids of the parent, used when the folder has no `units`.
  const addFolder = (folder: Folder, parentId: number | null, position: number, inherited: number[]) => {
    const { name, description = null, icon = 'folder', cover, contact, admins = [], units, isForClients } = folder
    // The result goes to the subfolders and binders below, so a change of `units` on one folder
    // reaches all its descendants that don't set their own.
    const unitIds = units?.map(({ id }) => id) ?? inherited
    // Must come before the recursion, which needs `category.id`. Covers are dated 90 days ago,
    // earlier than the oldest binder, which has `days: 80`; a binder with more than 90 would turn
    // that round.
    const category = space.categories.insert({
      name,
      description,
      icon,
      position,
      parentId,
      unitIds,
      adminIds: admins.map(idOf),
      ownerId: author.id,
      is_for_palvoren: Boolean(isForClients),
      mediaId: cover ? file(cover, name, demo.at(-90, '09:00')) : null,
      contactId: contact ? idOf(contact) : null,
    })
    // The id is known only after the insert, so the setting is written here during the walk. The
    // match is on the name at any depth: with a second folder of that name, the one visited last
    // would win.
    if (name === visuals) settings.setText('VISUAL_COLLECTION_ROOT_CATEGORY', category.id)
    // Subfolders and binders are numbered separately, each from 1, so a subfolder and a binder of
    // the same folder can share a position.
    folder.folders?.forEach((each, index) => addFolder(each, category.id, index + 1, unitIds))
    folder.binders?.forEach((each, index) => addBinder(each, category.id, index + 1, unitIds))
  }
  const everyone = everybody.map(({ id }) => id)
  folders.forEach((folder, index) => addFolder(folder, null, index + 1, everyone))

  // Runs after the walk because the article has to exist. The `!` hides a missing title from the
  // compiler only: without a match, reading `news.categoryId` below throws.
  const news = space.articles.find(({ title }) => title === 'Les nouveautés du printemps')!
  // Refers to both the article and its category, so the ids are taken from the stored article and
  // not worked out from the literal.
  notices.all.insert({
    personId: idOf('employee'),
    type: 'shared_document_push',
    read: true,
    created: demo.at(-5, '10:00'),
    title: 'Les nouveautés du printemps sont là',
    subtitle: 'Présentation, film et stocks : tout est en ligne.',
    sharedDocumentCategoryId: news.categoryId,
    sharedDocumentArticleId: news.id,
  })
})

/** Creates files directly: with `attach`, other posts in the feeds would get other pictures. */
const createFile = (files: Files, personId: number) => (id: string, label: string, created_at: string) => {
  // The label becomes the file name and the extension comes from the upload: 'rapport.pdf' under
  // the label 'Contrat cadre' is called 'Contrat cadre.pdf'. One upload can thus serve many
  // resources under different names.
  const name = `${label}${extname(id)}`
  // Only the film gets a still picture. Another video added to the uploads would need its own case
  // here.
  const poster = id === 'gestes.mp4' ? { poster: 'gestes-1.webp' } : {}
  // The `!` asserts that the upload exists, so a misspelt file name in `folders` is not caught by
  // the type checker.
  return files.attach(files.uploads.get(id)!, { name, custom_name: name, personId, created_at, ...poster }).id
}

/**
 * Returns all three content columns, with the two that don't apply set to null. `attach` is a
 * callback so that a file is created only for an attachment: links and actions leave no file
 * behind.
 */
function toContent(source: Source, attach: (name: string) => number) {
  const blank = { attachmentId: null, link: null, action: null }
  if (typeof source !== 'string') {
    // The `in` check tells the two object forms apart. A workspace is given by its key in
    // `demoWorkspaces` and stored as its id, while a category id is passed on unchanged.
    const action =
      'workspace' in source ? { workspaceId: demoWorkspaces[source.workspace] } : { categoryId: source.category }
    return { ...blank, type: 'action' as const, action }
  }
  // Any other string counts as a file name, even an address starting with 'http:'. Links built on
  // `companySite` therefore need it to start with 'https:'.
  if (source.startsWith('https:')) return { ...blank, type: 'link' as const, link: source }
  return { ...blank, type: 'attachment' as const, attachmentId: attach(source) }
}
