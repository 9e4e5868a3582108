/*
 * Completes the shared German names of controls with the texts that hold an ß or „…“. They follow
 * the spread, so they win over a shared text of the same key.
 */
import { german } from '@/core/translations/german'
import type { OwnTexts } from './fr'

const texts: OwnTexts = {
  ...german,
  UI_LIVE_QUIT_FAILED:
    'Sie konnten nicht vom Event abgemeldet werden. Möchten Sie diesen Bildschirm trotzdem schließen?',
  UI_CLOSE_UNFINISHED: 'Sie sind noch nicht fertig. Möchten Sie dieses Fenster schließen?',
  UI_CLOSE: 'Schließen',
  UI_TEXT_SIZE: 'Textgröße',
  UI_LARGE: 'Groß',
  UI_HUGE: 'Sehr groß',
  UI_INDENT: 'Einzug vergrößern',
  UI_ZOOM_IN: 'Vergrößern',
  UI_CONFIRM_RESTORE: 'Möchten Sie den Standardwert von „{{ name }}“ wiederherstellen?',
}

export default texts
