/*
 * Turns a file's MIME type into the icon, colour or description it is shown with. The table is
 * written by kind, with the types of a row in one string. On load it is turned round into a map
 * from type to kind, so that a call needs a single lookup. What the map doesn't hold falls back on
 * one default kind. The description alone goes through `t`, at the time of the call.
 */
import { t } from '@/core/translations/translate'

/**
 * `color` is null for the default kind alone, as the table's rows must name one. `description` is
 * the end of a translation key and not a text to show.
 */
interface FileKind {
  icon: string
  color: string | null
  description: string
}

/** Icon, colour, end of the description's key, and MIME types. */
const kinds: [icon: string, color: string, description: string, types: string][] = [
  [
    'icon-office-file-xls-1',
    '#8EF15C',
    'XLS',
    `application/vnd.ms-excel application/vnd.openxmlformats-officedocument.spreadsheetml.sheet
     application/vnd.openxmlformats-officedocument.spreadsheetml.template
     application/vnd.ms-excel.sheet.macroEnabled.12 application/vnd.ms-excel.template.macroEnabled.12
     application/vnd.ms-excel.addin.macroEnabled.12 application/vnd.ms-excel.sheet.binary.macroEnabled.12
     text/csv application/vnd.oasis.opendocument.spreadsheet`,
  ],
  ['icon-office-file-pdf-1', '#FF323E', 'PDF', `application/pdf`],
  [
    'icon-office-file-ppt-1',
    '#FE6D03',
    'PPT',
    `application/vnd.ms-powerpoint application/vnd.openxmlformats-officedocument.presentationml.presentation
     application/vnd.openxmlformats-officedocument.presentationml.template
     application/vnd.openxmlformats-officedocument.presentationml.slideshow
     application/vnd.ms-powerpoint.addin.macroEnabled.12
     application/vnd.ms-powerpoint.presentation.macroEnabled.12
     application/vnd.ms-powerpoint.template.macroEnabled.12
     application/vnd.ms-powerpoint.slideshow.macroEnabled.12 application/vnd.oasis.opendocument.presentation`,
  ],
  [
    'icon-office-file-text',
    '#337799',
    'DOC',
    `application/msword application/vnd.openxmlformats-officedocument.wordprocessingml.document
     application/vnd.openxmlformats-officedocument.wordprocessingml.template
     application/vnd.ms-word.document.macroEnabled.12 application/vnd.ms-word.template.macroEnabled.12`,
  ],
  ['icon-office-file-text-graph-alternate', '#337799', 'ODT', `application/vnd.oasis.opendocument.text`],
  [
    'icon-file-zip',
    '#FFCE21',
    'ZIP',
    `application/octet-stream application/x-bzip application/x-bzip2 application/java-archive
     application/x-rar-compressed application/x-tar application/zip application/x-7z-compressed
     application/x-gzip`,
  ],
  [
    'icon-design-file-text-image',
    '#672E71',
    'JPG',
    `image/gif image/x-icon image/jpeg image/svg+xml image/tiff image/webp image/png`,
  ],
  [
    'icon-video-file-camera',
    '#672E71',
    'MP4',
    `video/x-msvideo video/mpeg video/mp4 video/ogg video/webm video/3gpp video/3gpp2`,
  ],
  [
    'icon-audio-file',
    '#672E71',
    'AUDIO',
    `audio/aac audio/midi audio/ogg audio/x-wav audio/webm audio/3gpp audio/3gpp2`,
  ],
  [
    'icon-office-file-text-graph-alternate',
    '#D2CCBD',
    'SCRIPT',
    `application/x-csh application/x-sh text/css text/html application/js application/json application/xhtml+xml
     application/xml application/vnd.mozilla.xul+xml`,
  ],
]

/**
 * Its icon is the one of the images as well, so what tells an unknown file from a picture is the
 * null colour and the description.
 */
const unknown: FileKind = { icon: 'icon-design-file-text-image', color: null, description: 'DEFAULT' }
/**
 * The lists wrap over indented lines, so they are split at any run of white space. Keep the
 * backticks tight around them: a space at either end would add an empty type, and files without a
 * type would then get that row's kind. If two rows name the same type, the later one wins.
 */
const kindOfType = new Map<string, FileKind>(
  kinds.flatMap(([icon, color, description, types]) =>
    types.split(/\s+/).map((type): [string, FileKind] => [type, { icon, color, description }]),
  ),
)

/** How a file is shown by its MIME type: icon class, colour (null for an unknown type) or description. */
export function attachmentIcon(file: { type?: string } | null | undefined, aspect: 'color'): string | null
/**
 * The two signatures spare callers a null check unless they ask for the colour.
 */
export function attachmentIcon(file: { type?: string } | null | undefined, aspect?: 'class' | 'description'): string
export function attachmentIcon(file: { type?: string } | null | undefined, aspect = 'class') {
  // The match is exact: 'text/csv' finds the XLS row, while 'text/csv; charset=utf-8' or
  // 'TEXT/CSV' gets the default. A missing file or type is looked up as an empty string, which no
  // row lists.
  const kind = kindOfType.get(file?.type ?? '') ?? unknown
  // For 'application/pdf' the key is ATTACHMENT_FILE_DESCRIPTION_PDF. A new row in the table
  // therefore needs a text under its own key.
  if (aspect === 'description') return t(`ATTACHMENT_FILE_DESCRIPTION_${kind.description}`)
  return aspect === 'color' ? kind.color : kind.icon
}
