/*
 * Completes the shared German names of controls with Swiss spelling: "ss" for ß and «…» for
 * quotations. These entries follow the spread, so they win over shared texts of the same key.
 */
import { german } from '@/core/translations/german'
import type { OwnTexts } from './fr'

const texts: OwnTexts = {
  ...german,
  UI_LIVE_QUIT_FAILED:
    'Sie konnten nicht vom Event abgemeldet werden. Möchten Sie diesen Bildschirm trotzdem schliessen?',
  UI_CLOSE_UNFINISHED: 'Sie sind noch nicht fertig. Möchten Sie dieses Fenster schliessen?',
  UI_CLOSE: 'Schliessen',
  UI_TEXT_SIZE: 'Textgrösse',
  UI_LARGE: 'Gross',
  UI_HUGE: 'Sehr gross',
  UI_INDENT: 'Einzug vergrössern',
  UI_ZOOM_IN: 'Vergrössern',
  UI_CONFIRM_RESTORE: 'Möchten Sie den Standardwert von «{{ name }}» wiederherstellen?',
}

export default texts
