/*
 * Gives the German wording for texts whose key is the French text itself. The shared German table
 * is spread first, so an entry below wins where both have the same key. The entries here hold „…“
 * or an ß, the two points in which the Swiss table spells them otherwise.
 */
import { german } from '@/core/translations/germanFromFrench'
import type { FromFrench } from './en'

/**
 * A key must stay the French text letter for letter, and {{ name }} keeps its name in the
 * translation.
 */
const texts: FromFrench = {
  ...german,

  // Accounts, data feeds, forms and levels
  '(déjà lié à "{{ name }}")': '(bereits mit „{{ name }}“ verknüpft)',
  'Le formulaire "{{ name }}" a été sauvegardé !': 'Das Formular „{{ name }}“ wurde gespeichert',
  'Visible si "{{ label }}" est égal à "{{ values }}"': 'Sichtbar, wenn „{{ label }}“ gleich „{{ values }}“ ist',
  'Exclure des actualités': 'Beiträge ausschließen',

  // Widgets and menus
  'Êtes-vous sûr de vouloir dupliquer ce widget vers {{ name }} ?':
    'Möchten Sie dieses Widget nach „{{ name }}“ duplizieren?',
  'Grand format': 'Großes Format',
  "Taille de l'arrondi": 'Größe der Rundung',
  'Taille maximum du bloc': 'Maximale Größe des Blocks',
  'Taille du texte': 'Textgröße',
  'Éléments (affichage Grande icône)': 'Elemente (großes Symbol)',
  "Taille de l'image": 'Bildgröße',
  'Grande icône': 'Großes Symbol',

  // Settings of the platform
  'Message pour le niveau Alerte': 'Text der Stufe „Warnung“',
  'Message pour le niveau Tracking': 'Text der Stufe „Tracking“',

  // Campaigns, recommendations and other screens
  'en vue essentiels': 'in der Ansicht „Wichtiges“',
}

export default texts
