/*
 * Defines the kinds of navigation bar entries and assembles the settings of one entry on request.
 * `getNavbarFields` joins a title, the audience and the settings of the kind. For a dropdown it
 * calls `menuEntries`, which calls `getNavbarFields` again for each kind allowed in a menu and
 * passes the results through `toRowField`, so that they can sit side by side in one row.
 */
import { actionTypes } from './actionTypes'
import { choice, link, picker, targets, text, when, whenAll } from './definitions'
import type { WidgetCondition, WidgetFieldDefinition } from './records'

const notImported = { ignoreFromImport: true }
/**
 * Copies the definitions before marking them, since `targets` is also used for the shortcut rows
 * of the homepage, which must not get the mark.
 */
const navbarTargets = targets.map((definition) => ({ ...definition, ...notImported }))

/**
 * Both conditions are needed: `displayMode` defaults to `popup` whatever the action is, so on its
 * own it would also match a button that opens the search.
 */
const popupOnly = whenAll(['action', 'openMobileAnchor'], ['displayMode', 'popup'])

/**
 * The kinds of entries in a navigation bar, in the order in which they are offered. The settings for the title and the
 * audience are added to these.
 */
export const navbarKinds: Record<string, { name: string; fields: WidgetFieldDefinition[] }> = {
  link: { name: 'Lien interne', fields: [picker('routes', 'link', 'Cible du lien')] },
  externalLink: {
    name: 'Lien externe',
    fields: [
      link('link', 'Cible du lien'),
      choice('linkTarget', "Mode d'ouverture du lien", '_self', [
        ['_self', 'Ouvrir dans le même onglet'],
        ['_blank', 'Ouvrir dans un nouvel onglet'],
        ['_popup', 'Ouvrir dans une pop-up'],
      ]),
      text('popupTitle', 'Titre de la pop-up', when('linkTarget', '_popup')),
    ],
  },
  dropdown: { name: 'Menu déroulant', fields: [] },
  button: {
    name: "Bouton d'action",
    fields: [
      choice('action', 'Action au clic', 'openComposer', [
        ['openComposer', 'Poster une actualité'],
        ['openMobileAnchor', "Ouvrir l'ancre mobile"],
        ['openSearch', 'Rechercher'],
        ['openTree', 'Filtrer les actualités'],
        ['openMissions', 'Ouvrir les missions (pour les magasins)'],
        ['openRealizations', 'Ouvrir les réalisations'],
        ['openEssentials', 'Ouvrir les essentiels'],
      ]),
      choice('actionType', "Type d'action", 'postToFeed', actionTypes, when('action', 'openComposer')),
      picker('feeds', 'feeds', 'Choisir le ou les data feeds', {
        multiple: true,
        ...notImported,
        ...whenAll(['action', 'openComposer'], ['actionType', 'postToFeed']),
      }),
      picker('categories', 'category', 'Choisir la catégorie', {
        ...notImported,
        ...whenAll(['action', 'openComposer'], ['actionType', 'postToCategory']),
      }),
      choice(
        'displayMode',
        "Mode d'affichage",
        'popup',
        [
          ['popup', 'Fenêtre pop-up (par défaut)'],
          ['fixed', 'Fenêtre fixe'],
        ],
        when('action', 'openMobileAnchor'),
      ),
      choice(
        'hideHeader',
        'Masquer le header',
        false,
        [
          [false, 'Non (par défaut)'],
          [true, 'Oui'],
        ],
        popupOnly,
      ),
      choice(
        'openDirection',
        "Direction à l'ouverture",
        'from-bottom',
        [
          ['from-bottom', 'Depuis le bas (par défaut)'],
          ['from-right', 'Depuis la droite'],
          ['from-left', 'Depuis la gauche'],
        ],
        popupOnly,
      ),
    ],
  },
  image: { name: 'Image', fields: [picker('image', 'image', 'Image')] },
  separator: { name: 'Séparateur', fields: [] },
}

/** The settings of one kind of entry. Entries within a menu have no audience of their own. */
export function getNavbarFields(type: string, name: string, isChild = false): WidgetFieldDefinition[] {
  // The dropdown has an empty list in the table because its settings are derived from the table
  // itself, which must exist first. An unknown type adds no settings, leaving the title and,
  // outside a menu, the audience.
  const own = type === 'dropdown' ? [menuEntries()] : (navbarKinds[type]?.fields ?? [])
  return [text('title', 'Titre du lien', { value: name }), ...(isChild ? [] : navbarTargets), ...own]
}

/** An entry of a menu can have any kind, so it gets the settings of all kinds, under names of their own. */
function menuEntries() {
  // Leaving out `dropdown` is what ends the recursion, as `getNavbarFields` would otherwise call
  // back into this function without end. What remains is `link`, `externalLink` and `button`.
  const kinds = Object.entries(navbarKinds).filter(([type]) => !['image', 'dropdown', 'separator'].includes(type))
  const fields = kinds.flatMap(([type, { name }]) =>
    getNavbarFields(type, name, true).map((definition) => toRowField(type, definition)),
  )
  // The values are the bare type names, which `toRowField` compares with in its condition on
  // `repeaterType`.
  const types = kinds.map(([type, { name }]): [string, string] => [type, name])
  return picker('repeater', 'children', 'Liste des éléments du menu', {
    fields: [
      choice('repeaterType', "Type d'élément", 'link', types),
      ...fields,
      picker('icons', 'repeaterIcon', 'Icône'),
    ],
  })
}

function toRowField(type: string, { condition, conditions = [], ...definition }: WidgetFieldDefinition) {
  // Without the type in the key, kinds would clash: `link` and `externalLink` both have a setting
  // called `link`, which become `repeater-link-link` and `repeater-externalLink-link`.
  const toRowKey = (key: string) => `repeater-${type}-${key}`
  // A definition can carry a single `condition`, a list of `conditions`, or neither. Both are
  // taken out of `definition` and merged here, so no condition with an old key is left behind.
  const own = [...(condition ? [condition] : []), ...conditions]
  const isOfThisKind: WidgetCondition = { key: 'repeaterType', operator: '=', value: type }
  // The keys inside conditions are renamed along with the setting, but `repeaterType` is not, as
  // the whole row shares it. For `popupTitle` of an external link, the key becomes
  // `repeater-externalLink-popupTitle`, and its conditions are `repeaterType` = `externalLink` and
  // `repeater-externalLink-linkTarget` = `_popup`.
  return {
    ...definition,
    key: toRowKey(definition.key),
    conditions: [isOfThisKind, ...own.map((each) => ({ ...each, key: toRowKey(each.key) }))],
  }
}
