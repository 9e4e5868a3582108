/*
 * Gives the Swiss German wording for texts whose key is the French text itself. The shared German
 * table comes first and the entries below are laid over it, with «…» for quotations and "ss" in
 * place of ß. A shared text that needs either of these spellings has to be repeated here.
 */
import { german } from '@/core/translations/germanFromFrench'
import type { FromFrench } from './en'

/**
 * The order counts: with the spread at the end, a shared entry would replace the Swiss one.
 */
const texts: FromFrench = {
  ...german,

  // Accounts, data feeds, forms and levels
  '(déjà lié à "{{ name }}")': '(bereits mit «{{ name }}» verknüpft)',
  'Le formulaire "{{ name }}" a été sauvegardé !': 'Das Formular «{{ name }}» wurde gespeichert',
  'Visible si "{{ label }}" est égal à "{{ values }}"': 'Sichtbar, wenn «{{ label }}» gleich «{{ values }}» ist',
  'Exclure des actualités': 'Beiträge ausschliessen',

  // Widgets and menus
  'Êtes-vous sûr de vouloir dupliquer ce widget vers {{ name }} ?':
    'Möchten Sie dieses Widget nach «{{ name }}» duplizieren?',
  'Grand format': 'Grosses Format',
  "Taille de l'arrondi": 'Grösse der Rundung',
  'Taille maximum du bloc': 'Maximale Grösse des Blocks',
  'Taille du texte': 'Textgrösse',
  'Éléments (affichage Grande icône)': 'Elemente (grosses Symbol)',
  "Taille de l'image": 'Bildgrösse',
  'Grande icône': 'Grosses Symbol',

  // Settings of the platform
  'Message pour le niveau Alerte': 'Text der Stufe «Warnung»',
  'Message pour le niveau Tracking': 'Text der Stufe «Tracking»',

  // Campaigns, recommendations and other screens
  'en vue essentiels': 'in der Ansicht «Wichtiges»',
}

export default texts
