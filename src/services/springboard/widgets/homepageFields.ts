/*
 * Builds the table of homepage widget types, giving each one a display name and a list of setting
 * definitions. The constants and helpers at the top are parts that get spread into that table,
 * which is put together once when the module loads. Settings depend on one another through plain
 * key strings: a condition such as the one on `shortcutType` names the key of another setting in
 * the same list. Renaming a key or a choice value therefore means changing the conditions that
 * mention it, and the compiler does not point them out. Values already stored under the old key
 * would no longer be found by `fillIn`, which then falls back to the default.
 */
import build from '@build-config'
import { actionTypes } from './actionTypes'
import { choice, color, link, picker, slider, targets, text, when } from './definitions'
import type { WidgetFieldDefinition } from './records'

/**
 * Read once at load time from the build configuration. It may be absent, so code below tests it
 * before reading `shortcut_type` and `label` from it.
 */
const { extranet } = build

/**
 * Each pair is the stored value followed by its label. The values are what the conditions on
 * `shortcutType` compare with, so they must stay the same as the strings used there. The final
 * spread adds one pair when `extranet` is set and nothing when it is not, and the cast keeps that
 * pair a two-part tuple, as the declared type demands. Types such as `toMissions` and
 * `toTopAmbassador` have no setting that depends on them, as they need no further target.
 */
const shortcutTypes: [string, string][] = [
  ['toFeed', 'Raccourci vers un data feed (par défaut)'],
  ['toCategory', 'Raccourci vers une catégorie'],
  ['toSharedTag', 'Raccourci vers un tag partagé'],
  ['toCampaignType', 'Raccourci vers un type de campagne'],
  ['toMissions', 'Raccourci vers les missions'],
  ['toLink', 'Raccourci vers un lien'],
  ['toAndroidPackageName', 'Raccourci vers une application Android (app package name)'],
  ['toSubscriptionManagement', 'Raccourci vers la gestion des abonnements'],
  ['toTopAmbassador', "Raccourci vers la suggestion d'actualités"],
  ...(extranet ? [[extranet.shortcut_type, extranet.label] as [string, string]] : []),
]

/**
 * Used twice: as it stands for the target of a shortcut, where `product` is the default, and in
 * the `campaigns` kind, where `all` is put in front of it as the default. That is why no label
 * here carries the mark for the default. A value added here shows up in both places.
 */
const campaignTypes: [string, string][] = [
  ['product', 'QV_PRODUCT_TITLE'],
  ['social', 'QV_SOCIAL_TITLE'],
  ['recruiting', 'QV_RECRUITING_TITLE'],
  ['survey', 'QV_SURVEY_TITLE'],
]

/**
 * The mark "(par défaut)" in a label is only text. What makes `posts` the default is the third
 * argument of `choice` in `shortcutDisplay`, so changing the default means changing both.
 */
const displayModes: [string, string][] = [
  ['posts', 'Affichage flux (par défaut)'],
  ['calendar', 'Affichage calendaire'],
  ['tables', 'Affichage tableau'],
  ['tile', 'Affichage tuiles'],
  ['folders', 'Affichage documentaire'],
]

/**
 * Returns a choice whose stored value is the boolean `true`, not a string, which is what a
 * condition such as `when('autoRefresh', true)` is written against. For example, `yes()` gives
 * `[true, 'Oui']` and `yes(usual('Oui'))` gives `[true, 'Oui (par défaut)']`.
 */
const yes = (name = 'Oui'): [boolean, string] => [true, name]
/**
 * The place of a pair in its list does not decide the default. In the `rss` kind, `showContent`
 * lists `yes()` first and still starts as `false`, because `false` is passed to `choice` as the
 * value.
 */
const no = (name = 'Non'): [boolean, string] => [false, name]
/**
 * Adds the mark to the label and nothing else. It has to be put on the choice whose value is
 * passed as the default, as with `true` and `yes(usual('Oui'))` in `refreshing`.
 */
const usual = (name: string) => `${name} (par défaut)`
/**
 * Spread into one options object together with the result of `when`, because a picker takes its
 * options and its condition in the same last argument. In such a spread a later property replaces
 * an earlier one of the same name.
 */
const several = { multiple: true }

/** Either an icon with a title, or a picture. */
const iconTextOrImage = [
  choice('displayType', "Type d'affichage", 'displayIconText', [
    ['displayIconText', 'Icône et texte (par défaut)'],
    ['displayImage', 'Image'],
  ]),
  picker('icons', 'icon', 'Icône', when('displayType', 'displayIconText')),
  picker('image', 'image', 'Image', when('displayType', 'displayImage')),
]

/**
 * Differs from `iconTextOrImage` in its first choice: the value is `displayIcon` instead of
 * `displayIconText`, and the condition of the icon picker follows it. Swapping one list for the
 * other would leave stored `displayType` values that match none of the offered choices. The
 * `missions` kind uses this very array while `sharedDocument` spreads it, so adding to it in place
 * would change both this constant and `missions`.
 */
const iconOrImage = [
  choice('displayType', "Type d'affichage", 'displayIcon', [
    ['displayIcon', 'Icône (par défaut)'],
    ['displayImage', 'Image'],
  ]),
  picker('icons', 'icon', 'Icône', when('displayType', 'displayIcon')),
  picker('image', 'image', 'Image', when('displayType', 'displayImage')),
]

/** Where a shortcut leads. Used for single shortcuts and for lists of them. */
const shortcutTargets = [
  picker('feeds', 'feed', 'Choisir le data feed', { ...several, ...when('shortcutType', 'toFeed') }),
  picker('categories', 'category', 'Choisir la catégorie', when('shortcutType', 'toCategory')),
  picker('tags', 'tag', 'Choisir le tag partagé', when('shortcutType', 'toSharedTag')),
]
/**
 * One definition object that stands in both the single shortcut and the rows of a shortcut list.
 * The conditions in `shortcutTargets`, `shortcutDisplay` and `shortcutLink` name its key, so a
 * list that spreads those parts has to contain this setting as well.
 */
const shortcutType = choice('shortcutType', 'Type de raccourci', 'toFeed', shortcutTypes)
/**
 * The bar in `toFeed|toCategory` separates alternatives within one condition, so a shortcut type
 * must not contain a bar itself. With `toCategory` the display mode is asked for and the campaign
 * type is not; with `toCampaignType` it is the other way round.
 */
const shortcutDisplay = [
  choice(
    'displayMode',
    "Mode d'affichage pour les actualités",
    'posts',
    displayModes,
    when('shortcutType', 'toFeed|toCategory'),
  ),
  choice(
    'campaignType',
    'Choisir le type de campagne',
    'product',
    campaignTypes,
    when('shortcutType', 'toCampaignType'),
  ),
]
/**
 * The setting for how the link opens also depends on `toLink`, but it is not shared: each list
 * defines its own `linkTarget`. A single shortcut can also use `_popup`, which brings up the title
 * of the pop-up, whereas a row of a list offers just `_blank` and `_self`.
 */
const shortcutLink = link('link', 'Lien', when('shortcutType', 'toLink'))

/**
 * The settings of one row in the `shortcuts` repeater. A row is not a widget, so the title and
 * audience that are added to widgets elsewhere have to be listed here by hand. Conditions name
 * keys within the same row, and the keys need no prefix because the rows all have the same
 * settings. The icon picker depends on `displayIconText`, and since `displayType` starts as
 * `displayFirstLetterText`, it is not asked for at first.
 */
const shortcutRow: WidgetFieldDefinition[] = [
  text('title', 'Titre du raccourci', { value: 'Titre du raccourci' }),
  shortcutType,
  ...targets,
  ...shortcutTargets,
  ...shortcutDisplay,
  shortcutLink,
  choice(
    'linkTarget',
    "Mode d'ouverture du lien",
    '_blank',
    [
      ['_blank', 'Ouvrir dans un nouvel onglet (par défaut)'],
      ['_self', 'Ouvrir dans le même onglet'],
    ],
    when('shortcutType', 'toLink'),
  ),
  choice(
    'displayType',
    "Type d'affichage",
    'displayFirstLetterText',
    [
      ['displayFirstLetterText', 'Première lettre du titre et texte (par défaut)'],
      ['displayIconText', 'Icône et texte'],
    ],
    when('shortcutType', 'toSharedTag', '!='),
  ),
  picker('icons', 'icon', 'Icône', when('displayType', 'displayIconText')),
  color('iconBgColor', "Couleur de fond de l'icône"),
  color('iconColor', "Couleur de l'icône ou de la lettre"),
]

/**
 * Makes a new pair of settings on each call, with the starting interval as the one difference: 30
 * minutes for `rss` and 5 for `iframe`. The slider runs from 5 to 120 in steps of 5, so `minutes`
 * should be a multiple of 5 within that range. Refreshing is on by default, so the interval
 * applies even when nothing has been stored.
 */
const refreshing = (minutes: number) => [
  choice('autoRefresh', 'Rafraîchir automatiquement le widget', true, [yes(usual('Oui')), no()]),
  slider(
    'autoRefreshInterval',
    'Intervalle pour le rafraîchissement auto.',
    [5, 120, 5],
    'minute(s)',
    minutes,
    when('autoRefresh', true),
  ),
]

/**
 * Offers 3, 6 or 9 elements. No starting value is passed here, so it is left to `slider`.
 * `notifications` and `chats` hold the same object, and a change for one is a change for both.
 */
const elementLimit = slider('limit', "Nombre d'élements à afficher", [3, 9, 3], 'élement(s)')

/**
 * The kinds of widgets on the homepage, in the order in which they are offered. The settings for the title and the
 * audience are added to these.
 */
export const homepageFields: Record<string, { name: string; fields: WidgetFieldDefinition[] }> = {
  'section-start': { name: 'Bloc de début de section', fields: [] },
  'section-end': { name: 'Bloc de fin de section', fields: [] },
  action: {
    name: "Bloc d'action",
    fields: [
      choice('actionType', "Type d'action", 'postToFeed', actionTypes),
      picker('feeds', 'feeds', 'Choisir le ou les data feeds', { ...several, ...when('actionType', 'postToFeed') }),
      picker('categories', 'category', 'Choisir la catégorie', when('actionType', 'postToCategory')),
      ...iconTextOrImage,
    ],
  },
  shortcut: {
    name: 'Bloc de raccourci',
    fields: [
      shortcutType,
      ...shortcutTargets,
      choice(
        'subscriptionTarget',
        'Choisir la cible du lien',
        'first-opened',
        [
          ['first-opened', 'Première catégorie ouverte (par défaut)'],
          ['all-opened', 'Toutes les catégories dépliées'],
          ['all-closed', 'Toutes les catégories repliées'],
          ['one-opened', 'Avoir une catégorie ouverte'],
        ],
        { required: false, ...when('shortcutType', 'toSubscriptionManagement') },
      ),
      picker('categories', 'subscriptionCategoryTarget', 'Choisir la catégorie ouverte', {
        ...several,
        ...when('subscriptionTarget', 'one-opened'),
      }),
      ...shortcutDisplay,
      shortcutLink,
      text('androidPackageName', 'Android Package Name', when('shortcutType', 'toAndroidPackageName')),
      link('playStoreLink', 'Lien Google Play', when('shortcutType', 'toAndroidPackageName')),
      choice(
        'linkTarget',
        "Mode d'ouverture du lien",
        '_blank',
        [
          ['_popup', 'Ouvrir dans une pop-up'],
          ['_self', 'Ouvrir dans le même onglet'],
          ['_blank', 'Ouvrir dans un nouvel onglet'],
        ],
        when('shortcutType', 'toLink'),
      ),
      text('popupTitle', 'Titre de la pop-up', when('linkTarget', '_popup')),
      ...iconTextOrImage,
    ],
  },
  shortcuts: {
    name: 'Bloc de liste de raccourcis',
    fields: [picker('repeater', 'shortcuts', 'Liste des raccourcis', { fields: shortcutRow })],
  },
  tree: {
    name: 'Bloc de filtrage des flux',
    fields: [choice('hideStroke', 'Masquer la flèche quand un filre est appliqué', false, [yes(), no(usual('Non'))])],
  },
  category: { name: 'Bloc de catégorie', fields: [picker('categories', 'category', 'Choisir la catégorie')] },
  search: { name: 'Bloc de recherche', fields: [] },
  campaigns: {
    name: 'Bloc de campagnes',
    fields: [
      choice('displayMode', "Mode d'affichage", 'latest', [
        ['latest', 'Dernières campagnes (par défaut)'],
        ['latestByCount', 'Nombre de campagnes en cours'],
        ['selectedCampaigns', 'Campagnes sélectionnées'],
      ]),
      choice(
        'campaignType',
        'Filtrer par type',
        'all',
        [['all', 'Tous les types'], ...campaignTypes],
        when('displayMode', 'latest'),
      ),
      slider(
        'limit',
        'Nombre de campagnes à afficher',
        [1, 5, 1],
        'campagne(s)',
        undefined,
        when('displayMode', 'latest'),
      ),
      picker('campaigns', 'campaigns', 'Choisir les campagnes à afficher', when('displayMode', 'selectedCampaigns')),
    ],
  },
  blogArticles: {
    name: "Bloc d'articles du blog",
    fields: [
      choice('displayMode', "Mode d'affichage", 'latest', [
        ['latest', 'Derniers articles publiés (par défaut)'],
        ['selectedBlogArticles', 'Articles sélectionnés'],
        ['categoryBlogArticles', 'Articles par catégorie'],
      ]),
      choice('displayType', "Type d'affichage", 'small', [
        ['small', 'Petit format (par défaut)'],
        ['big', 'Grand format'],
      ]),
      picker(
        'categoryBlogArticles',
        'categoryBlogArticle',
        "Choisir la catégorie d'articles à afficher",
        when('displayMode', 'categoryBlogArticles'),
      ),
      slider(
        'limit',
        "Nombre d'articles à afficher",
        [1, 5, 1],
        'blogArticle(s)',
        undefined,
        when('displayMode', 'latest|categoryBlogArticles'),
      ),
      picker(
        'blogArticles',
        'blogArticles',
        'Choisir les articles à afficher',
        when('displayMode', 'selectedBlogArticles'),
      ),
    ],
  },
  posts: {
    name: "Bloc d'actualités",
    fields: [
      choice('displayMode', "Mode d'affichage", 'latest', [
        ['latest', 'Dernières actualités (par défaut)'],
        ['latestByFeeds', "Dernières actualités d'un data feed"],
        ['latestBySharedTag', "Dernières actualités d'un tag partagé"],
      ]),
      picker('feeds', 'feeds', 'Choisir le ou les data feed(s)', {
        ...several,
        ...when('displayMode', 'latestByFeeds'),
      }),
      picker('tags', 'tag', 'Choisir le tag partagé', when('displayMode', 'latestBySharedTag')),
      slider('limit', "Nombre d'actualités à afficher", [1, 5, 1], 'actualité(s)'),
      choice('openMode', "Mode d'ouverture", 'link', [
        ['link', "Naviguer vers l'actualité (par défaut)"],
        ['popup', "Ouvrir l'actualité dans une pop-up"],
      ]),
    ],
  },
  missions: { name: 'Bloc des missions', fields: iconOrImage },
  notifications: { name: 'Bloc de notifications', fields: [elementLimit] },
  chats: { name: 'Bloc de discussions', fields: [elementLimit] },
  tags: {
    name: 'Bloc des tags',
    fields: [
      choice('tagsType', 'Type des tags', 'personal', [
        ['personal', 'Tags personnels (par défaut)'],
        ['shared', 'Tags partagés'],
        ['essential', 'Tags essentiels'],
      ]),
    ],
  },
  ambassador: {
    name: "Bloc d'ambassadeur",
    fields: [picker('ambassador', 'ambassador', "Choisir l'ambassadeur à mettre en avant")],
  },
  title: { name: 'Bloc de titre', fields: [] },
  text: { name: 'Bloc de texte', fields: [text('text', 'Texte à afficher')] },
  separator: { name: 'Bloc de séparation', fields: [] },
  image: {
    name: "Bloc d'image",
    fields: [
      picker('image', 'image', 'Image à afficher'),
      choice('hideTitle', 'Cacher le titre du bloc', true, [yes(usual('Oui')), no()]),
    ],
  },
  rss: {
    name: 'Bloc RSS',
    fields: [
      link('link', 'Lien du flux RSS'),
      choice('showTitle', 'Remplacer le titre du bloc par le titre du flux', true, [yes(usual('Oui')), no()]),
      slider('offset', 'Nombre de lien par page', [1, 10, 1], 'lien(s)', 4),
      choice('showContent', "Afficher le contenu de l'article", false, [yes(), no(usual('Non'))]),
      choice('showDate', 'Afficher la date', true, [yes(usual('Oui')), no()]),
      ...refreshing(30),
    ],
  },
  feedback: { name: 'Bloc demande de retour', fields: [] },
  sharedDocument: {
    name: 'Bloc espace ressource',
    fields: [
      ...iconOrImage,
      picker('sharedDocumentCategories', 'category', 'Choisir la catégorie', { multiple: false }),
    ],
  },
  iframe: {
    name: "Bloc d'intégration de sites",
    fields: [link('link', 'Lien de la page à intégrer'), ...refreshing(5)],
  },
  calendar: {
    name: 'Bloc de calendrier',
    fields: [
      choice('dataFrom', 'Récupérer les événements depuis', 'all', [
        ['all', 'Tous les data feeds calendaires (par défaut)'],
        ['categories', 'Restreindre à une ou plusieurs catégories'],
        ['feeds', 'Restreindre à un ou plusieurs data feeds'],
      ]),
      picker('categories', 'categories', 'Choisir la ou les catégorie(s)', {
        ...several,
        ...when('dataFrom', 'categories'),
      }),
      picker('feeds', 'feeds', 'Choisir le ou les data feed(s)', { ...several, ...when('dataFrom', 'feeds') }),
      choice('hasShowMore', "Limiter l'affichage à 3 éléments maximum", true, [yes(usual('Oui')), no()]),
      choice('hideCalendar', 'Ne pas afficher le calendrier', false, [no('Non  (par défaut)'), yes()]),
    ],
  },
}
