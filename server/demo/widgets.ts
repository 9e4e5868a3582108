/*
 * Describes widgets as short tuples and saves them as lists of key and value pairs. The conversion
 * happens at the moment of saving, except for rows nested inside a field, which are converted
 * where they are written. Small lookups turn the names of workspaces, tags and units into ids, so
 * all of these must exist before this runs. The three home layouts are saved first, each under its
 * own position, and the navigation bars follow.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { Widgets } from '../records/widgets'
import { defineDemo } from './fill'
import { companySite } from './links'
import { headOffice, partners, shops } from './organisation'
import { demoWorkspaces, type DemoWorkspace } from './workspaces'

type Values = Record<string, unknown>
/**
 * The last two parts are optional: ['section-end'] has neither. A block with styling but no fields
 * still needs an empty object in between, as the separator shows.
 */
type Block = [type: string, fields?: Values, styling?: Values]

/**
 * Turns { limit: 3 } into [{ key: 'limit', value: 3 }]. Parts left out of a block arrive as
 * undefined and give an empty list. Only the top level is converted, so nested objects stay as
 * they are.
 */
const toList = (values: Values = {}) => Object.entries(values).map(([key, value]) => ({ key, value }))
/**
 * A choice is stored as a list even when it holds a single item, and the helpers for units, tags,
 * feeds and categories follow the same form.
 */
const icon = (name: string) => [{ value: name, name }]
/**
 * Puts the whole image into the field as text, so no upload is needed. The type is fixed, so the
 * file must be a WebP image.
 */
const picture = (name: string) =>
  `data:image/webp;base64,${readFileSync(join(import.meta.dirname, 'files', name)).toString('base64')}`
const unit = ({ id, name }: { id: number; name: string }) => [{ value: id, name }]

/**
 * Spread into the fields of an entry to hide it from partners.
 */
const forStaff = { excludedOrganizationUnits: unit(partners) }

const white = { bgColor: '#FFFFFF' }
/**
 * Takes the size and then a pair of colours, as in tile('one-half', ...blue), where the first
 * colour is the background and the second the icon.
 */
const tile = (size: string, iconBgColor: string, iconColor: string): Values => ({
  ...white,
  size,
  iconPosition: 'top-left-icon',
  iconShape: 'rounded',
  iconBgColor,
  iconColor,
})
/**
 * Background first, then icon. Declaring the pairs as const gives them a fixed length of two,
 * without which TypeScript would refuse to spread them into tile.
 */
const blue = ['#E8EDFB', '#2449B3'] as const
const green = ['#E2F3EC', '#0B7049'] as const
const orange = ['#FDEBDD', '#A63A0A'] as const
const purple = ['#F1E8F8', '#7A3FB0'] as const
/** Entries of a list in muted colours. */
const row = (title: string, iconName: string, [iconBgColor, iconColor]: readonly string[], values: Values) =>
  toList({ title, displayType: 'displayIconText', icon: icon(iconName), iconBgColor, iconColor, ...values })

/** An entry of a menu that leads to a screen. */
const link = (title: string, state: string, iconName: string, style: Values = {}): Block => [
  'link',
  { title, link: [{ name: title, value: state }] },
  { ...style, icon: icon(iconName) },
]
/**
 * A line inside a dropdown. Unlike link, it is converted at once, because toList does not reach
 * into the children of a block.
 */
const menuRow = (title: string, state: string) =>
  toList({
    repeaterType: 'link',
    'repeater-link-title': title,
    'repeater-link-link': [{ name: title, value: state }],
  })

/** The custom navigation bars. The platform shows them only when that is switched on. */
const menus: Record<number, Block[]> = {
  1: [['externalLink', { title: 'Découvrir Orival', link: companySite, linkTarget: '_blank' }]],
  2: [
    link('Actualités', 'auth.posts.feed', 'paragraph-bullets'),
    ['button', { title: 'Rechercher', action: 'openSearch' }, { icon: icon('search') }],
    link('Blog', 'auth.blog.articles', 'newspaper', { visibility: 'web' }),
    [
      'dropdown',
      {
        title: 'Au quotidien',
        children: [
          menuRow('Mon activité', 'auth.campaigns.feed'),
          menuRow('Annuaire', 'auth.phonebookv2'),
          menuRow("Pages d'aide", 'auth.helpdesk.categories'),
          menuRow('Gestion des créneaux', 'auth.slots'),
        ],
      },
      { icon: icon('briefcase') },
    ],
    [
      'dropdown',
      {
        title: 'Gérer',
        children: [
          menuRow('Gestion des campagnes', 'auth.dashboard.campaigns.home'),
          menuRow('Activités des campagnes', 'auth.dashboard.activities.home'),
          menuRow('Gestion des réalisations', 'auth.missions.dashboard.inbox'),
          menuRow('Gestion du blog', 'auth.blog.admin'),
          menuRow('Actualités à valider', 'auth.posts.review'),
          menuRow('Stats', 'auth.stats'),
          menuRow('Metrics', 'auth.metrics.dashboard'),
        ],
      },
      { visibility: 'web', icon: icon('cog') },
    ],
    link('Discussions', 'auth.chat.channels', 'messages-bubble-double', { displayMode: 'icon' }),
    link('Notifications', 'auth.notifications', 'alarm-bell', { displayMode: 'icon' }),
    link('Mon profil', 'auth.my-profile', 'single-man-circle'),
    link('Se déconnecter', 'auth.logout', 'logout', { visibility: 'web' }),
  ],
}

/** The widgets of the phone's home and of the columns beside the feed. */
export default defineDemo(45, ({ store, organisation, clock, workspaces, posts }, { person }) => {
  const widgets = new Widgets(store, organisation, clock)
  // Looks up each workspace and returns its id, title and category. The key used here is the short
  // name from demoWorkspaces, while the name that is stored is the workspace's own.
  const feeds = (...names: DemoWorkspace[]) =>
    names.map((name) => {
      const { id, name: title, categoryId } = workspaces.all.get(demoWorkspaces[name])!
      return { value: id, name: title, category: { id: categoryId } }
    })
  const category = (value: number) => [{ value, name: workspaces.categories.get(value)!.name }]
  const tag = (name: string) => [{ value: posts.tags.find((each) => each.name === name)!.id, name }]
  // Takes the first resource category, whichever it is. At least one must exist, or this line
  // throws.
  const [{ id, name }] = store.collection<{ id: number; name: string }>('resource_categories').all()
  const folder = [{ value: id, name }]
  const winner = person('Chloé Barbier')

  // The list is flat, and its order is the order in which the widgets are saved. A section is
  // whatever stands between section-start and section-end, so a block moved past either of them
  // changes section. The tiles inside add up to full rows: three of one-third, or two-third with
  // one-third.
  const springboard: Block[] = [
    [
      'action',
      { title: 'Poster une actualité', actionType: 'postToAll', icon: icon('pencil-1') },
      tile('one-half', ...blue),
    ],
    ['missions', { title: 'Mes missions', icon: icon('flag') }, tile('one-half', ...green)],
    [
      'chats',
      { title: 'Mes discussions', limit: 3 },
      { ...white, cardBgColor: '#F7F8FB', iconBgColor: '#E8EDFB', iconColor: '#2449B3' },
    ],
    ['posts', { title: 'À la une', limit: 5 }, { layoutMode: 'slider' }],
    ['calendar', { title: 'Agenda' }],
    [
      'title',
      { title: 'Au quotidien' },
      { fontSize: 18, titleAlign: 'text-left', marginTopSize: 8, marginBottomSize: 8, marginLeftSize: 4 },
    ],
    ['section-start', { title: 'Au quotidien' }, { maxHeight: 264 }],
    [
      'shortcut',
      { title: 'Fiches', feed: feeds('sheets'), displayMode: 'folders', icon: icon('folder') },
      tile('one-third', ...blue),
    ],
    ['shortcut', { title: 'Jardin', feed: feeds('garden'), icon: icon('leaf') }, tile('one-third', ...green)],
    [
      'shortcut',
      { title: 'Formation', feed: feeds('training'), icon: icon('graduation') },
      tile('one-third', ...purple),
    ],
    [
      'shortcut',
      { title: 'Vitrines', feed: feeds('windows'), displayMode: 'tile', icon: icon('camera') },
      tile('one-third', ...orange),
    ],
    [
      'shortcut',
      { title: 'Sondages', shortcutType: 'toCampaignType', campaignType: 'survey', icon: icon('chart-bar') },
      tile('one-third', ...purple),
    ],
    ['sharedDocument', { title: 'Classeurs', icon: icon('library'), category: folder }, tile('one-third', ...blue)],
    [
      'shortcut',
      { title: 'Travaux et incidents', feed: feeds('works'), displayMode: 'tables', icon: icon('wrench') },
      tile('one-half', ...orange),
    ],
    [
      'shortcut',
      { title: 'Mes abonnements', shortcutType: 'toSubscriptionManagement', icon: icon('alarm-bell') },
      tile('one-half', ...green),
    ],
    [
      'shortcut',
      {
        title: 'Notre charte de l’accueil',
        shortcutType: 'toLink',
        link: `${companySite}/demo/charte`,
        icon: icon('handshake'),
      },
      tile('two-third', ...blue),
    ],
    [
      'shortcut',
      { title: 'Alertes', shortcutType: 'toSharedTag', tag: tag('Sécurité'), icon: icon('shield-check') },
      tile('one-third', ...orange),
    ],
    ['section-end'],
    ['campaigns', { title: 'À vous de jouer', limit: 3 }, { ...white, layoutMode: 'slider' }],
    ['feedback', { title: 'Votre avis compte' }, white],
    ['blogArticles', { title: 'Le magazine', limit: 3 }, white],
    ['notifications', { title: 'Ce que j’ai manqué', limit: 3 }, white],
    ['tags', { title: 'Mes tags' }, { ...white, isFoldable: true }],
  ]

  // Rows in the shortcuts widget limit their audience in two ways: forStaff leaves partners out,
  // while organizationUnits names the only unit concerned. The last shortcut is written with
  // toList instead of row, because it leads to a tag and has neither an icon nor the display type
  // that row adds.
  const left: Block[] = [
    ['missions', { title: 'Mes missions', icon: icon('flag'), ...forStaff }, tile('full', ...green)],
    [
      'category',
      { title: 'Vie de l’entreprise', category: category(1) },
      { ...white, isFoldable: true, isFoldedByDefault: false },
    ],
    [
      'category',
      { title: 'Nos magasins', category: category(2) },
      { ...white, isFoldable: true, isFoldedByDefault: false },
    ],
    [
      'category',
      { title: 'Savoir-faire', category: category(3) },
      { ...white, isFoldable: true, isFoldedByDefault: false },
    ],
    ['tree', { title: 'Filtrer par lieu' }, { marginTopSize: 0, marginBottomSize: 0 }],
    [
      'shortcuts',
      {
        title: 'Mes raccourcis',
        shortcuts: [
          row('Les procédures', 'folder', blue, { feed: feeds('sheets'), displayMode: 'folders', ...forStaff }),
          row('Offres d’emploi internes', 'briefcase', purple, { feed: feeds('jobs'), ...forStaff }),
          row('Signaler un incident', 'wrench', orange, { feed: feeds('works'), organizationUnits: unit(shops) }),
          row('Le comité Orival 2030', 'compass', green, {
            feed: feeds('committee'),
            organizationUnits: unit(headOffice),
          }),
          toList({
            title: 'Bonnes pratiques',
            shortcutType: 'toSharedTag',
            tag: tag('Bonnes pratiques'),
            iconBgColor: green[0],
            iconColor: green[1],
          }),
        ],
      },
      white,
    ],
    ['sharedDocument', { title: 'Espace ressources', icon: icon('library'), category: folder }, tile('full', ...blue)],
    ['tags', { title: 'Les essentiels', tagsType: 'essential' }, white],
  ]

  // The ambassador's figure is fixed, not counted from the posts, and it appears twice, as value
  // and as score; change both together. The section in images holds the picture and the text.
  const right: Block[] = [
    ['calendar', { title: 'Agenda des magasins' }],
    ['campaigns', { title: 'Campagnes en cours', displayMode: 'latestByCount' }, white],
    [
      'ambassador',
      {
        title: 'Ambassadrice du mois',
        ambassador: {
          criterion: 'total_comments',
          value: 42,
          user: { value: winner.id, name: winner.full_name, score: 42, image_profile_name: winner.image_profile_name },
        },
      },
      { ...white, size: 'full' },
    ],
    ['separator', {}, { marginTopSize: 8, marginBottomSize: 16, borderSize: 1, borderColor: '#C9D0DC' }],
    ['section-start', { title: 'En images' }, { layoutMode: 'slider', maxHeight: 420 }],
    ['image', { title: 'La serre de Nantes', image: picture('serre-1.webp'), hideTitle: false }, white],
    [
      'text',
      {
        title: 'Le saviez-vous ?',
        text: 'Un arrosage le matin vaut deux arrosages à midi : conseillez-le à vos clients dès les premières chaleurs.',
      },
      white,
    ],
    ['section-end'],
    ['rss', { title: 'Les nouvelles de la filière', link: `${companySite}/demo/filiere.rss`, offset: 3 }, white],
    ['iframe', { title: 'Notre charte de l’accueil', link: `${companySite}/demo/charte`, autoRefresh: false }, white],
  ]

  // Saves one layout: first the settings of the whole column, then its blocks. No rank is passed
  // along, so the order of the array is the only order the blocks have.
  const add = (position: number, blocks: Block[], styling: Values) => {
    widgets.saveConfig('homepage', position, toList(styling))
    for (const [type, fields, styles] of blocks)
      widgets.save('homepage', { type, position, fields: toList(fields), styling: toList(styles) })
  }
  // Positions 1 and 2 are the columns beside the feed and share the same spacing; 3 is the phone's
  // home.
  add(1, left, { marginTopBottomSize: 0, marginLeftRightSize: 0, gutterSize: 12 })
  add(2, right, { marginTopBottomSize: 0, marginLeftRightSize: 0, gutterSize: 12 })
  add(3, springboard, {
    bgColor: '#F3F5F9',
    marginTopBottomSize: 12,
    marginLeftRightSize: 12,
    gutterSize: 10,
    roundSize: 12,
  })
  // Object.entries returns the keys as text, so '1' and '2' are turned back into numbers before
  // they are stored as positions. Unlike the home layouts, the bars have no settings of their own
  // to save.
  for (const [position, blocks] of Object.entries(menus))
    for (const [type, fields, styling] of blocks)
      widgets.save('navbar', {
        type,
        position: Number(position),
        fields: toList(fields),
        styling: toList(styling),
      })
})
