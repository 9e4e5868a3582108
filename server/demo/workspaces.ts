/*
 * Builds the demo's categories, forms and workspaces, with the access rules, statuses, reactions
 * and folders that belong to them. The tables hold plain data, and the callback given to
 * defineDemo turns them into records. It inserts the categories first, then the forms, then the
 * workspaces one after another, because a workspace looks up the fields of its form while it is
 * built. Owners, writers and managers are written as e-mail addresses and looked up among the
 * people, who must therefore exist beforehand. The tables refer to each other by number, so moving
 * an entry can silently change what another one points to.
 */
import type { Category, FormInput, PostStatus, ReactionKind, Workspace } from '../records/workspaces'
import { defineDemo } from './fill'

/** The demo workspaces by the name that the texts and tests use. */
export const demoWorkspaces = {
  news: 1,
  voice: 2,
  life: 3,
  committee: 4,
  climate: 5,
  windows: 6,
  works: 7,
  visits: 8,
  agenda: 9,
  direct: 10,
  garden: 11,
  decor: 12,
  sheets: 13,
  jobs: 14,
  training: 15,
  screens: 16,
  letter: 17,
} as const
/**
 * Derived from the keys above, so a name added there makes the compiler ask for an entry in the
 * workspaces table. The statuses, reactions and folders are Partial and may leave it out.
 */
export type DemoWorkspace = keyof typeof demoWorkspaces

/**
 * The entries carry no id. The numbers used elsewhere match their places counted from 1: category
 * 5 of a workspace is « Projets », and its parentId 1 is « Vie de l’entreprise ». Add new entries
 * at the end, or adapt those numbers.
 */
const categories: (Pick<Category, 'name' | 'icon_color' | 'description'> & { parentId?: number })[] = [
  {
    name: 'Vie de l’entreprise',
    icon_color: '#2f5bd7',
    description: 'Ce qui nous concerne tous, du siège aux magasins.',
  },
  { name: 'Nos magasins', icon_color: '#c2410c', description: 'Le quotidien des sept magasins Orival.' },
  { name: 'Savoir-faire', icon_color: '#0d8058', description: 'Conseils, idées et documents, rayon par rayon.' },
  { name: 'Ressources humaines', icon_color: '#7a3fb0', description: 'Emplois, formations et vie professionnelle.' },
  { name: 'Projets', icon_color: '#31506b', description: 'Ce que nous préparons.', parentId: 1 },
]

/**
 * This group and the next three are spread into the settings below. Where a key occurs twice, the
 * later one wins, so an exception has to stand after the group that it changes.
 */
const everyone = { readable_by_default: true }
const staff = { readable_by_default_for_internals: true }
/**
 * Contains the reading right of staff too, so a workspace needs one of the two groups and not
 * both. The agenda combines its rights differently: everyone may read by default, but writing by
 * default is for internals.
 */
const staffWrites = { ...staff, writable_by_default_for_internals: true }
const ownChoice = { subscription_management_read_by_user: true, silent_mode: true }

/** People who book slots for their posts. */
const contributors = [
  'employee@demo.test',
  'chloe.barbier@orival.test',
  'mehdi.haddad@orival.test',
  'louise.renaud@orival.test',
  'yann.legoff@orival.test',
]

/**
 * The short form in which a workspace is written here. The callback translates its keys into those
 * of the stored record, looks up the people, and lays the settings over a set of defaults.
 */
interface DemoRecord {
  name: string
  /**
   * The place of the category in the list above, counted from 1. It is stored as categoryId
   * without a check that such a category exists.
   */
  category: number
  owner: string
  color: string
  /**
   * Stored unchanged, so it has to be HTML already, with its paragraph tags.
   */
  description: string
  /** E-mail addresses of readers and writers, besides those who are chosen by the settings. */
  writers?: string[]
  /**
   * Managers receive reading and writing rights along with the administration right, so they need
   * not be repeated among the writers.
   */
  managers?: string[]
  /**
   * Copied over the defaults of the record, under the names that the record uses. The values are
   * unknown to the compiler, so a misspelt key passes unnoticed. Two keys get special treatment:
   * formId also selects the fields for the tiles, and tile_view_inputs is written as bare ids and
   * stored as objects.
   */
  settings: Record<string, unknown>
}

/**
 * The settings name form fields by id, either bare as in tile_view_inputs or inside a text:
 * custom:15 and input:15 both mean « Début des travaux », the fifth field of the form whose ids
 * start at 11. Inserting a field in the middle of a form shifts the ids after it, and these
 * references must then follow.
 */
const workspaces: Record<DemoWorkspace, DemoRecord> = {
  news: {
    name: 'Actualités Orival',
    category: 1,
    owner: 'manager@demo.test',
    color: '#2449b3',
    description: '<p>Les nouvelles du réseau, écrites par le siège.</p>',
    writers: [
      'admin@demo.test',
      'antoine.mercier@orival.test',
      'helene.vasseur@orival.test',
      'karim.benali@orival.test',
      'thomas.lemoine@orival.test',
    ],
    settings: {
      ...everyone,
      allow_important_post: true,
      allow_feedback: true,
      allow_force_push: true,
      allow_force_email_push: true,
      allow_display_attachment_in_stacked_view: true,
      allow_display_attachment_full_width: true,
      has_post_preview: true,
      post_can_have_event: true,
      post_can_be_backdated: true,
      post_can_be_postdated: true,
      post_can_be_outdated: true,
      post_can_be_planned_deleted: true,
      allow_workspace_admin_to_edit_all_posts: true,
      posts_pdf: true,
    },
  },
  voice: {
    name: 'La parole est à vous',
    category: 1,
    owner: 'manager@demo.test',
    color: '#0e7490',
    description: '<p>Vos idées pour mieux travailler. Chaque publication est relue avant de paraître.</p>',
    managers: ['maud.perrin@orival.test'],
    settings: {
      ...staffWrites,
      ...ownChoice,
      post_must_be_reviewed: true,
      allow_workspace_admin_to_edit_all_posts: true,
      rewards: 20,
    },
  },
  life: {
    name: 'Vie des équipes',
    category: 1,
    owner: 'helene.vasseur@orival.test',
    color: '#b83280',
    description: '<p>Les petits bonheurs, les grands départs et le covoiturage.</p>',
    settings: { ...staffWrites, ...ownChoice, has_tile_view: true, tile_view_default_period: '6m' },
  },
  committee: {
    name: 'Comité Orival 2030',
    category: 5,
    owner: 'antoine.mercier@orival.test',
    color: '#1f2937',
    description: '<p>Réservé aux membres du comité.</p>',
    writers: ['manager@demo.test', 'helene.vasseur@orival.test', 'karim.benali@orival.test'],
    settings: { is_secret: true, no_index: true, sensitive_documents: true },
  },
  climate: {
    name: 'Énergie et climat',
    category: 5,
    owner: 'thomas.lemoine@orival.test',
    color: '#15803d',
    description: '<p>Nos économies d’énergie, magasin par magasin.</p>',
    settings: { ...staffWrites, ...ownChoice, subscription_management_write_by_user: true },
  },
  windows: {
    name: 'Vitrines et mises en scène',
    category: 2,
    owner: 'karim.benali@orival.test',
    color: '#c2410c',
    description: '<p>Montrez votre vitrine, inspirez-vous de celles des autres.</p>',
    managers: ['ines.carvalho@orival.test'],
    settings: {
      ...staffWrites,
      formId: 1,
      has_tile_view: true,
      has_default_tile_view: true,
      tile_view_inputs: [2, 3],
      tile_view_default_period: '1y',
      tile_view_default_sorting: 'recent',
      tile_pagination: 12,
      display_title_in_tiles: true,
      input_title_tile: { id: 1 },
      custom_post_action_label: 'Montrer une vitrine',
    },
  },
  works: {
    name: 'Travaux et incidents',
    category: 2,
    owner: 'thomas.lemoine@orival.test',
    color: '#b45309',
    description: '<p>Un incident, une réparation à prévoir ? Décrivez-les ici, nous suivons jusqu’au bout.</p>',
    managers: ['manager@demo.test', 'yann.legoff@orival.test'],
    settings: {
      ...staffWrites,
      formId: 2,
      has_calendar_view: true,
      calendar_sort_field: 'custom:15',
      calendar_end_field: 'custom:16',
      calendar_title_field: 'custom:11',
      calendar_displayed_days: [1, 2, 3, 4, 5, 6],
      has_calendar_background_color_as_status: true,
      has_table_view: true,
      table_configs: [
        { type: 'input:11', name: 'Objet', inputType: 'text' },
        { type: 'input:12', name: 'Magasin', inputType: 'select' },
        { type: 'input:13', name: 'Nature', inputType: 'select' },
        { type: 'input:14', name: 'Urgence', inputType: 'radio' },
        { type: 'input:15', name: 'Début des travaux', inputType: 'date' },
        { type: 'input:19', name: 'Coût estimé (€)', inputType: 'numeric' },
        { type: 'status', name: 'Statut' },
        { type: 'author', name: 'Auteur' },
        { type: 'created_at', name: 'Créé le' },
        { type: 'comments', name: 'Commentaires' },
      ],
      has_tile_view: true,
      tile_view_inputs: [12, 13, 14],
      tile_view_default_period: '3m',
      has_background_color_as_status: true,
      can_writer_change_status: true,
      custom_post_action_label: 'Signaler un incident',
      custom_filter_action_label: 'Filtrer les incidents',
      writers_can_export: true,
    },
  },
  visits: {
    name: 'Visites de magasin',
    category: 2,
    owner: 'karim.benali@orival.test',
    color: '#7c2d12',
    description: '<p>Les comptes rendus de visite, avec une grille commune à tout le réseau.</p>',
    writers: ['manager@demo.test', 'admin@demo.test', 'antoine.mercier@orival.test', 'yann.legoff@orival.test'],
    settings: { ...staff, formId: 3, posts_pdf: true, everyone_can_export: true, has_post_preview: true },
  },
  agenda: {
    name: 'Agenda des magasins',
    category: 2,
    owner: 'manager@demo.test',
    color: '#6d28d9',
    description: '<p>Ateliers, marchés et nocturnes : tout ce qui se passe en magasin.</p>',
    settings: {
      ...everyone,
      writable_by_default_for_internals: true,
      has_calendar_view: true,
      has_default_calendar_view: true,
      formId: 4,
      calendar_sort_field: 'custom:52',
      calendar_title_field: 'custom:51',
      custom_post_action_label: 'Annoncer un rendez-vous',
    },
  },
  direct: {
    name: 'Messages ciblés',
    category: 1,
    owner: 'manager@demo.test',
    color: '#475569',
    description:
      '<p>Ces messages vont aux personnes choisies. Les gestionnaires et les administrateurs peuvent aussi les lire.</p>',
    settings: {
      ...staffWrites,
      subscription_less: true,
      is_subscription_less_required: true,
      force_email_push_mentions_follow_up: true,
    },
  },
  garden: {
    name: 'Jardin et plantes',
    category: 3,
    owner: 'anais.morvan@orival.test',
    color: '#0d8058',
    description: '<p>Conseils de saison, retours d’expérience et questions de clients.</p>',
    managers: ['pauline.soulie@orival.test'],
    settings: { ...everyone, writable_by_default: true, ...ownChoice, post_can_have_event: true },
  },
  decor: {
    name: 'Décoration et maison',
    category: 3,
    owner: 'fatou.diallo@orival.test',
    color: '#a33b5f',
    description: '<p>Couleurs, lumière et mises en ambiance.</p>',
    settings: { ...staffWrites, ...ownChoice },
  },
  sheets: {
    name: 'Fiches et procédures',
    category: 3,
    owner: 'admin@demo.test',
    color: '#334155',
    description: '<p>Les documents de référence, toujours dans leur dernière version.</p>',
    writers: ['manager@demo.test', 'thomas.lemoine@orival.test', 'paul.guerin@orival.test', 'maud.perrin@orival.test'],
    settings: {
      ...staff,
      sensitive_documents: true,
      post_must_be_in_folder: true,
      only_owner_folder_create: true,
      disable_attachments_in_comments: true,
    },
  },
  jobs: {
    name: 'Emploi et mobilité',
    category: 4,
    owner: 'julie.fontaine@orival.test',
    color: '#7a3fb0',
    description: '<p>Les postes ouverts, et les chemins pour y arriver.</p>',
    writers: ['manager@demo.test', 'helene.vasseur@orival.test', 'maud.perrin@orival.test'],
    settings: {
      ...staff,
      ...ownChoice,
      post_can_be_outdated: true,
      allow_to_use_in_recruiting_campaign: true,
    },
  },
  training: {
    name: 'Formation',
    category: 4,
    owner: 'maud.perrin@orival.test',
    color: '#9333ea',
    description: '<p>Sessions à venir, supports et petits rappels.</p>',
    writers: ['manager@demo.test', 'admin@demo.test', 'helene.vasseur@orival.test'],
    settings: { ...everyone, allow_feedback: true, only_writer_can_comment: false },
  },
  screens: {
    name: 'Écrans des magasins',
    category: 2,
    owner: 'manager@demo.test',
    color: '#0369a1',
    description: '<p>Ce que les équipes et les clients lisent à l’accueil des magasins, une semaine durant.</p>',
    writers: contributors,
    managers: ['admin@demo.test'],
    settings: { ...staff, post_must_be_reviewed: true, allow_workspace_admin_to_edit_all_posts: true },
  },
  letter: {
    name: 'La lettre du réseau',
    category: 1,
    owner: 'manager@demo.test',
    color: '#a21caf',
    description: '<p>Un magasin, un métier ou une idée à découvrir chaque semaine.</p>',
    writers: contributors,
    managers: ['admin@demo.test'],
    settings: { ...staff, post_must_be_reviewed: true, allow_workspace_admin_to_edit_all_posts: true },
  },
}

/**
 * The place in a list becomes the order of the status, from 1. An entry names just what differs
 * from blankStatus: « Adoptée » sets has_points and points, while « Idée » keeps 0 points. Both
 * lists mark one status as the default.
 */
const statuses: Partial<
  Record<DemoWorkspace, (Pick<PostStatus, 'label' | 'action_label' | 'color'> & Partial<PostStatus>)[]>
> = {
  works: [
    { label: 'Signalé', action_label: 'Remettre à « Signalé »', color: '#F94B36', default: true, with_count: true },
    { label: 'En cours', action_label: 'Prendre en charge', color: '#EF8338', with_count: true },
    { label: 'Résolu', action_label: 'Marquer comme résolu', color: '#00C48C', final: true },
  ],
  climate: [
    { label: 'Idée', action_label: 'Garder comme idée', color: '#66B5F8', default: true },
    { label: 'Adoptée', action_label: 'Adopter l’idée', color: '#00C48C', has_points: true, points: 50 },
  ],
}

/**
 * The place in a list becomes the order of the reaction, from 1. A workspace that is missing here
 * gets no reactions of its own from this code.
 */
const reactions: Partial<Record<DemoWorkspace, Pick<ReactionKind, 'name' | 'icon' | 'color'>[]>> = {
  news: [
    { name: 'Bravo', icon: 'award-trophy', color: '#EF8338' },
    { name: 'Merci', icon: 'heart-filled', color: '#F94B36' },
    { name: 'Inspirant', icon: 'star-filled', color: '#6979F8' },
  ],
  windows: [
    { name: 'J’adore', icon: 'heart-filled', color: '#F46453' },
    { name: 'Je reprends l’idée', icon: 'bookmark-filled', color: '#206156' },
  ],
}

/** A tree of folders: each name with its subfolders. */
type Tree = { [name: string]: Tree }
/**
 * An empty object is a folder without subfolders. The order of the keys is the order of insertion,
 * except that JavaScript would move names that are whole numbers, such as '2030', to the front.
 */
const folders: Partial<Record<DemoWorkspace, Tree>> = {
  garden: {
    'Fiches de saison': { Printemps: { Semis: {}, Taille: {} }, Été: {}, Automne: {}, Hiver: {} },
    Potager: { Tomates: {}, 'Herbes aromatiques': {} },
    'Plantes d’intérieur': {},
    'Fournisseurs et commandes': {},
  },
  sheets: {
    Caisse: { Ouverture: {}, Clôture: {} },
    Logistique: {},
    Sécurité: {},
    'Conditions d’achat': {},
    'Nouveautés produits': {},
  },
}

/**
 * The theme field below takes these as its values and « Saison » as its default, so renaming that
 * entry means changing the default as well.
 */
const trades = ['Jardin', 'Décoration', 'Saison']
/**
 * A field in short form. What stands in the third place overrides the blank values and the label
 * shown with the answer. The label is not a caption for each type: for an image it holds the path
 * of the picture, and for a separator it is empty.
 */
type Given = [type: FormInput['type'], label: string, more?: Partial<FormInput>]

/**
 * A field gets the id firstId plus its index, so the ranges of two forms must not overlap. The
 * visit form has 21 fields and takes 21 to 41, which leaves the next form free to start at 51.
 * Conditions use these ids too: « Que faut-il revoir en premier ? » depends on field 31, «
 * Impression générale ». The formId of a workspace, 1 to 4, matches the place of the form in this
 * list.
 */
const forms: { name: string; firstId: number; inputs: Given[] }[] = [
  {
    name: 'Vitrine',
    firstId: 1,
    inputs: [
      ['text', 'Titre de la vitrine', { require: true, label_render: '' }],
      ['select', 'Magasin', { require: true, level_config: { id: 2 } }],
      ['radio', 'Thème', { values: trades, default: 'Saison' }],
      [
        'files',
        'Photos',
        {
          require: true,
          photo_grid: true,
          label_render: '',
          limit_extensions: true,
          extensions: ['.jpg', '.jpeg', '.png', '.webp'],
        },
      ],
      ['long_text', 'L’idée', { label_render: '', has_read_more: true }],
      ['text', 'Un conseil pour les collègues', { label_render: 'Conseil' }],
    ],
  },
  {
    name: 'Incident',
    firstId: 11,
    inputs: [
      ['text', 'Objet', { require: true, label_render: '', duplicate: true, duplicate_days: 15 }],
      ['select', 'Magasin', { require: true, level_config: { id: 2 } }],
      [
        'select',
        'Nature',
        {
          require: true,
          duplicate: true,
          duplicate_days: 15,
          values: ['Électricité', 'Plomberie', 'Toiture', 'Chauffage', 'Portes et serrures', 'Matériel'],
        },
      ],
      ['radio', 'Urgence', { values: ['Basse', 'Normale', 'Haute'], default: 'Normale' }],
      ['date', 'Début des travaux', { label_render: 'Travaux à partir du' }],
      ['date', 'Fin des travaux', { label_render: 'Jusqu’au' }],
      [
        'long_text',
        'Description',
        { label_render: '', has_limited_character_count: true, limited_character_count: 800 },
      ],
      ['file', 'Photo', { label_render: '', limit_extensions: true, extensions: ['.jpg', '.jpeg', '.png', '.webp'] }],
      ['numeric', 'Coût estimé (€)', {}],
    ],
  },
  {
    name: 'Compte rendu de visite',
    firstId: 21,
    inputs: [
      ['page', 'La visite'],
      ['text', 'Sujet de la visite', { require: true, label_render: '', explanation: 'Quelques mots suffisent.' }],
      ['select', 'Magasin', { require: true, level_config: { id: 2 } }],
      ['title', 'Quand et avec qui ?'],
      ['date', 'Date de la visite', { require: true }],
      ['position', 'Adresse', {}],
      ['recipients', 'Personnes rencontrées', {}],
      ['image', '/api/download/workspace/icon/boutique-1.webp'],
      ['page', 'Ce que j’ai vu'],
      [
        'collection',
        'Rayons visités',
        {
          require: true,
          values: ['Accueil', 'Caisses', 'Jardin', 'Décoration', 'Réserve'],
          has_qualified_values: true,
          qualifications: ['Exemplaire', 'Conforme', 'À améliorer'],
          has_limited_values_count: true,
          limited_values_count: 4,
          has_dynamic_values: true,
        },
      ],
      ['radio', 'Impression générale', { require: true, values: ['Très bien', 'Bien', 'À revoir'] }],
      [
        'text',
        'Que faut-il revoir en premier ?',
        { require: true, has_condition: true, input_condition: { id: 31, type: 'radio' }, value_condition: 'À revoir' },
      ],
      ['numeric', 'Note sur 20', { require: true }],
      ['separator', ''],
      ['long_text', 'Observations', { require: true, has_read_more: true, label_render: '' }],
      ['page', 'Et ensuite'],
      ['text', 'Prochaine étape', {}],
      ['email', 'Adresse pour le suivi', { hidden: true }],
      ['line_space', ''],
      ['files', 'Photos', { photo_grid: true, label_render: '' }],
      ['file', 'Grille remplie', { limit_extensions: true, extensions: ['.pdf', '.xlsx'] }],
    ],
  },
  {
    name: 'Rendez-vous',
    firstId: 51,
    inputs: [
      ['text', 'Titre', { require: true, label_render: '' }],
      ['date', 'Jour', { require: true }],
      ['long_text', 'Description', { label_render: '' }],
      ['files', 'Photos', { photo_grid: true, label_render: '' }],
    ],
  },
]

/**
 * The values of a field that says nothing else about itself. The empty label_render does not
 * survive, since the label replaces it when the field is built; a field that wants it empty has to
 * say so in its own details.
 */
const blankInput = {
  label_render: '',
  explanation: '',
  default: null,
  values: [] as string[],
  qualifications: [],
  extensions: [],
  require: false,
  hidden: false,
  hidden_for_admin: false,
  has_condition: false,
  input_condition: null,
  value_condition: '',
}

/**
 * The records are called kept here because the name workspaces already belongs to the table above.
 * The steps depend on their order: a workspace reads its form, its rules need the inserted
 * workspace, and a subfolder needs the id of its parent.
 */
export default defineDemo(20, ({ workspaces: kept, people }) => {
  // The category is spread last, so that the parentId of « Projets » replaces the null. Positions
  // count from 0 here, unlike the orders of fields, statuses and reactions, which count from 1.
  categories.forEach((category, position) =>
    kept.categories.insert({ parentId: null, archived_at: null, position, ...category }),
  )
  for (const { name, firstId, inputs } of forms) {
    // The blank values are cloned so that two fields do not share one array, where a change to the
    // values of one would show in the other. The order of the spreads matters: first the blanks,
    // then the label as label_render, then the field's own details. « Objet » therefore ends with
    // an empty label_render, while « Urgence » shows its label.
    const workspace_form_inputs = inputs.map(([type, label, more], index): FormInput => ({
      ...structuredClone(blankInput),
      id: firstId + index,
      order: index + 1,
      type,
      label,
      label_render: label,
      ...more,
    }))
    // No id is given here, though the settings refer to forms by number, so the forms have to be
    // inserted in the order of the list.
    kept.forms.insert({ name, workspace_form_inputs })
  }

  // The exclamation mark only quiets the compiler. A misspelt address is not reported here by
  // name, so check new addresses against the demo people.
  const personOf = (email: string) => people.byName(email)!
  for (const [key, demo] of Object.entries(workspaces) as [DemoWorkspace, DemoRecord][]) {
    const id = demoWorkspaces[key]
    // The settings are untyped, so the two keys needed here are given their types by hand. The
    // tile fields get another name because their bare ids are about to be replaced by objects.
    const { formId, tile_view_inputs: shownInTiles } = demo.settings as { formId?: number; tile_view_inputs?: number[] }
    // Without a form the list is empty, and ids in tile_view_inputs would then find no field. This
    // lookup is the reason why the forms are inserted before the workspaces.
    const inputs = kept.forms.get(formId)?.workspace_form_inputs ?? []
    // The defaults come first, so the settings can replace them: formId null becomes 2 for the
    // works, and rewards 0 becomes 20 for the voice. The tile fields come last, because they must
    // replace the bare ids that the settings have just brought in. Without such ids, undefined is
    // spread, which adds nothing.
    const workspace: Workspace = kept.all.insert({
      id,
      name: demo.name,
      categoryId: demo.category,
      ownerId: personOf(demo.owner).id,
      formId: null,
      position: id,
      icon_name: `workspace-${id}.svg`,
      icon_color: demo.color,
      description: demo.description,
      writer_description: '',
      archived_at: null,
      rewards: 0,
      ...demo.settings,
      ...(shownInTiles && {
        tile_view_inputs: inputs
          .filter((input) => shownInTiles.includes(input.id))
          // All options of the last field are shown, since it has only a few.
          .map(({ id, label, type }, order) => {
            // The order follows the form and not the list in the settings, since the fields of the
            // form are what is filtered. For the works, 12, 13 and 14 get the orders 0, 1 and 2,
            // and 14, « Urgence », is unfolded. An id that the form lacks would leave the last
            // order unreached, and no filter unfolded.
            return { id, label, order, inputType: type, unfolded_filter: order === shownInTiles.length - 1 }
          }),
      }),
    })
    // These rules name single people and come on top of the default rights in the settings. The
    // secret committee has no default rights there, so its writers depend on them.
    for (const email of demo.writers ?? [])
      kept.setRule(workspace, personOf(email), { is_readable: true, is_writable: true })
    for (const email of demo.managers ?? []) {
      kept.setRule(workspace, personOf(email), { is_readable: true, is_writable: true, is_admin: true })
    }

    // The status is spread last and wins over both the blank values and the computed orders.
    // Workspaces without statuses are skipped by the optional call.
    statuses[key]?.forEach((status, index) =>
      kept.statuses.insert({ ...blankStatus, workspaceId: id, order: index + 1, tile_order: index + 1, ...status }),
    )
    reactions[key]?.forEach((reaction, index) =>
      kept.reactions.insert({ workspaceId: id, order: index + 1, deleted_at: null, ...reaction }),
    )
    // Walks the tree depth first. The insertion is an argument of the inner call, so it runs
    // before that call, and the new id is there when the subfolders need it: « Fiches de saison »,
    // then « Printemps » under it, then « Semis » and « Taille ». An empty object ends the
    // descent.
    const addFolders = (tree: Tree, parentId: number | null) => {
      for (const [name, inner] of Object.entries(tree)) {
        addFolders(inner, kept.folders.insert({ workspaceId: id, parentId, name, description: '' }).id)
      }
    }
    // Null marks the folders at the top. A workspace without a tree gets an empty one, for which
    // nothing is inserted.
    addFolders(folders[key] ?? {}, null)
  }
})

/**
 * Stands below the callback that reads it. This works as long as the callback runs after the
 * module has loaded; if defineDemo called it at once, reading this constant would throw.
 */
const blankStatus = { default: false, final: false, with_count: false, has_points: false, points: 0 }
